/*
 * Drives the craft guide through the form a player sees: it presses fields as one player and looks
 * in the resulting form text for item buttons, labels and pictures. A small set of items and
 * recipes is registered first, then a helper opens the guide's tab and wraps pressing and
 * searching. One test covers the list with its search and pages, the other recipes and usages.
 * Presses build on one another, since the form remembers the filter, page and chosen item, so
 * their order matters.
 */
#include "testing/meadow.h"

namespace brenmoor::qor_craftguide {
namespace {

void define() {
  // The leading colon belongs to registration only; recipes and searches name the same items
  // without it.
  for (const char* item : {"a", "b", "c", "d", "e", "f", "five", "wide", "ghost", "hot", "two"})
    register_craftitem(cat(":try:", item), {.description = cat("Thing ", item)});
  // No other item defined here is in these groups, so this one can fill all three cells of
  // try:two.
  edit_item("try:a").groups = {{"odd", 1}, {"even", 1}};
  register_craftitem(":try:nameless", {});
  register_shapeless("try:five", {"try:a", "try:b", "try:c", "try:d", "try:e"});
  register_shaped("try:wide", {{"try:a", "try:a", "try:a", "try:a"}});
  // Neither the item nor the group exists, so both recipes are dropped and try:ghost must stay out
  // of the list.
  register_shaped("try:ghost", {{"try:missing"}});
  register_shaped("try:ghost", {{"group:missing"}});
  register_shaped("try:two", {{"group:odd", "group:even", "group:odd,even"}});
  register_cooking("try:hot", "try:f", 7);
}

struct Guide : Meadow {
  Guide() : Meadow(define) { anna.press("br_pages_nav_tabs", "2"); }
  std::string click(const char* field) {
    anna.press(field);
    return plain_text(anna.form());
  }
  std::string search(const char* text) {
    anna.press({{"filter", text}, {"search", ""}});
    return plain_text(anna.form());
  }
};

const Test searching{
    "the guide lists what is made or needed, page by page", [] {
      Guide guide;
      const auto items = [&] {
        std::string names;
        const std::string form = guide.anna.form();
        // Cutting at the first button keeps the rest of the form out; the third field of a button
        // is the item's name.
        for (const std::string& part : split(form.substr(form.find("item_image_button[")), "item_image_button["))
          names += split(part, ";")[2] + " ";
        return names;
      };
      guide.search("THING");
      SAME(items(), "try:a try:b try:c try:d try:e try:f try:five try:hot try:two try:wide ");
      guide.search("try:f");
      SAME(items(), "try:f try:five ");
      CHECK(contains(guide.search("no such thing"), "No items to show."));
      const std::string all = guide.click("clear");
      const auto page = [&](const std::string& form) { return form.substr(form.find("label[5.6,4.3;"), 22); };
      // Back from the first page wraps to the last, so one step on must land on the first again.
      guide.click("prev");
      SAME(page(guide.click("next")), page(all));
      CHECK(page(guide.click("next")) != page(all));
    }};

const Test recipes{
    "a click shows how an item is made, another one what is made of it", [] {
      Guide guide;
      guide.search("try:");
      std::string form = guide.click("try:a");
      CHECK(contains(form, "No recipes.\nClick again to show usages."));
      form = guide.click("try:a");
      CHECK(contains(form, "Usage 1 of 3"));  // one for each recipe, however many of its cells it fills
      CHECK(contains(guide.click("recipe_prev"), "Usage 3 of 3"));
      CHECK(contains(guide.click("try:wide"), "Recipe is too big to be displayed."));
      form = guide.click("try:five");
      CHECK(contains(form, "Recipe 1 of 1"));
      // Loose ingredients fill rows of three: the fifth has index 4, so column 4 % 3 = 1 and row 4
      // / 3 = 1, which is 1,6.6.
      CHECK(contains(form, "[0,5.6;1.05,1.05;try:a;") && contains(form, "[1,6.6;1.05,1.05;try:e;"));
      CHECK(contains(form, "craftguide_shapeless.png") && contains(form, "Shapeless"));
      form = guide.click("try:hot");
      CHECK(contains(form, "craftguide_furnace.png") && contains(form, "Cooking time: 7"));
      CHECK(contains(guide.click("try:hot"), "No usages.\nClick again to show recipes."));
      form = guide.click("try:two");
      // Groups without a text of their own are listed sorted, with the comma escaped for the form.
      CHECK(contains(form, "try:a.odd+even;") && contains(form, "Any item belonging to the group(s): even\\, odd"));
      guide.search("default:pick_wood");
      form = guide.click("default:pick_wood");
      CHECK(contains(form, "Any wood planks") && contains(form, "default:wood.wood;"));
      // A player reads where they lie, also when any kind will do.
      const std::string read = guide.anna.line("form");
      for (const char* place : {"wood.wood \"Any wood planks\" in row 1, column 3",
               "stick.stick \"Any stick\" in row 3, column 2", "\"Wooden Pickaxe / Fuel\" is made"})
        if (!contains(read, place)) check_failed(__FILE__, __LINE__, read);
      // What follows the dot is only the group; the click opens the item before it.
      CHECK(contains(guide.click("default:wood.wood"), "Wood Planks"));
    }};

}  // namespace
}  // namespace brenmoor::qor_craftguide
