/*
 * Plays one fed player and checks with several sets of keys whether they count as sprinting, how
 * fast they are, and what the run costs them.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_sprint/kyr_sprint.h"

namespace tarnwick::kyr_sprint {
namespace {

const Test running{
    "a fed player runs while the special key is held, going ahead", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      kyr_hunger::set_hunger(anna.player(), 7);
      const auto runs = [&](std::initializer_list<Key> keys) {
        anna.keys(keys).wait(0.1);
        return cat(is_sprinting("anna"), " ", anna.player().physics().speed);
      };
      SAME(runs({Key::aux1}), "false 1");
      SAME(runs({Key::aux1, Key::up}), "true 1.3");
      anna.go({0, 8.5, 0}).wait(0.2);
      kyr_hunger::set_exhaustion(anna.player(), 0);
      const double from = anna.player().pos().z;
      anna.wait(1);
      // The cost is taken as 100 for each node. As whole nodes alone are charged, the two sides
      // may lie up to one node apart.
      CHECK(std::abs(kyr_hunger::get_exhaustion(anna.player()) - 100 * (anna.player().pos().z - from)) <= 100);
      const double tired = kyr_hunger::get_exhaustion(anna.player());
      anna.go(anna.player().pos() + Vec{0, 0, 20}).wait(0.1);
      CHECK(kyr_hunger::get_exhaustion(anna.player()) - tired <= 100);  // nobody has run that way
      SAME(runs({Key::aux1, Key::up, Key::sneak}), "false 1");
      runs({Key::aux1, Key::up});
      // 6 is the bound itself, and a run needs more than that.
      kyr_hunger::set_hunger(anna.player(), 6);
      SAME(runs({Key::aux1, Key::up}), "false 1");
      CHECK(!is_sprinting("nobody"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_sprint
