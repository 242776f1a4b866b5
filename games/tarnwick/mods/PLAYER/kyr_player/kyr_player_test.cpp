/*
 * Checks the bodies of players from outside: which animation follows from keys, item and water,
 * and which textures are sent and told to others. Both tests start a game with define, which
 * registers two models and a handler that counts visual changes. The first test reads the
 * animation back from its first frame, so the list of names and the registered frames have to stay
 * in the same order.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_player/kyr_player.h"
#include "kyr_playerplus/kyr_playerplus.h"

namespace tarnwick::kyr_player {
namespace {

struct State {
  int changes = 0;
};
PerGame<State> state;

// Every animation has its place in the list as its first frame.
constexpr Name animations[] = {"stand", "walk", "mine", "walk_mine", "sneak_stand", "sneak_walk", "sneak_walk_mine",
    "sneak_mine", "swim_walk", "swim_walk_mine", "swim_mine", "swim_stand", "run_walk", "run_walk_mine", "die", "fly",
    "bow_walk", "bow_sneak"};

// The size is read before the new entry is added, so stand starts at frame 0, walk at 1, and so
// on. All end at 99.
void define() {
  List<Frames> frames{};
  for (const Name animation : animations) frames.add({animation, static_cast<double>(frames.size()), 99});
  player_register_model("wide.b3d", {.animation_speed = 30.0, .animations = frames});
  player_register_model("slim.b3d", {.animation_speed = 30.0, .animations = frames});
  register_on_visual_change([](Player) { ++state->changes; });
}

const Test moves{
    "bodies move as their players do", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      Player player = anna.player();
      player_set_model(player, "wide.b3d");
      anna.go({0, 8.5, 0});
      // Feet at 8.5 put the head, looked at 1.4 higher, at 9.9. That is in node 10, inside this
      // water.
      for (int z = -4; z <= 4; ++z)
        for (int y = 9; y <= 11; ++y) {
          force_node({30, y, z});
          set_node({30, y, z}, {"kyr_core:water_source"});
        }
      const Key up = Key::up, dig = Key::dig, place = Key::place, sneak = Key::sneak, run = Key::aux1;
      struct Row {
        std::initializer_list<Key> keys;
        const char* item;
        double x;
        const char* expected;
      };
      // Sneaking halves 30 to 15, except for sneak_mine, whose row keeps the model's own speed. At
      // x = 30 the player is in the water, at 0 on dry land.
      for (const Row& row : {Row{{}, "", 0, "stand 30"}, {{up}, "", 0, "walk 30"}, {{dig}, "", 0, "mine 30"},
               {{up, dig}, "", 0, "walk_mine 30"}, {{sneak}, "", 0, "sneak_stand 15"},
               {{sneak, dig}, "", 0, "sneak_mine 30"}, {{sneak, up}, "", 0, "sneak_walk 15"},
               {{sneak, up, place}, "", 0, "sneak_walk_mine 15"}, {{up, run}, "", 0, "run_walk 30"},
               {{up, run, dig}, "", 0, "run_walk_mine 30"}, {{up, place}, "kyr_bows:bow", 0, "bow_walk 30"},
               {{up, place, sneak}, "kyr_bows:bow", 0, "bow_sneak 15"},
               {{up}, "kyr_bows:crossbow_loaded", 0, "bow_walk 30"}, {{place}, "kyr_bows:bow", 0, "stand 30"},
               {{up, run}, "", 30, "swim_walk 30"}, {{up, run, dig}, "", 30, "swim_walk_mine 30"}}) {
        player.set_pos({row.x, 8.5, -3});
        // Speed left from the row before could pass for walking.
        player.set_velocity({0, 0, 0});
        // Longer than the half second between two looks at the surroundings, so that the node at
        // the head is up to date.
        anna.holds(row.item).keys(row.keys).wait(0.7);
        const Object::Animation now = player.animation();
        // First frame 5 at speed 15 reads as "sneak_walk 15".
        const std::string shown = cat(animations[static_cast<int>(now.first)], " ", now.speed);
        if (shown != row.expected) SAME(cat(row.expected, " became ", shown), row.expected);
      }
      // While this is set animate returns at once, so fly is still there after 0.2 seconds. It has
      // to be cleared before the death below, as animate looks at it before health.
      player_attached("anna") = true;
      player_set_animation(player, "fly", 12);
      anna.keys({}).wait(0.2);
      SAME(player_get_animation(player).animation, "fly");
      player_attached("anna") = false;
      player.set_health(0);
      anna.keys({up}).wait(0.2);
      SAME(player_get_animation(player).animation, "die");
    }};

const Test looks{
    "skins, armour and invisible bodies are shown, and who draws them hears of changes", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const Player player = anna.player();
      anna.wait(1.2);  // until the clothes of the game are on
      state->changes = 0;
      player_set_model(player, "nobody.b3d");
      CHECK(player.properties().visual == Visual::upright_sprite);
      player_set_model(player, "wide.b3d");
      player_set_skin(player, "anna.png");
      player_set_armor(player, "iron.png");
      const auto form = [&] { return get_player_formspec_model(player, 1, 2.5, 3, 4, "me"); };
      SAME(form(), "model[1,2.5;3,4;me;wide.b3d;anna.png,iron.png,blank.png;0,180;false;false;0,99]");
      anna.wait(0.2);
      // Model, skin and armour count one each. The flat picture for the unknown name sends no
      // textures through apply_textures and isn't counted.
      SAME(state->changes, 3);
      player_set_visibility(player, false);
      player_set_visibility(player, false);
      SAME(form(), "model[1,2.5;3,4;me;wide.b3d;blank.png,iron.png,blank.png;0,180;false;false;0,99]");
      SAME(player_get_skin(player), "anna.png");
      SAME(player.properties().textures[0], "blank.png");
      player_set_model(player, "slim.b3d");
      player_set_model(player, "slim.b3d");
      anna.wait(0.2);
      // Two more: hiding and the new model. Repeating either changes nothing.
      SAME(state->changes, 5);
      player_set_skin(player, "last.png");
      // Leaves before the 0.1 seconds are over, so the change of skin is never told.
      anna.leave();
      game.run(0.2);
      SAME(state->changes, 5);
    }};

}  // namespace
}  // namespace tarnwick::kyr_player
