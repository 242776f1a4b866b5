// Recipes are found through the rarest item that they name, so that a grid is compared with a handful of them only.
#include "engine/items/crafting.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <unordered_map>
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/defs/loading.h"

namespace engine {
namespace {

// As it was registered: the items may come later, and aliases may change.
struct Registered {
  Method method;
  int width;
  double seconds;
  std::vector<Name> items;
  Text output;
  Leftovers leftovers;
};

// Items in rows, without the empty rows and columns around them.
struct Pattern {
  int width = 0, height = 0;
  std::vector<Name> cells{};
};

struct Rule {
  const Recipe* recipe;
  Pattern pattern;
  bool groups;  // else it names all its items
  Leftovers leftovers;
};

// All that is made from the registered recipes once the definitions are there.
struct Book {
  unsigned version = definitions_version();
  std::vector<Recipe> recipes{};
  std::vector<Rule> rules{};
  // Indexed by the number of a Method, so a fourth method needs a fourth map.
  std::unordered_map<Name, std::vector<const Rule*>> by_item[3]{};  // by method; "" = those that name none
  std::unordered_map<Name, std::vector<const Recipe*>> by_output{};
};

const Book& book_of_now();

struct Recipes {
  std::vector<Registered> registered;
  std::vector<double> repairs;  // the additional wear of each
  std::unique_ptr<Book> book;
  Recipes() {
    // Builds the book as soon as the definitions are finished, and not at the first grid, so that
    // the warnings about unknown items come at the start.
    when_definitions_finished([] { book_of_now(); });
  }
};
PerGame<Recipes> recipes;

bool is_group(Name ingredient) { return ingredient.starts_with("group:"); }
bool is_item(Name ingredient) { return !ingredient.empty() && !is_group(ingredient); }

// Width 3 with oak in the middle of the first and second row gives left = right = 1, top = 0,
// bottom = 1: a pattern of 1 by 2. Without any item the sizes come out negative or 0 and no cells
// are copied. The width mustn't be 0, and cells after the last full row are ignored.
Pattern trimmed(int width, const std::vector<Name>& cells) {
  const int height = static_cast<int>(cells.size()) / width;
  const auto at = [&](int x, int y) { return cells[static_cast<std::size_t>(y * width + x)]; };
  int left = width, right = -1, top = height, bottom = -1;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      if (!at(x, y).empty()) {
        left = std::min(left, x);
        right = std::max(right, x);
        top = std::min(top, y);
        bottom = y;
      }
  Pattern pattern{right - left + 1, bottom - top + 1};
  for (int y = top; y <= bottom; ++y)
    for (int x = left; x <= right; ++x) pattern.cells.push_back(at(x, y));
  return pattern;
}

// The recipe with today's names. An item that it lacks is noted and makes it nothing.
std::optional<Recipe> resolved(const Registered& r, std::map<std::string, int>& missing) {
  Recipe recipe{r.method, r.width, r.seconds, {}, ItemStack::read(r.output)};
  // One name is noted per recipe: a missing ingredient replaces a missing output, and a later one
  // replaces an earlier one. Groups aren't checked.
  Name lacks = recipe.output.known() ? Name() : recipe.output.name;
  for (Name item : r.items) {
    recipe.items.push_back(resolve(item));
    if (is_item(item) && !find_item(item)) lacks = item;
  }
  if (lacks.empty()) return recipe;
  ++missing[lacks.str()];
  return {};
}

std::unique_ptr<Book> make_book(const std::vector<Registered>& registered) {
  auto book = std::make_unique<Book>();
  // Rules point into recipes, and the maps into both. Without the room reserved here, a growing
  // vector would move its elements and leave those pointers dangling.
  book->recipes.reserve(registered.size());
  book->rules.reserve(registered.size());
  std::map<std::string, int> missing;
  std::set<std::vector<std::uint64_t>> known;
  std::unordered_map<Name, int> uses;
  for (const Registered& r : registered) {
    auto recipe = resolved(r, missing);
    if (!recipe) continue;
    // What makes two recipes the same: method, width, output and the resolved ingredients. Time
    // and leftovers aren't part of it, so of two fuels that differ just in seconds the first
    // registered stays.
    std::vector<std::uint64_t> all{static_cast<std::uint64_t>(r.method), static_cast<std::uint64_t>(r.width),
        std::hash<std::string>()(recipe->output.to_text())};
    for (Name item : recipe->items) {
      all.push_back(item.number());
      ++uses[item];
    }
    if (!known.insert(std::move(all)).second) continue;
    const Recipe& added = book->recipes.emplace_back(*std::move(recipe));
    if (!added.output.empty()) book->by_output[added.output.name].push_back(&added);
    Rule rule{&added, added.width ? trimmed(added.width, added.items) : Pattern{0, 0, added.items}, false, r.leftovers};
    rule.groups = std::any_of(added.items.begin(), added.items.end(), is_group);
    book->rules.push_back(std::move(rule));
  }
  for (const Rule& rule : book->rules) {
    // A cake of milk, milk and wool is filed under wool when nothing else uses them, since milk
    // counts twice. Whichever item a rule is filed under, a fitting grid must contain it, so
    // find_rule can't miss the rule. One made of groups alone goes under the empty name.
    Name rarest{};
    for (Name item : rule.pattern.cells)
      if (is_item(item) && (rarest.empty() || uses[item] < uses[rarest])) rarest = item;
    book->by_item[static_cast<int>(rule.recipe->method)][rarest].push_back(&rule);
  }
  // While modules still load, a missing item may yet be registered, so nothing is said.
  if (definitions_finished())
    for (const auto& [name, count] : missing)
      log_warning(
          "No item is called ", name, ", so ", count, count == 1 ? " recipe doesn't" : " recipes don't", " count");
  return book;
}

// May throw the old book away: pointers and references into it end with the next call after a
// change.
const Book& book_of_now() {
  Recipes& s = *recipes;
  if (!s.book || s.book->version != definitions_version()) s.book = make_book(s.registered);
  return *s.book;
}

void add_recipe(Registered recipe) {
  const auto refuse = [&](const char* why) {
    throw std::logic_error(cat("The recipe of ", recipe.output.empty() ? Text("a fuel") : recipe.output, " ", why));
  };
  if (std::none_of(recipe.items.begin(), recipe.items.end(), [](Name item) { return !item.empty(); }))
    refuse("has no ingredients");
  if (recipe.method != Method::fuel && ItemStack::read(recipe.output).empty()) refuse("makes nothing");
  if (!std::isfinite(recipe.seconds) || recipe.seconds < 0) refuse("takes no sensible time");
  recipes->registered.push_back(std::move(recipe));
  recipes->book = nullptr;
}

// Whether each item can get an ingredient of its own: those before may move on to another one that they fit too.
bool takes(const std::vector<Name>& ingredients, const std::vector<Name>& items, std::size_t item,
    std::vector<int>& taken_by, std::vector<bool>& tried) {
  for (std::size_t i = 0; i < ingredients.size(); ++i) {
    if (tried[i] || !matches(items[item], ingredients[i])) continue;
    tried[i] = true;
    // Ingredients wood, soft wood, dye and items pine, dye, oak: pine takes the first, dye the
    // third; oak fits only the first, so pine is asked to move, finds the second, and oak gets its
    // place. What is tried stays tried for this item, which keeps the recursion from going in
    // circles.
    if (taken_by[i] >= 0 && !takes(ingredients, items, static_cast<std::size_t>(taken_by[i]), taken_by, tried))
      continue;
    taken_by[i] = static_cast<int>(item);
    return true;
  }
  return false;
}

bool fits(const Rule& rule, const Pattern& grid, const std::vector<Name>& items) {
  const std::vector<Name>& wanted = rule.pattern.cells;
  if (rule.pattern.width == 0) {
    if (wanted.size() != items.size()) return false;
    std::vector<int> taken_by(wanted.size(), -1);
    for (std::size_t i = 0; i < items.size(); ++i) {
      std::vector<bool> tried(wanted.size());
      if (!takes(wanted, items, i, taken_by, tried)) return false;
    }
    return true;
  }
  if (rule.pattern.width != grid.width || rule.pattern.height != grid.height) return false;
  for (std::size_t i = 0; i < wanted.size(); ++i)
    if (wanted[i].empty() != grid.cells[i].empty() || !(wanted[i].empty() || matches(grid.cells[i], wanted[i])))
      return false;
  return true;
}

const Rule* find_rule(Method method, const Pattern& grid) {
  std::vector<Name> items;
  for (Name item : grid.cells)
    if (!item.empty()) items.push_back(item);
  const auto& rules = book_of_now().by_item[static_cast<int>(method)];
  const Rule* best = nullptr;
  const auto try_those_of = [&](Name item) {
    const auto found = rules.find(item);
    if (found == rules.end()) return;
    // false sorts before true, so a rule without groups wins. The addresses stand for the order of
    // registration, since the rules lie in one vector in that order. fits comes last because it
    // costs most.
    for (const Rule* rule : found->second)
      if ((!best || rule->groups < best->groups || (rule->groups == best->groups && rule < best)) &&
          fits(*rule, grid, items))
        best = rule;
  };
  for (Name item : items) try_those_of(item);
  // Rules under the empty name have groups throughout, so they can't beat one that has none and
  // needn't be looked at then.
  if (!best || best->groups) try_those_of(Name());
  return best;
}

// What two tools remember goes into one; nothing when they remember different things. Only descriptions may differ,
// since they tell how worn a tool is.
std::optional<ItemStack> joined(const ItemStack& a, const ItemStack& b) {
  ItemStack both = a;
  for (const auto& [key, text] : b.meta().fields()) {
    const bool both_have = a.meta().has(key);
    if (both_have && key != "description" && a.meta().text(key) != text) return {};
    if (!both_have) both.meta().set(key, text);
  }
  return both;
}

// Two worn tools of one kind make one that lasts as long as both together, and a little more or less.
ItemStack repaired(const std::vector<ItemStack>& cells) {
  const ItemStack* tools[2]{};
  int count = 0;
  // Counts on past two, so that a third stack in the grid prevents the repair.
  for (const ItemStack& stack : cells)
    if (!stack.empty() && count++ < 2) tools[count - 1] = &stack;
  if (count != 2 || recipes->repairs.empty()) return {};
  const auto& [a, b] = tools;
  if (a->name != b->name || a->def().kind != ItemKind::tool || !a->wear || !b->wear || group(a->name, "disable_repair"))
    return {};
  // Wears 60000 and 50000 leave 5536 and 15536 of 65536, together 21072, so the wear is 44464;
  // -0.05 adds floor(-3276.8 + 0.5) = -3277 and makes it 41187. Below 0 it becomes 0 further down;
  // above 65535 no tool comes out. Of several registered repairs the first counts.
  const int wear = a->wear + b->wear - 65536 + static_cast<int>(std::floor(recipes->repairs.front() * 65536 + 0.5));
  std::optional<ItemStack> made = wear > 65535 ? std::nullopt : joined(*a, *b);
  if (!made) return {};
  made->count = 1;
  made->wear = std::max(0, wear);
  return *made;
}

// One of each ingredient is used up. What stays of it goes into its cell when that has room.
void use_up(CraftResult& result, const std::vector<ItemStack>& cells, const Leftovers& leftovers) {
  result.rest = cells;
  for (ItemStack& cell : result.rest) {
    // Taken before anything is added: a single milk leaves its cell empty and the bucket lies down
    // there, while of three milks two stay and the bucket goes to the leftovers.
    const ItemStack used = cell.take(1);
    if (used.empty()) continue;
    for (const Leftover& leftover : leftovers) {
      if (!matches(used.name, leftover.of)) continue;
      if (ItemStack left = cell.add(ItemStack(resolve(leftover.stays))); !left.empty())
        result.leftovers.push_back(std::move(left));
      break;
    }
  }
}

// While the game loads, every registration asks for a new book: what burns is found without one.
const Registered* fuel_so_far(Name item) {
  // Ranks as find_rule does: an item named outright beats a group, and among equals the first
  // registered stays.
  const Registered* best = nullptr;
  for (const Registered& r : recipes->registered)
    if (r.method == Method::fuel && (!best || (is_group(best->items[0]) && is_item(r.items[0]))) &&
        matches(item, resolve(r.items[0])))
      best = &r;
  return best;
}

}  // namespace

void register_shaped(Text output, List<List<Name>> rows, Leftovers leftovers) {
  std::size_t width = 0;
  for (const List<Name>& row : rows) width = std::max(width, row.size());
  std::vector<Name> items;
  // Short rows are filled up: {a}, {b, c} becomes a, "", b, c with width 2. No rows at all would
  // give width 0, the mark of loose ingredients, but add_recipe refuses that for lack of
  // ingredients.
  for (const List<Name>& row : rows)
    for (std::size_t x = 0; x < width; ++x) items.push_back(x < row.size() ? row[x] : Name());
  add_recipe({Method::normal, static_cast<int>(width), 0, std::move(items), output, leftovers});
}
void register_shapeless(Text output, List<Name> ingredients, Leftovers leftovers) {
  add_recipe({Method::normal, 0, 0, {ingredients.begin(), ingredients.end()}, output, leftovers});
}
void register_cooking(Text output, Name input, double seconds, Leftovers leftovers) {
  add_recipe({Method::cooking, 0, seconds, {input}, output, leftovers});
}
void register_fuel(Name item, double seconds, Leftovers leftovers) {
  add_recipe({Method::fuel, 0, seconds, {item}, {}, leftovers});
}
void register_repair(double additional_wear) { recipes->repairs.push_back(additional_wear); }

bool remove_recipes(Name output) {
  recipes->book = nullptr;
  // The count in the output doesn't matter: "a:stick" removes what makes 4 and what makes 8. Fuels
  // are passed over, as their output is empty.
  return std::erase_if(recipes->registered, [&](const Registered& r) {
    return r.method != Method::fuel && ItemStack::read(r.output).name == resolve(output);
  });
}

CraftResult craft_result(Method method, int width, const std::vector<ItemStack>& cells) {
  std::vector<Name> names;
  for (const ItemStack& stack : cells) names.push_back(stack.empty() ? Name() : resolve(stack.name));
  // The inner max keeps the upper bound at 1 for an empty grid, as clamp needs its bounds in
  // order. The loop then fills the last row, which trimmed would otherwise drop.
  width = std::clamp(width, 1, std::max(1, static_cast<int>(names.size())));
  while (names.size() % static_cast<std::size_t>(width)) names.push_back({});

  CraftResult result;
  if (method == Method::fuel && names.size() == 1 && !definitions_finished()) {
    if (const Registered* fuel = cells[0].empty() ? nullptr : fuel_so_far(names[0])) {
      result.seconds = fuel->seconds;
      use_up(result, cells, fuel->leftovers);
    }
    return result;
  }
  if (const Rule* rule = find_rule(method, trimmed(width, names))) {
    result.output = rule->recipe->output;
    result.seconds = rule->recipe->seconds;
    // A rule with neither output nor time, a fuel of 0 seconds, uses nothing up.
    if (result) use_up(result, cells, rule->leftovers);
  } else if (method == Method::normal && !(result.output = repaired(cells)).empty()) {
    use_up(result, cells, {});
  }
  return result;
}

std::vector<Recipe> recipes_of(Name output) {
  std::vector<Recipe> recipes;
  const auto& by_output = book_of_now().by_output;
  if (const auto found = by_output.find(resolve(output)); found != by_output.end())
    for (const Recipe* recipe : found->second) recipes.push_back(*recipe);
  // Copies, since the pointers die with the book.
  return recipes;
}
std::vector<Recipe> all_recipes() { return book_of_now().recipes; }

}  // namespace engine
