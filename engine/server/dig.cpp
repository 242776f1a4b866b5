// Digging nodes: what they leave, what it costs the tool, and who hears of it.
#include <algorithm>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/client/effects.h"
#include "engine/server/play.h"
#include "engine/server/server.h"

namespace engine {
namespace {

// What the dig costs the tool. Tools with a rule of their own decide for themselves.
void wear_tool(Pos pos, const Node& node, Object digger, Handler<void(ItemStack&)> worn) {
  // Works on a copy, which is written back at the end. An empty hand has nothing to wear, and then
  // worn isn't called either.
  ItemStack tool = digger.wielded();
  if (tool.empty()) return;
  // Taken before the wear, since a tool that breaks leaves an empty stack, and the sound of
  // breaking is still needed from its definition.
  const ItemDef& def = tool.def();
  const DigParams params = dig_params(item_def(node).groups, tool.tool_caps(), tool.wear);
  // Replaces the usual wear entirely, the exception for creative players included. Without an
  // answer the tool stays as it was.
  if (def.after_use) {
    guarded("after_use of", def.name, [&] {
      if (const Answer answer = def.after_use(tool, digger, node, params)) tool = *answer;
    });
  } else if (def.kind == ItemKind::tool && params.wear > 0 && !is_creative(digger.name())) {
    tool.add_wear(params.wear);
    if (tool.empty() && !def.sounds.breaks.name.empty()) play_sound(def.sounds.breaks, {.pos = pos, .gain = 0.5}, true);
  }
  // Runs even when nothing was worn, and may still change the stack before it goes back into the
  // hand.
  if (worn) worn(tool);
  digger.set_wielded(tool);
}

// An unknown node has no definition that could forbid digging, so protection alone decides. Just a
// breach of protection is recorded as a violation; a node that can't be dug is merely logged.
bool may_dig(Pos pos, const Node& node, Object digger) {
  const std::string& player = digger.name();
  const ItemDef* def = find_item(node.name);
  if (def && (!def->diggable || (def->can_dig && !def->can_dig(pos, digger)))) {
    if (!player.empty()) log_info(player, " tried to dig ", node.name, " which is not diggable ", pos);
    return false;
  }
  if (!is_protected(pos, player)) return true;
  if (!player.empty()) log_action(player, " tried to dig ", node.name, " at protected position ", pos);
  record_violation(pos, player);
  return false;
}

// Takes the node without asking whether that is allowed. The node stands until its drops are
// handed out, so keep_metadata and handle_drops still find it, while after_dig and on_dig run when
// it is gone.
void take_away(Pos pos, const Node& node, Object digger, bool drops_first, Handler<void(ItemStack&)> worn) {
  const std::string player = digger.name();
  if (!player.empty()) log_action(player, " digs ", node.name, " at ", pos);

  const ItemDef& def = item_def(node);
  // Reckoned before any wear, because the tool that decides the drops may break or be exchanged by
  // it.
  std::vector<ItemStack> drops = node_drops(node, digger.wielded().name);
  if (def.keep_metadata)
    guarded("keep_metadata of", node.name, [&] { def.keep_metadata(pos, node, copy_meta(pos), drops); });
  if (digger && !drops_first) wear_tool(pos, node, digger, worn);
  guarded("handle_drops", [&] { handle_drops(pos, drops, digger); });
  if (digger && drops_first) wear_tool(pos, node, digger, worn);

  // Has to come before remove_node, and is spared when no after_dig would read it.
  const OldMeta old_meta = def.after_dig ? copy_meta(pos) : OldMeta();
  remove_node(pos);
  if (!player.empty() && !def.sounds.dug.name.empty()) play_sound(def.sounds.dug, {.pos = pos, .except = player}, true);
  if (def.after_dig) guarded("after_dig of", node.name, [&] { def.after_dig(pos, node, old_meta, digger); });
  on_dig.run("on_dig", pos, node, digger);
}

// Gives false, with nothing changed, where the cell isn't loaded or digging is refused. The node
// is copied because the callbacks may change what the reference points to. Falling is checked
// last, when the cell is free.
bool dig(Pos pos, const Node& given, Object digger, bool drops_first, Handler<void(ItemStack&)> worn) {
  const Node node = given;
  if (!is_loaded(pos) || !may_dig(pos, node, digger)) return false;
  take_away(pos, node, digger, drops_first, worn);
  check_falling_around(pos);
  return true;
}

bool dig_usually(Pos pos, const Node& node, Object digger) { return dig(pos, node, digger, false, {}); }

void handle_usually(Pos pos, const std::vector<ItemStack>& drops, Object digger) {
  for (const ItemStack& stack : drops) give_or_drop(digger, pos, stack);
}

}  // namespace

constinit Replaceable<bool(Pos, const Node&, Object)> dig_node{dig_usually};
constinit Replaceable<void(Pos, const std::vector<ItemStack>&, Object)> handle_drops{handle_usually};
constinit Callbacks<void(Pos, const Node&, Object)> on_dig;
constinit Callbacks<void(Pos, const Node&, Object, const Pointed&)> on_punch_node;

// Goes past dig_node, so a replacement of that doesn't see these digs. The drops are handed out
// before the tool is worn and passed to worn.
bool dig_with_new_tool(Pos pos, const Node& node, Object digger, Handler<void(ItemStack&)> worn) {
  return dig(pos, node, digger, true, worn);
}

// A node with an on_dig of its own takes over the whole dig, checks and drops included, unless it
// calls dig_node itself.
bool dig_at(Pos pos, Object digger) {
  const Node node = get_node(pos);
  const auto& handler = item_def(node).on_dig;
  return handler ? handler(pos, node, digger) : dig_node(pos, node, digger);
}

void spill(Pos pos) {
  if (!has_meta(pos)) return;
  Inventory& own = inventory(pos);
  // The names are copied, since the loop writes to the inventory that they come from.
  for (const Name list : std::vector(own.lists()))
    for (int slot = 1; slot <= own.size(list); ++slot) {
      give_or_drop({}, pos, own.get(list, slot));
      own.set(list, slot, {});
    }
}

// Neither drops anything nor asks for protection; callers see to the drops. The check for falling
// waits for a later step, so that it doesn't run inside the caller's work.
bool lose_node(Pos pos) {
  const Node old = get_node(pos);
  if (!remove_node(pos)) return false;
  on_dig.run("on_dig", pos, old, {});
  check_falling_soon(pos);
  return true;
}

// Each round digs what the one before left. A coral goes in the first, its skeleton in the second,
// and the third finds air and returns true.
bool make_room(Pos pos) {
  constexpr int layers = 4;  // corals leave their skeleton, and kelp the sand that it grew on
  for (int i = 0; i < layers; ++i) {
    const Node node = load_node(pos);
    const ItemDef& def = item_def(node);
    if (node.name == "air") return true;
    if (node.name == "ignore" || def.liquid != Liquid::none || !def.diggable) break;
    if (def.can_dig) spill(pos);  // what can't be dug while it holds something
    // A refusal by on_dig, or protection, doesn't save the node: take_away then removes it without
    // asking may_dig.
    if (!def.on_dig || is_protected(pos, "") || !def.on_dig(pos, node, {})) take_away(pos, node, {}, false, {});
    check_falling_soon(pos);
  }
  // Clears without drops what the loop gave up on, or what still stands after the last round.
  return remove_node(pos);
}

// Beds, doors and portals count even without metadata; other nodes need something in their
// inventory or a text that isn't empty.
bool is_set_up(Pos pos) {
  const Node node = load_node(pos);
  const ItemDef& def = item_def(node);
  if (def.groups["bed"] || def.groups["door"] || def.groups["portal"]) return true;
  if (!has_meta(pos)) return false;
  const Inventory& own = inventory(pos);
  if (std::ranges::any_of(own.lists(), [&](Name list) { return !own.empty(list); })) return true;
  return std::ranges::any_of(std::initializer_list{"formspec", "infotext", "text", "owner"}, [&](const char* key) {
    return !meta(pos).text(key).empty();
  });
}

// Without a taker everything is dropped. With a stack_max of 99, a rest of 250 falls as 99, 99 and
// 52; taking at least 1 keeps the loop from running forever.
void give_or_drop(Object taker, Vec pos, const ItemStack& stack) {
  ItemStack rest = taker ? taker.inventory().add("main", stack) : stack;
  while (!rest.empty()) add_item(pos, rest.take(std::max(1, rest.stack_max())));  // one of them lies there as one stack
}

// Fills up stacks of the same kind but opens no empty slot, and returns what found no place.
ItemStack add_to_others(Object taker, ItemStack stack) {
  Inventory& inventory = taker.inventory();
  for (int slot = 1; slot <= inventory.size("main") && !stack.empty(); ++slot) {
    ItemStack there = inventory.get("main", slot);
    if (there.empty() || !there.same_kind(stack)) continue;
    stack = there.add(stack);
    inventory.set("main", slot, there);
  }
  return stack;
}

void punch_node(Pos pos, const Node& node, Object puncher, const Pointed& pointed) {
  on_punch_node.run("on_punch_node", pos, node, puncher, pointed);
}

}  // namespace engine
