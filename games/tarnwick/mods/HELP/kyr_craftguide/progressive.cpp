// progressive.cpp: the book shows a player only recipes of things that they have held.
#include "engine/client/seen.h"
#include "engine/server/saving.h"
#include "kyr_craftguide/parts.h"

namespace tarnwick::kyr_craftguide {
namespace {

constexpr double POLL_FREQ = 0.25;
constexpr const char* held_key = "inv_items";

// A plain name is looked up in the set; a group needs a walk through the list, as any held item
// that matches will do.
bool has_held(const PlayerData& data, Name ingredient) {
  if (!ingredient.starts_with("group:")) return data.held.contains(ingredient);
  return std::ranges::any_of(data.inv_items, [&](Name item) { return matches(item, ingredient); });
}

Recipes progressive_filter(const Recipes& recipes, Player player) {
  const PlayerData& data = data_of(player);
  Recipes known;
  // Who has held nothing gets an empty list whatever the recipes ask for.
  if (!data.held.empty())
    std::ranges::copy_if(recipes, std::back_inserter(known), [&](const CraftRecipe* recipe) {
      // One ingredient that was never held hides the whole recipe; empty cells ask for nothing.
      return std::ranges::all_of(recipe->items, [&](Name item) { return item.empty() || has_held(data, item); });
    });
  return known;
}

// A name enters the list only when the set didn't have it yet, which keeps the two alike and free
// of duplicates. What is new goes to the front. Since "craftpreview" is looked at too, a result
// counts as held before it is taken.
void look_at_inventory(Player player) {
  PlayerData& data = data_of(player);
  std::vector<Name> found;
  for (const Name list : {"main", "craft", "craftpreview"})
    for (const ItemStack& stack : player.inventory().list(list))
      if (!stack.empty() && stack.known() && data.held.insert(stack.name).second) found.push_back(stack.name);
  data.inv_items.insert(data.inv_items.begin(), found.begin(), found.end());
}

// Sets itself up again at each run, so it must be started just once.
void look_at_inventories() {
  for (const Player player : players()) look_at_inventory(player);
  after(POLL_FREQ, look_at_inventories);
}

// Appends in the stored order, which keeps the latest first. Setting `stored` at the end spares
// save() from writing back what was just read.
void remember(Player player) {
  PlayerData& data = data_of(player);
  const Value held = deserialize(player.meta().text(held_key));
  for (std::size_t i = 1; i <= held.size(); ++i)
    if (const Name item = held[i].text(); !item.empty() && data.held.insert(item).second)
      data.inv_items.push_back(item);
  data.stored = data.inv_items.size();
}

// Names are only ever added while the data lives, so an equal size means an unchanged list and
// nothing is written.
void save(Player player) {
  PlayerData& data = data_of(player);
  const std::vector<Name>& held = data.inv_items;
  if (std::exchange(data.stored, held.size()) == held.size()) return;
  player.meta().set(held_key, serialize(Value::list({held.begin(), held.end()})));
}

}  // namespace

void load_progressive_mode() {
  // With the mode switched off no filter is registered and no held items are read or stored; the
  // book still starts afresh at each join.
  if (!settings().flag("kyr_craftguide_progressive_mode", true)) {
    on_join.add([](Player player) {
      forget(player);
      data_of(player);
    });
    on_leave.add([](Player player) { forget(player); });
    return;
  }
  add_recipe_filter("Default progressive filter", progressive_filter);
  on_mods_loaded.add([] { after(1, look_at_inventories); });
  on_glance.add(look_at_inventory);  // who has just made something opens the book at once
  on_join.add([](Player player) { remember(player); });
  on_leave.add([](Player player) {
    if (has_data(player)) {
      // Must come before forget(), which drops the list that is to be written.
      save(player);
      forget(player);
    }
  });
  // Covers those who are still playing when the world is saved and so haven't passed through
  // on_leave.
  on_saving.add([] {
    for (const Player player : players()) save(player);
  });
}

}  // namespace tarnwick::kyr_craftguide
