/*
 * Tests the pages through what a player sees and sends. define adds one hidden page and one whose
 * handlers write into a per-game trace, so that the order and number of calls can be compared as
 * one string. The tests then draw forms, press tabs, send raw fields and register faulty pages.
 */
#include "br_pages/br_pages.h"
#include "testing/meadow.h"
#include "engine/testing/refusal.h"

namespace brenmoor::br_pages {
namespace {

struct State {
  std::string trace;
};
PerGame<State> state;

void define() {
  const auto get = [](Player player, Context& context, const Page& page) {
    return make_formspec(player, context, cat("label[1,1;", page.name, "]"), false, {});
  };
  register_page("try:secret", {.title = "Secret", .get = get, .is_in_nav = [](Player) { return false; }});
  register_page("try:pets",
      {
          .title = "Pets",
          .get = get,
          .on_enter = [](Player, Context&, const Page& page) { state->trace += "enter " + page.title + ", "; },
          .on_leave = [] { state->trace += "leave, "; },
          .on_player_receive_fields =
              [](Player, Context&, const FormFields& fields) {
                state->trace += fields["name"] + ", ";
                return true;
              },
      });
  // Changes the title after registration, so tabs and trace must show Animals while the page keeps
  // its name.
  override_page("try:pets", {.title = "Animals"});
}

const Test pockets{
    "who has last read recipes still takes into the hand what lies deep in their pockets", [] {
      Meadow meadow;
      // Picks don't stack: eight fill the first row, and the torch lands in slot 9 behind it.
      for (int slot = 1; slot <= 9; ++slot) meadow.anna.line(cat("give default:", slot < 9 ? "pick_steel" : "torch"));
      meadow.anna.line("press recipes");
      CHECK(contains(meadow.anna.line("slot torch"), "Torch"));
    }};

const Test tabs{
    "the inventory has a tab for each page that the player may see", [] {
      Meadow meadow(define);
      Hand& anna = meadow.anna;
      const Player player = anna.player();
      CHECK(contains(plain_text(anna.form()), ";Crafting,Recipes,Animals;1;true;false]"));
      anna.press("br_pages_nav_tabs", "3");
      SAME(plain_text(anna.form()),
          "size[8,10.1]tabheader[0,0;br_pages_nav_tabs;Crafting,Recipes,Animals;3;true;false]label[1,1;try:pets]");
      // None of these may change the page or reach its handler, or the trace below would show it.
      for (const char* tab : {"0", "9", "x", "1.5"})
        on_form.run("form", player, "", FormFields{{{"br_pages_nav_tabs", tab}}});
      on_form.run("form", player, "", FormFields{{{"name", "Rex"}}});
      // This form has a name, so it isn't the inventory form and Tom must be missing from the
      // trace.
      on_form.run("form", player, "other form", FormFields{{{"name", "Tom"}}});
      set_page(player, "try:secret");
      SAME(state->trace, "enter Animals, Rex, leave, ");
      // The hidden page has no tab of its own, so the mark falls back to 1.
      CHECK(contains(anna.form(), "Animals;1;true"));
      // With no such page, drawing the form moves the context to the homepage.
      get_or_create_context(player).page = "gone";
      set_player_inventory_formspec(player, nullptr);
      SAME(get_page(player), "br_pages:crafting");

      anna.leave();
      enabled() = false;
      anna.join("ben");
      SAME(anna.form(), "");
    }};

const Test faults{
    "faulty pages are refused", [] {
      Meadow meadow(define);
      // The checks run in the order name, content, get, duplicate, so each of these four calls
      // passes the checks before the one it fails.
      SAME(refusal([] { register_page("", {}); }), "Invalid br_pages page. Requires a name");
      SAME(refusal([] { register_page("a", {}); }), "Invalid br_pages page. Requires a def[inition] table");
      SAME(refusal([] { register_page("a", {.title = "A"}); }), "Invalid br_pages page. Def requires a get function.");
      SAME(refusal([] { register_page("try:pets", {.get = [] { return std::string(); }}); }),
          "Attempt to register already registered br_pages page \"try:pets\"");
      SAME(refusal([] { override_page("b", {.title = "B"}); }),
          "Attempt to override br_pages page \"b\" which does not exist.");
    }};

}  // namespace
}  // namespace brenmoor::br_pages
