// The recipe book: every item that can be crafted, cooked or burnt, what makes it and what it is good for.
#pragma once
#include <functional>
#include <unordered_set>
#include "tarnwick.h"

namespace tarnwick::kyr_craftguide {

void show(const std::string& player);  // opens the book where it was left

struct CraftRecipe {
  Name type;                    // "normal", "cooking", "fuel" or a craft type
  std::optional<double> width;  // 0 = shapeless; cooking: the seconds that it takes
  std::vector<Name> items;      // cell by cell, "" = empty; "group:wood,flammable" for any item that has these groups
  std::string output{};         // none for what burns
};
using Recipes = std::vector<const CraftRecipe*>;

// Recipes of other kinds than those of grids and furnaces. While modules load; what is missing throws.
struct CraftType {
  Text description, icon;
};
void register_craft_type(Name name, const CraftType& type);
void register_craft(const CraftRecipe& recipe);

inline constexpr int DEFAULT_SIZE = 10;  // items in a row of the page

// What the book remembers of a player until they leave.
struct PlayerData {
  std::string filter{};  // what is searched, in lower case
  int pagenum = 1, pagemax = 1;
  int iX = DEFAULT_SIZE;                   // items in a row
  std::vector<Name> items_raw{}, items{};  // what may be found, and what was
  std::string lang_code = "en";
  std::vector<Name> inv_items{};    // whatever the player has held, the latest first
  std::unordered_set<Name> held{};  // the same
  std::size_t stored = 0;           // so many of them are stored with the player
  Name query_item{};                // the item whose recipes are shown
  Recipes recipes{};
  int rnum = 1;  // which of them
  bool show_usages = false;
};

// A filter takes recipes out of everybody's book; the search "+name=value,value" asks a search filter about each item.
using RecipeFilter = Handler<Recipes(const Recipes&, Player)>;
using SearchFilter = Handler<bool(Name item, const std::vector<std::string>& values)>;
void add_recipe_filter(Name name, RecipeFilter filter);
void remove_recipe_filter(Name name);
void set_recipe_filter(Name name, RecipeFilter filter);  // in place of all others
std::map<Name, RecipeFilter>& get_recipe_filters();
void add_search_filter(Name name, SearchFilter filter);
void remove_search_filter(Name name);
std::map<Name, SearchFilter>& get_search_filters();

// More elements on the form. `element` answers the values of its kind of element but for the name
// of its field, or nothing.
struct FormElement {
  Name type;  // box, label, image, button, tooltip, item_image, image_button or item_image_button
  Handler<std::vector<Value>(const PlayerData&)> element;
  Handler<void(Player, PlayerData&)> action;  // when it is pressed
};
void add_formspec_element(Name name, const FormElement& element);
void remove_formspec_element(Name name);
std::map<Name, FormElement>& get_formspec_elements();

}  // namespace tarnwick::kyr_craftguide
