// screwdriver.cpp: turns placed nodes.
#include "screwdriver/screwdriver.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::screwdriver {
namespace {

// Mode ROTATE_FACE swaps 0 and 1 and leads the others round as 2, 5, 3, 4, 2. ROTATE_AXIS runs
// through all six: 0, 3, 4, 2, 5, 1, 0.
constexpr int walls[][6] = {{1, 0, 5, 4, 2, 3}, {3, 0, 5, 4, 2, 1}};  // by mode: what follows each direction

// The mode has to be 1 or 2, as it picks the row. The values 6 and 7 fit into the three bits but
// name no wall, and go to 0.
int next_wall(int wall, int mode) { return wall < 6 ? walls[mode - 1][wall] : 0; }

// The low five bits hold axis * 4 + quarter, from 0 to 23; what lies above them is kept. So 35
// turns in place to 32, its quarter going from 3 to 0, while the next axis starts at quarter 0 and
// makes it 36.
int turn_facing(Pos, const Node& node, int mode) {
  const int turned = node.byte % 32, rest = node.byte - turned, axis = turned / 4, quarter = turned % 4;
  if (turned >= 24) return rest;
  if (mode == ROTATE_FACE) return rest + axis * 4 + (quarter + 1) % 4;
  return rest + (axis + 1) % 6 * 4;
}

int turn_mounted(Pos pos, const Node& node, int mode) {
  const int rest = node.byte - node.byte % 8;
  int wall = next_wall(node.byte % 8, mode);
  // With ROTATE_AXIS the first step and these five go once round the six walls, so a node that
  // finds no support ends on the wall it started from. A neighbour without a definition counts as
  // support.
  for (int i = 0; i < 5 && group(node, "attached_node"); ++i) {
    const ItemDef* support = find_item(node_name(pos + node_at(wall_direction(wall))));
    if (!support || support->walkable) break;
    wall = next_wall(wall, mode);
  }
  return rest + wall;
}

Rotation rotation_of(ByteKind kind) {
  switch (kind) {
    case ByteKind::facing: return rotate.facedir;
    case ByteKind::color_facing: return rotate.colorfacedir;
    case ByteKind::wall_mounted: return rotate.wallmounted;
    case ByteKind::color_wall_mounted: return rotate.colorwallmounted;
    default: return nullptr;
  }
}

// Turns the node unless its definition refuses. False: refused.
bool turn(Pos pos, const Node& node, const ItemDef& def, Object user, int mode) {
  const auto* handler = def.fields[on_rotate];
  const Rotation rotation = rotation_of(def.byte_kind);
  // A handler that is present but empty is a refusal, unlike a missing one, which leaves the
  // choice to the kind of byte.
  if (handler && !*handler) return false;
  if (!handler && !rotation) return false;
  const int byte = rotation ? rotation(pos, node, mode) : int{node.byte};
  if (handler) {
    // An answer ends the matter, and a handler that says true has done its own writing. Without an
    // answer the computed byte is written below, and can_dig is not asked.
    if (const std::optional<bool> answer = (*handler)(pos, node, user, mode, byte)) return *answer;
  } else if (def.can_dig && !def.can_dig(pos, user)) {
    return false;
  }
  // Nothing to write still counts as turned, so the tool wears.
  if (byte == node.byte) return true;
  swap_node(pos, {node.name, byte});
  check_falling(pos);
  if (const auto* then = def.fields[after_rotate]) (*then)(pos);
  return true;
}

void load() {
  register_tool("screwdriver:screwdriver",
      ItemDef{
          .description = S("Screwdriver"),
          .groups = {{"tool", 1}},
          .inventory_image = "screwdriver.png",
          .wield_image = "screwdriver.png^[transformFX",
          .on_place = [](ItemStack& stack, Object user,
                          const Pointed& pointed) { return handler(stack, user, pointed, ROTATE_AXIS); },
          .on_use = [](ItemStack& stack, Object user,
                        const Pointed& pointed) { return handler(stack, user, pointed, ROTATE_FACE); },
      });
  register_shaped("screwdriver:screwdriver", {{"kyr_core:iron_ingot"}, {"kyr_core:stick"}});
  for (int i = 1; i <= 4; ++i) register_alias(cat("screwdriver:screwdriver", i), "screwdriver:screwdriver");
  kyr_wip::register_wip_item("screwdriver:screwdriver");
}

const Module module{"screwdriver", {.needs = {"kyr_wip"}}, load};

}  // namespace

std::optional<bool> disallow(Pos, const Node&, Object, int, int) { return false; }

// No answer lets turn write the byte it computed.
std::optional<bool> rotate_simple(Pos, const Node&, Object, int mode, int) {
  if (mode != ROTATE_FACE) return false;
  return {};
}

// Upright, along z, along x. In place it only changes between the two that lie.
std::optional<bool> rotate_3way(Pos pos, const Node& node, Object, int mode, int) {
  constexpr int upright = 0, along_z = 6, along_x = 12;
  if (mode != ROTATE_FACE && mode != ROTATE_AXIS) return false;
  // ROTATE_AXIS goes 0, 6, 12, 0; ROTATE_FACE goes 0, 6, 12, 6. The node is written here, so the
  // byte that turn proposes goes unused.
  int next = upright;
  if (node.byte == along_z) next = along_x;
  else if (node.byte == upright || mode == ROTATE_FACE) next = along_z;
  swap_node(pos, {node.name, next});
  return true;
}

constinit const Rotations rotate{
    .facedir = turn_facing,
    .colorfacedir = turn_facing,
    .wallmounted = turn_mounted,
    .colorwallmounted = turn_mounted,
};

Answer handler(ItemStack& stack, Object user, const Pointed& pointed, int mode, int uses) {
  if (pointed.kind != Pointed::node) return {};
  const Pos pos = pointed.under;
  if (is_protected(pos, user.name())) {
    record_violation(pos, user.name());
    return {};
  }
  const Node node = get_node(pos);
  const ItemDef* def = find_item(node.name);
  // The wear comes only after a successful turn. With 200 uses it is 65535 / 199 = 329 each time;
  // uses must not be 1.
  if (def && turn(pos, node, *def, user, mode) && !is_creative(user.name())) stack.add_wear(65535 / (uses - 1));
  return stack;
}

}  // namespace tarnwick::screwdriver
