// Enchantments on items.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_enchanting {
inline constinit Replaceable<int(const ItemStack&, Name enchantment)> get_enchantment;  // its level, 0 without it
inline bool has_enchantment(const ItemStack& stack, Name enchantment) { return get_enchantment(stack, enchantment) > 0; }
inline constinit Replaceable<void(ItemStack&)> update_groupcaps;  // writes on a tool what its enchantments make of it
inline constexpr const char* overlay = "^[colorize:purple:50";
}
