/*
 * Plays whole games with hands that press keys and hold items, then looks at what the player's
 * model shows. The first test tells animations apart by their first picture, since each row of the
 * table starts at another one. The second looks for the display among the objects attached to a
 * player and checks that it goes when the player does.
 */
#include "br_player_model/br_player_model.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "player_info/player_info.h"
#include "wield_display/wield_display.h"

namespace lumquist::br_player_model {
namespace {

const Test votes{
    "animations follow what a player does and what other modules ask for", [] {
      Game game("lumquist");
      Hand anna(game, "anna");
      game.run(0.3);
      const Player player = anna.player();
      // Holds just these keys and lets time pass, so that the steps can turn them into requests
      // and an animation before it is read.
      const auto frame = [&](std::initializer_list<Key> keys) {
        anna.keys(keys);
        game.run(0.2);
        return player.animation().first;
      };
      // 311 is where "sneakwalkpunch" begins.
      SAME(frame({Key::sneak, Key::up, Key::dig}), 311);
      SAME(player.eye_offsets().first, Vec(0, 1.675, 0));
      // 1.675 * 0.1 + 1.7 = 1.8675.
      SAME(player_info::get(player)->eye_offset.y, 1.8675);
      SAME(frame({Key::up, Key::dig}), 121);
      SAME(frame({}), 1);
      SAME(player.eye_offsets().first, Vec(0, 4.8, 0));
      SAME(player.collision_box().y1, 2.21);
      CHECK(set_anim(player, {"try", {"aim"}}) && !set_anim(player, {"try", {"aim"}}));
      SAME(frame({Key::dig}), 101);
      set_anim(player, {"more", {"aim"}});
      SAME(frame({Key::dig}), 151);
      CHECK(unset_anim(player, "try") && unset_anim(player, "more") && !unset_anim(player, "more"));
      set_anim(player, {"bench", {"sit", "sit"}});
      // One "sneak" from the key loses against two "sit", and with no other action the name falls
      // back to "idle".
      SAME(frame({Key::sneak}), 1);
      override_anim(player, "walk");
      // Letting go of sneak changes the requests, which is what brings the override into view.
      SAME(frame({}), 71);
      override_anim(player, "dance");
      // "dance" is no animation, so walking makes it "dancewalk", which isn't one either, and
      // "idle" is shown.
      SAME(frame({Key::up}), 1);
    }};

const Test held{
    "what is held is seen at the right arm, as the item wants it", [] {
      Game game("lumquist");
      Hand anna(game, "anna");
      game.run(0.3);
      const auto seen = [&](const ItemStack& stack) {
        anna.holds(stack);
        game.run(0.2);
        for (const Object child : anna.player().children())
          if (child.is("wield_display:wield_ENTITY"))
            return cat(child.properties().item, " ", child.attachment()->offset);
        // An empty text means that no display is attached to the player.
        return std::string();
      };
      SAME(seen({}), "wield_display:empty (0,5,-3)");
      Hand ben(game, "ben");
      ben.wait(0.3);
      ben.go(anna.player().pos()).holds("").wait(0.2);
      CHECK(!contains(ben.line("objects"), ", with "));
      SAME(seen("br_core:flashlight"), "br_core:flashlight (0,5,1)");
      CHECK(contains(ben.line("objects"), ", with Flashlight"));
      ben.leave();
      anna.leave();
      game.run(0.2);
      // Displays are entities of their own, so this fails if one outlives its player.
      SAME(all_entities().size(), 0);
    }};

}  // namespace
}  // namespace lumquist::br_player_model
