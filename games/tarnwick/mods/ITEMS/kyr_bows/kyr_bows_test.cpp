#include "kyr_bows/kyr_bows.h"
#include "kyr_core/meadow.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bows {
namespace {

struct Range : kyr_core::Meadow {
  Range() : Meadow([] { register_craftitem(":kyr_mobitems:gunpowder", {}); }) {
    cover(at + Pos{-2, 0, 6}, at + Pos{2, 4, 6}, "kyr_core:wood");
    anna.go(Vec(at) + Vec{0, -0.5, -6}).turn(0, 0);
    anna.player().inventory().set("main", 5, "kyr_bows:arrow 10");
  }
  void draw(double seconds) {
    anna.aim_at_nothing().place();
    anna.keys({Key::place});
    wait(seconds, 0.05);
    anna.keys({});
    wait(0.05, 0.05);
  }
  Object flying() {
    for (const Object object : all_entities()) if (object.is("kyr_bows:arrow_entity")) return object;
    return {};
  }
};

const Test bow{"the longer a bow is drawn the faster its arrow; it sticks, and can be taken back", [] {
  Range range;
  Hand& anna = range.anna;
  anna.slot(1).holds("kyr_bows:bow");
  range.draw(0.3);
  CHECK(range.flying() && length(range.flying().velocity()) < 30);
  anna.player().inventory().set("main", 5, "kyr_bows:arrow 10");
  range.flying().remove();
  range.draw(0.6);
  Object arrow = range.flying();
  CHECK(arrow && length(arrow.velocity()) > 35 && *arrow[_damage] >= 9);
  SAME(anna.player().inventory().at("main", 5).count, 9);
  CHECK(anna.player().wielded().wear > 0);
  range.wait(2, 0.05);
  CHECK(arrow[wex_projectile::_stuck]);
  anna.go(arrow.pos() - Vec{0, 0.5, 0.5});
  range.wait(0.2, 0.05);
  CHECK(!arrow);
  SAME(anna.player().inventory().at("main", 5).count, 10);
}};

const Test hits{"arrows hurt whom they hit, and none comes from an empty quiver", [] {
  Range range;
  Hand& anna = range.anna;
  Object ben = anna.join("ben");
  anna.go(Vec(range.at) + Vec{0, -0.5, -1}).as("anna");
  range.wait(0.5);
  shoot_arrow({.arrow_item = "kyr_bows:arrow", .pos = ben.pos() + Vec{0, 1, -4}, .dir = {0, 0, 1}, .shooter = anna.player(), .power = 20, .damage = 6});
  range.wait(0.5, 0.05);
  SAME(ben.health(), 14);
  CHECK(range.flying().parent() == ben);
  range.flying().remove();
  anna.player().inventory().set("main", 5, {});
  anna.slot(1).holds("kyr_bows:bow");
  range.draw(0.6);
  CHECK(!range.flying() && !anna.player().wielded().wear);
}};

const Test crossbow{"a crossbow stays loaded until the dig key shoots it", [] {
  Range range;
  Hand& anna = range.anna;
  anna.slot(1).holds("kyr_bows:crossbow");
  range.draw(0.5);
  SAME(anna.player().wielded().name.text(), "kyr_bows:crossbow");
  range.draw(1.2);
  SAME(anna.player().wielded().name.text(), "kyr_bows:crossbow_loaded");
  SAME(anna.player().inventory().at("main", 5).count, 9);
  anna.slot(2), range.wait(0.5), anna.slot(1);
  anna.keys({Key::dig}), range.wait(0.05, 0.05), anna.keys({});
  SAME(anna.player().wielded().name.text(), "kyr_bows:crossbow");
  CHECK(length(range.flying().velocity()) > 60);
}};

const Test thrown{"a snowball breaks on a wall, and an ender pearl takes its thrower along", [] {
  Range range;
  Hand& anna = range.anna;
  for (const Name item : {Name("kyr_throwing:snowball"), Name("kyr_throwing:ender_pearl")}) {
    anna.slot(1).holds(ItemStack(item, 2)).aim_at_nothing().use();
    SAME(anna.player().wielded().count, 1);
    range.wait(2, 0.05);
    for (const Object object : all_entities()) CHECK(!object.is(cat(item, "_entity")));
  }
  CHECK(anna.player().pos().z > range.at.z + 3);
}};

const Test explosives{"lit TNT leaves a hole; fireworks know how long they fly", [] {
  Range range;
  const Pos at = range.at;
  range.anna.go(Vec(at) + Vec{-40, 0, 0});
  keep_active(at);
  set_node(at, {"kyr_tnt:tnt"});
  (*item_def("kyr_tnt:tnt").fields[_on_ignite])({}, pointed_node(at, at.above()));
  range.wait(3.5);
  SAME(node_name(at.below()).text(), "kyr_core:dirt_with_grass");
  range.wait(1.5);
  SAME(node_name(at.below()).text(), "air");

  Inventory& inventory = range.anna.player().inventory();
  inventory.set_size("craft", 9);
  int slot = 0;
  for (const char* item : {"kyr_core:paper", "kyr_mobitems:gunpowder", "kyr_mobitems:gunpowder"}) inventory.set("craft", ++slot, item);
  range.anna.move("craftpreview", 1, "main", 7);
  const ItemStack& rocket = inventory.at("main", 7);
  SAME(cat(rocket.name, " ", rocket.count, " ", rocket.meta().real("wex_fireworks:duration")), "wex_fireworks:rocket 3 4.5");
}};

}  // namespace
}  // namespace tarnwick::kyr_bows
