/*
 * Hits a target with an arrow, a snowball and a direct call of hit, and reads from a wire beside
 * it when the signal begins and ends.
 */
#include "testing/circuit.h"
#include "kyr_bows/kyr_bows.h"
#include "kyr_target/kyr_target.h"

namespace tarnwick::kyr_target {
namespace {

const Test hits{
    "a target that is hit sends for a moment; the last hit decides how long", [] {
      corvel::Circuit c;
      const Pos at = c.at, wire = at + Pos{1, 0, 0};
      const ItemDef& target = item_def("kyr_target:target_off");
      c.put(at, {target.name});
      c.put(wire, {"corvels:wire_00000000_off"});
      kyr_bows::shoot_arrow({.arrow_item = "kyr_bows:arrow", .pos = Vec(at) - Vec{0, 0, 3}});
      c.wait(1);
      CHECK(corvel::is_power_on(wire));
      c.wait(1);
      CHECK(corvel::is_power_off(wire));
      Hand anna(c.game, "anna");
      anna.go(Vec(at) - Vec{0, 0, 3}).holds("kyr_throwing:snowball").aim(at, {0, 0, -1}).use();
      // The snowball needs time to fly, so the wire is polled for up to a second.
      for (int i = 0; i < 10 && !corvel::is_power_on(wire); ++i) c.wait(0.1);
      CHECK(corvel::is_power_on(wire));
      c.wait(0.6);
      CHECK(corvel::is_power_off(wire));
      SAME(node_name(at), target.name);
      hit(at, 0.4);
      c.wait(0.2);
      // Taken halfway through a pulse of 0.4 seconds: its end must not put an unlit target back
      // into the air.
      c.take(at);
      c.wait(1);
      CHECK(corvel::is_power_off(wire));
      SAME(node_name(at), "air");
    }};

}  // namespace
}  // namespace tarnwick::kyr_target
