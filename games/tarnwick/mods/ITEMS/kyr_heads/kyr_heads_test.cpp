/*
 * Places and turns a zombie head in a meadow and compares node name and byte. It covers the
 * ground, a wall, and the way from ground to wall and back.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_heads {
namespace {

const Test heads{
    "heads look where their placer looked, hang at walls, and turn from one to the other", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      const auto there = [](Pos pos) { return cat(node_name(pos), " ", int{get_node(pos).byte}); };
      struct Row {
        Vec from;
        int byte;
      };
      // In the last row Anna looks about 21.8 degrees past straight ahead, which rounds to -1
      // sixteenth, wraps to 15 and gives 225.
      for (const Row& row : {Row{{0, 0, -2}, 0}, Row{{2, 0, 0}, 60}, Row{{0, 0, 2}, 120}, Row{{-2, 0, 0}, 180},
               Row{{-0.8, 0, -2}, 225}}) {
        remove_node(at);
        anna.go(Vec(at) + row.from).holds("kyr_heads:zombie 2").aim(at.below(), {0, 1, 0}).place();
        SAME(there(at), cat("kyr_heads:zombie ", row.byte));
      }
      const Pos wall = at + Pos{0, 0, 2};
      set_node(wall, {"kyr_core:stone"});
      // Uses the second head of the stack that the last row handed out.
      anna.go(Vec(at) + Vec{0.4, 0, -1}).aim(wall, {0, 0, -1}).place();
      SAME(there(wall + Pos{0, 0, -1}), "kyr_heads:zombie_wall 4");
      // Full quarters must come back unchanged: 60 goes to wall 2 and from there to 60 again.
      for (int quarter = 0; quarter < 4; ++quarter) {
        set_node(at, {"kyr_heads:zombie", quarter * 60});
        anna.holds("screwdriver:screwdriver").aim(at).place();
        SAME(node_name(at).text(), "kyr_heads:zombie_wall");
        anna.aim(at).place();
        SAME(there(at), cat("kyr_heads:zombie ", quarter * 60));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_heads
