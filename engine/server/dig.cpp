// Digging nodes: what they leave, what it costs the tool, and who hears of it.
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/client/effects.h"
#include "engine/server/losing.h"
#include "engine/server/play.h"
#include "engine/server/server.h"

namespace engine {
namespace {

// What the dig costs the tool. Tools with a rule of their own decide for themselves.
void wear_tool(Pos pos, const Node& node, Object digger, Handler<void(ItemStack&)> worn) {
  ItemStack tool = digger.wielded();
  if (tool.empty()) return;
  const ItemDef& def = tool.def();
  const DigParams params = dig_params(item_def(node).groups, tool.tool_caps(), tool.wear);
  if (def.after_use) {
    guarded("after_use of", def.name, [&] {
      if (const Answer answer = def.after_use(tool, digger, node, params)) tool = *answer;
    });
  } else if (def.kind == ItemKind::tool && params.wear > 0 && !is_creative(digger.name())) {
    tool.add_wear(params.wear);
    if (tool.empty() && !def.sounds.breaks.name.empty()) play_sound(def.sounds.breaks, {.pos = pos, .gain = 0.5}, true);
  }
  if (worn) worn(tool);
  digger.set_wielded(tool);
}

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

bool dig(Pos pos, const Node& given, Object digger, bool drops_first, Handler<void(ItemStack&)> worn) {
  const Node node = given;
  if (!is_loaded(pos) || !may_dig(pos, node, digger)) return false;
  const std::string player = digger.name();
  if (!player.empty()) log_action(player, " digs ", node.name, " at ", pos);

  const ItemDef& def = item_def(node);
  std::vector<ItemStack> drops = node_drops(node, digger.wielded().name);
  if (def.keep_metadata)
    guarded("keep_metadata of", node.name, [&] { def.keep_metadata(pos, node, copy_meta(pos), drops); });
  if (digger && !drops_first) wear_tool(pos, node, digger, worn);
  guarded("handle_drops", [&] { handle_drops(pos, drops, digger); });
  if (digger && drops_first) wear_tool(pos, node, digger, worn);

  const OldMeta old_meta = def.after_dig ? copy_meta(pos) : OldMeta();
  remove_node(pos);
  if (!player.empty() && !def.sounds.dug.name.empty()) play_sound(def.sounds.dug, {.pos = pos, .except = player}, true);
  if (def.after_dig) guarded("after_dig of", node.name, [&] { def.after_dig(pos, node, old_meta, digger); });
  on_dig.run("on_dig", pos, node, digger);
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

bool dig_with_new_tool(Pos pos, const Node& node, Object digger, Handler<void(ItemStack&)> worn) {
  return dig(pos, node, digger, true, worn);
}

bool dig_at(Pos pos, Object digger) {
  const Node node = get_node(pos);
  const auto& handler = item_def(node).on_dig;
  return handler ? handler(pos, node, digger) : dig_node(pos, node, digger);
}

bool lose_node(Pos pos) {
  const Node old = get_node(pos);
  if (!remove_node(pos)) return false;
  on_dig.run("on_dig", pos, old, {});
  return true;
}

void give_or_drop(Object taker, Vec pos, const ItemStack& stack) {
  const ItemStack rest = taker ? taker.inventory().add("main", stack) : stack;
  if (!rest.empty()) add_item(pos, rest);
}

void punch_node(Pos pos, const Node& node, Object puncher, const Pointed& pointed) {
  on_punch_node.run("on_punch_node", pos, node, puncher, pointed);
}

}  // namespace engine
