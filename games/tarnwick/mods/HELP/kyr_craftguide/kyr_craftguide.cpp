// kyr_craftguide.cpp: what stands in the book, and how it is searched.
#include <deque>
#include "kyr_craftguide/parts.h"

namespace tarnwick::kyr_craftguide {
namespace {

// Collects the game's recipes by what they make and by what they use, and answers which items and
// recipes a player gets to see. The Book is built in one go: find_usages() reads the items,
// recipes and fuels that find_recipes() leaves behind, so their order is fixed. The State holds
// what is registered through the functions below, the remembered searches and the data of each
// player. Custom crafts are copied when the Book is built, so later ones don't enter it. The form
// calls recipes_for() and search(), which apply the registered filters to the Book's lists.
struct Book {
  // A deque, because adding at its end leaves the addresses of earlier elements valid. In a vector
  // the pointers in both caches would dangle once it grew.
  std::deque<CraftRecipe> written;  // recipes lie here; the lists point to them
  std::vector<Name> items;
  // usages_cache has an entry for each listed item, even an empty one, while recipes_cache has one
  // only where something makes the item.
  std::map<Name, Recipes> recipes_cache, usages_cache;
  // In seconds. It also covers items that aren't listed in the book, as they can still appear in a
  // recipe.
  std::map<Name, double> fuel_cache;
  Book();
  void find_recipes();
  void find_usages();
};
PerGame<Book> book;

// Unlike the Book, this goes on changing while the game runs.
struct State {
  std::map<Name, CraftType> craft_types;
  std::vector<CraftRecipe> custom_crafts;
  std::map<Name, RecipeFilter> recipe_filters;
  std::map<Name, SearchFilter> search_filters;
  std::map<Name, FormElement> elements;
  std::map<std::string, std::optional<std::vector<Name>>> searches;  // the latest; nothing: searched only once
  std::unordered_map<Object, PlayerData> players;
};
PerGame<State> state;

// Throws std::invalid_argument, so a registration that fails a check stores nothing.
void need(bool there, const char* function, const char* what) {
  if (!there) throw std::invalid_argument(cat("kyr_craftguide.", function, "(): ", what));
}

// "kyr_core:wood 4" gives kyr_core:wood. Without a space find() returns npos and the whole text is
// taken.
Name item_in(std::string_view output) { return Name(output.substr(0, output.find(' '))); }

// For cooking the seconds take the place of the width, and draw_recipe() reads them back as the
// cooking time.
CraftRecipe written_out(const engine::Recipe& recipe) {
  if (recipe.method == Method::cooking) return {"cooking", recipe.seconds, recipe.items, recipe.output.to_text()};
  return {"normal", recipe.width, recipe.items, recipe.output.to_text()};
}

// Recipes are first sorted by output, so that each item can then pick up its list in one step.
// Fuel recipes are left out here because burning times are asked for item by item below.
void Book::find_recipes() {
  std::map<Name, Recipes> by_output;
  const auto is_enchanted = [](Name item) { return group(item, "enchanted") > 0; };  // done as with the plain one
  for (const engine::Recipe& recipe : all_recipes())
    if (recipe.method != Method::fuel && std::ranges::none_of(recipe.items, is_enchanted))
      by_output[recipe.output.name].push_back(&written.emplace_back(written_out(recipe)));
  // These follow the game's own recipes, and so come later when a player steps through an item's
  // list.
  for (const CraftRecipe& recipe : state->custom_crafts)
    by_output[item_in(recipe.output)].push_back(&written.emplace_back(recipe));

  for (const ItemDef* def : all_items()) {
    if (def->name.empty()) continue;
    // Stored before the checks that keep an item out of the book, so that its burning time is
    // known wherever it is shown.
    const double seconds = craft_result(Method::fuel, 1, {ItemStack(def->name)}).seconds;
    if (seconds > 0) fuel_cache[def->name] = seconds;
    if (def->groups["not_in_craft_guide"] == 1 || def->description.empty()) continue;
    const auto made = by_output.find(def->name);
    if (made != by_output.end()) recipes_cache[def->name] = made->second;
    // An item without a recipe is still listed if it burns, since it has a fuel usage to show. One
    // that is merely an ingredient is not.
    if (made != by_output.end() || seconds > 0) items.push_back(def->name);
  }
  std::ranges::sort(items, {}, [](Name item) { return std::string_view(item.text()); });
}

// A recipe that takes any item of a group is shown with the very item that is asked for.
CraftRecipe with_item(CraftRecipe recipe, Name group, Name item) {
  // Only the cells of this very group change; with "group:wood" replaced, a "group:stick" stays.
  // The recipe is a copy, so the one in the Book keeps its groups.
  std::ranges::replace(recipe.items, group, item);
  return recipe;
}

void Book::find_usages() {
  std::map<Name, std::vector<Name>> members;
  // Each group is matched against the items once and then kept, as many recipes share the same
  // groups.
  const auto members_of = [&](Name group) -> const std::vector<Name>& {
    const auto [found, is_new] = members.try_emplace(group);
    if (is_new)
      std::ranges::copy_if(items, std::back_inserter(found->second), [&](Name item) { return matches(item, group); });
    return found->second;
  };
  // The entries must exist before the loop, because tell() skips an item it doesn't find and takes
  // it for one that isn't listed.
  for (const Name item : items) usages_cache[item];
  for (const auto& [_, list] : recipes_cache)
    for (const CraftRecipe* recipe : list) {
      // An item gets each recipe once, no matter how many cells it fills: nine cells of one item
      // make one usage.
      std::unordered_set<Name> told;
      // make runs only once the item is accepted, so no copy is written for a usage that is then
      // dropped.
      const auto tell = [&](Name item, auto make) {
        if (const auto found = usages_cache.find(item); found != usages_cache.end() && told.insert(item).second)
          found->second.push_back(make());
      };
      // Plain ingredients go first. An item that is named outright and is also in one of the
      // groups thus gets the recipe itself and not a filled-in copy.
      for (const Name item : recipe->items)
        if (!item.starts_with("group:")) tell(item, [&] { return recipe; });
      for (const Name group : recipe->items)
        if (group.starts_with("group:"))
          for (const Name item : members_of(group))
            tell(item, [&] { return &written.emplace_back(with_item(*recipe, group, item)); });
    }
  // Fuel comes last in the usages, and its empty output is what makes draw_recipe() show a flame.
  for (const Name item : items)
    if (fuel_cache.contains(item)) usages_cache[item].push_back(&written.emplace_back(CraftRecipe{"fuel", 1, {item}}));
}

Book::Book() {
  find_recipes();
  find_usages();
}

Recipes filtered(Recipes recipes, Player player) {
  // Each filter gets what the one before it left over, so a recipe has to pass them one after
  // another.
  for (const auto& [_, filter] : state->recipe_filters) recipes = filter(recipes, player);
  return recipes;
}
Recipes filtered(const std::map<Name, Recipes>& all, Name item, Player player) {
  const auto found = all.find(item);
  return found == all.end() ? Recipes() : filtered(found->second, player);
}

// "+name=value,value" in a search.
struct FilterPart {
  // at is the place of the "+", end the one just after the last value, where the search for the
  // next part goes on.
  std::size_t at, end;
  Name name;
  std::vector<std::string> values;
};
// In "log +groups=wood,tree" the "+" is at 4, the "=" at 11 and the end at 21, with the values
// wood and tree. A "+" that lacks a name, the "=" or a value is passed over as ordinary text.
std::optional<FilterPart> filter_part(std::string_view text, std::size_t from) {
  const auto word_end = [&](std::size_t i, std::string_view also) {
    // The cast matters: isalnum() is undefined for negative values, which bytes outside of ASCII
    // can have as plain char.
    while (i < text.size() && (std::isalnum(static_cast<unsigned char>(text[i])) || contains(also, text.substr(i, 1))))
      ++i;
    return i;
  };
  for (std::size_t at = text.find('+', from); at != text.npos; at = text.find('+', at + 1)) {
    const std::size_t name_end = word_end(at + 1, "_");
    if (name_end == at + 1 || name_end >= text.size() || text[name_end] != '=') continue;
    const std::size_t end = word_end(name_end + 1, "_,");
    if (end > name_end + 1)
      return FilterPart{at, end, Name(text.substr(at + 1, name_end - at - 1)),
          split(text.substr(name_end + 1, end - name_end - 1), ",")};
  }
  return {};
}

bool has_all_groups(Name item, const std::vector<std::string>& groups) {
  return std::ranges::all_of(groups, [&](const std::string& group) { return item_def(item).groups.has(group); });
}

// Only those searched more than once are kept, and never more than players type in a while.
void remember_search(const std::string& text, const std::vector<Name>& found) {
  constexpr std::size_t most = 100;
  // The first search for a text leaves only a mark, the second stores its list, and from the third
  // on search() can use it. At 100 texts the whole map is emptied before a new one goes in.
  const auto known = state->searches.find(text);
  if (known != state->searches.end()) {
    known->second = found;
    return;
  }
  if (state->searches.size() == most) state->searches.clear();
  state->searches[text] = std::nullopt;
}

void load() {
  add_search_filter("groups", has_all_groups);
  load_progressive_mode();
  load_form();
}

const Module module{"kyr_craftguide", {}, load};

}  // namespace

const std::vector<Name>& init_items() { return book->items; }
double burning_time(Name item) {
  const auto found = book->fuel_cache.find(item);
  return found == book->fuel_cache.end() ? 0 : found->second;
}
const CraftType* find_craft_type(Name type) {
  const auto found = state->craft_types.find(type);
  return found == state->craft_types.end() ? nullptr : &found->second;
}

void register_craft_type(Name name, const CraftType& type) {
  constexpr const char* function = "register_craft_type";
  need(!name.empty(), function, "'name' field missing");
  need(!type.description.empty(), function, "'description' field missing");
  need(!type.icon.empty(), function, "'icon' field missing");
  state->craft_types[name] = type;
}
// width means columns, 0 for a shapeless recipe, or seconds if the type is "cooking".
void register_craft(const CraftRecipe& recipe) {
  constexpr const char* function = "register_craft";
  need(!recipe.type.empty(), function, "'type' field missing");
  need(recipe.width.has_value(), function, "'width' field missing");
  need(!recipe.output.empty(), function, "'output' field missing");
  need(!recipe.items.empty(), function, "'items' field missing");
  state->custom_crafts.push_back(recipe);
}

void add_recipe_filter(Name name, RecipeFilter filter) {
  need(!name.empty(), "add_recipe_filter", "filter name missing");
  need(bool(filter), "add_recipe_filter", "filter function missing");
  state->recipe_filters[name] = filter;
}
void remove_recipe_filter(Name name) { state->recipe_filters.erase(name); }
// Drops the filters set so far, where add_recipe_filter() puts one beside them.
void set_recipe_filter(Name name, RecipeFilter filter) {
  need(!name.empty(), "set_recipe_filter", "filter name missing");
  need(bool(filter), "set_recipe_filter", "filter function missing");
  state->recipe_filters = {{name, filter}};
}
std::map<Name, RecipeFilter>& get_recipe_filters() { return state->recipe_filters; }

// The name is what players type after the "+". It should consist of lower-case letters, digits and
// underscores, as the form lowers the text and filter_part() ends a name at anything else.
void add_search_filter(Name name, SearchFilter filter) {
  need(!name.empty(), "add_search_filter", "filter name missing");
  need(bool(filter), "add_search_filter", "filter function missing");
  state->search_filters[name] = filter;
}
void remove_search_filter(Name name) { state->search_filters.erase(name); }
std::map<Name, SearchFilter>& get_search_filters() { return state->search_filters; }

void add_formspec_element(Name name, const FormElement& element) {
  constexpr const char* function = "add_formspec_element";
  need(bool(element.element), function, "'element' field not defined");
  need(!element.type.empty(), function, "'type' field not defined");
  // A known kind leaves at least its brackets even without values, so an empty text means that the
  // kind isn't supported.
  if (element_text(element.type, {}).empty())
    need(false, function, cat("'", element.type, "' type not supported by the API").c_str());
  state->elements[name] = element;
}
void remove_formspec_element(Name name) { state->elements.erase(name); }
std::map<Name, FormElement>& get_formspec_elements() { return state->elements; }

// Creates the data at the first call, and takes the language only then. The reference holds until
// forget() is called for the player.
PlayerData& data_of(Player player) {
  const auto [found, is_new] = state->players.try_emplace(player);
  PlayerData& data = found->second;
  if (is_new && !player.language().empty()) data.lang_code = player.language();
  return data;
}
bool has_data(Player player) { return state->players.contains(player); }
void forget(Player player) { state->players.erase(player); }

// Keeps an item if at least one recipe or usage is left for this player. The filters run for each
// item of the book, which makes this far dearer than init_items().
std::vector<Name> get_filtered_items(Player player) {
  std::vector<Name> items;
  std::ranges::copy_if(book->items, std::back_inserter(items), [&](Name item) {
    return !filtered(book->recipes_cache, item, player).empty() || !filtered(book->usages_cache, item, player).empty();
  });
  return items;
}

// Falls back on usages when no recipe is left, and turns show_usages on so that the form's caption
// agrees. An item that isn't in the book leaves the flag alone.
Recipes recipes_for(Name item, PlayerData& data, Player player) {
  Recipes recipes = filtered(book->recipes_cache, item, player);
  if (recipes.empty()) {
    if (!book->usages_cache.contains(item)) return {};
    data.show_usages = true;
  }
  return data.show_usages ? filtered(book->usages_cache, item, player) : recipes;
}

void search(PlayerData& data) {
  const auto known = state->searches.find(data.filter);
  if (known != state->searches.end() && known->second) {
    data.items = *known->second;
    return;
  }
  std::string wanted = data.filter;
  bool has_parts = false;
  std::vector<std::pair<SearchFilter, std::vector<std::string>>> asked;
  if (!state->search_filters.empty())
    for (auto part = filter_part(data.filter, 0); part; part = filter_part(data.filter, part->end)) {
      // Only what stands before the first part counts as text: "log +groups=wood" looks for "log"
      // among the items in the group wood.
      if (!std::exchange(has_parts, true)) wanted = trim(std::string_view(data.filter).substr(0, part->at));
      if (const auto filter = state->search_filters.find(part->name); filter != state->search_filters.end())
        asked.emplace_back(filter->second, part->values);
    }
  const auto has_text = [&](Name item) {
    // Looks in the item name and the description in the player's language at once. Only the
    // description is lowered here, so wanted has to come in lower case.
    return wanted.empty() || contains(cat(item, lower(translate(item_def(item).description, data.lang_code))), wanted);
  };
  const auto passes = [&](Name item) {
    // If parts were typed but none names a known filter, nothing is found, instead of the search
    // acting as if they weren't there.
    if (has_parts && asked.empty()) return false;
    return std::ranges::all_of(asked, [&](const auto& ask) { return ask.first(item, ask.second); }) && has_text(item);
  };
  std::vector<Name> found;
  // Starts from items_raw and not from the list on show, so a new search isn't narrowed by the
  // last one.
  std::ranges::copy_if(data.items_raw, std::back_inserter(found), passes);
  // With recipe filters the list depends on the player, so it must not be shared with others.
  if (state->recipe_filters.empty()) remember_search(data.filter, found);
  data.items = std::move(found);
}

// The width, the language and items_raw stay. With the filter empty, items_raw can be copied back
// without a search.
void reset(PlayerData& data) {
  data.filter.clear();
  data.query_item = {};
  data.recipes.clear();
  data.pagenum = 1;
  data.rnum = 1;
  data.show_usages = false;
  data.items = data.items_raw;
}

}  // namespace tarnwick::kyr_craftguide
