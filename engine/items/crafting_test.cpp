/*
 * Tries crafting on one small set of items and recipes, which each test sets up with define. The
 * tests put in a grid and compare what comes out, mostly as text: which recipe wins, what one use
 * leaves behind, how tools are repaired, and how recipes are listed and removed. Some recipes fit
 * the same grid, so their order in define matters: the earlier of two equal ones wins.
 */
#include "engine/base/log.h"
#include "engine/items/crafting.h"
#include "engine/testing/definitions.h"

namespace engine {
namespace {

void define() {
  for (const char* name :
      {"stick", "glass", "bottle", "bucket", "milk", "wool", "cake", "bed", "lava", "dye", "paint", "iron", "coal"})
    register_craftitem(Name("a:" + std::string(name)), ItemDef{});
  register_node("a:oak", ItemDef{.groups = {{"wood", 1}, {"flammable", 1}}});
  register_node("a:pine", ItemDef{.groups = {{"wood", 1}, {"soft", 1}}});
  register_tool("a:axe", ItemDef{});
  register_tool("a:clock", ItemDef{.groups = {{"disable_repair", 1}}});
  register_alias("old oak", "a:oak");
  register_shaped("a:axe", {{"group:wood", "group:wood"}, {"group:wood", "a:stick"}, {"", "a:stick"}});
  register_shaped("a:stick 4", {{"group:wood"}, {"group:wood"}});
  // An alias for a:oak, so the next line repeats this recipe and a:stick has two recipes, not
  // three.
  register_shaped("a:stick 8", {{"old oak"}, {"old oak"}});
  register_shaped("a:stick 8", {{"a:oak"}, {"a:oak"}});
  // Trimmed to one column of two woods, the shape of the first stick recipe, which therefore wins
  // until it is removed.
  register_shaped("a:bed", {{"group:wood", ""}, {"group:wood", ""}, {"", ""}});  // comes after the sticks
  register_shapeless("a:paint", {"group:wood", "group:wood,soft", "a:dye"});
  register_shapeless("a:cake", {"a:milk", "a:milk", "a:wool"}, {{"a:milk", "a:bucket"}});
  // a:sugar is never registered: the recipe is left out of the lists and leads to the warning that
  // the last test looks for.
  register_shapeless("a:cake", {"a:sugar"});
  register_cooking("a:coal", "group:wood", 10);
  register_cooking("a:glass", "a:pine");
  // Registered before the fuel for a:pine, yet pine burns 7.5 seconds, as a named item goes before
  // a group.
  register_fuel("group:wood", 15);
  register_fuel("a:pine", 7.5);
  register_fuel("a:lava", 1000, {{"a:lava", "a:bucket"}});
  register_repair(-0.05);
}

std::string text_of(const std::vector<ItemStack>& stacks) {
  std::string text;
  for (const ItemStack& stack : stacks) text += stack.to_text() + ";";
  return text;
}

const Test grids{
    "a pattern may stand anywhere in the grid but isn't mirrored; loose ingredients lie in any order", [] {
      const Definitions game(define);
      const ItemStack no, oak = "a:oak", pine = "a:pine", stick = "a:stick", dye = "a:dye";
      const struct {
        int width;
        std::vector<ItemStack> cells;
        const char* makes;
      } cases[] = {{3, {oak, pine, no, oak, stick, no, no, stick, no}, "a:axe"},
          {3, {no, oak, pine, no, oak, stick, no, no, stick}, "a:axe"},
          {3, {no, pine, oak, no, stick, oak, no, stick, no}, ""},
          {3, {oak, pine, no, oak, stick, no, no, stick, dye}, ""}, {2, {oak, pine, oak, stick}, ""},
          {2, {no, pine, no, pine}, "a:stick 4"}, {2, {pine, no, pine}, "a:stick 4"},
          {3, {no, no, no, no, oak, no, no, oak, no}, "a:stick 8"},  // names all its items
          {3, {oak, dye, no, no, no, no, no, no, pine}, "a:paint"},
          {3, {pine, dye, no, no, no, no, no, no, oak}, "a:paint"},  // the soft wood must go where only it fits
          {3, {oak, dye, oak}, ""}, {3, {pine, dye, pine, pine}, ""}, {0, {}, ""}, {3, {no, no, no}, ""}};
      // The cells are compared along with the output, so that a failure shows which grid it was.
      for (const auto& c : cases)
        SAME(values(text_of(c.cells), craft_result(Method::normal, c.width, c.cells).output.to_text()),
            values(text_of(c.cells), c.makes));
    }};

const Test use{
    "one of each ingredient is used up, and what stays of it is neither lost nor doubled", [] {
      const Definitions game(define);
      // The first milk is alone in its cell, so the bucket takes its place; in the third cell two
      // milks remain, so that bucket is listed apart.
      const CraftResult cake = craft_result(Method::normal, 3, {"a:milk", "a:wool 5", "a:milk 3"});
      SAME(cat(cake.output.to_text(), " ", text_of(cake.rest), " ", text_of(cake.leftovers)),
          "a:cake a:bucket;a:wool 4;a:milk 2; a:bucket;");

      const CraftResult lava = craft_result(Method::fuel, 1, {"a:lava"});
      SAME(cat(lava.seconds, " ", text_of(lava.rest), text_of(lava.leftovers)), "1000 a:bucket;");
      SAME(craft_result(Method::fuel, 1, {"a:oak"}).seconds, 15);
      SAME(craft_result(Method::fuel, 1, {"a:pine 3"}).seconds, 7.5);
      CHECK(!craft_result(Method::fuel, 1, {"a:bucket"}) && !craft_result(Method::fuel, 1, {ItemStack()}));
      // Pine is a wood too, for which coal was registered earlier with 10 seconds; the recipe that
      // names it wins, with the default of 3 seconds.
      const CraftResult glass = craft_result(Method::cooking, 1, {"a:pine 2"});
      SAME(cat(glass.output.to_text(), " ", glass.seconds, " ", text_of(glass.rest)), "a:glass 3 a:pine;");
    }};

ItemStack named(const char* name, int wear) {
  ItemStack axe("a:axe", 1, wear);
  axe.meta().set("name", name);
  return axe;
}

const Test repair{
    "two worn tools of one kind join, with a little on top, unless one would lose its name", [] {
      const Definitions game(define);
      // Wears 100 and 60000 come to -8713 with the gain, which is held at 0: a new axe. An unworn
      // partner, a disable_repair tool, two kinds or two names give nothing.
      const struct {
        ItemStack a, b;
        const char* makes;
      } cases[] = {{"a:axe 1 60000", "a:axe 1 50000", "a:axe 1 41187"}, {"a:axe 1 100", "a:axe 1 60000", "a:axe"},
          {"a:axe 1 100", "a:axe", ""}, {"a:clock 1 60000", "a:clock 1 50000", ""},
          {"a:axe 1 100", "a:clock 1 100", ""}, {named("Fang", 1), named("Fang", 9), "a:axe 1 0 {\"name\":\"Fang\"}"},
          {named("Fang", 1), "a:axe 1 9", "a:axe 1 0 {\"name\":\"Fang\"}"},
          {"a:axe 1 9", named("Fang", 1), "a:axe 1 0 {\"name\":\"Fang\"}"}, {named("Fang", 1), named("Claw", 1), ""}};
      // Five cells in rows of three, with gaps: the tools needn't lie side by side.
      for (const auto& c : cases)
        SAME(craft_result(Method::normal, 3, {{}, c.a, {}, {}, c.b}).output.to_text(), c.makes);
      CHECK(craft_result(Method::normal, 3, {"a:axe 1 9", "a:axe 1 9", "a:axe 1 9"}).output.empty());
      SAME(text_of(craft_result(Method::normal, 3, {"a:axe 1 9", "a:axe 1 9"}).rest), ";;");
    }};

const Test books{
    "recipes are listed once, without those that can't be made, and can be removed", [] {
      const Definitions game(define);
      SAME(recipes_of("a:stick").size(), 2);
      SAME(recipes_of("a:cake").size(), 1);  // there is no sugar
      bool told = false;
      for (const LogLine& line : log_lines())
        told |= line.text == "No item is called a:sugar, so 1 recipe doesn't count";
      CHECK(told);
      const Recipe axe = recipes_of("a:axe").at(0);
      // Items are listed row by row with their gaps: index 3 is the right cell of the second row.
      SAME(cat(axe.width, " ", axe.items.size(), " ", axe.items[3], " ", axe.output.to_text()), "2 6 a:stick a:axe");
      CHECK(remove_recipes("a:stick") && !remove_recipes("a:stick") && recipes_of("a:stick").empty());
      // With the sticks gone, the bed is what fits two oaks in a column.
      SAME(craft_result(Method::normal, 1, {"a:oak", "a:oak"}).output.to_text(), "a:bed");
    }};

}  // namespace
}  // namespace engine
