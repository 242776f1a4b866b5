// fences.cpp: fences join what stands beside them. Gates open by hand and by signals.
#include "corvels/corvels.h"
#include "doc/doc.h"
#include "kyr_fences/kyr_fences.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_fences {
namespace {

// Builds the nodes for fences and gates from a Fence that the caller fills in. A fence is one node
// whose boxes depend on its neighbours, while a gate is two nodes, closed and open, that toggle
// swaps for each other. Clicks and signals both end in toggle, which reads the state from the
// metadata, replaces the node and then writes the new state.
constexpr double s = 1.0 / 16;  // a sixteenth of a node
// Half widths: a post is 4 sixteenths thick and a rail 2.
constexpr double post = 2 * s, rail = 1 * s;

// Towards -z, -x, +z and +x: what reaches from the post to the edge of the node, so far to both sides of the middle.
Box arm(int side, double half_width, double low, double high) {
  // side must be 0 to 3, in the order given above. For a rail, side 0 covers x from -0.0625 to
  // 0.0625 and z from -0.5 to -0.125, where the post begins.
  const double w = half_width;
  const Box arms[] = {{-w, low, -0.5, w, high, -post}, {-0.5, low, -w, -post, high, w}, {-w, low, post, w, high, 0.5},
      {post, low, -w, 0.5, high, w}};
  return arms[side];
}

Boxes fence_shape() {
  Boxes boxes(Boxes::connected, {{-post, -0.5, -post, post, 0.5, post}});
  // Places 2 to 5 take the four horizontal sides, and 0 and 1 stay untouched. Each side gets two
  // rails, from 0.25 to 0.4375 and from -0.125 to 0.0625 in height.
  for (int i = 0; i < 4; ++i) boxes.sides[i + 2] = {arm(i, rail, 4 * s, 7 * s), arm(i, rail, -2 * s, 1 * s)};
  return boxes;
}
Boxes fence_barrier() {
  // Ends at 1.01, about half a node above the node's own top, which makes a wall 1.51 high and
  // stops a simple jump. The arms below are as thick as the post and start at the bottom, so the
  // gaps between the rails are closed too.
  Boxes boxes(Boxes::connected, {{-post, -0.5, -post, post, 1.01, post}});
  for (int i = 0; i < 4; ++i) boxes.sides[i + 2] = {arm(i, post, -0.5, 1.01)};
  return boxes;
}

// Shared by both shapes, so the posts stay put while the wings move.
constexpr Box end_posts[] = {{-0.5, -3 * s, -s, -6 * s, 0.5, s}, {6 * s, -3 * s, -s, 0.5, 0.5, s}};
Boxes closed_shape() {
  return {end_posts[0], end_posts[1], {-2 * s, -2 * s, -s, 0, 7 * s, s}, {0, -2 * s, -s, 2 * s, 7 * s, s},
      {-0.5, 4 * s, -s, -2 * s, 7 * s, s}, {-0.5, -2 * s, -s, -2 * s, s, s}, {2 * s, 4 * s, -s, 0.5, 7 * s, s},
      {2 * s, -2 * s, -s, 0.5, s, s}};
}
// The wings lie along the two ends towards +z, which leaves the middle free between x -0.375 and
// 0.375.
Boxes open_shape() {
  return {end_posts[0], end_posts[1], {-0.5, 4 * s, s, -6 * s, 7 * s, 6 * s}, {-0.5, -2 * s, s, -6 * s, s, 6 * s},
      {6 * s, 4 * s, s, 0.5, 7 * s, 0.5}, {6 * s, -2 * s, s, 0.5, s, 0.5}, {-0.5, -2 * s, 6 * s, -6 * s, 7 * s, 0.5},
      {6 * s, s, 6 * s, 0.5, 4 * s, 0.5}};
}

Text item_image(const char* mask, Text texture) {
  // The mask is laid over the texture, and makealpha then turns the colour 255,126,126
  // transparent.
  return cat("kyr_fences_", mask, "_mask.png^", texture, "^kyr_fences_", mask, "_mask.png^[makealpha:255,126,126");
}

// The metadata says whether it is open, not the node.
void toggle(Pos pos, const Node& node, const Gate& gate, const Sound& opening, const Sound& closing) {
  // Must be read before set_node replaces the node. A value other than 1 counts as closed, so the
  // gate opens.
  const bool closes = meta(pos).whole("state") == 1;
  play_sound(closes ? closing : opening, {.pos = Vec(pos), .distance = 10}, true);
  // Keeps the byte, so the gate faces the same way afterwards.
  set_node(pos, {closes ? gate.closed : gate.open, node.byte, node.light});
  // Written after set_node, so that the value belongs to the new node: 0 for closed, 1 for open.
  meta(pos).set("state", closes ? 0 : 1);
  check_falling_around(pos);
}

}  // namespace

Name register_fence(const Fence& fence) {
  // Throws before anything is registered.
  if (!fence.groups.size()) throw std::logic_error(cat("the fence ", fence.id, " needs groups"));
  const Name name = cat(loading_module(), ":", fence.id);
  // Starts from a copy of the caller's list. Fences of another kind are joined only if that list
  // covers them, since the fence adds just itself, solid nodes and gates.
  List<Name> connects_to = fence.connects_to;
  for (const Name other : {Name("group:solid"), Name("group:fence_gate"), name}) connects_to.add(other);
  ItemDef def{
      .description = fence.fence_name,
      .groups = fence.groups,
      .inventory_image = item_image("fence", fence.texture),
      .wield_image = item_image("fence", fence.texture),
      .stack_max = 64,
      .sounds = fence.sounds,
      .draw = Draw::boxes,
      .tiles = {fence.texture},
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .node_box = fence_shape(),
      .collision_box = fence_barrier(),
      .connects_to = connects_to,
      .connect_sides = {"front", "back", "left", "right"},
      .fields = {_kyr_hardness(fence.hardness), _kyr_blast_resistance(fence.blast_resistance),
          _doc_items_longdesc(S("Fences are structures which block the way. Fences will connect to each other and "
                                "solid blocks. They cannot be jumped over with a simple jump."))},
  };
  // Set after the caller's groups were copied, so these values win.
  def.groups.set("fence", 1);
  def.groups.set("deco_block", 1);
  register_node(name, def);
  return name;
}

Gate register_fence_gate(const Fence& fence) {
  if (!fence.groups.size()) throw std::logic_error(cat("the fence gate ", fence.id, " needs groups"));
  // An id of "fence" gives fence_gate and fence_gate_open behind the module's name.
  const std::string name = cat(loading_module(), ":", fence.id, "_gate");
  const Gate gate{name, name + "_open"};
  const Text texture = fence.texture_fence_gate.empty() ? fence.texture : fence.texture_fence_gate;
  const Name creak = fence.sound_open.empty() ? Name("doors_fencegate_open") : fence.sound_open;
  const Name bang = fence.sound_close.empty() ? Name("doors_fencegate_close") : fence.sound_close;
  const Sound opening{creak, double{fence.sound_gain_open}}, closing{bang, double{fence.sound_gain_close}};
  // Captures copies, because the nodes go on calling it after this function has returned.
  const auto toggles = [gate, opening, closing](Pos pos, const Node& node) {
    toggle(pos, node, gate, opening, closing);
  };
  // The closed gate reacts to a signal going on and the open one to a signal going off, so
  // switching on can only open and switching off can only close.
  const auto obeys = [&](bool closed) {
    corvel::Effector effector{};
    if (closed) effector.action_on = toggles;
    else effector.action_off = toggles;
    return corvel::corvels({.effector = effector});
  };
  // Holds what both gates share. The open one is copied from it before the closed one's
  // description, pictures and help texts are added.
  ItemDef def{
      .groups = fence.groups,
      .sounds = fence.sounds,
      .draw = Draw::boxes,
      .tiles = {texture},
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .selection_box = {{-0.5, -3 * s, -s, 0.5, 0.5, s}},
      .on_rightclick = toggles,
      .fields = {_kyr_hardness(fence.hardness), _kyr_blast_resistance(fence.blast_resistance),
          on_rotate(screwdriver::rotate_simple)},
  };
  for (const Name group : {Name("fence_gate"), Name("deco_block"), Name("corvel_ignore_opaque_dig")})
    def.groups.set(group, 1);

  ItemDef open = def;
  open.short_description = S("@1 (open)", fence.fence_gate_name);
  open.groups.set("corvel_effector_on", 1);
  open.walkable = false;
  open.node_box = open_shape();
  // Digging an open gate gives the closed one, which is the form with an item picture.
  open.drop = gate.closed;
  open.fields.add(obeys(false));
  register_node(gate.open, open);

  def.description = fence.fence_gate_name;
  def.inventory_image = def.wield_image = item_image("fence_gate", texture);
  def.stack_max = 64;
  def.node_box = closed_shape();
  // Reaches half a node above the top, much like the fence's barrier, and is twice as thick as the
  // visible gate.
  def.collision_box = {{-0.5, -3 * s, -2 * s, 0.5, 1, 2 * s}};
  // Gives a newly placed gate the state that toggle reads as closed.
  def.on_construct = [](Pos pos) { meta(pos).set("state", 0); };
  def.fields.add(obeys(true));
  def.fields.add(_tt_help(S("Openable by players and redstone power")));
  def.fields.add(_doc_items_longdesc(
      S("Fence gates can be opened or closed and can't be jumped over. Fences will connect nicely to fence gates.")));
  def.fields.add(_doc_items_usagehelp(S("Right-click the fence gate to open or close it.")));
  register_node(gate.closed, def);
  doc::add_entry_alias("nodes", gate.closed, "nodes", gate.open);
  return gate;
}

FenceAndGate register_fence_and_fence_gate(const Fence& fence) {
  // Both calls get the same Fence, so an empty group list throws here and no gate is registered.
  const Name name = register_fence(fence);
  const Gate gate = register_fence_gate(fence);
  return {name, gate.closed, gate.open};
}

}  // namespace tarnwick::kyr_fences
