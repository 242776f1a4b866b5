/*
 * Draws stacks of items from weighted pools and scatters them over the slots of an inventory. Each
 * pool gives a random number of stacks, and each stack is an entry drawn anew, so an entry can
 * come up more than once. The caller's generator goes through each step, so the order of the
 * random calls decides what a seed yields.
 */
#include "kyr_loot/kyr_loot.h"

namespace tarnwick::kyr_loot {
namespace {

// Takes weights off the roll until nothing is left. With weights 60, 25 and 13 the roll is 1 to
// 98: up to 60 picks the first, 61 to 85 the second, the rest the third. The pool needs at least
// one entry.
const Entry& choose(const Pool& pool, Random& random) {
  int total = 0;
  for (const Entry& entry : pool.items) total += entry.weight;
  auto left = random.next(1, total);
  for (const Entry& entry : pool.items)
    if ((left -= entry.weight) <= 0) return entry;
  return pool.items[pool.items.size() - 1];
}

// Slots count from 1. Each draw takes one out of those still waiting, so no slot comes twice.
std::vector<int> shuffled_slots(int size, Random& random) {
  std::vector<int> waiting, order;
  for (int slot = 1; slot <= size; ++slot) waiting.push_back(slot);
  while (!waiting.empty()) {
    const auto at = waiting.begin() + random.next(1, static_cast<std::int64_t>(waiting.size())) - 1;
    order.push_back(*at);
    waiting.erase(at);
  }
  return order;
}

const Module module{"kyr_loot"};

}  // namespace

std::vector<ItemStack> get_loot(const Pool& pool, Random& random) {
  std::vector<ItemStack> loot;
  for (auto n = random.next(pool.stacks_min, pool.stacks_max); n > 0; --n) {
    const Entry& entry = choose(pool, random);
    if (!entry.itemstring) {
      log_error("[kyr_loot] INTERNAL ERROR! Failed to select random loot item!");
      // The failed draw still uses up its turn, so the result is shorter.
      continue;
    }
    ItemStack stack = ItemStack::read(*entry.itemstring);
    if (entry.amount_min && entry.amount_max)
      stack.count = static_cast<int>(random.next(*entry.amount_min, *entry.amount_max));
    // Drawn in tens: 49144 to 65535 becomes 4914 to 6553, which gives 49140 to 65530.
    if (entry.wear_min && entry.wear_max)
      stack.wear = static_cast<int>(random.next(*entry.wear_min / 10, *entry.wear_max / 10) * 10);
    if (entry.func) entry.func(stack, random);
    loot.push_back(stack);
  }
  return loot;
}

std::vector<ItemStack> get_multi_loot(const std::vector<Pool>& pools, Random& random) {
  std::vector<ItemStack> loot;
  for (const Pool& pool : pools) std::ranges::move(get_loot(pool, random), std::back_inserter(loot));
  return loot;
}

void fill_inventory(Slots& inventory, Name list, const std::vector<ItemStack>& stacks, Random& random) {
  const std::vector<int> order = shuffled_slots(inventory.size(list), random);
  std::vector<ItemStack> left;
  // One stack for each slot; stacks beyond the number of slots are not placed.
  for (std::size_t i = 0; i < std::min(stacks.size(), order.size()); ++i) {
    ItemStack there = inventory.get(list, order[i]);
    // What a filled slot cannot take comes back as the rest, and what it held stays.
    const ItemStack rest = there.add(stacks[i]);
    inventory.set(list, order[i], there);
    if (!rest.empty()) left.push_back(rest);
  }
  // Waits until the scattering is over, so that leftovers do not take slots meant for other
  // stacks.
  for (const ItemStack& stack : left) inventory.add(list, stack);
}

}  // namespace tarnwick::kyr_loot
