// The files of the module, and what they share.
#pragma once
#include "kyr_inventory/kyr_inventory.h"

namespace tarnwick::kyr_inventory {

// That of the crafting table, which has a larger grid. As long as it is open, nobody else touches the grid.
inline constexpr const char* crafting_table_form = "main";
void shrink_grid(Player player);  // to that of the inventory; what doesn't fit is given back

void load_survival();
void load_creative();
void prepare_creative(Player player);  // when they join

// The tabs of the creative screen, in the order in which they are asked whether they were pressed.
struct CreativeTab {
  Name id;
  const char* caption;
  Name icon;
  int column;
  bool lower_row;
};
constexpr CreativeTab creative_tabs[] = {
    {"blocks", "Building Blocks", "kyr_core:brick_block", 0, false},
    {"deco", "Decoration Blocks", "kyr_flowers:peony", 1, false},
    {"redstone", "Redstone", "corvels:redstone", 2, false},
    {"rail", "Transportation", "kyr_minecarts:golden_rail_v2", 3, false},
    {"misc", "Miscellaneous", "kyr_buckets:bucket_lava", 5, false},
    {"nix", "Search Items", "kyr_compass:compass", 7, false},
    {"food", "Foodstuffs", "kyr_core:apple", 0, true},
    {"tools", "Tools", "kyr_core:axe_iron", 1, true},
    {"combat", "Combat", "kyr_core:sword_gold", 2, true},
    {"mobs", "Mobs", "mobs_yrm:cow", 3, true},
    {"brew", "Brewing", "kyr_potions:dragon_breath", 4, false},
    {"matr", "Materials", "kyr_core:stick", 4, true},
    {"inv", "Survival Inventory", "kyr_chests:chest", 7, true},
};

// What creative players find in a tab; "all" for the search. Every stack is one item.
const std::vector<ItemStack>& catalogue(Name tab);
std::vector<ItemStack> search(const std::string& lower_text, Player player);

// Form elements of both screens. The slots of a list of the player's own lie 1.25 apart; its first one counts from 0.
std::string slots(Name list, double x, double y, int w, int h, int first = 0);
enum Worn { helmet = 1, chestplate, leggings, boots, shield };
std::string worn_slot(Player player, Worn what, double x, double y);  // empty ones show what they are for
std::string player_model(Player player, double x, double y, double w, double h);
struct Shortcut {
  const char *field, *image, *tooltip;
};
inline constexpr Shortcut recipe_book{"__kyr_craftguide", "craftguide_book.png", "Recipe book"},
    help{"__kyr_doc", "doc_button_icon_lores.png", "Help"},
    skins{"__kyr_skins", "kyr_skins_button.png", "Select player skin"};
std::string shortcut(const Shortcut& to, double x, double y);

}  // namespace tarnwick::kyr_inventory
