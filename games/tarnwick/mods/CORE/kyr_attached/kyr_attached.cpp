// kyr_attached.cpp: more ways for a node to hang on its neighbour. Levers and cocoa pods need something solid behind
// them, carpets and item frames anything at all.
#include "kyr_autogroup/kyr_autogroup.h"

namespace tarnwick::kyr_attached {
namespace {

// Air and flames. What isn't loaded holds: nothing falls at the edge of the known world.
bool holds_nothing(Pos pos) {
  const auto node = find_node(pos);
  const ItemDef* def = node ? find_item(node->name) : nullptr;
  return def && (def->draw == Draw::airlike || def->draw == Draw::firelike) && node->name != "ignore";
}

// Its wings have swung away from the place where a frame hung.
bool is_open_gate(Pos pos) {
  const auto node = find_node(pos);
  return node && group(*node, "fence_gate") && !item_def(node->name).walkable;
}

bool has_lost_hold(Pos pos, const Node& node) {
  const Vec front = facing_direction(node.byte);
  const Pos faced = pos + node_at(front);
  const bool faces = front != Vec{0, 0, 0};
  if (group(node, "attached_node_facedir") && faces)
    if (const auto support = find_node(faced); support && support->name != "ignore" && !group(*support, "solid"))
      return true;
  if (group(node, "supported_node") && holds_nothing(pos.below())) return true;
  return group(node, "supported_node_facedir") && faces && (holds_nothing(faced) || is_open_gate(faced));
}

void load() {
  check_falling.wrap([](auto previous, Pos pos) {
    if (previous(pos)) return true;
    const Node node = get_node(pos);
    if (!has_lost_hold(pos, node)) return false;
    drop_attached(pos, node);
    return true;
  });
}

const Module module{"kyr_attached", {}, load};

}  // namespace
}  // namespace tarnwick::kyr_attached
