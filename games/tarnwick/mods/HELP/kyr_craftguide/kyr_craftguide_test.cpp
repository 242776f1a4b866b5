/*
 * Plays the recipe book through a scripted player and reads what stands on the form after each
 * press. The small set of items and recipes made by define() is what the expected counts rest on,
 * so a new recipe there changes them. Tests of browsing take the progressive filter out first,
 * while those of held items leave it in and so depend on the times at which inventories are looked
 * at. The last test plays in a forked process and opens the same world again, to see what was
 * really written.
 */
#include <sys/wait.h>
#include <unistd.h>
#include "doc/doc.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"
#include "engine/terminal/hand.h"
#include "engine/world/store.h"
#include "kyr_craftguide/kyr_craftguide.h"
#include "kyr_craftguide/parts.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_craftguide {
namespace {

// All items but try:log are in the group trial. So the log can't stand in for "group:trial" in the
// stool, and a search for the group must leave it out.
void define() {
  for (const Name item : {"try:log", "try:board", "try:stool", "try:ash", "try:huge"})
    register_craftitem(cat(":", item),
        {
            .description = cat("Trial ", item.str().substr(4)),
            .groups = item == "try:log" ? Groups{} : Groups{{"trial", 1}},
        });
  register_shapeless("try:board 4", {"try:log"});
  register_shaped("try:stool", {{"group:trial", "try:board"}, {"try:board", "try:board"}});
  register_cooking("try:ash", "try:log", 7);
  register_fuel("try:log", 15);
  register_craft_type("press", {"Pressing", "press.png"});
  // Twelve cells in rows of 6 make 2 rows, and 6 is over GRID_LIMIT, so the book must give the
  // size "6×2" in place of a grid.
  register_craft({.type = "press", .width = 6, .items = std::vector<Name>(12, "try:log"), .output = "try:huge"});
}
// With the filter in place a player who has held nothing would see no recipes. The name has to be
// the one that load_progressive_mode() registers.
void define_open() {
  define();
  remove_recipe_filter("Default progressive filter");
}

const Test browsing{
    "the book finds items, and shows their recipes and what they are good for", [] {
      Game game("tarnwick", define_open);
      Hand anna(game, "anna");
      // Reads the form anew at each call, so a check sees what the last press has changed.
      const auto shows = [&](std::string_view text) { return contains(plain_text(anna.form()), text); };
      show("anna");
      SAME(anna.form_name(), "kyr_craftguide");
      CHECK(shows("1 / "));
      anna.press({{"filter", "Trial "}, {"search", ""}});
      // try:log is found though no recipe makes it: being good for something is enough.
      CHECK(shows("try:board_inv") && shows("try:log_inv") && !shows("kyr_core:stone_inv") && shows("1 / 1"));

      anna.press("try:board_inv");
      CHECK(shows("Recipe 1 of 1") && shows("Shapeless") && shows("try:board 4;try:board;"));
      // A second press on the item already shown turns from its recipes to its usages. The board
      // has one, the stool.
      anna.press("try:board_inv");
      CHECK(shows("Usage 1 of 1"));
      anna.press("try:stool_inv");
      CHECK(contains(draw_form(anna.player()), "\"Any item belonging to the trial group\" in row 2, column 1\n"));
      anna.press("try:log_inv");  // nothing makes it
      // The four are the board, the ash, the press and burning as fuel. The stool isn't among
      // them, as the log lacks the group trial.
      CHECK(shows("Usage 1 of 4"));
      anna.press("try:ash_inv");
      // Only try:log was registered as fuel, so the 15 is the burning time of what is cooked, not
      // of the ash.
      CHECK(shows("Cooking time: 7\nBurning time: 15"));
      anna.press("try:huge_inv");
      CHECK(shows("Recipe is too big to be displayed (6×2)"));

      anna.press({{"filter", "+groups=trial"}, {"search", ""}});
      CHECK(shows("try:stool_inv") && !shows("try:log_inv"));
      // Plain words and a search filter in one search must both hold for an item.
      anna.press({{"filter", "stool +groups=trial"}, {"search", ""}});
      CHECK(shows("try:stool_inv"));
      anna.press({{"filter", "+nonsense=trial"}, {"search", ""}});
      CHECK(shows("No item to show"));
      anna.press("clear");
      CHECK(!shows("Recipe 1") && shows("1 / "));
      // Kept to compare with: "prev" on the first page must lead to another page and "next" from
      // there back to this very form, so the pages go round.
      const std::string narrow = anna.form();
      anna.press("prev");
      CHECK(!shows("label[7.800000,0.220000;1 / "));
      anna.press("next");
      CHECK(anna.form() == narrow);
      // Three presses are more than the two steps from DEFAULT_SIZE, 10, to MAX_LIMIT, 12, so the
      // expected width is that of a row at its limit.
      for (int i = 0; i < 3; ++i) anna.press("size_inc");
      CHECK(shows("size[11.65,11]"));
    }};

const Test once{
    "the book lists each thing once, whatever its state", [] {
      Game game("tarnwick");
      std::set<std::string> titles;
      for (const Name item : init_items()) {
        // Only the first line is compared, so two items that differ just in later lines of their
        // descriptions count as the same.
        const std::string title = split(plain_text(item_def(item).description), "\n")[0];
        if (!titles.insert(title).second) SAME(title, "");
      }
    }};

const Test buttons{
    "furnaces and crafting tables have a button that opens the book", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Pos pos{2, 9, 0};
      force_node(pos);
      for (const Name node : {"kyr_furnaces:furnace", "kyr_smoker:smoker", "kyr_crafting_table:crafting_table"}) {
        set_node(pos, {node});
        anna.go({0, 9, 0}).wait(0.1);
        anna.aim(pos).place();
        anna.press("__kyr_craftguide");
        SAME(anna.form_name(), "kyr_craftguide");
        // Closes the book so that the next block is used with no form open.
        anna.close();
      }
    }};

const Test progressive{
    "a player finds only recipes of things that they have held, and keeps that", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      // The first look at the inventories comes 1 second after loading, so after 2 seconds an
      // empty book is due to empty hands and not to a look still to come.
      anna.wait(2);
      const auto shows = [&](std::string_view text) {
        show("anna");
        return contains(plain_text(anna.form()), text);
      };
      CHECK(shows("Collect items to reveal more recipes"));
      anna.give("try:log");
      anna.line("form");
      CHECK(shows("try:board_inv"));  // though no time has passed
      // Long enough for two looks at POLL_FREQ. The stool must stay hidden even then, since its
      // cells ask for boards, which were never held.
      anna.wait(0.5);
      CHECK(shows("try:board_inv") && !shows("try:stool_inv"));
      anna.leave();
      anna.join("anna");
      // With nothing left to look at, the board can be known only from the list stored with the
      // player.
      anna.player().inventory().clear();
      CHECK(shows("try:board_inv"));
    }};

const Test killed{
    "what players have held, read and drunk is known when the game was killed", [] {
      const TestFolder folder;
      const GameOptions options{
          .game = "tarnwick",
          .world = folder,
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .define = define,
      };
      // The first game runs in a process of its own, so that it can end without any of the steps
      // of an orderly stop.
      const pid_t child = fork();
      if (child == 0) {
        Game game(options);
        Hand anna(game, "anna");
        anna.holds("try:log");
        kyr_potions::give_effect("haste", anna.player(), 1, 1000);
        // Gives the regular look time to notice the log before the next line takes it away.
        anna.wait(2);
        anna.player().inventory().clear();
        doc::show_entry("anna", "basics", "quick_start");
        game.save();
        // Has to come before _exit(), which runs no destructors: neither game, anna nor folder is
        // torn down in the child, and what isn't written by now is lost.
        store().finish();
        _exit(0);
      }
      // The child must be done with the world before the second game opens the same folder.
      waitpid(child, nullptr, 0);
      Game game(options);
      Hand anna(game, "anna");
      show("anna");
      CHECK(contains(plain_text(anna.form()), "try:board_inv"));
      CHECK(doc::entry_viewed("anna", "basics", "quick_start"));
      CHECK(kyr_potions::has_effect(anna.player(), "haste"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_craftguide
