// fencegates.cpp: gates between fences, which everybody may swing.
#include "doors/parts.h"

namespace brenmoor::doors {
namespace {

// Each node names the one it turns into and the sound for that, so swing works both ways without
// asking for the state.
constexpr Field<Name> _gate{"_gate"}, _gate_sound{"_gate_sound"};

void swing(Pos pos, const Node& node) {
  const ItemDef& def = item_def(node);
  // The byte stays the same, so the gate keeps its line with the fence.
  swap_node(pos, {*def.fields[_gate], node.byte});
  play_sound({*def.fields[_gate_sound], 0.15}, {.pos = Vec(pos), .distance = 8}, true);
}

}  // namespace

void register_fencegate(Name name, const FencegateDef& gate) {
  const Name closed = cat(name, "_closed"), open = cat(name, "_open");
  // With tall fences the gate blocks up to 0.5 + 0.375 = 0.875, beyond the top of its own node.
  const double top = 0.5 + (settings().flag("enable_fence_tall", false) ? 3.0 / 8 : 0);
  ItemDef def{
      .description = gate.description,
      .groups = gate.groups,
      .sounds = or_wooden(gate.sounds),
      .draw = Draw::mesh,
      .tiles = {gate.texture},
      .mesh = "doors_fencegate_closed.obj",
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .selection_box = {{-0.5, -0.5, -0.25, 0.5, 0.5, 0.25}},
      .collision_box = {{-0.5, -0.5, -0.125, 0.5, top, 0.125}},
      .connect_sides = {"left", "right"},
      .drop = closed,
      .on_rightclick = swing,
      .fields = {_gate(open), _gate_sound("doors_fencegate_open")},
  };
  def.groups.set("fence", 1);
  register_node(cat(":", closed), def);

  // From here on the same definition is altered for the open node, so the closed one has to be
  // registered before. The drop still names the closed one.
  def.groups.set("not_in_creative_inventory", 1);
  def.mesh = "doors_fencegate_open.obj";
  // A post and the leaf swung aside, both within an eighth at one side, so the way is free.
  def.collision_box = {{-0.5, -0.5, -0.125, -0.375, top, 0.125}, {-0.5, -0.375, -0.5, -0.375, 0.375, 0}};
  def.fields = {_gate(closed), _gate_sound("doors_fencegate_close")};
  register_node(cat(":", open), def);

  const Name stick = "group:stick", m = gate.material;
  register_shaped(closed, {{stick, m, stick}, {stick, m, stick}});
}

}  // namespace brenmoor::doors
