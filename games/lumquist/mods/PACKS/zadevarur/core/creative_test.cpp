/*
 * Switches creative mode on and off for single players, and checks that the hand, the number of
 * slots, the hotbar and the form follow together. Much of it is about the way back from 60 slots
 * to 6, where things have to move, and where the relocator must not get lost. Other tests cover
 * who may choose the mode: players with the privilege, those who lose it, and builders in a flat
 * world. The last one has nothing to do with modes and checks the boxes of frames by their
 * coordinates.
 */
#include "testing/levels.h"
#include "zadevarur/core/inventory.h"

namespace lumquist::br_core {
namespace {

// Puts slots, hotbar and hand into one string: "60 10 br_core:creative_hand" in creative mode, and
// "6 6 " with a space at its end outside of it, where the hand is empty.
std::string state_of(Player player) {
  const Inventory& own = player.inventory();
  return cat(own.size("main"), " ", hotbar(player).slots, " ", own.get("hand", 1).name);
}

const Test creative{
    "each player is in creative mode or not, and nothing is lost by leaving it", [] {
      Game game(with_levels());
      Hand anna(game, "anna"), bob(game, "bob");
      SAME(state_of(anna.player()), "6 6 ");
      SAME(anna.say("/creative on"), "Set creative on for anna.");
      SAME(state_of(anna.player()), "60 10 br_core:creative_hand");
      // The empty name asks for the mode of the world, which one player's switch leaves alone.
      CHECK(is_creative("anna") && !is_creative("bob") && !is_creative("") && !is_creative("nobody"));
      SAME(anna.say("/creative maybe"), "Error: Please use [/creative on] or [/creative off].");
      // Slot 50 is beyond the six that stay, so the concrete has to move when creative mode ends.
      anna.player().inventory().set("main", 50, "br_core:concrete_grey 7");
      anna.say("/creative off");
      SAME(state_of(anna.player()), "6 6 ");
      CHECK(anna.player().inventory().contains("main", "br_core:concrete_grey 7"));
      // Six slots of 57 pixels and 2 more make 344, and the sixth begins at 5 * 57 = 285.
      CHECK(
          contains(hotbar(bob.player()).image, "[combine:344x60:") && contains(hotbar(bob.player()).image, ":285,0="));
      SAME(bob.say("/credits"), ".");
    }};

const Test leaving{
    "who leaves creative mode holds a slot that is there, sees the album, and keeps the relocator", [] {
      // Both places go away with creative mode: slot 9 is beyond the six, and the album has no
      // crafting grid.
      for (const auto& [list, slot] : {std::pair("main", 9), {"craft", 1}}) {
        Game game(with_levels());
        Hand anna(game, "anna");
        game.run(0.5);
        anna.say("/creative on");
        anna.move("main", 6, list, slot);
        // Leaves no room at all, so the relocator can come back only in exchange for one of these
        // stacks.
        for (int taken = 1; taken <= 6; ++taken) anna.slot(taken).holds("br_core:carpet_0 99");
        anna.slot(9).say("/creative off");
        // She held slot 9, which no longer exists, so the choice moves to the last slot there is.
        SAME(anna.player().wield_slot(), 6);
        CHECK(contains(join(anna.told(), "\n"), "on the ground"));
        CHECK(anna.player().inventory().contains("main", "br_core:relocator"));
        CHECK(!contains(anna.form(), "craftpreview"));
        // The carpets that made way have to lie there as an entity, and not just vanish.
        const std::vector<Object> dropped = all_entities();
        CHECK(std::ranges::any_of(dropped, [](Object thing) { return contains(thing.properties().item, "carpet_0"); }));
        anna.slot(1).holds("br_core:grass");
        SAME(anna.player().wielded().name, "br_core:grass");
      }
    }};

const Test revoked{
    "who loses the right to creative mode leaves it, at once or when they come back", [] {
      // The player named in this setting runs the server and has its privileges, so lind can grant
      // and revoke them.
      GameOptions options = with_levels({{"name", "lind"}});
      options.server = true;
      Game game(options);
      Hand lind(game, "lind"), mia(game, "mia");
      // The two rounds take different ways: first on_revoke finds mia in the game, then she is
      // away and her next join has to do it.
      for (const bool is_away : {false, true}) {
        lind.say("/grant mia creative");
        mia.say("/creative on");
        SAME(state_of(mia.player()), "60 10 br_core:creative_hand");
        if (is_away) mia.leave();
        lind.say("/revoke mia creative");
        if (is_away) mia.join("mia");
        SAME(state_of(mia.player()), "6 6 ");
      }
    }};

const Test endless{
    "in creative mode blocks aren't used up, and who joins in it reads why portals are asleep", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      const Pos floor{0, 20, 0};
      force_node(floor);
      set_node(floor, {"br_core:concrete_grey"});
      anna.say("/creative on");
      anna.go({1, 20, 1});
      for (const char* block : {"br_core:concrete_grey", "br_core:concrete_grey_slab"}) {
        remove_node(floor.above());
        anna.holds(cat(block, " 5")).aim(floor, {0, 1, 0}).place();
        SAME(node_name(floor.above()), block);
        // One was placed, and the stack still has its five.
        SAME(anna.player().wielded().count, 5);
      }
      anna.leave();
      anna.join("anna");
      // The flag outlasts leaving. The message names the command because she has the privilege to
      // use it.
      CHECK(contains(join(anna.told(), "\n"), "portals are asleep: say /creative off"));
      anna.say("/creative off");
      anna.leave();
      anna.join("anna");
      CHECK(!contains(join(anna.told(), "\n"), "asleep"));
    }};

const Test builders{
    "who builds levels is always in creative mode, and digs what others can't", [] {
      Game game("lumquist");
      Hand anna(game, "anna");
      force_node({0, 20, 0});
      set_node({0, 20, 0}, {"br_core:concrete_grey"});
      anna.go({1, 20, 1}).aim({0, 20, 0});
      // The creative hand has times for this block, while the bare hand of hand_def names its
      // group without any. So switching off below leaves no time to dig it in.
      CHECK(anna.dig_time() && *anna.dig_time() < 0.6);
      anna.say("/creative off");
      CHECK(!anna.dig_time());
      anna.leave();
      anna.join("anna");
      // In a world for building, the mode is on again at the next join, whatever was chosen
      // before.
      SAME(state_of(anna.player()), "60 10 br_core:creative_hand");
    }};

const Test frames{
    "frames line the sides that are asked for", [] {
      const Boxes frame = get_full_frame({.width = 6.0 / 16, .thickness = 1.0 / 16, .inner = true, .nobottom = true});
      // The sides count in the order top, bottom, front, left, back, right. The top has no panel
      // even with inner, the bottom was left out, and the front has its lining first and then the
      // panel.
      CHECK(frame.sides[0].size() == 1 && frame.sides[1].size() == 0 && frame.sides[2].size() == 2);
      const Box front = frame.sides[2][0], panel = frame.sides[2][1];
      // The lining begins at -0.5 and is 1/16 thick, so it ends at -7/16.
      CHECK(front.x0 == -6.0 / 16 && front.y0 == -0.5 && front.z0 == -0.5 && front.z1 == -7.0 / 16);
      CHECK(panel.x0 == -1.0 / 16 && panel.z0 == -0.5 && panel.z1 == 0.5);
    }};

}  // namespace
}  // namespace lumquist::br_core
