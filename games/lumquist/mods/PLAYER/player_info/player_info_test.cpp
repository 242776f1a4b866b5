/*
 * Checks the records of players by stepping a game while hands press keys, take damage and stand
 * in nodes. The first test goes step by step, because flags such as just_pressed last for one step
 * only. The second covers factors of damage and the effects of the node around the head.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "player_info/player_info.h"

namespace lumquist::player_info {
namespace {

const Test keys{
    "keys are told in the step in which they go down or up", [] {
      // The handler is added through the game's own set-up, since the lists of handlers belong to
      // a game.
      Game game("lumquist", [] {
        on_pressed(Key::up).push_back([](const std::string& name) { find_player(name).meta().set("pressed", 1); });
      });
      Hand anna(game, "anna");
      // Joining alone makes no record, and an empty object never has one; the step that follows
      // makes it for the player.
      CHECK(!get(anna.player()) && !get(Object()));
      game.step(0.1);
      const PlayerInfoRecord& record = *get(anna.player());
      struct {
        Controls keys;
        bool moves, changed;
        // The first step has counted 0.1 and the next makes it 0.2, in which the key goes down.
        // The step after that starts again at 0.1, adds 0.1 and so reads 0.2 once more; from there
        // it grows by 0.1.
        double since;
      } cases[] = {{{1}, true, true, 0.2}, {{1 | 8}, true, false, 0.2}, {{8}, true, false, 0.3}, {{}, false, true, 0.4},
          {{}, false, false, 0.5}};
      // The second and third rows change from one key to another without a gap, so the player
      // moves on and just_moved stays false.
      for (const auto& c : cases) {
        anna.keys(c.keys);
        game.step(0.1);
        // Only in the first row does the key go down; the comparison of addresses is true for that
        // row alone.
        CHECK(record.is_moving == c.moves && record.just_moved == c.changed &&
              record.just_pressed[Key::up] == (&c == cases));
        SAME(record.since_pressed[0], c.since);
      }
      CHECK(anna.player().meta().has("pressed"));
    }};

const Test bodies{
    "falls don't hurt, other things do, and the head knows what it is in", [] {
      Game game("lumquist", [] {
        // Rays pass through it, so the head must recognise it by name.
        register_node(":try:mist", ItemDef{.walkable = false, .pointable = false});
        register_in_node_effect({.node_name = "try:mist", .name = "mist", .hud = HudElement{.name = "mist"}});
        // Must never show, although the feet are in the mist as well: only the eyes are followed.
        register_in_node_effect(
            {.body_part = "feet", .node_name = "try:mist", .name = "wet", .hud = HudElement{.name = "wet"}});
      });
      Hand anna(game, "anna");
      game.run(0.5);
      const double health = anna.player().health();
      HealthReason fall{.type = "fall"}, other{.type = "punch"};
      anna.player().set_health(health - 5, fall);
      // New records have a factor of 0 for falls, so the same loss of 5 counts only with the other
      // reason.
      SAME(anna.player().health(), health);
      anna.player().set_health(health - 5, other);
      SAME(anna.player().health(), health - 5);

      const auto shows = [&](const char* name = "mist") {
        return std::ranges::any_of(hud_of(anna.player()), [&](const auto& hud) { return hud.second.name == name; });
      };
      const Vec at = anna.player().pos();
      // Four nodes high, because the head is looked for at the top of the body, 2.21 above the
      // feet.
      for (int y = 0; y < 4; ++y) set_node(node_at(at).above(y), {"try:mist"});
      game.run(0.2);
      CHECK(get(anna.player())->head_node == "try:mist" && shows() && !shows("wet"));
      for (int y = 0; y < 4; ++y) remove_node(node_at(at).above(y));
      game.run(0.2);
      // Back in air the name is empty, and leaving the mist has taken its picture away.
      CHECK(get(anna.player())->head_node.empty() && !shows());

      vars().default_falldamage = 1;
      Hand bob(game, "bob");
      game.run(0.2);
      // Anna's record was made with a factor of 0 and keeps it; Bob's was made after the change,
      // so the whole 3 is taken from him.
      for (const auto& [hand, hurt] : {std::pair(&anna, 0), std::pair(&bob, 3)}) {
        const double before = hand->player().health();
        hand->player().set_health(before - 3, fall);
        SAME(before - hand->player().health(), hurt);
      }
    }};

}  // namespace
}  // namespace lumquist::player_info
