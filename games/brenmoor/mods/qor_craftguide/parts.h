#pragma once
#include "brenmoor.h"

namespace brenmoor::qor_craftguide {

constexpr std::string_view group_start = "group:";
inline bool is_group(Name ingredient) { return ingredient.starts_with(group_start); }
std::vector<std::string> groups_of(Name ingredient);  // of "group:wool,color_red"
// What is drawn for it; ":unknown" when no item has all the groups.
Name item_for(Name ingredient);

// All lookups, made once for a game.
struct Recipes {
  std::vector<Name> items;                      // those that the guide shows, by name
  std::map<Name, std::vector<Recipe>> recipes;  // by what they make
  std::map<Name, std::vector<Recipe>> usages;   // by what they need, which stands there in place of its group
};
const Recipes& recipes();

}  // namespace brenmoor::qor_craftguide
