/*
 * Exchanges outdated items and nodes for their present ones. Items are looked up by old name in a
 * table that register_item_conversion fills, and stacks from inventories and lists go through the
 * same convert; nodes carry their conversion in their own definition. Joining players, loaded
 * containers and nodes of the legacy group start it.
 */
#include "wex_legacy/wex_legacy.h"

namespace tarnwick::wex_legacy {
namespace {

struct Conversion {
  Name now;
  Handler<void(ItemStack&)> convert;
};
struct State {
  std::unordered_map<Name, Conversion> conversions;
};
PerGame<State> state;

// Whether there was anything to do.
bool convert(ItemStack& stack) {
  const auto found = state->conversions.find(stack.name);
  if (stack.empty() || found == state->conversions.end()) return false;
  // A function takes precedence over the new name. The result isn't looked up again, so a chain of
  // old names needs one pass for each link.
  if (found->second.convert) found->second.convert(stack);
  else stack.rename(found->second.now);
  return true;
}

void load() {
  on_join.add([](Player player) { convert_inventory(player.inventory()); });
  register_load_action({
      .name = "wex_legacy:convert_container_inventories",
      .label = "Convert legacy items in containers",
      .nodes = {"group:container"},
      .every_time = true,
      .action =
          [](Pos pos) {
            if (has_meta(pos)) convert_inventory(inventory(pos));
          },
  });
  register_load_action({
      .name = "wex_legacy:convert_nodes",
      .label = "Convert legacy nodes",
      .nodes = {"group:legacy"},
      .every_time = true,
      .action = [](Pos pos, const Node& node) { convert_node(pos, node); },
  });
  // Reaches legacy nodes that appear after their surroundings were loaded, when the action above
  // has already run.
  register_periodic({
      .label = "Convert Legacy Nodes",
      .nodes = {"group:legacy"},
      .interval = 5,
      .action = [](Pos pos, const Node& node) { convert_node(pos, node); },
  });
}

const Module module{"wex_legacy", {}, load};

}  // namespace

void register_item_conversion(Name old, Name now, Handler<void(ItemStack&)> convert) {
  state->conversions[old] = {now, convert};
}

void convert_inventory_lists(Lists& lists) {
  for (auto& [name, stacks] : lists)
    for (ItemStack& stack : stacks) convert(stack);
}

void convert_inventory(Inventory& inventory) {
  // Spares the walk through all slots while nothing is registered.
  if (state->conversions.empty()) return;
  for (const Name list : inventory.lists())
    for (int slot = 1; slot <= inventory.size(list); ++slot)
      if (ItemStack stack = inventory.get(list, slot); convert(stack)) inventory.set(list, slot, stack);
}

void convert_node(Pos pos, std::optional<Node> node) {
  if (!node) node = get_node(pos);
  const NodeConversion* conversion = item_def(*node).fields[_wex_legacy_convert_node];
  if (!conversion) return;
  // A renamed node keeps its byte, and with it the way it faces.
  if (conversion->convert) conversion->convert(pos, *node);
  else swap_node(pos, {conversion->now, node->byte});
}

void deprecated(const std::string& description, std::source_location where) {
  log_warning(description, where.file_name(), ":", where.line());
}

}  // namespace tarnwick::wex_legacy
