#include "kyr_core/meadow.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_composters {
namespace {

const Test compost{"seven layers ripen to bone meal, for hands and for hoppers", [] {
  kyr_core::Meadow meadow([] { register_node(":try:hopper", {}); });
  Hand& anna = meadow.anna;
  const Pos at = meadow.at;
  set_node(at, {"kyr_composters:composter"});
  anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_farming:pumpkin_pie 20").aim(at);
  for (int level = 1; level <= 7; ++level) {
    anna.place();
    if (level < 7) SAME(node_name(at).str(), cat("kyr_composters:composter_", level));
  }
  SAME(anna.player().wielded().count, 13);
  meadow.wait(2);
  SAME(node_name(at).text(), "kyr_composters:composter_ready");
  anna.place();
  SAME(node_name(at).text(), "kyr_composters:composter");
  SAME(meadow.lying("kyr_bone_meal:bone_meal"), 1);

  const Pos above = at.above(), below = at.below();
  for (const Pos hopper : {above, below}) set_node(hopper, {"try:hopper"}), inventory(hopper).set_size("main", 2);
  inventory(above).set("main", 1, "kyr_core:stone");
  inventory(above).set("main", 2, "kyr_farming:pumpkin_pie 20");
  for (int i = 0; i < 8; ++i) kyr_util::hopper_push(above, at);
  SAME(cat(inventory(above).at("main", 1).count, " ", inventory(above).at("main", 2).count, " ", node_name(at)),
      "1 12 kyr_composters:composter_ready");
  kyr_util::hopper_pull(below, at);
  SAME(cat(inventory(below).at("main", 1).to_text(), " ", node_name(at)),
      "kyr_bone_meal:bone_meal kyr_composters:composter");
}};

const Test in_a_hurry{"a composter that was filled and emptied in a second begins anew with one layer", [] {
  kyr_core::Meadow meadow;
  const Pos at = meadow.at;
  set_node(at, {"kyr_composters:composter"});
  meadow.anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_farming:pumpkin_pie 20").aim(at);
  for (int pie = 1; pie <= 8; ++pie) meadow.anna.place();
  SAME(node_name(at), "kyr_composters:composter_ready");
  meadow.anna.place();
  meadow.anna.place();
  meadow.wait(3);
  SAME(node_name(at), "kyr_composters:composter_1");
  SAME(meadow.lying("kyr_bone_meal:bone_meal"), 1);
}};

}  // namespace
}  // namespace tarnwick::kyr_composters
