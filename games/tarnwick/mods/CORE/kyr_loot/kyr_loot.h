// What chests and fishing lines hold: weighted draws from pools. The same seed gives the same loot in the same slots.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_loot {

struct Entry {
  Maybe<Text> itemstring;  // "" = a draw of nothing that uses up a stack
  Default<1> weight;
  Maybe<int> amount_min, amount_max;  // count only when both are given
  Maybe<int> wear_min, wear_max;
  Handler<void(ItemStack&, Random&)> func;  // changes the stack last of all
};
struct Pool {
  int stacks_min, stacks_max;
  List<Entry> items;
};

std::vector<ItemStack> get_loot(const Pool& pool, Random& random);
std::vector<ItemStack> get_multi_loot(const std::vector<Pool>& pools, Random& random);
// Scatters the stacks over the slots; what finds no room is lost.
void fill_inventory(
    Slots& inventory, Name list, const std::vector<ItemStack>& stacks, Random& random = general_random());

}  // namespace tarnwick::kyr_loot
