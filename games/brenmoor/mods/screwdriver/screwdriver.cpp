// screwdriver.cpp: turns placed nodes.
#include "screwdriver/screwdriver.h"

namespace brenmoor::screwdriver {
namespace {

// Twenty-four ways to stand: four quarter turns about each of six directions of the top.
std::optional<int> turn_facing(Pos, const Node& node, int mode) {
  // The low five bits hold the direction times four plus the quarter turn; the rest is kept. About
  // the face, 23 becomes 20, as only the quarter turn wraps. Onto the next axis, 5 becomes 8 and
  // 22 becomes 0, and the quarter turn starts again at 0.
  const int turned = node.byte % 32, rest = node.byte - turned;
  // Values 24 to 31 stand for no direction and go back to 0 in either mode.
  if (turned >= 24) return rest;
  return rest + (mode == ROTATE_FACE ? turned - turned % 4 + (turned + 1) % 4 : (turned / 4 + 1) % 6 * 4);
}

// Keeps all but the low two bits: 43 becomes 43 - 3 + 0 = 40. The other axis is refused by
// returning nothing.
std::optional<int> turn_upright(Pos, const Node& node, int mode) {
  if (mode != ROTATE_FACE) return {};
  const int turned = node.byte % 4;
  return node.byte - turned + (turned + 1) % 4;
}

// What follows each direction of the support, by mode.
constexpr int walls[][6] = {{1, 0, 5, 4, 2, 3}, {3, 0, 5, 4, 2, 1}};
// By face, 0 and 1 swap while 2, 5, 3, 4 form a ring; by axis, 0, 3, 4, 2, 5, 1 form one ring of
// six. The values 6 and 7 fit no column and give 0.
int next_wall(int wall, int mode) { return wall < 6 ? walls[mode == ROTATE_AXIS][wall] : 0; }

// Attached nodes skip directions without support.
std::optional<int> turn_mounted(Pos pos, const Node& node, int mode) {
  const int rest = node.byte - node.byte % 8;
  int wall = next_wall(node.byte % 8, mode);
  // By axis, the step above and five more go round the whole ring, so a node with direction 0 to 5
  // and no support anywhere ends where it began. An unknown node counts as support.
  for (int i = 0; i < 5 && group(node, "attached_node"); ++i) {
    const ItemDef* support = find_item(node_name(pos + node_at(wall_direction(wall))));
    if (!support || support->walkable) break;
    wall = next_wall(wall, mode);
  }
  return rest + wall;
}

struct State {
  std::map<ByteKind, Rotation> rotate{
      {ByteKind::facing, turn_facing},
      {ByteKind::color_facing, turn_facing},
      {ByteKind::four_direction, turn_upright},
      {ByteKind::color_four_direction, turn_upright},
      {ByteKind::wall_mounted, turn_mounted},
      {ByteKind::color_wall_mounted, turn_mounted},
  };
};
PerGame<State> state;

// False: refused.
bool turn(Pos pos, const Node& node, const ItemDef& def, Object user, int mode) {
  // Three cases: no field leaves the decision to `can_dig`, an empty handler refuses, and a real
  // handler decides without `can_dig` being asked.
  const RotateHandler* asked = def.fields[on_rotate];
  const bool has_handler = asked && *asked;
  const auto rotation = state->rotate.find(def.byte_kind);
  const bool turns = rotation != state->rotate.end();
  if (!turns && !has_handler) return false;
  // A kind without a rotation hands its present byte to the handler.
  const std::optional<int> byte = turns ? rotation->second(pos, node, mode) : int{node.byte};
  if (!byte) return false;
  if (has_handler) {
    // An answer ends the matter, true meaning that the handler did the work itself. No answer lets
    // the turn below go ahead.
    if (const std::optional<bool> answer = (*asked)(pos, node, user, mode, *byte)) return *answer;
  } else if (asked || (def.can_dig && !def.can_dig(pos, user))) {
    return false;
  }
  // An unchanged byte leaves the node alone but still counts as a turn, so the tool wears.
  if (*byte != node.byte) {
    swap_node(pos, {node.name, *byte, node.light});
    check_falling(pos);
  }
  return true;
}

void load() {
  const auto turns = [](int mode) {
    return [mode](ItemStack& stack, Object user, const Pointed& pointed) -> Answer {
      // The handler's own answer is dropped, since the stack it may have worn is returned in
      // either case.
      handler(stack, user, pointed, mode);
      return stack;
    };
  };
  register_tool("screwdriver:screwdriver",
      ItemDef{
          .description = cat(S("Screwdriver"), "\n", S("(left-click rotates face, right-click rotates axis)")),
          .groups = {{"tool", 1}},
          .inventory_image = "screwdriver.png",
          .on_place = turns(ROTATE_AXIS),
          .on_use = turns(ROTATE_FACE),
      });
  register_shaped("screwdriver:screwdriver", {{"default:steel_ingot"}, {"group:stick"}});
  for (int i = 1; i <= 4; ++i) register_alias(cat("screwdriver:screwdriver", i), "screwdriver:screwdriver");
}

const Module module{"screwdriver", {}, load};

}  // namespace

std::map<ByteKind, Rotation>& rotate() { return state->rotate; }

std::optional<bool> disallow(Pos, const Node&, Object, int, int) { return false; }

// Returning nothing for the face lets the usual turn go on, and as a handler is present, `can_dig`
// has no say.
std::optional<bool> rotate_simple(Pos, const Node&, Object, int mode, int) {
  if (mode != ROTATE_FACE) return false;
  return {};
}

Answer handler(ItemStack& stack, Object user, const Pointed& pointed, int mode, int uses) {
  if (pointed.kind != Pointed::node) return {};
  const Pos pos = pointed.under;
  const std::string& player = user.name();
  if (is_protected(pos, player)) {
    record_violation(pos, player);
    return {};
  }
  const Node node = get_node(pos);
  const ItemDef* def = find_item(node.name);
  // Wear follows only a turn that wasn't refused, and creative players pay none.
  if (def && turn(pos, node, *def, user, mode) && !is_creative(player)) stack.wear_by_uses(uses);
  return stack;
}

}  // namespace brenmoor::screwdriver
