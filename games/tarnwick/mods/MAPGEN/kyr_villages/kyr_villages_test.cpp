#include "engine/mapgen/mapgen.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_villages/kyr_villages.h"

namespace tarnwick::kyr_villages {
namespace {

// Where the land of the first seed has one.
constexpr Pos middle{248, 40, 88};

const Test village{
    "whoever comes to new land finds a village: houses around a bell, a villager for each bed, and a golem", [] {
      Game game({.game = "tarnwick", .seed = 1, .settings = {{"active_block_range", "5"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      anna.go(Vec(middle));
      anna.wait(15);
      const Pos low = middle - Pos{60, 40, 60}, high = middle + Pos{60, 40, 60};
      SAME(count_nodes(low, high, {"kyr_villages:structblock"}), 0);
      CHECK(count_nodes(low, high, {"kyr_bells:bell"}) >= 1);
      CHECK(count_nodes(low, high, {"kyr_core:grass_path"}) > 50);
      int filled = 0;
      for (const Pos chest : find_nodes(low, high, {"kyr_chests:chest_small"}))
        filled += !inventory(chest).empty("main");
      CHECK(filled > 3);
      for (const Pos shelf : find_nodes(low, high, {"kyr_books:bookshelf"})) CHECK(inventory(shelf).has_list("main"));

      int villagers = 0, golems = 0;
      for (const Object object : all_entities()) {
        villagers += object.is("mobs_yrm:villager");
        golems += object.is("mobs_yrm:iron_golem");
      }
      const int beds = count_nodes(low, high, {"kyr_beds:bed_red_bottom"});
      CHECK(beds > 5);
      SAME(villagers, beds);
      SAME(golems, 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_villages
