/*
 * Follows the two ways of hardening in turn: by hand, where place_powder acts without any waiting,
 * and by the periodic action, which gets four seconds to come round.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_colorblocks {
namespace {

const Test hardening{
    "water hardens concrete powder: at once where it is placed into it, in place beside it, sinking in on top of it",
    [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos pool = meadow.at + Pos{0, -1, 3}, at = meadow.at;
      for (const int x : {-1, 0, 1}) set_node(pool + Pos{x, 0, 0}, {"kyr_core:water_source"});
      anna.go(Vec(at) + Vec{0, 0, 0.5}).holds("kyr_colorblocks:concrete_powder_red 9");
      anna.aim(pool.below(), {0, 1, 0}).place();
      SAME(node_name(pool).text(), "kyr_colorblocks:concrete_red");
      SAME(anna.player().wielded().to_text(), "kyr_colorblocks:concrete_powder_red 8");
      // The concrete just placed took the water's place, so the middle of the pool is filled
      // again.
      set_node(pool, {"kyr_core:water_source"});
      const Pos beside = pool + Pos{0, 0, -1}, dry = at + Pos{0, 0, -4};
      for (const Pos pos : {beside, dry, pool.above(), pool.above(2)})
        set_node(pos, {"kyr_colorblocks:concrete_powder_lime"});
      meadow.wait(4);
      SAME(node_name(beside).text(), "kyr_colorblocks:concrete_lime");
      SAME(node_name(dry).text(), "kyr_colorblocks:concrete_powder_lime");
      // The upper powder drops onto the new concrete, with water left on either side of that. It
      // may or may not have hardened by now, so the two groups are added and either gives 1.
      SAME(cat(node_name(pool), " ",
               group(get_node(pool.above()), "concrete_powder") + group(get_node(pool.above()), "concrete"), " ",
               node_name(pool.above(2))),
          "kyr_colorblocks:concrete_lime 1 air");
    }};

}  // namespace
}  // namespace tarnwick::kyr_colorblocks
