#include "corvels/circuit.h"
#include "kyr_target/kyr_target.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_target {
namespace {

const Test hits{"a target that is hit sends for a moment; the last hit decides how long", [] {
  corvel::Circuit c;
  const Pos at = c.at, wire = at + Pos{1, 0, 0};
  const ItemDef& target = item_def("kyr_target:target_off");
  c.put(at, {target.name});
  c.put(wire, {"corvels:wire_00000000_off"});
  target.fields[wex_projectile::of_node]->on_collide({}, Vec(at) + Vec{0.4, 0.3, -0.4}, get_node(at), target);
  c.wait(0.8);
  CHECK(corvel::is_power_on(wire));
  hit(at, 0.4);
  c.wait(0.3);
  CHECK(corvel::is_power_on(wire));
  c.wait(0.3);
  CHECK(corvel::is_power_off(wire));
  SAME(node_name(at), target.name);
  hit(at, 0.4);
  c.wait(0.2);
  c.take(at);
  c.wait(1);
  CHECK(corvel::is_power_off(wire));
  SAME(node_name(at), "air");
}};

}  // namespace
}  // namespace tarnwick::kyr_target
