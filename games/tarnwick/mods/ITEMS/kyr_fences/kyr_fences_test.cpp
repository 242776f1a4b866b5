/*
 * Plays through fences and gates on a small meadow with one player. The first test swaps the
 * neighbour of a fence and counts its boxes, then places, opens and closes a gate and compares its
 * whole state as one string. The second hangs things on a closed gate and opens it from the other
 * side. Every step builds on the world that the step before it left.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_fences {
namespace {

const Test gates{
    "fences join their kind, gates and blocks; a gate opens away from whoever placed it, and stays so", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_fences:fence"});
      // An arm adds a box to the post, so more than one box means that the fence has joined.
      const auto joins = [&](Name neighbour) {
        set_node(at + Pos{1, 0, 0}, {neighbour});
        return node_boxes(at).size() > 1;
      };
      CHECK(joins("kyr_fences:birch_fence") && joins("kyr_core:stone") && joins("kyrx_fences:nether_brick_fence_gate"));
      CHECK(!joins("kyr_fences:nether_brick_fence") && !joins("kyr_core:glass_pane") && !joins("kyr_stairs:slab_wood"));
      const Pos gate = at + Pos{0, 0, 2};
      anna.go(Vec(gate) + Vec{-2, 0, 0}).holds("kyr_fences:fence_gate").aim(gate.below(), {0, 1, 0}).place();
      const auto state = [&] {
        return cat(get_node(gate).name, " ", int{get_node(gate).byte}, " ", meta(gate).whole("state"));
      };
      SAME(state(), "kyr_fences:fence_gate 1 0");
      // She opens it from the side opposite to where she placed it, yet the byte stays 1.
      anna.go(Vec(gate) + Vec{2, 0, 0}).aim(gate).place();
      SAME(state(), "kyr_fences:fence_gate_open 1 1");
      CHECK(!def_at(gate).walkable);
      anna.place();
      SAME(state(), "kyr_fences:fence_gate 1 0");
    }};

const Test hanging{
    "what hangs on a gate falls when it is opened", [] {
      for (const Name hangs : {Name("kyr_signs:wall_sign"), Name("kyr_itemframes:item_frame")}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos gate = meadow.at, before = gate + Pos{-1, 0, 0};
        anna.go(Vec(gate) + Vec{-2, 0, 0}).holds("kyr_fences:fence_gate").aim(gate.below(), {0, 1, 0}).place();
        // Sneaking makes the click hang the item on the gate; without it, the click would open the
        // gate.
        anna.holds(hangs).keys({Key::sneak}).aim(gate, {-1, 0, 0}).place();
        SAME(node_name(before), hangs);
        anna.keys({}).go(Vec(gate) + Vec{2, 0, 0}).aim(gate).place();
        SAME(cat(node_name(gate), " ", node_name(before)), "kyr_fences:fence_gate_open air");
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_fences
