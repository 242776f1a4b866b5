/*
 * Lets one player eat a whole cake by clicking on it, first with a full hunger bar, which must
 * leave it untouched, and then hungry, slice by slice until the node is gone.
 */
#include "testing/meadow.h"
#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick::kyr_cake {
namespace {

const Test slices{
    "seven bites eat a cake, but not when one is full", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_cake:cake"});
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_core:stick").aim(at).place();
      SAME(node_name(at).text(), "kyr_cake:cake");
      kyr_hunger::set_hunger(anna.player(), 2);
      for (int left = 6; left > 0; --left) {
        anna.aim(at).place();
        SAME(node_name(at).str(), cat("kyr_cake:cake_", left));
      }
      // Six bites of 2 points on top of the 2 she started with; the seventh follows below.
      SAME(kyr_hunger::get_hunger(anna.player()), 14);
      anna.aim(at).place();
      SAME(node_name(at).text(), "air");
      SAME(anna.player().wielded().to_text(), "kyr_core:stick");
    }};

}  // namespace
}  // namespace tarnwick::kyr_cake
