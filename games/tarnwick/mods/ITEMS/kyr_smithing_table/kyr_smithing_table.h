// Diamond becomes netherite here, and armour gets its trims.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_smithing_table {

Answer upgrade_item_netherite(ItemStack stack);  // nothing for what can't be upgraded
inline Answer upgrade_item(const ItemStack& stack) { return upgrade_item_netherite(stack); }
ItemStack upgrade_trimmed(ItemStack stack, const ItemStack& mineral, const ItemStack& smithing_template);
bool is_smithing_mineral(Name item);

}  // namespace tarnwick::kyr_smithing_table
