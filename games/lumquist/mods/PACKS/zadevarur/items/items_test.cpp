/*
 * Tries the flashlight and the relocator through the hand of a player who stands in a free place
 * high up. The flashlight test lets time pass and compares the name and wear of the item with the
 * number of light nodes in front of the player. The relocator test compares position and recorded
 * level before and after use. Both rely on the slots in which a new player finds these items.
 */
#include "testing/levels.h"
#include "zadevarur/br_core.h"
#include "zadevarur/core/inventory.h"

namespace lumquist::br_core {
namespace {

constexpr Pos hall{0, 600, 0};

// A free place in the air, where nobody falls.
void stand_in_hall(Game& game, Hand& hand) {
  game.run(0.5);
  force_node(hall);
  set_node(hall.below(), {"br_core:concrete_grey"});
  // The feet go half a node below the middle of the hall node, which is the top of the concrete.
  hand.go(Vec(hall) - Vec{0, 0.5, 0}).turn(-90, 0);
}

int lights() { return count_nodes(hall - Pos{1, 0, 1}, hall + Pos{17, 4, 1}, {"tulm_util:light_node_9"}); }

const Test flashlight{
    "a flashlight lights the way for a minute, and is charged within ten seconds", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      stand_in_hall(game, anna);
      anna.slot(1).aim_at_nothing();
      const auto held = [&] { return anna.player().wielded(); };
      SAME(held().name, "br_core:flashlight");
      anna.place();
      game.run(0.3);
      SAME(held().name, "br_core:flashlight_on");
      // Nothing is in the way, so the beam has its six lights, three nodes apart.
      SAME(lights(), 6);
      anna.turn(90, 0).line("look");  // no time has passed
      CHECK(count_nodes(hall - Pos{17, 0, 1}, hall + Pos{-2, 4, 1}, {"tulm_util:light_node_9"}) > 0);
      anna.turn(-90, 0);
      // A wall four nodes ahead leaves three free nodes, and so four lights counted from the eye.
      for (int y = 0; y <= 3; ++y) set_node(hall + Pos{4, y, 0}, {"br_core:concrete_grey"});
      game.run(1);
      SAME(lights(), 4);
      // Just under a minute has been used here, so it must still be lit; the next two seconds go
      // past the end, and charging has only begun.
      game.run(58);
      SAME(held().name, "br_core:flashlight_on");
      game.run(2);
      CHECK(held().name == "br_core:flashlight" && held().wear > 50000 && lights() == 0);
      game.run(10);
      SAME(held().wear, 0);

      anna.place();
      game.run(1);
      // Changing the slot has to switch it off, though nobody clicked.
      anna.slot(2);
      game.run(0.5);
      SAME(anna.player().inventory().get("main", 1).name, "br_core:flashlight");
    }};

const Test relocator{
    "the relocator keeps the level, but not in creative mode", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      stand_in_hall(game, anna);
      game.run(0.2);
      anna.slot(6).aim_at_nothing();
      const Vec before = anna.player().pos();
      anna.keys({Key::sneak});
      game.run(0.2);
      anna.place();
      // With the sneak key held the relocator does nothing.
      CHECK(distance(anna.player().pos(), before) < 2);
      anna.keys({});
      game.run(0.2);
      const int level = *br_spawn::recorded_level("anna");
      anna.place();
      CHECK(distance(anna.player().pos(), before) > 2 && *br_spawn::recorded_level("anna") == level);
      set_creative(anna.player(), true);
      // The level is drawn at random, so one try could miss a draw of the same level; ten make
      // that less likely.
      for (int i = 0; i < 10; ++i) {
        const int last = *br_spawn::recorded_level("anna");
        anna.slot(6).aim_at_nothing().place();
        CHECK(*br_spawn::recorded_level("anna") != last);
      }
    }};

}  // namespace
}  // namespace lumquist::br_core
