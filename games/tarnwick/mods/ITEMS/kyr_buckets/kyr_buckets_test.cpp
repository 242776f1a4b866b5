#include "kyr_core/meadow.h"
#include "kyr_buckets/kyr_buckets.h"

namespace tarnwick::kyr_buckets {
namespace {

using kyr_core::Meadow;

const Test looking{"whoever looks for water with an empty bucket in the hand fills it", [] {
  Meadow meadow;
  set_node(meadow.at + Pos{0, -1, 3}, {"kyr_core:water_source"});
  meadow.anna.go(Vec(meadow.at) + Vec{0, -0.5, 1}).slot(1).holds("kyr_buckets:bucket_empty");
  CHECK(contains(meadow.anna.line("aim water"), "looks at Water Source"));
  meadow.anna.line("place");
  SAME(meadow.anna.player().wielded().name, "kyr_buckets:bucket_water");
}};

const Test buckets{"buckets take sources and put them back; a stack of empty ones goes on", [] {
  Meadow meadow;
  Hand& anna = meadow.anna;
  const Pos pool = meadow.at.below();
  anna.go(Vec(pool) + Vec{0, 1, -0.9}).holds("kyr_buckets:bucket_empty 2");
  set_node(pool, {"kyr_core:water_source"});
  anna.aim(pool.below(), {0, 1, 0}).place();
  SAME(node_name(pool).text(), "air");
  SAME(anna.player().wielded().to_text(), "kyr_buckets:bucket_empty");
  CHECK(anna.player().inventory().contains("main", "kyr_buckets:bucket_water"));
  anna.holds("kyr_buckets:bucket_lava").place();
  SAME(node_name(pool).text(), "kyr_core:lava_source");
  SAME(anna.player().wielded().to_text(), "kyr_buckets:bucket_empty");
  is_protected.replace([](Pos, const std::string&) { return true; });
  anna.place();
  SAME(node_name(pool).text(), "kyr_core:lava_source");
}};

const Test dispensing{"dispensers fill and empty buckets, and spare what is solid", [] {
  Meadow meadow;
  const Pos front = meadow.at;
  const auto dispense = [&](const char* bucket, Name there) {
    set_node(front, {there});
    ItemStack stack(bucket);
    const Answer rest = (*stack.def().fields[_on_dispense])(stack, front.above(), front, get_node(front), {0, -1, 0});
    return cat(node_name(front), " ", rest ? rest->to_text() : "used up");
  };
  SAME(dispense("kyr_buckets:bucket_water", "air"), "kyr_core:water_source kyr_buckets:bucket_empty");
  SAME(dispense("kyr_buckets:bucket_water", "kyr_core:stone"), "kyr_core:stone kyr_buckets:bucket_water");
  SAME(dispense("kyr_buckets:bucket_empty", "kyr_core:lava_source"), "air kyr_buckets:bucket_lava");
  SAME(dispense("kyr_buckets:bucket_empty", "kyr_core:stone"), "kyr_core:stone ");
  SAME(meadow.lying("kyr_buckets:bucket_empty"), 1);
}};

const Test fish{"a fish comes out of its bucket as it went in", [] {
  Meadow meadow([] { register_entity(":mobs_yrm:cod", {}); });
  Object cod = add_entity(meadow.at, "mobs_yrm:cod");
  cod.change_properties([](Properties& p) { p.textures = {"blue.png", "spots.png"}; });
  ItemStack bucket("kyr_buckets:bucket_cod");
  keep_look(bucket, cod);
  cod.remove();
  const Pos at = meadow.at;
  meadow.anna.go(Vec(at) + Vec{0, 0, -2}).holds(bucket).aim(at.below(), {0, 1, 0}).place();
  SAME(node_name(at).text(), "kyr_core:water_source");
  SAME(meadow.anna.player().wielded().to_text(), "kyr_buckets:bucket_empty");
  const std::vector<Object> released = all_entities();
  CHECK(released.size() == 1 && released[0].properties().textures[1] == std::string_view("spots.png"));
}};

}  // namespace
}  // namespace tarnwick::kyr_buckets
