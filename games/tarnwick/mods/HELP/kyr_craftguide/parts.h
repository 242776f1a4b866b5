// What the files of the module share.
#pragma once
#include "kyr_craftguide/kyr_craftguide.h"

namespace tarnwick::kyr_craftguide {

inline constexpr int MIN_LIMIT = 10, MAX_LIMIT = 12;  // of PlayerData::iX
inline constexpr int GRID_LIMIT = 5;                  // larger recipes aren't drawn

// The book itself is written when it is first opened: nothing in it changes once the game has loaded.
const std::vector<Name>& init_items();  // sorted
double burning_time(Name item);         // 0 = doesn't burn
const CraftType* find_craft_type(Name type);

PlayerData& data_of(Player player);
void forget(Player player);
bool has_data(Player player);
std::vector<Name> get_filtered_items(Player player);
// May turn to the usages; none: there is nothing to show.
Recipes recipes_for(Name item, PlayerData& data, Player player);
void search(PlayerData& data);
void reset(PlayerData& data);

void load_form();
void load_progressive_mode();
std::string element_text(Name kind, const std::vector<Value>& values);  // "" for an unknown kind

}  // namespace tarnwick::kyr_craftguide
