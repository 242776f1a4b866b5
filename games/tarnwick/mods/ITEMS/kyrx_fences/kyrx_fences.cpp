// kyrx_fences.cpp: the red nether brick fence, and gates for fences of nether bricks.
#include "kyr_fences/kyr_fences.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyrx_fences {
namespace {

void load() {
  constexpr Name block = "kyr_nether:nether_brick", red = "kyr_nether:red_nether_brick",
                 brick = "kyr_nether:netherbrick", wart = "kyr_nether:nether_wart_item";
  // One description serves both registrations below, which is why it is not const. Hardness and
  // blast resistance are read from the red brick itself, so that block has to be registered
  // already and must have both fields.
  kyr_fences::Fence fence{
      .id = "red_nether_brick_fence",
      .fence_name = S("Red Nether Brick Fence"),
      .fence_gate_name = S("Red Nether Brick Fence Gate"),
      .texture = "kyr_fences_fence_red_nether_brick.png",
      .texture_fence_gate = "kyr_fences_fence_gate_red_nether_brick.png",
      .groups = {{"pickaxey", 1}, {"deco_block", 1}, {"fence_nether_brick", 1}},
      .hardness = *item_def(red).fields[_kyr_hardness],
      .blast_resistance = *item_def(red).fields[_kyr_blast_resistance],
      .connects_to = {"group:fence_nether_brick"},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .sound_open = "kyr_fences_nether_brick_fence_gate_open",
      .sound_close = "kyr_fences_nether_brick_fence_gate_close",
      .sound_gain_open = 1.0,
      .sound_gain_close = 1.0,
  };
  kyr_fences::register_fence_and_fence_gate(fence);
  // From here the same description is for the gate of ordinary nether bricks. Id, gate name, gate
  // texture and strength are replaced; groups, sounds and connections carry over from the red one.
  // A new field that differs between the two has to be set here as well.
  fence.id = "nether_brick_fence";
  fence.fence_gate_name = S("Nether Brick Fence Gate");
  fence.texture_fence_gate = "kyr_fences_fence_gate_nether_brick.png";
  fence.hardness = *item_def(block).fields[_kyr_hardness];
  fence.blast_resistance = *item_def(block).fields[_kyr_blast_resistance];
  // Only a gate this time; no nether brick fence is registered here.
  kyr_fences::register_fence_gate(fence);

  register_shaped("kyrx_fences:red_nether_brick_fence 6", {{red, brick, red}, {red, brick, red}});
  // This recipe and the next are mirror images, so the warts may lie in either pair of opposite
  // corners.
  register_shaped("kyrx_fences:red_nether_brick_fence_gate", {{wart, red, brick}, {brick, red, wart}});
  register_shaped("kyrx_fences:red_nether_brick_fence_gate", {{brick, red, wart}, {wart, red, brick}});
  // Four brick items and two blocks make two gates, while the red recipes above give one.
  register_shaped("kyrx_fences:nether_brick_fence_gate 2", {{brick, block, brick}, {brick, block, brick}});

  // Lets the same ids under kyr_supplemental lead to the nodes here. An open gate is a node of its
  // own and needs its own alias.
  for (const char* id : {"red_nether_brick_fence", "nether_brick_fence_gate", "nether_brick_fence_gate_open",
           "red_nether_brick_fence_gate", "red_nether_brick_fence_gate_open"})
    register_alias(cat("kyr_supplemental:", id), cat("kyrx_fences:", id));
}

// kyr_nether comes first because load reads the definitions of its blocks.
const Module module{"kyrx_fences", {.needs = {"kyr_fences", "kyr_nether", "kyr_sounds"}}, load};

}  // namespace
}  // namespace tarnwick::kyrx_fences
