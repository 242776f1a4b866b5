/*
 * Builds walls with a player's hand and reads the number at the end of the node's name, which
 * tells the shape. The tests cover neighbours that come and go, sand that falls into place, logs
 * and slabs, and a closed ring that a small zombie must not pass.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_walls {
namespace {

const Test shapes{
    "a wall takes its shape from its neighbours and from what stands on it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, east = at + Pos{1, 0, 0}, west = at + Pos{-1, 0, 0}, north = at + Pos{0, 0, 1},
                south = at + Pos{0, 0, -1};
      anna.go(Vec(at) + Vec{2, 0, -2});
      struct Row {
        Name placed;
        Pos pos;
        const char* middle;
      };
      // The rows build on one another. East adds 1 and west 4, but only once stone replaces the
      // slab, which is not joined. Stone on top lifts 5 to 16, and digging it gives 5 back. North
      // adds 2 to make 7, and south adds 8 to make 15.
      for (const Row& row : {Row{"kyr_walls:cobble", at, "_0"}, Row{"kyr_walls:brick", east, "_1"},
               Row{"kyr_stairs:slab_wood", west, "_1"}, Row{"kyr_core:stone", west, "_5"},
               Row{"kyr_core:stone", at.above(), "_16"}, Row{"air", at.above(), "_5"},
               Row{"kyr_walls:cobble", north, "_7"}, Row{"kyr_walls:cobble", south, "_15"}}) {
        if (row.placed == "air") anna.aim(row.pos).dig_now();
        else {
          // Needed for the west side, where the slab of an earlier row still stands.
          remove_node(row.pos);
          anna.holds(row.placed).aim(row.pos.below(), {0, 1, 0}).place();
        }
        SAME(node_name(at).str(), std::string("kyr_walls:cobble") + row.middle);
      }
      // The brick wall has only the cobble wall to its west, so its number is 4; walls of
      // different stones join.
      SAME(node_name(east).text(), "kyr_walls:brick_4");
      SAME(node_drops(get_node(at))[0].to_text(), "kyr_walls:cobble");
    }};

const Test fallen{
    "a wall joins the sand that falls beside it", [] {
      kyr_core::Meadow meadow;
      // Two nodes east and three up: sand placed on the west face of this stone has nothing under
      // it and comes down right beside the wall.
      const Pos at = meadow.at, high = at + Pos{2, 3, 0};
      meadow.anna.go(Vec(at) + Vec{0, 0, 3}).holds("kyr_walls:cobble").aim(at.below(), {0, 1, 0}).place();
      set_node(high, {"kyr_core:stone"});
      meadow.anna.holds("kyr_core:sand").aim(high, {-1, 0, 0}).place();
      meadow.wait(2);
      SAME(node_name(at), "kyr_walls:cobble_1");
    }};

const Test neighbours{
    "a wall joins a log that is placed beside it, and gets a post under two slabs", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, east = at + Pos{1, 0, 0}, west = at + Pos{-1, 0, 0};
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_walls:cobble").aim(at.below(), {0, 1, 0}).place();
      // Two logs, as the second is used for the west side.
      anna.holds("kyr_core:tree 2").aim(east.below(), {0, 1, 0}).place();
      SAME(node_name(at), "kyr_walls:cobble_1");
      anna.aim(west.below(), {0, 1, 0}).place();
      SAME(node_name(at), "kyr_walls:cobble_5");
      // One slab on top is not solid and changes nothing. The second makes a double slab, which
      // counts, so 5 becomes 16.
      anna.holds("kyr_stairs:slab_stone 2").aim(at, {0, 1, 0}).place();
      SAME(node_name(at), "kyr_walls:cobble_5");
      anna.aim(at.above(), {0, 1, 0}).place();
      SAME(cat(node_name(at.above()), " on ", node_name(at)), "kyr_stairs:slab_stone_double on kyr_walls:cobble_16");
    }};

const Test closed{
    "nothing slips through a closed wall, however small", [] {
      kyr_core::Meadow meadow;
      set_time_of_day(0);
      const Pos at = meadow.at;
      Hand& anna = meadow.anna;
      anna.holds("kyr_walls:cobble 16");
      // Each step sets one wall on each side of a square five nodes wide. A side leaves its last
      // corner to the next one, so the 16 walls held are just enough.
      for (int i = -2; i < 2; ++i)
        for (const Pos pos : {at + Pos{i, 0, -2}, at + Pos{2, 0, i}, at + Pos{-i, 0, 2}, at + Pos{-2, 0, -i}})
          anna.go(Vec(at) - Vec{0, 0.5, 0}).aim(pos.below(), {0, 1, 0}).place();
      const Object zombie = add_entity(Vec(at) + Vec{0, 0, 5}, "mobs_yrm:baby_zombie");
      meadow.wait(10, 0.1);
      // The zombie starts 5 nodes away. It has to come closer, which shows that it tried, and
      // still be more than 2 away along one axis, which means outside the ring.
      CHECK(zombie && distance(zombie.pos(), Vec(at)) < 5);
      CHECK(std::max(std::abs(zombie.pos().x - at.x), std::abs(zombie.pos().z - at.z)) > 2);
    }};

}  // namespace
}  // namespace tarnwick::kyr_walls
