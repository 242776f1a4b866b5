/*
 * Clicks three kinds of node with two honeycombs in hand and compares node, byte and remaining
 * count in one string.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_honey {
namespace {

const Test waxing{
    "honeycombs wax copper, and only copper", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      anna.go(Vec(at) + Vec{0, 0, -2});
      struct Row {
        Node before;
        const char* after;
        int left;
      };
      // The stair keeps byte 21 and costs one honeycomb. Copper that is already waxed and plain
      // stone stay as they are and cost none.
      for (const Row& row :
          {Row{{"kyr_stairs:stair_copper_exposed_cut", 21}, "kyr_stairs:stair_waxed_copper_exposed_cut 21", 1},
              Row{{"kyr_copper:waxed_block"}, "kyr_copper:waxed_block 0", 2},
              Row{{"kyr_core:stone"}, "kyr_core:stone 0", 2}}) {
        set_node(at, row.before);
        anna.holds("kyr_honey:honeycomb 2").aim(at).place();
        SAME(cat(node_name(at), " ", int{get_node(at).byte}, " ", anna.player().wielded().count),
            cat(row.after, " ", row.left));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_honey
