// qor_craftguide.cpp: the page of the inventory on which players look recipes up.
#include <algorithm>
#include <map>
#include "br_pages/br_pages.h"
#include "qor_craftguide/parts.h"
#include "qor_craftguide/tables.h"

namespace brenmoor::qor_craftguide {
namespace {

constexpr int columns = 8, rows = 4, on_page = columns * rows, widest = 3;
// The ingredients end at arrow_x, and arrow_y is the middle one of three rows.
constexpr double top = 5.6, arrow_x = 3, arrow_y = 1;  // of the recipe, and of its arrow in there

// What one player has open. page_form writes pagemax, and the buttons for pages use the value of
// the last drawing. The pointer goes into the tables of recipes(), which are made once for a game;
// rnum counts from 1 and has a meaning only while it is set.
struct Browser {
  std::string filter{};
  int pagenum = 1, pagemax = 1;
  // No value means no search, an empty list a search without a hit.
  std::optional<std::vector<Name>> found{};  // by the search; else all items
  std::string lang_code{};
  Name prev_item{};  // clicked last
  bool show_usages = false;
  const std::vector<Recipe>* recipes = nullptr;  // those shown
  int rnum = 1;

  // The namespace has to be named, as the member recipes hides the function.
  const std::vector<Name>& items() const { return found ? *found : qor_craftguide::recipes().items; }
};
struct Browsers {
  std::map<std::string, Browser> browsers;
};
PerGame<Browsers> open_browsers;

// Goes round at both ends for single steps: of 4, 5 becomes 1 and 0 becomes 4.
int wrapped(int number, int last) { return number > last ? 1 : number < 1 ? last : number; }

// Drawing

std::string text_of_groups(std::vector<std::string> groups) {
  // Sorted, so that the order in which a recipe names its groups doesn't matter; a key in the
  // table is found only if it is in this order too.
  std::ranges::sort(groups);
  const auto known = std::ranges::find(group_texts, std::string_view(join(groups, ",")), &GroupText::groups);
  if (known != std::end(group_texts)) return S(known->text).str();
  for (std::string& group : groups) group = colored("yellow", group);
  return S("Any item belonging to the group(s): @1", join(groups, ", "));
}

// The item is an item string; for a group it is the one that is drawn for it.
std::string item_button(double x, double y, const std::string& item, const std::string& field,
    const std::vector<std::string>& groups = {}) {
  // The string may hold more than a name, so the lookups below use the name of the stack.
  const ItemStack stack(item);
  const std::string mark = groups.empty() ? "" : cat("\n", form_escape(S("G")));
  std::string text =
      cat("item_image_button[", x, ",", y, ";1.05,1.05;", form_escape(item), ";", form_escape(field), ";", mark, "]");
  std::string tip;
  // A group explains itself and gets no note about fuel, even if the item drawn for it burns.
  if (!groups.empty()) {
    tip = text_of_groups(groups);
  } else if (craft_result(Method::fuel, 1, {stack}).seconds > 0) {
    const std::string description = find_item(stack.name) ? stack.def().description.str() : S("Unknown Item").str();
    tip = cat(description, "\n", colored("orange", S("Fuel")));
  }
  if (!tip.empty()) text += cat("tooltip[", form_escape(field), ";", form_escape(tip), "]");
  return text;
}

std::string ingredient_button(double x, double y, Name ingredient) {
  if (!is_group(ingredient)) return item_button(x, y, ingredient.str(), ingredient.str());
  const std::vector<std::string> groups = groups_of(ingredient);
  const std::string item = item_for(ingredient).str();
  // With the groups after a dot the field differs from that of the same item as a plain
  // ingredient, and so does its tooltip. Drawn as "wool:red", the group "wool" gives
  // "wool:red.wool"; clicked_item cuts it off at the dot.
  return item_button(x, y, item, cat(item, ".", join(groups, "+")), groups);
}

std::string image_button(const char* picture, const char* field, double x, double y, const Text& tip) {
  return cat("image_button[", x, ",", y, ";0.8,0.8;craftguide_", picture, "_icon.png;", field, ";]tooltip[", field, ";",
      form_escape(tip), "]");
}

// Recipes without a width are laid out by the number of their ingredients: up to 1 in one column,
// 2 to 4 in two, more in three.
int width_of(const Recipe& recipe) {
  if (recipe.method == Method::cooking) return 1;
  if (recipe.width > 0) return recipe.width;
  const auto count = std::ranges::count_if(recipe.items, [](Name item) { return !item.empty(); });
  return count <= 1 ? 1 : count <= 4 ? 2 : 3;
}

// Needs browser.recipes to be set and rnum to lie within it.
std::string recipe_form(const Browser& browser) {
  const std::vector<Recipe>& all = *browser.recipes;
  const int count = static_cast<int>(all.size());
  const Recipe& recipe = all[static_cast<std::size_t>(browser.rnum - 1)];
  const std::string title =
      browser.show_usages ? S("Usage @1 of @2", browser.rnum, count) : S("Recipe @1 of @2", browser.rnum, count);
  std::string text = cat("label[5.5,", top + 1.1, ";", form_escape(title), "]");
  if (count > 1)
    text += image_button("prev", "recipe_prev", 5.5, top + 1.6, S("Previous recipe")) +
            image_button("next", "recipe_next", 6.2, top + 1.6, S("Next recipe"));

  // Empty places at the end are dropped, so that they don't add rows: a recipe of width 3 with
  // only its first row filled has used = 3 and height 1. Those in between keep their place.
  int used = static_cast<int>(recipe.items.size());
  while (used > 0 && recipe.items[static_cast<std::size_t>(used - 1)].empty()) --used;
  // Rounded up: 5 places in 2 columns make (5 + 1) / 2 = 3 rows. Ten ingredients without a width
  // would need 4 rows of 3 and are too big.
  const int width = width_of(recipe), height = (used + width - 1) / width;
  if (width > widest || height > widest)
    return text + cat("label[0,", top + 1.1, ";", form_escape(S("Recipe is too big to be displayed.")), "]");
  for (int slot = 0; slot < used; ++slot) {
    const Name ingredient = recipe.items[static_cast<std::size_t>(slot)];
    // A single row stands level with the arrow. Otherwise slot 4 of width 3 comes to row 1, column
    // 1; with width 2 the columns are at 1 and 2, right beside the arrow at 3.
    const double y = top + (height == 1 ? arrow_y : slot / width);
    if (!ingredient.empty()) text += ingredient_button(arrow_x - width + slot % width, y, ingredient);
  }

  const bool cooking = recipe.method == Method::cooking;
  if (cooking || recipe.width == 0) {
    const std::string tip =
        cooking ? S("Cooking time: @1", colored("yellow", number_text(recipe.seconds))) : S("Shapeless").str();
    // Picture and tooltip share this rectangle, as an image has no field that a tooltip could
    // name.
    const std::string place = cat(arrow_x + 0.25, ",", top + 0.5, ";0.5,0.5;");
    text += cat("image[", place, "craftguide_", cooking ? "furnace" : "shapeless", ".png]tooltip[", place,
        form_escape(tip), "]");
  }
  // The button shows the whole stack that is made, but its field is the bare name, by which a
  // click looks recipes up.
  return text + cat("image[", arrow_x, ",", top + arrow_y, ";1,1;br_pages_crafting_arrow.png]") +
         item_button(arrow_x + 1, top + arrow_y, recipe.output.to_text(), recipe.output.name.str());
}

std::string page_form(Browser& browser) {
  const std::vector<Name>& items = browser.items();
  const int count = static_cast<int>(items.size());
  // Kept for the buttons. 33 items make (33 + 31) / 32 = 2 pages, and an empty list still has one.
  browser.pagemax = std::max(1, (count + on_page - 1) / on_page);
  constexpr double y = 4.1;
  const std::string page = form_escape(colored("yellow", std::to_string(browser.pagenum)));
  std::string text = cat("style_type[item_image_button;padding=2]", "field[0.1,", y, ";2.4,0.8;filter;;",
      form_escape(browser.filter), "]", image_button("search", "search", 2.6, y, S("Search")),
      image_button("clear", "clear", 3.4, y, S("Reset")), "label[5.6,4.3;", page, " / ", browser.pagemax, "]",
      image_button("prev", "prev", 4.7, y, S("Previous page")), image_button("next", "next", 7.1, y, S("Next page")),
      "field_enter_after_edit[filter;true]field_close_on_enter[filter;false]", br_pages::close_button);
  if (items.empty()) text += cat("label[3,2;", form_escape(S("No items to show.")), "]");
  // Page 2 starts at item 32; the loop ends early on a last page that isn't full.
  const int first = (browser.pagenum - 1) * on_page;
  for (int i = first; i < std::min(first + on_page, count); ++i) {
    const std::string item = items[static_cast<std::size_t>(i)].str();
    text += item_button((i - first) % columns, (i - first) / columns, item, item);
  }

  // An item that was clicked but has no list leaves recipes null, and then the hint tells what a
  // further click does.
  if (browser.recipes) return text + recipe_form(browser);
  if (browser.prev_item.empty()) return text;
  const std::string hint =
      browser.show_usages
          ? cat(S("No usages."), "\n", S("Click again to show recipes."))
          : cat(S("No recipes."), "\n", S("Click again to show usages."));
  return text + cat("label[2,", top + 1, ";", form_escape(hint), "]");
}

// Clicks

void search(Browser& browser) {
  // Dropped first, so that items() gives all items and not the hits of the last search. With an
  // empty filter it stays that way.
  browser.found.reset();
  if (browser.filter.empty()) return;
  std::vector<Name> found;
  for (const Name item : browser.items()) {
    // Searched in the player's own language. Both texts are in lower case, so a filter with
    // capitals would find nothing.
    const std::string description = lower(translate(item_def(item).description, browser.lang_code));
    if (contains(lower(item.str()), browser.filter) || contains(description, browser.filter)) found.push_back(item);
  }
  browser.found = found;
}

// "" when no field is an item's.
std::string clicked_item(const FormFields& fields) {
  // A colon marks the field of an item; the page's other fields have none. The name ends at the
  // first character that can't belong to it, so "wool:red.wool" gives "wool:red".
  for (const auto& [field, _] : fields.all) {
    if (!contains(field, ":")) continue;
    // Unsigned, because isalnum isn't defined for negative values.
    const auto end = std::ranges::find_if(field, [](unsigned char c) {
      return !std::isalnum(c) && c != '_' && c != ':';
    });
    return {field.begin(), end};
  }
  return "";
}

// Whether the form has to be drawn anew.
bool answer(Browser& browser, const FormFields& fields) {
  if (fields.has("clear")) {
    // Everything goes back to the start but the language, which is set only on joining.
    browser = {.lang_code = browser.lang_code};
    return true;
  }
  if ((fields.enter() == "filter" || fields.has("search")) && fields.has("filter")) {
    const std::string filter = br_pages::search_text(fields["filter"]);
    // The same search again keeps the page that is open.
    if (filter == browser.filter) return false;
    browser.filter = filter;
    browser.pagenum = 1;
    // Reads the filter, so it comes after the assignment. The page is 1 again because the new list
    // may be shorter.
    search(browser);
    return true;
  }
  if (fields.has("prev") || fields.has("next")) {
    if (browser.pagemax == 1) return false;
    browser.pagenum = wrapped(browser.pagenum + (fields.has("next") ? 1 : -1), browser.pagemax);
    return true;
  }
  if (fields.has("recipe_prev") || fields.has("recipe_next")) {
    if (!browser.recipes) return false;
    browser.rnum =
        wrapped(browser.rnum + (fields.has("recipe_next") ? 1 : -1), static_cast<int>(browser.recipes->size()));
    return true;
  }
  const std::string item = clicked_item(fields);
  if (item.empty()) return false;
  // The first click on an item shows recipes, the second usages, the third recipes again; another
  // item starts with recipes. This compares with the item clicked before, so prev_item must change
  // after it.
  browser.show_usages = browser.prev_item == Name(item) && !browser.show_usages;
  browser.prev_item = item;
  const auto& lists = browser.show_usages ? recipes().usages : recipes().recipes;
  const auto found = lists.find(browser.prev_item);
  browser.recipes = found == lists.end() ? nullptr : &found->second;
  browser.rnum = 1;
  return true;
}

void load() {
  br_pages::register_page("qor_craftguide:craftguide",
      {
          .title = form_escape(S("Recipes")),
          .get =
              [](Player player, br_pages::Context& context) {
                return br_pages::make_formspec(
                    player, context, page_form(open_browsers->browsers[player.name()]), false, {});
              },
          .on_player_receive_fields =
              [](Player player, br_pages::Context&, const FormFields& fields) {
                // Draws the form anew only when the answer changed something.
                if (answer(open_browsers->browsers[player.name()], fields))
                  br_pages::set_player_inventory_formspec(player, nullptr);
                return false;
              },
      });
  // Starts afresh on each join, with the language that descriptions are searched in.
  on_join.add([](Player player) { open_browsers->browsers[player.name()] = {.lang_code = player.language()}; });
  on_leave.add([](Player player) { open_browsers->browsers.erase(player.name()); });
}

const Module module{"qor_craftguide", {.needs = {"br_pages"}}, load};

}  // namespace
}  // namespace brenmoor::qor_craftguide
