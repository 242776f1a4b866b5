// screwdriver.cpp: turns placed nodes.
#include "screwdriver/screwdriver.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::screwdriver {
namespace {

constexpr int walls[][6] = {{1, 0, 5, 4, 2, 3}, {3, 0, 5, 4, 2, 1}};  // by mode: what follows each direction

int next_wall(int wall, int mode) { return wall < 6 ? walls[mode - 1][wall] : 0; }

bool has_directions(ByteKind kind) { return kind == ByteKind::facing || kind == ByteKind::color_facing; }
bool has_walls(ByteKind kind) { return kind == ByteKind::wall_mounted || kind == ByteKind::color_wall_mounted; }

// Turns the node unless its definition refuses. False: refused.
bool turn(Pos pos, const Node& node, const ItemDef& def, Object user, int mode) {
  const auto* asked = def.fields[on_rotate];
  const bool turns = has_directions(def.byte_kind) || has_walls(def.byte_kind);
  if (!turns && (!asked || !*asked)) return false;
  const int byte = has_directions(def.byte_kind) ? facedir(pos, node, mode) : turns ? wallmounted(pos, node, mode) : int{node.byte};
  if (asked) {
    const std::optional<bool> answer = *asked ? (*asked)(pos, node, user, mode, byte) : false;
    if (answer) return *answer;
  } else if (def.can_dig && !def.can_dig(pos, user)) {
    return false;
  }
  if (byte == node.byte) return true;
  swap_node(pos, {node.name, byte});
  check_falling(pos);
  if (const auto* then = def.fields[after_rotate]) (*then)(pos);
  return true;
}

void load() {
  register_tool("screwdriver:screwdriver", ItemDef{
      .description = S("Screwdriver"),
      .groups = {{"tool", 1}},
      .inventory_image = "screwdriver.png",
      .wield_image = "screwdriver.png^[transformFX",
      .on_place = [](ItemStack& stack, Object user, const Pointed& pointed) { return handler(stack, user, pointed, ROTATE_AXIS); },
      .on_use = [](ItemStack& stack, Object user, const Pointed& pointed) { return handler(stack, user, pointed, ROTATE_FACE); },
  });
  register_shaped("screwdriver:screwdriver", {{"kyr_core:iron_ingot"}, {"kyr_core:stick"}});
  for (int i = 1; i <= 4; ++i) register_alias(cat("screwdriver:screwdriver", i), "screwdriver:screwdriver");
  kyr_wip::register_wip_item("screwdriver:screwdriver");
}

const Module module{"screwdriver", {.needs = {"kyr_wip"}}, load};

}  // namespace

std::optional<bool> disallow(Pos, const Node&, Object, int, int) { return false; }

std::optional<bool> rotate_simple(Pos, const Node&, Object, int mode, int) {
  if (mode != ROTATE_FACE) return false;
  return {};
}

std::optional<bool> rotate_3way(Pos pos, const Node& node, Object, int mode, int) {
  if (mode != ROTATE_FACE && mode != ROTATE_AXIS) return false;
  swap_node(pos, {node.name, node.byte == 6 ? 12 : mode == ROTATE_FACE || node.byte == 0 ? 6 : 0});
  return true;
}

int facedir(Pos, const Node& node, int mode) {
  const int turned = node.byte % 32, rest = node.byte - turned;
  if (turned >= 24) return rest;
  return rest + (mode == ROTATE_FACE ? turned - turned % 4 + (turned + 1) % 4 : (turned / 4 + 1) % 6 * 4);
}

int wallmounted(Pos pos, const Node& node, int mode) {
  const int rest = node.byte - node.byte % 8;
  int wall = next_wall(node.byte % 8, mode);
  for (int i = 0; i < 5 && group(node, "attached_node"); ++i) {
    const ItemDef* support = find_item(node_name(pos + node_at(wall_direction(wall))));
    if (!support || support->walkable) break;
    wall = next_wall(wall, mode);
  }
  return rest + wall;
}

Answer handler(ItemStack& stack, Object user, const Pointed& pointed, int mode, int uses) {
  if (pointed.kind != Pointed::node) return {};
  const Pos pos = pointed.under;
  if (is_protected(pos, user.name())) {
    record_violation(pos, user.name());
    return {};
  }
  const Node node = get_node(pos);
  const ItemDef* def = find_item(node.name);
  if (def && turn(pos, node, *def, user, mode) && !is_creative(user.name())) stack.add_wear(65535 / (uses - 1));
  return stack;
}

}  // namespace tarnwick::screwdriver
