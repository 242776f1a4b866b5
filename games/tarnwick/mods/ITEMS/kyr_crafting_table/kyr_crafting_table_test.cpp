/*
 * Checks that a player's crafting form stops offering a result once another player digs the table.
 * Eight cobble go into slots 1-4 and 6-9, a ring around the empty slot 5, which gives a furnace.
 */
#include "engine/testing/check.h"
#include "engine/terminal/person.h"

namespace tarnwick::kyr_crafting_table {
namespace {

const Test lost{
    "who crafts at a table that somebody digs up sees nothing of the recipe any more", [] {
      Game game("tarnwick");
      engine::Person anna(game), bob(game);
      anna.hand().join("anna");
      bob.hand().join("bob");
      for (const char* line : {"go 0 0", "set 0 9 2 kyr_crafting_table:crafting_table", "give kyr_core:cobble 8",
               "aim 0 9 2", "place", "move cobble craft 1-4 6-9"})
        anna.line(line);
      CHECK(contains(anna.line("form"), "Furnace"));
      bob.line("go 1 0");
      bob.hand().aim({0, 9, 2}).dig_now();
      CHECK(!contains(anna.line("form"), "Furnace"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_crafting_table
