#include "testing/meadow.h"

namespace tarnwick::kyr_throwing {
namespace {

const Test thrown{
    "a snowball breaks on a wall, and an ender pearl takes its thrower along", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.cover(at + Pos{-2, 0, 6}, at + Pos{2, 4, 6}, "kyr_core:wood");
      anna.go(Vec(at) + Vec{0, -0.5, -6}).turn(0, 0);
      for (const Name item : {Name("kyr_throwing:snowball"), Name("kyr_throwing:ender_pearl")}) {
        anna.slot(1).holds(ItemStack(item, 2)).aim_at_nothing();
        SAME(anna.line("place"), "nothing changes; try use");
        anna.use();
        SAME(anna.player().wielded().count, 1);
        meadow.wait(2, 0.1);
        for (const Object object : all_entities()) CHECK(!object.is(cat(item, "_entity")));
      }
      CHECK(anna.player().pos().z > at.z + 3);
    }};

}  // namespace
}  // namespace tarnwick::kyr_throwing
