// kyr_doc_basics.cpp: the two categories of the help that explain how to play.
#include "kyr_doc_basics/parts.h"

namespace tarnwick::kyr_doc_basics {
namespace {

// Both categories exist before the three loaders run, because the entries are filed under the ids
// "basics" and "advanced" given here.
void load() {
  // The ids under .first are the ids of rows, not titles. "hunger", "mobs" and "animals" belong to
  // rows in kyr_extension.cpp, so renaming a row there means renaming it here too.
  doc::add_category("basics",
      {
          .name = S("Basics"),
          .description = S("Everything you need to know to get started with playing"),
          .build_formspec = doc::entry_builders::text_and_gallery,
          .sorting = doc::Sorting::custom,
          .sorting_data =
              {
                  .first = {"quick_start", "controls", "point", "items", "inventory", "hotbar", "tools", "weapons",
                      "nodes", "mine", "build", "craft", "cook", "hunger", "mobs", "animals", "minimap", "cam", "sneak",
                      "players", "liquids", "light", "groups", "glossary", engine_entry},
              },
      });
  // Of these ids, "creative" is the one whose row stands in kyr_extension.cpp.
  doc::add_category("advanced",
      {
          .name = S("Advanced usage"),
          .description = S("Advanced information which may be nice to know, but is not crucial to gameplay"),
          .build_formspec = doc::entry_builders::text_and_gallery,
          .sorting = doc::Sorting::custom,
          .sorting_data =
              {
                  .first = {"creative", "console", "commands", "privs", "movement_modes", "coordinates", "settings",
                      "online"},
              },
      });
  load_basics();
  load_advanced();
  load_kyr_extension();
}

const Module module{"kyr_doc_basics", {.needs = {"doc"}}, load};

}  // namespace

// Makes one page of each row and files it under the category. Title and text lines go through S
// here, so the tables hold the untranslated words.
void add_entries(Name category, const Row* rows, std::size_t count) {
  for (const Row& row : std::vector<Row>(rows, rows + count)) {
    doc::Page page;
    // Empty lines bypass translation and become bare line breaks, which keeps the paragraphs
    // apart.
    for (const std::string& line : split(trim(row.text), "\n", true))
      page.text += cat(line.empty() ? "" : S(line.c_str()).c_str(), "\n");
    // The loop ends each line with a break, the last one too: "a", "b" has become "a\nb\n" and is
    // cut back to "a\nb".
    page.text.pop_back();
    for (const std::string& image : split(row.images, " ")) page.images.push_back({image});
    doc::add_entry(category, row.id, {.name = S(row.title), .data = page});
  }
}

}  // namespace tarnwick::kyr_doc_basics
