// Old names that need more than an alias: they are converted wherever they turn up.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_legacy {

using Lists = std::vector<std::pair<Name, std::vector<ItemStack>>>;

// A later one of the same old name replaces it. A function changes the stack itself; without one it is renamed.
void register_item_conversion(Name old, Name now, Handler<void(ItemStack&)> convert = {});
void convert_inventory_lists(Lists& lists);
void convert_inventory(Inventory& inventory);

// Nodes of the group `legacy` say what becomes of them: another node, or whatever their function does.
struct NodeConversion {
  Name now;
  Handler<void(Pos, const Node&)> convert;
};
inline constexpr Field<NodeConversion> _wex_legacy_convert_node{"_wex_legacy_convert_node"};
void convert_node(Pos pos, std::optional<Node> node = {});

// A log line for entry points that nobody should call any more.
void deprecated(const std::string& description, std::source_location where = std::source_location::current());

}  // namespace tarnwick::wex_legacy
