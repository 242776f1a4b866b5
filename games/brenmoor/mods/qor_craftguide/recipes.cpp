// recipes.cpp: what can be made of what.
#include <algorithm>
#include <map>
#include <set>
#include "qor_craftguide/parts.h"
#include "qor_craftguide/tables.h"

namespace brenmoor::qor_craftguide {
namespace {

// Only the value 1 hides an item; an item without a description is hidden too.
bool is_shown(const ItemDef& def) { return def.groups["not_in_craft_guide"] != 1 && !def.description.empty(); }

bool in_all(const ItemDef& def, const std::vector<std::string>& groups) {
  return std::ranges::all_of(groups, [&](const std::string& group) { return def.groups.has(group); });
}

// Files the recipe once under each shown item that can go into it. `seen` skips an ingredient that
// fills several cells, `users` an item that fits several ingredients. With "group:odd",
// "group:even" and "group:odd,even", try:a is filed at the first and passed over at the other two.
void add_usages(const Recipe& recipe, const std::vector<const ItemDef*>& shown, Recipes& to) {
  std::set<Name> seen, users;
  for (const Name ingredient : recipe.items) {
    if (ingredient.empty() || !seen.insert(ingredient).second) continue;
    if (!is_group(ingredient)) {
      const ItemDef* def = find_item(ingredient);
      if (def && is_shown(*def) && users.insert(def->name).second) to.usages[def->name].push_back(recipe);
      continue;
    }
    const std::vector<std::string> groups = groups_of(ingredient);
    for (const ItemDef* def : shown) {
      if (!in_all(*def, groups) || !users.insert(def->name).second) continue;
      // A copy, so that the usage shows this very item in the group's cells while other groups and
      // the original recipe stay as they are.
      Recipe own = recipe;
      std::ranges::replace(own.items, ingredient, def->name);
      to.usages[def->name].push_back(own);
    }
  }
}

struct KnownRecipes {
  Recipes recipes;
  std::map<Name, Name> items_for;
  KnownRecipes() {
    std::vector<const ItemDef*> shown = all_items();
    std::erase_if(shown, [](const ItemDef* def) { return !is_shown(*def); });
    for (const ItemDef* def : shown) {
      std::vector<Recipe> own = recipes_of(def->name);
      // One ingredient that leads to no known item drops the whole recipe. This also fills
      // `items_for`, which is ready because members are built before the constructor's body runs.
      std::erase_if(own, [this](const Recipe& recipe) {
        return std::ranges::any_of(recipe.items, [this](Name item) {
          return !item.empty() && !find_item(find_item_for(item));
        });
      });
      if (own.empty()) continue;
      // Must come before the move below, which empties `own`.
      for (const Recipe& recipe : own) add_usages(recipe, shown, recipes);
      recipes.recipes[def->name] = std::move(own);
    }
    // A separate pass, because an item may be used in a recipe of an item that comes later.
    for (const ItemDef* def : shown)
      if (recipes.recipes.contains(def->name) || recipes.usages.contains(def->name)) recipes.items.push_back(def->name);
    std::ranges::sort(recipes.items, {}, [](Name name) { return std::string_view(name.text()); });
  }

  Name find_item_for(Name ingredient) {
    if (!is_group(ingredient)) return ingredient;
    // The failure is stored first, so a group that nothing belongs to is searched for only once.
    const auto [found, is_new] = items_for.try_emplace(ingredient, Name(":unknown"));
    if (!is_new) return found->second;
    const std::vector<std::string> groups = groups_of(ingredient);
    // "group:dye" gives dye:white from the table and "group:wood" gives default:wood by its name.
    // Several groups at once go straight to the scan below, which also takes items hidden from the
    // guide.
    if (groups.size() == 1) {
      const auto stereotype = std::ranges::find(stereotypes, Name(groups[0]), &Stereotype::group);
      if (stereotype != std::end(stereotypes)) return found->second = stereotype->item;
      if (const Name namesake = cat("default:", groups[0]); find_item(namesake)) return found->second = namesake;
    }
    for (const ItemDef* def : all_items())
      if (in_all(*def, groups)) return found->second = def->name;
    return found->second;
  }
};
PerGame<KnownRecipes> known_recipes;

}  // namespace

// Needs a group ingredient: "group:odd,even" gives "odd" and "even". On a name shorter than the
// prefix, substr throws.
std::vector<std::string> groups_of(Name ingredient) { return split(ingredient.str().substr(group_start.size()), ","); }
Name item_for(Name ingredient) { return known_recipes->find_item_for(ingredient); }
const Recipes& recipes() { return known_recipes->recipes; }

}  // namespace brenmoor::qor_craftguide
