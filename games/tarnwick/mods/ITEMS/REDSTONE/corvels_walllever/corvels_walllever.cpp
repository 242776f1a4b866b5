// corvels_walllever.cpp: the lever stays as it was left, and powers the block that it is fixed to strongly.
#include <numbers>
#include "corvels/devices.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::corvel {
namespace {

constexpr Name lever_off = "corvels_walllever:wall_lever_off", lever_on = "corvels_walllever:wall_lever_on";

// On floors and ceilings the handle can lie along z or along x.
struct Turn {
  int along_z, along_x;
};
constexpr Turn on_floor{10, 13}, on_ceiling{8, 15};

// The node is the one from before the click. Its byte, which the flip doesn't change, tells which
// block the lever is fixed to and so where its power goes.
void flip(Pos pos, const Node& node) {
  const bool goes_on = node.name == lever_off;
  // The new form has to be in place before the signal is sent.
  swap_node(pos, {goes_on ? lever_on : lever_off});
  if (goes_on) receptor_on(pos, rules::buttonlike_get(node));
  else receptor_off(pos, rules::buttonlike_get(node));
  play_sound({.name = "corvels_button_push", .pitch = goes_on ? 1 : 0.9}, {.pos = Vec(pos), .distance = 16}, true);
}

// Whether the look lies nearer to the x axis than to the z axis. Yaw 0 is along z.
bool looks_along_x(Object placer) {
  constexpr double eighth = std::numbers::pi / 4 + 1e-9;  // at exactly an eighth of a turn it is z
  // The remainder lies between minus and plus a quarter turn, so opposite looks count alike: 180
  // degrees gives 0 and means z, -90 stays a quarter turn and means x. 40 degrees is below the
  // limit of 45, 50 above it.
  return std::abs(std::remainder(placer.yaw(), std::numbers::pi)) > eighth;
}

// The support is given as a step from the lever to its block. Without a y part it is a wall, and
// the direction alone settles the byte.
int facing_at(Pos support, Object placer) {
  if (!support.y) return direction_facing(support);
  // A block below the lever means floor, one above it ceiling.
  const Turn& turn = support.y < 0 ? on_floor : on_ceiling;
  return looks_along_x(placer) ? turn.along_x : turn.along_z;
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  return place_at_block(stack, placer, pointed, facing_at(pointed.under - pointed.above, placer));
}

// Swaps the two positions of a lever on floor or ceiling, such as 10 for 13. A lever on a wall has
// no other position there and refuses, as do the other modes of the screwdriver.
std::optional<bool> rotate(Pos pos, const Node& node, Object, int mode) {
  if (mode != screwdriver::ROTATE_FACE) return false;
  for (const auto& [along_z, along_x] : {on_floor, on_ceiling})
    if (node.byte == along_z || node.byte == along_x)
      return swap_node(pos, {node.name, node.byte == along_z ? along_x : along_z});
  return false;
}

void load() {
  // What both forms share. Both drop the lever that is off, and a click flips either.
  const ItemDef common{
      .groups = {{"handy", 1}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}, {"dig_by_piston", 1},
          {"attached_node_facedir", 1}, {"switch", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .placement_prediction = Text(""),
      .draw = Draw::mesh,
      .tiles = {"vossel_wall_lever_lever_light_on.png"},
      .alpha = Alpha::opaque,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .ground_content = false,
      .selection_box = {sixteenths(-3, -4, 2, 3, 4, 8)},
      .drop = lever_off,
      .on_rightclick = flip,
      .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), on_rotate(rotate)},
  };
  ItemDef lever = common;
  lever.description = S("Lever");
  lever.inventory_image = lever.wield_image = "vossel_wall_lever.png";
  lever.mesh = "vossel_wall_lever_off.obj";
  // Only this form is placed from the hand; the other one comes about by flipping.
  lever.on_place = place;
  lever.fields.add(corvels({.receptor = Receptor{off, rules::buttonlike_get}}));
  lever.fields.add(_tt_help(S("Provides redstone power while it's turned on")));
  lever.fields.add(_doc_items_longdesc(S(
      "A lever is a redstone component that can be flipped on and off. While it is "
      "on, it powers the blocks next to it.")));
  lever.fields.add(_doc_items_usagehelp(S("Use the lever to flip it on or off.")));
  engine::register_node(lever_off, lever);

  ItemDef flipped = common;
  flipped.groups.set("not_in_creative_inventory", 1);
  flipped.mesh = "vossel_wall_lever_on.obj";
  // Its receptor starts out as on, with the same rules, so that flipping back reaches the same
  // nodes.
  flipped.fields.add(corvels({.receptor = Receptor{on, rules::buttonlike_get}}));
  engine::register_node(lever_on, flipped);

  register_shaped(lever_off, {{"kyr_core:stick"}, {"kyr_core:cobble"}});
  doc::add_entry_alias("nodes", lever_off, "nodes", lever_on);
}

const Module module{"corvels_walllever", {.needs = {"corvels", "kyr_sounds", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
