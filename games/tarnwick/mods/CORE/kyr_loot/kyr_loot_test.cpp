/*
 * Draws loot many times from a small pool and checks its bounds, its weights and that it repeats
 * for a seed, then fills a chest that already holds something.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_loot/kyr_loot.h"

namespace tarnwick::kyr_loot {
namespace {

// Adds up counts over the whole list, so it does not matter where the stacks landed.
int held(const Inventory& chest, Name item) {
  int count = 0;
  for (const ItemStack& stack : chest.list("main"))
    if (stack.name == item) count += stack.count;
  return count;
}

const Test draws{
    "loot keeps to its bounds, and slots that hold something lose nothing", [] {
      Game game("tarnwick", [] {
        register_craftitem(":try:a", {});
        register_craftitem(":try:b", {});
        register_tool(":try:c", {});
      });
      // try:b gives just a lower amount, which has no effect: its count stays at the 9 of its item
      // string.
      const Pool pool{2, 5,
          {{.itemstring = Text("try:a"), .weight = 60, .amount_min = 3, .amount_max = 7},
              {.itemstring = Text("try:b 9"), .weight = 25, .amount_min = 2},
              {.itemstring = Text("try:c"), .weight = 13, .wear_min = 49144, .wear_max = 65535}}};
      std::map<std::string, int> seen;
      // Equal seeds, drawn from in step, must give equal loot in each round.
      Random random(1), again(1);
      for (int i = 0; i < 400; ++i) {
        const auto loot = get_loot(pool, random);
        CHECK(loot.size() >= 2 && loot.size() <= 5 && loot == get_loot(pool, again));
        for (const ItemStack& stack : loot) {
          ++seen[stack.name.str()];
          if (stack.name == "try:a") CHECK(stack.count >= 3 && stack.count <= 7);
          if (stack.name == "try:b") SAME(stack.count, 9);
          if (stack.name == "try:c") CHECK(stack.wear >= 49140 && stack.wear <= 65530 && stack.wear % 10 == 0);
        }
      }
      // Some 1400 stacks are drawn, about 13 in 98 of them try:c. That makes roughly 185, far
      // above the 50 asked for.
      CHECK(seen["try:a"] > seen["try:b"] && seen["try:b"] > seen["try:c"] && seen["try:c"] > 50);

      Inventory chest;
      chest.set_size("main", 3);
      // The filled slot may be the one that try:b is dealt, which sends that stack through the
      // leftovers.
      chest.set("main", 2, ItemStack("try:a", 60));
      fill_inventory(chest, "main",
          {ItemStack("try:a", 10), ItemStack("try:b", 5), ItemStack("try:b", 1), ItemStack("try:b", 1)}, random);
      SAME(held(chest, "try:a"), 70);
      // Four stacks meet three slots, so the last has no slot of its own and the sum may fall
      // short of 7.
      CHECK(held(chest, "try:b") >= 5);
    }};

}  // namespace
}  // namespace tarnwick::kyr_loot
