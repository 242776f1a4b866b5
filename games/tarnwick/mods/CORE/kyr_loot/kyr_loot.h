// What chests and fishing lines hold: weighted draws from pools.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_loot {

struct Entry {
  Name itemstring;
  Default<1> weight;
  Maybe<int> amount_min, amount_max;
  Maybe<int> wear_min, wear_max;
  Handler<void(ItemStack&, Random&)> func;
};
struct Pool { int stacks_min, stacks_max; List<Entry> items; };
std::vector<ItemStack> get_loot(const Pool& pool, Random& random);
std::vector<ItemStack> get_multi_loot(const std::vector<Pool>& pools, Random& random);
void fill_inventory(Slots& inventory, Name list, const std::vector<ItemStack>& stacks, Random& random = general_random());

}  // namespace tarnwick::kyr_loot
