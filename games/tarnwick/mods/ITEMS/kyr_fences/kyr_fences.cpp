// kyr_fences.cpp: fences of six woods and of nether bricks.
#include "kyr_fences/kyr_fences.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_fences {
namespace {

// One row for each wood. The planks of a row serve only as an ingredient of its recipes; the
// hardness of every wooden fence comes from oak.
struct Wood {
  const char *id, *fence, *gate;
  Text texture;
  Name planks;
};
constexpr Wood woods[] = {
    {"fence", "Oak Fence", "Oak Fence Gate", "kyr_fences_fence_oak.png", "kyr_core:wood"},
    {"spruce_fence", "Spruce Fence", "Spruce Fence Gate", "kyr_fences_fence_spruce.png", "kyr_core:sprucewood"},
    {"birch_fence", "Birch Fence", "Birch Fence Gate", "kyr_fences_fence_birch.png", "kyr_core:birchwood"},
    {"jungle_fence", "Jungle Fence", "Jungle Fence Gate", "kyr_fences_fence_jungle.png", "kyr_core:junglewood"},
    {"dark_oak_fence", "Dark Oak Fence", "Dark Oak Fence Gate", "kyr_fences_fence_big_oak.png", "kyr_core:darkwood"},
    {"acacia_fence", "Acacia Fence", "Acacia Fence Gate", "kyr_fences_fence_acacia.png", "kyr_core:acaciawood"},
};

// Groups, hardness and blast resistance are left out here, so register_wooden_fence_and_gate fills
// them in.
void load() {
  for (const Wood& wood : woods)
    register_wooden_fence_and_gate(
        {
            .id = wood.id,
            .fence_name = S(wood.fence),
            .fence_gate_name = S(wood.gate),
            .texture = wood.texture,
        },
        wood.planks);
  constexpr Name block = "kyr_nether:nether_brick", brick = "kyr_nether:netherbrick";
  // The fence is as hard as the block it is made of. Both fields are dereferenced unchecked, so
  // kyr_nether must have registered the block first; that is why the module needs it.
  const Fields& brick_fields = item_def(block).fields;
  // It connects to its own group alone and so doesn't join wooden fences.
  register_fence({
      .id = "nether_brick_fence",
      .fence_name = S("Nether Brick Fence"),
      .texture = "kyr_fences_fence_nether_brick.png",
      .groups = {{"pickaxey", 1}, {"deco_block", 1}, {"fence_nether_brick", 1}},
      .hardness = *brick_fields[_kyr_hardness],
      .blast_resistance = *brick_fields[_kyr_blast_resistance],
      .connects_to = {"group:fence_nether_brick"},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
  });
  // Four blocks and two bricks make six fences.
  register_shaped("kyr_fences:nether_brick_fence 6", {{block, brick, block}, {block, brick, block}});
  register_fuel("group:fence_wood", 15);
}

const Module module{
    "kyr_fences", {.needs = {"kyr_core", "kyr_nether", "kyr_sounds", "screwdriver", "corvels", "doc"}}, load};

}  // namespace

// The fence is taken by value, so filling the gaps leaves the caller's own copy as it was.
FenceAndGate register_wooden_fence_and_gate(Fence fence, Name p) {
  const Fields& oak = item_def("kyr_core:wood").fields;
  // Groups given by the caller replace this whole list. Without "fence_wood" among them, a fence
  // would neither be joined by wooden ones nor match the fuel rule in load().
  if (!fence.groups.size())
    fence.groups = {{"handy", 1}, {"axey", 1}, {"flammable", 2}, {"fence_wood", 1}, {"fire_encouragement", 5},
        {"fire_flammability", 20}};
  // Zero counts as left out, so a hardness of 0 can't be asked for; the same goes for blast
  // resistance.
  if (!fence.hardness) fence.hardness = *oak[_kyr_hardness];
  if (!fence.blast_resistance) fence.blast_resistance = *oak[_kyr_blast_resistance];
  // Connections and sounds are set whatever the caller passed.
  fence.connects_to = {"group:fence_wood"};
  fence.sounds = kyr_sounds::node_sound_wood_defaults();
  const FenceAndGate names = register_fence_and_fence_gate(fence);
  constexpr Name stick = "kyr_core:stick";
  // Four planks and two sticks make three fences; the gate turns the pattern round, with four
  // sticks and two planks for one.
  register_shaped(cat(names.fence, " 3"), {{p, stick, p}, {p, stick, p}});
  register_shaped(names.gate, {{stick, p, stick}, {stick, p, stick}});
  return names;
}

}  // namespace tarnwick::kyr_fences
