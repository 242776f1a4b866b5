/*
 * Runs whole games with a player in them and checks the help through its public functions and
 * through the forms that the player sees. One test follows the counts of a category through
 * reveals, views and a second game in the same world folder. Another starts from a file that
 * breaks off in the middle. The last two press buttons and list lines and look at the form that
 * comes back, and for these the order of presses matters, as each builds on the selection left by
 * the one before.
 */
#include "doc/doc.h"
#include "engine/base/files.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"

namespace tarnwick::doc {
namespace {

std::string page(const std::any& data, const std::string&) {
  // The any_cast must name the exact type: a string literal put into std::any is held as a const
  // char*.
  return cat("label[1,1;", std::any_cast<const char*>(data), "]");
}

// Beta is added before Alpha, so that a list in the right order proves the sorting. The last two
// entries say nothing of hidden and take it from the category. The alias x3 points at another
// alias, which is not to be followed.
void define() {
  add_category("try", {.name = "Tries", .build_formspec = page, .hide_entries_by_default = true});
  add_entry("try", "b", {.name = "Beta", .hidden = false, .data = "about b"});
  add_entry("try", "a", {.name = "Alpha", .hidden = false, .data = "about a"});
  add_entry("try", "x", {.name = "Secret", .data = "about x"});
  add_entry("try", "y", {.name = "Mystery", .data = "about y"});
  add_entry_alias("try", "x", "other", "x2");
  add_entry_alias("other", "x2", "other", "x3");
}

// In this order: entries, viewed, revealed, hidden. The player must have a record, as the
// optionals are dereferenced unchecked.
std::string counts(const std::string& name) {
  return cat(get_entry_count("try"), " ", *get_viewed_count(name, "try"), " ", *get_revealed_count(name, "try"), " ",
      *get_hidden_count(name, "try"));
}

const Test registry{
    "players discover hidden entries, also by their other names, and the world remembers it", [] {
      const TestFolder folder;
      const GameOptions options{
          .game = "tarnwick",
          .world = folder,
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
          .define = define,
      };
      {
        Game game(options);
        Hand anna(game, "anna");
        CHECK(!add_category("try", {}) && !add_entry("nowhere", "a", {}));
        CHECK(entry_exists("other", "x2") && !entry_exists("other", "x3"));
        // Alpha and Beta are open from the start, the other 2 of the 4 are hidden.
        SAME(counts("anna"), "4 0 2 2");
        // Takes away what was heard so far, so that the check below is about the reveals alone.
        anna.heard();
        mark_entry_as_revealed("anna", "other", "x2");
        // The same entry again under its real name, which must not count twice: revealed goes from
        // 2 to 3 and no further.
        mark_entry_as_revealed("anna", "try", "x");
        SAME(counts("anna"), "4 0 3 1");
        CHECK(anna.heard().empty());  // until she wants to be told
        mark_entry_as_viewed("anna", "try", "a");
        // Alpha was open already, so only the viewed count rises.
        SAME(counts("anna"), "4 1 3 1");
      }
      Game game(options);
      Hand anna(game, "anna");
      // These counts were made anew from the loaded sets when anna joined.
      SAME(counts("anna"), "4 1 3 1");
      CHECK(entry_viewed("anna", "try", "a") && entry_revealed("anna", "try", "x") &&
            !entry_revealed("anna", "try", "y"));
      anna.told();
      mark_all_entries_as_revealed("anna");
      mark_all_entries_as_revealed("anna");
      SAME(join(anna.told(), "|"), "All help entries revealed!|All help entries are already revealed.");
      SAME(counts("anna"), "4 1 4 0");
    }};

const Test damaged{
    "a file of discoveries that can't be read is put aside, and isn't written over", [] {
      const TestFolder folder;
      const std::string file = std::string(folder) + "/doc.vq",
                        cut = "return {[\"players_stored_data\"] = {[\"anna\"] = {";
      // The text ends inside anna's table, so no table of players can be read from it.
      write_file(file, cut);
      {
        Game game({
            .game = "tarnwick",
            .world = folder,
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
        });
        Hand anna(game, "anna");
      }
      CHECK(read_file(file + ".damaged") == cut && read_file(file) != cut);
    }};

const Test browsing{
    "the help is browsed from its categories over the list of entries to their pages", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const auto shows = [&](std::string_view text) { return contains(plain_text(anna.form()), text); };
      anna.say("/helpform");
      SAME(anna.form_name(), "doc:main");
      anna.press("doc_header", "3");
      CHECK(shows("Help > (No Category)"));
      anna.press("doc_button_goto_main");
      anna.press("doc_button_category_try");
      // None of the 4 entries is viewed and 2 are hidden, which leaves 2 new ones.
      CHECK(shows("doc_catlist;Alpha,Beta]") && shows("New entries: 2") && shows("Hidden entries: 2"));
      anna.press("doc_button_goto_entry");
      // No line is chosen yet, so the page has no entry to show.
      CHECK(shows("Help > Tries > (No Entry)"));
      anna.press("doc_button_goto_category");
      anna.press("doc_catlist", "1");
      // The line chosen before, Alpha, has to stay chosen.
      anna.press("doc_catlist", "CHG:999");  // there is no such line
      anna.press("doc_button_goto_entry");
      CHECK(shows("Help > Tries > Alpha") && shows("about a"));
      anna.press("doc_button_goto_next");
      CHECK(shows("about b"));
      anna.press("doc_button_goto_next");  // there is no other
      CHECK(shows("about b"));
      // Back to the list by its tab; the double click then opens Alpha at once, without the
      // button.
      anna.press("doc_header", "2");
      anna.press("doc_catlist", "DBL:1");
      anna.press("doc_button_goto_next");
      CHECK(shows("about b"));

      show_entry("anna", "try", "x");
      CHECK(shows("Error: Access denied."));
      show_entry("anna", "other", "x2", true);
      // Being shown the entry in this way also marks it as viewed, and thereby reveals it.
      CHECK(shows("about x") && entry_viewed("anna", "try", "x"));
      // The list is now Alpha, Beta, Secret, as Mystery is still hidden, so the page before Secret
      // is Beta.
      anna.press("doc_button_goto_prev");
      CHECK(shows("about b"));
    }};

const Test pictures{
    "the pictures of a page are leafed through three at a time", [] {
      Game game("tarnwick", [] {
        add_category("try", {.name = "Tries", .build_formspec = entry_builders::text_and_gallery});
        Page album{.text = "A [text]; with, signs"};
        for (const char* image : {"1.png", "2.png", "3.png", "4.png"}) album.images.push_back({image});
        add_entry("try", "album", {.name = "Album", .data = album});
      });
      Hand anna(game, "anna");
      show_entry("anna", "try", "album");
      CHECK(contains(anna.form(), "3.png") && !contains(anna.form(), "4.png") &&
            !contains(anna.form(), "doc_button_gallery_prev"));
      // Goes from the first picture to the fourth, which stands alone. Its height is two thirds of
      // its width: 4.667 * 2 / 3 = 3.111.
      anna.press("doc_button_gallery_next");
      CHECK(contains(
          anna.form(), "image[0.5,7.0888888888889;4.6666666666667,3.1111111111111;4.png]label[0.3,7.0388888888889;4]"));
      CHECK(!contains(anna.form(), "3.png") && !contains(anna.form(), "doc_button_gallery_next"));
      CHECK(contains(draw_form(anna.player()), "A [text]; with, signs"));
    }};

}  // namespace
}  // namespace tarnwick::doc
