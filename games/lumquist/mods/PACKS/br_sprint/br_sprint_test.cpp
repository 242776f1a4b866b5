/*
 * Takes one player through running, tiring and resting, and checks speed, view and sound on the
 * way. The steps depend on their order and length, as each begins with the stamina that the last
 * one left.
 */
#include "br_sprint/br_sprint.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "zadevarur/core/inventory.h"

namespace lumquist::br_sprint {
namespace {

const Test sprint{
    "running tires within four seconds and is forgotten after a rest", [] {
      Game game("lumquist");
      Hand anna(game, "anna");
      const auto speed = [&](std::initializer_list<Key> keys, double seconds) {
        anna.keys(keys);
        game.run(seconds);
        return anna.player().physics().speed;
      };
      SAME(speed({Key::aux1, Key::up}, 1), 1);  // creative
      br_core::set_creative(anna.player(), false);
      // Uses 3.5 * 5 = 17.5 of 20, and 2.5 is still above the limit of 1. The next 0.8 seconds
      // cost up to 4 and bring it to 0.
      SAME(speed({Key::aux1, Key::up}, 3.5), 1.8);
      SAME(anna.player().fov().value, 1.13);
      SAME(speed({Key::aux1, Key::up}, 0.8), 1.3);
      CHECK(contains(join(anna.heard(), " "), "br_d_stamina_low"));
      // A rest of 0.3 seconds brings back about 2, just enough to run fast again.
      SAME(speed({Key::aux1}, 0.3), 1);
      SAME(anna.player().fov().value, 0);
      SAME(speed({Key::aux1, Key::up}, 0.1), 1.8);
      speed({}, 3);
      vars().sprint_time = 8;
      // At 20 / 8 = 2.5 a second, 7 seconds leave 2.5; with the old setting the player would be
      // tired by now.
      SAME(speed({Key::aux1, Key::up}, 7), 1.8);
    }};

}  // namespace
}  // namespace lumquist::br_sprint
