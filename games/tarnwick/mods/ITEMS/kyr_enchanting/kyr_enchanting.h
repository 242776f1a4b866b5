// Enchantments on items.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_enchanting {

struct Enchantment {
  int max_level = 1;
  bool inv_combat_tab = false, inv_tool_tab = false;  // where creative players find its book
};
std::map<Name, Enchantment>& enchantments();          // by id; filled while modules load

inline constinit Replaceable<int(const ItemStack&, Name enchantment)> get_enchantment;  // its level, 0 without it
inline bool has_enchantment(const ItemStack& stack, Name enchantment) { return get_enchantment(stack, enchantment) > 0; }
inline bool is_enchanted(Name item) { return group(item, "enchanted") > 0; }
// The same stack with one more enchantment.
inline constinit Replaceable<ItemStack(const ItemStack&, Name enchantment, int level)> enchant{
    [](const ItemStack& stack, Name, int) { return stack; }};
inline constinit Replaceable<void(ItemStack&)> update_groupcaps;  // writes on a tool what its enchantments make of it
inline constexpr const char* overlay = "^[colorize:purple:50";

}  // namespace tarnwick::kyr_enchanting
