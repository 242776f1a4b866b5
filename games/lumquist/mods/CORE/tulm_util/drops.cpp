// What dug nodes leave, and how items lie on the ground.
#include "tulm_util/parts.h"

namespace lumquist::tulm_util {
namespace {

struct ToolDrops {
  std::map<Name, ToolDropCaps> itemdrop;
  std::map<Name, Value> itemdrop_nodes;
};
PerGame<ToolDrops> tool_drops;

// Whether one of the groups that the node is in lets it drop; a node that is in none of them drops.
bool lets_drop(const ToolDropCaps& caps, const Node& node) {
  bool applies = false;
  for (const DropGroup& usual : caps.groupcaps) {
    const int rating = group(node, usual.group);
    if (rating <= 0) continue;
    // An overriding entry replaces the level of its group, the last one if there are several. It
    // has no effect for a group that groupcaps lacks.
    Maybe<int> most = usual.max_drop_level;
    for (const DropGroup& other : caps.overriding)
      if (other.group == usual.group) most = other.max_drop_level;
    // No level means no bound. With a level of 1 a rating of 2 fails here, but another group may
    // still let the node drop.
    if (!most || *most >= rating) return true;
    applies = true;
  }
  return !applies;
}

void drop_into_world(Pos pos, const std::vector<ItemStack>& drops) {
  for (const ItemStack& stack : drops) add_item(pos, stack);
}

void handle(Pos pos, const std::vector<ItemStack>& given, Object digger) {
  const Node node = get_node(pos);
  // Without a digger, given is passed over and the node's usual drops are used.
  if (!digger) return drop_into_world(pos, node_drops(node));
  const ItemStack tool = digger.wielded();
  const ToolDropCaps* const hand = get_tool_caps("__hand");
  const ToolDropCaps* const own = get_tool_caps(tool.name);
  const ToolDropCaps* const caps = own ? own : hand;

  std::vector<ItemStack> drops = given;
  // A tool that fails still gets what the hand would get: the drops are cleared only if both
  // refuse.
  if (caps && !lets_drop(*caps, node) && !(hand && lets_drop(*hand, node))) drops.clear();
  // The handler sees the full list, not the one that may have been cleared above. Its answer
  // replaces the drops; no answer leaves them as they are.
  if (caps && caps->_on_get_drops)
    if (auto instead = caps->_on_get_drops(tool, node, given)) drops = std::move(*instead);
  // Somebody without a "main" list has nowhere to put the drops.
  if (settings().flag("drop_item", false) || digger.inventory().size("main") == 0) return drop_into_world(pos, drops);
  for (const ItemStack& stack : drops) give_or_drop(digger, pos, stack);
}

// The usual entity; items may say how they look on the ground.
void extend_item_entity() {
  EntityDef def = *find_entity_def("__builtin:item");
  // Copied out before the new handler takes its place, since the new one calls it.
  const auto usual = *def.fields[item_entity::set_item];
  def.fields.set(item_entity::set_item([usual](Object self, const std::optional<std::string>& item) {
    // The usual handler goes first, so that the item's own properties have the last word.
    usual(self, item);
    const std::string* const held = self[item_entity::itemstring];
    const ItemDef* const shown = held ? find_item(ItemStack::read(*held).name) : nullptr;
    if (const auto* change = shown ? shown->fields[_override_item_entity] : nullptr) self.change_properties(*change);
  }));
  register_entity(":__builtin:item", def);
}

// Hands and tools that dig nothing.
void lock_digging() {
  if (!prevent_digging()) return;
  // Items without tool capabilities are left as they are.
  for (const ItemDef* const def : all_items())
    if (def->tool) edit_item(def->name).tool = keep(ToolCaps{.groups = {{.group = "dig_immediate", .max_level = 0}}});
}

}  // namespace

constinit Replaceable<bool()> prevent_digging;

// A second call for the same tool replaces its caps. The reference points into the map, not to the
// argument.
const ToolDropCaps& register_tool_cap(Name tool, const ToolDropCaps& caps) { return tool_drops->itemdrop[tool] = caps; }
// Null if the tool has no caps of its own; handle then falls back on those of the hand.
const ToolDropCaps* get_tool_caps(Name tool) {
  const auto found = tool_drops->itemdrop.find(tool);
  return found == tool_drops->itemdrop.end() ? nullptr : &found->second;
}
const Value& register_node_drop(Name node, const Value& parameters) {
  return tool_drops->itemdrop_nodes[node] = parameters;
}
const Value* get_node_drop(Name node) {
  const auto found = tool_drops->itemdrop_nodes.find(node);
  return found == tool_drops->itemdrop_nodes.end() ? nullptr : &found->second;
}
std::map<Name, ToolDropCaps>& itemdrop() { return tool_drops->itemdrop; }
std::map<Name, Value>& itemdrop_nodes() { return tool_drops->itemdrop_nodes; }

void load_drops() {
  handle_drops.replace(handle);
  extend_item_entity();
  // Waits until the mods have loaded, so that lock_digging also meets the items they registered.
  on_mods_loaded.add(lock_digging);
}

}  // namespace lumquist::tulm_util
