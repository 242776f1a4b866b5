/*
 * Checks the tooltips of items, both in their definitions and on single stacks. Each test starts a
 * game with define, which registers the items and two snippets, and then compares texts.
 * Definitions are read as they stand once the game has started. Stacks go through
 * reload_itemstack_description first, since what depends on a stack, such as a given name or a
 * potion's strength, only shows after that call.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tt/tt.h"

namespace tarnwick::tt {
namespace {

// One item for each case: nothing to add, a help text, a help text that is to be ignored, a help
// text without a name, a potion, and a description that the item makes itself.
void define() {
  register_craftitem(":try:plain", {.description = "Plain"});
  register_craftitem(":try:helped", {.description = "Helped", .fields = {_tt_help("Of help")}});
  register_craftitem(":try:ignored", {.description = "Ignored", .fields = {_tt_help("Of help"), _tt_ignore(true)}});
  register_craftitem(":try:nameless", {.fields = {_tt_help("Of help")}});
  register_craftitem(":try:potion", {.description = "Potion", .groups = {{"_kyr_potion", 1}}});
  register_craftitem(":try:own",
      {
          .description = "Own",
          .fields = {_kyr_generate_description([](ItemStack& stack) { stack.meta().set("description", "mine"); })},
      });
  // Both snippets answer for try:helped alone, so the other items show what happens when no
  // snippet has a line.
  register_snippet([](Name item) {
    return item == "try:helped" ? std::optional(Line{"low", "#FF0000"}) : std::nullopt;
  });
  // This one wants a stack, so "high" is missing from the definition's text and turns up only on a
  // refreshed stack. Its colour is empty, and the line is expected without any colouring.
  register_priority_snippet([](Name item, const ToolCaps*, const ItemStack* stack) {
    return item == "try:helped" && stack ? std::optional(Line{"high", ""}) : std::nullopt;
  });
}

const Test lines{
    "tooltips have the name and a line for everything that modules say", [] {
      Game game("tarnwick", define);
      // The order counts: the name, then the help text in its own colour, then the snippet's line
      // in the colour it came with.
      const std::string common = cat("Helped\n", colored("#55FF55", "Of help"), "\n", colored("#FF0000", "low"));
      SAME(item_def("try:helped").description, common);
      SAME(*item_def("try:helped").fields[_tt_original_description], "Helped");
      SAME(item_def("try:plain").description, "Plain");
      // The original description is kept only where the tooltip differs from it; an unchanged item
      // has no such field.
      CHECK(!item_def("try:plain").fields[_tt_original_description]);
      SAME(item_def("try:ignored").description, "Ignored");
      SAME(item_def("try:nameless").description, "");

      // Takes the stack by value, so the caller's stack stays as it was. The "-" tells a stack
      // without metadata from one with an empty description.
      const auto refreshed = [](ItemStack stack) {
        reload_itemstack_description(stack);
        return stack.has_meta() ? std::as_const(stack).meta().text("description") : "-";
      };
      SAME(refreshed("try:helped"),
          cat("Helped\nhigh\n", colored("#55FF55", "Of help"), "\n", colored("#FF0000", "low")));
      // Where there is nothing to add, the refresh must leave no metadata behind.
      for (const char* item : {"try:plain", "try:ignored", "try:nameless", "air"}) SAME(refreshed(item), "-");
      SAME(refreshed("try:own"), "mine");

      // A description left from earlier has to give way to the plain one of the definition.
      ItemStack stale("try:plain");
      stale.meta().set("description", "old");
      SAME(refreshed(stale), "Plain");
    }};

const Test names{
    "a stack shows its given name, and how strong a potion is", [] {
      Game game("tarnwick", define);
      ItemStack potion("try:potion");
      // The stored 2 is shown as III, one more than the number, while the stored 3 gives three
      // plus signs.
      potion.meta().set("kyr_potions:potion_potent", 2);
      potion.meta().set("kyr_potions:potion_plus", 3);
      reload_itemstack_description(potion);
      SAME(potion.description(), "Potion III +++");
      // A given name takes the place of the whole text, so the strength is gone as well.
      potion.meta().set("name", "Fizz");
      reload_itemstack_description(potion);
      SAME(potion.description(), colored("#FFFF55", "Fizz"));
    }};

}  // namespace
}  // namespace tarnwick::tt
