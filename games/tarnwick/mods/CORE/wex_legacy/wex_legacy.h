// Old names that need more than an alias.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_legacy {

void register_item_conversion(Name old, Name now, Handler<ItemStack(const ItemStack&)> convert = {});
void convert_inventory_lists(std::vector<std::pair<Name, std::vector<ItemStack>>>& lists);
void convert_inventory(Inventory& inventory);
void convert_node(Pos pos, std::optional<Node> node = {});

}  // namespace tarnwick::wex_legacy
