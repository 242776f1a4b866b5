// devices.cpp: where devices can hang, and what those on the floor have in common.
#include "corvels/devices.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::corvel {
namespace {

// Decides whether a device may be placed at the block a player points at, and builds the
// definition shared by devices that lie flat on the floor. Placing lets the block's own right
// click answer first, then asks for a solid, opaque block with a regular node box, and puts the
// node down only after that.
bool carries_devices(const ItemDef* block) {
  return block && block->groups["solid"] && block->groups["opaque"] && block->node_box.kind == Boxes::regular;
}

}  // namespace

Answer place_at_block(ItemStack& stack, Object placer, const Pointed& pointed, Byte byte) {
  if (pointed.kind != Pointed::node) return stack;
  const ItemDef* block = find_item(node_name(pointed.under));
  if (!block) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // Grass and the like give way to it, so what lies behind has to carry it.
  if (block->buildable_to) block = find_item(node_name(pointed.under * 2 - pointed.above));
  // With under at z 5 and above at z 4, 2 * 5 - 4 gives z 6, the node behind the grass.
  if (!carries_devices(block)) return stack;
  const Placed placed = place_node(stack, placer, pointed, byte);
  const Sound& sound = stack.def().sounds.place;
  if (placed.pos && !sound.name.empty()) play_sound({sound.name, 1.0}, {.pos = Vec(pointed.above)}, true);
  return placed.stack;
}

ItemDef flat_device(std::initializer_list<Box> on_top) {
  constexpr Box slab = sixteenths(-8, -8, -8, 8, -6, 8);
  ItemDef def{
      .groups = {{"dig_immediate", 3}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}, {"dig_by_piston", 1},
          {"attached_node", 1}, {"switch", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .draw = Draw::boxes,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .ground_content = false,
      .node_box = {slab},
      .selection_box = {slab},
      .collision_box = {slab},
      .fields = {on_rotate({})},
  };
  // The extra boxes are only drawn; selection and collision keep to the slab, from -0.5 to -0.375.
  for (const Box& box : on_top) def.node_box.fixed.add(box);
  return def;
}

}  // namespace tarnwick::corvel
