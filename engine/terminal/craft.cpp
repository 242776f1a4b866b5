/*
 * Makes items by name through the same moves between lists that a hand would make. In each round
 * the recipes that match the name are planned against what lies in "main", one plan is chosen, its
 * ingredients are moved into the grid, the preview is taken and the grid is emptied again. A plan
 * holds only slot numbers, which hold good until the inventory changes, so a new one is made for
 * every round. What stands in the way comes as an exception, and craft turns it into an answer
 * once something has been made.
 */
#include "engine/terminal/craft.h"
#include <algorithm>
#include <map>
#include "engine/client/form_parse.h"
#include "engine/items/crafting.h"
#include "engine/terminal/called.h"
#include "engine/terminal/words.h"

namespace engine {
namespace {

constexpr Name grid = "craft";

// A recipe and where its ingredients come from, if they are all there.
struct Plan {
  Recipe recipe;
  std::vector<int> from;        // the slot of "main" for each cell; 0 = none
  std::vector<Name> missing{};  // ingredients that nothing carried is left for
  bool fits;                    // into the grid
};

bool has_grid_before_them(Player player) {
  return std::ranges::any_of(visible_form(player), [](const FormElement& e) {
    return e.type == "list" && grid == e.part(1);
  });
}
// At least 1, since rows divides by it.
int columns(Player player) { return std::max(1, player.inventory().width(grid)); }
int rows(Player player) { return player.inventory().size(grid) / columns(player); }

Plan plan_for(Player player, const Recipe& recipe) {
  const Inventory& own = player.inventory();
  const int cells = static_cast<int>(recipe.items.size());
  // Width 0 means that the recipe has no shape, and then only the number of cells counts. Else the
  // rows are rounded up: 5 cells at width 3 make (5 + 2) / 3 = 2.
  const int wide = recipe.width, high = wide ? (cells + wide - 1) / wide : 0;
  Plan plan{.recipe = recipe, .from = {}, .fits = false};
  plan.fits = wide ? wide <= columns(player) && high <= rows(player) : cells <= own.size(grid);
  // Without this one stick would serve every cell that asks for a stick. A stack of 2 serves two
  // cells, and the third has to look in later slots.
  std::map<int, int> used;  // of each slot
  for (const Name item : recipe.items) {
    int from = 0;
    for (int slot = 1; slot <= own.size("main") && !item.empty() && !from; ++slot) {
      const ItemStack& stack = own.at("main", slot);
      if (stack.count > used[slot] && matches(stack.name, item)) from = slot;
    }
    if (from) ++used[from];
    else if (!item.empty()) plan.missing.push_back(item);
    // Pushed for empty and missing ingredients too, as 0, so that "from" has an entry for each of
    // the recipe's items at the same index.
    plan.from.push_back(from);
  }
  return plan;
}

// All ways to make what is called so. The whole name goes before one with these words, and that before a part of a
// word: an axe isn't a pickaxe.
std::vector<Plan> plans_for(Player player, const std::string& wanted) {
  std::vector<Plan> whole, words, part;
  const std::string name = lower(wanted);
  for (const Recipe& recipe : all_recipes()) {
    // Recipes of other methods aren't laid into the grid.
    if (recipe.method != Method::normal) continue;
    const std::string made = lower(called(recipe.output.name));
    // The blanks put round both names make the second test one for whole words: " stone axe "
    // holds " axe ", but " stone pickaxe " doesn't and falls to the third.
    if (made == name) whole.push_back(plan_for(player, recipe));
    else if (contains(cat(" ", made, " "), cat(" ", name, " "))) words.push_back(plan_for(player, recipe));
    else if (contains(made, name)) part.push_back(plan_for(player, recipe));
  }
  if (!whole.empty()) return whole;
  return words.empty() ? part : words;
}

// Ingredients such as "group:wood" are told by the first item that is one.
std::string ingredient(Name name) {
  if (!name.str().starts_with("group:")) return called(name);
  for (const ItemDef* def : all_items())
    if (matches(def->name, name)) return cat(called(def->name), " or the like");
  // No item is in that group, so its bare name has to do.
  return name.str();
}

// Counts equal items in the order in which the recipe first names them, and leaves out empty
// cells: stick, nothing, stick, coal become 2 of the first and 1 of the second. A vector keeps
// that order where a map would sort.
std::string counted(const std::vector<Name>& items) {
  std::vector<std::pair<Name, int>> counts;
  for (const Name item : items) {
    if (item.empty()) continue;
    const auto known = std::ranges::find(counts, item, &std::pair<Name, int>::first);
    if (known != counts.end()) ++known->second;
    else counts.emplace_back(item, 1);
  }
  std::vector<std::string> words;
  for (const auto& [item, count] : counts) words.push_back(cat(count, " ", ingredient(item)));
  return join(words, ", ");
}

std::vector<std::string> names_made(const std::vector<Plan>& plans) {
  std::vector<std::string> names;
  for (const Plan& plan : plans) {
    const std::string name = called(plan.recipe.output.name);
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
  }
  return names;
}

// The one that can be made now; else says what is in the way.
Plan choose(Player player, const std::string& wanted) {
  const std::vector<Plan> plans = plans_for(player, wanted);
  if (plans.empty()) refuse(cat("no recipe makes ", wanted));
  std::vector<Plan> ready;
  std::ranges::copy_if(plans, std::back_inserter(ready), [](const Plan& plan) {
    return plan.fits && plan.missing.empty();
  });
  // Only different names make the wish unclear. Several ready recipes for the same name don't, and
  // the first of them is taken.
  if (const auto names = names_made(ready); names.size() > 1) refuse(cat("which one: ", join(names, ", "), "?"));
  if (!ready.empty()) return ready.front();

  // There is at least one plan here, or the refusal above would have ended this. Fewest missing
  // ingredients count as nearest.
  const Plan& nearest = *std::ranges::min_element(plans, {}, [](const Plan& plan) { return plan.missing.size(); });
  const std::string name = called(nearest.recipe.output.name), takes = counted(nearest.recipe.items);
  if (!nearest.missing.empty()) refuse(cat(name, " takes ", takes, "; you lack ", counted(nearest.missing)));
  // Reached only when the nearest plan lacks nothing and yet wasn't ready, so the grid must be too
  // small for it.
  refuse(cat(name, " takes ", takes, " and a larger grid than yours of ", columns(player), " by ", rows(player),
      ", such as that of a crafting table"));
}

// Offers each cell's stack to the slots of "main" in turn until the cell is empty. The cell is
// read again before each slot, since one slot may take only a part. What fits nowhere stays in the
// grid.
void clear_grid(Hand& hand) {
  const Player player = hand.player();
  const Inventory& own = player.inventory();
  for (int cell = 1; cell <= own.size(grid); ++cell)
    for (int slot = 1; slot <= own.size("main") && !own.at(grid, cell).empty(); ++slot)
      if (own.at("main", slot).fits(own.at(grid, cell))) hand.move("craft", cell, "main", slot);
}

int craft_once(Hand& hand, const Plan& plan) {
  const int wide = plan.recipe.width, across = columns(hand.player());
  for (int i = 0; i < static_cast<int>(plan.from.size()); ++i) {
    // Cells of a shaped recipe are counted by its own width, those of the grid by the grid's. At
    // width 2 in a grid 3 across, i = 2 gives 2 / 2 * 3 + 0 = 3, which is slot 4, the first of the
    // second row. Without a shape the cells are filled in order.
    const int cell = wide ? i / wide * across + i % wide : i;
    const int from = plan.from[static_cast<std::size_t>(i)];
    if (from) hand.move("main", from, "craft", cell + 1, 1);
  }
  return hand.move("craftpreview", 1);
}

}  // namespace

std::string craft(Hand& hand, const std::string& wanted, int count) {
  const Player player = hand.player();
  if (!hand.form_name().empty() && !has_grid_before_them(player)) refuse("the open window has no crafting grid");
  clear_grid(hand);
  int made = 0;
  Name name{};
  // Whole rounds only, so more may be made than was asked for: with 4 at a time, a wish for 5
  // takes two rounds and gives 8.
  while (made < count) {
    try {
      // From the second round on it goes by the name of what was made first. This matches as a
      // whole name, so running out of ingredients can't lead over to another item that the first
      // wish would also have fitted.
      const Plan plan = choose(player, made ? called(name) : wanted);
      name = plan.recipe.output.name;
      made += craft_once(hand, plan);
      clear_grid(hand);
    } catch (const std::runtime_error& e) {
      // Before the error is told or thrown, so that a recipe laid out by half goes back to "main".
      clear_grid(hand);
      if (!made) throw;
      return cat("made only ", made, " ", called(name), ": ", e.what());
    }
  }
  return cat("made ", made, " ", called(name));
}

}  // namespace engine
