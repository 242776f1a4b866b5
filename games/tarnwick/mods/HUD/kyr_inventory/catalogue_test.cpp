/*
 * Opens the creative screen as a player would and checks what its tabs offer. It presses the tabs
 * one after another, copies the player's detached list after each press, and then counts items in
 * those copies. At the end it compares the books of one enchantment in a tab with those that a
 * search finds.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_inventory/parts.h"

namespace tarnwick::kyr_inventory {
namespace {

const Test shelves{
    "each tab offers what belongs there, with rockets, potions and books ready to use", [] {
      Game game("tarnwick", [] {
        // The mobs rule wants a spawn_egg of exactly 1, so this egg with 2 must fall through to
        // misc.
        register_craftitem(":try:old_egg", {.description = "Old egg", .groups = {{"spawn_egg", 2}}});
        register_craftitem(":try:toy", {.description = "Toy", .groups = {{"tool", 1}, {"weapon", 1}}});
      });
      Hand anna(game, "anna");
      kyr_gamemode::set_gamemode(anna.player(), "creative");
      std::map<Name, std::vector<ItemStack>> offers;
      for (const CreativeTab& tab : creative_tabs) {
        CHECK(find_item(resolve(tab.icon)));
        // This page shows the player's own inventory and doesn't refill the list.
        if (tab.id == "inv") continue;
        anna.press(tab.id.str());
        offers[tab.id] = anna.stacks("detached:creative_anna:main");
      }
      constexpr struct {
        Name tab, item;
        // Three stacks of absorption are the ordinary, the potent and the plus one; awkward has
        // just the ordinary one.
        long times;
      } table[] = {
          {"blocks", "kyr_core:brick_block", 1},
          {"deco", "kyr_flowers:peony", 1},
          {"rail", "kyr_minecarts:golden_rail_v2", 1},
          {"redstone", "corvels:wire_00000000_off", 1},
          {"food", "kyr_core:apple", 1},
          {"matr", "kyr_core:stick", 1},
          {"mobs", "mobs_yrm:cow", 1},
          {"mobs", "try:old_egg", 0},
          {"misc", "try:old_egg", 1},
          {"nix", "try:old_egg", 1},
          {"tools", "try:toy", 1},
          {"combat", "try:toy", 1},
          {"misc", "try:toy", 0},
          {"misc", "wex_fireworks:rocket", 6},
          {"nix", "wex_fireworks:rocket", 6},
          {"brew", "kyr_potions:absorption", 3},
          {"brew", "kyr_potions:awkward", 1},
          {"food", "kyr_potions:awkward", 0},
      };
      for (const auto& [tab, item, times] : table)
        SAME(cat(tab, " ", item, " ", std::ranges::count(offers[tab], item, &ItemStack::name)),
            cat(tab, " ", item, " ", times));

      // A tab has the best book of an enchantment, the search has them all.
      const auto efficiency = [&] {
        return std::ranges::count_if(anna.stacks("detached:creative_anna:main"), [](const ItemStack& stack) {
          return stack.name == "kyr_enchanting:book_enchanted" &&
                 contains(plain_text(stack.description()), "Efficiency");
        });
      };
      anna.press("tools");
      SAME(efficiency(), 1);
      // The search field is part of this page alone, so it has to be opened before typing.
      anna.press("nix");
      anna.press("search", "efficiency");
      // One book for each level from 1 to 5.
      SAME(efficiency(), 5);
    }};

}  // namespace
}  // namespace tarnwick::kyr_inventory
