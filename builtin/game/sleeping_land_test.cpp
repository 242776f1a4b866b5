// Land that sleeps loses nothing, in every game.
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"

namespace builtin {
namespace {

using namespace engine;

// A basin reaches 9 nodes to each side of its middle, walls included. With 2 * 8 + 3 = 19 between
// middles, the first ends at x = 9 and the next begins at 10.
constexpr int reach = 8, apart = 2 * reach + 3;  // of liquids, and from the middle of a basin to the next
constexpr double until_calm = 15;

// Takes only liquids that spread and whose flowing form is another node, since wet_nodes counts
// the flowing form to see how far a liquid got.
std::vector<Name> sources() {
  std::vector<Name> all;
  for (const ItemDef* def : all_items())
    if (def->liquid == Liquid::source && def->liquid_range > 0 && def->liquid_flowing != def->name)
      all.push_back(def->name);
  return all;
}

constexpr Pos basin(std::size_t number) { return {static_cast<int>(number) * apart, 40, 0}; }

// A stone floor at y 39 and a wall one node high around it at y 40. The open part is as wide as a
// liquid may reach.
void build_basin(Pos middle) {
  constexpr int edge = reach + 1;
  for (int x = -edge; x <= edge; ++x)
    for (int z = -edge; z <= edge; ++z) {
      const bool is_wall = std::abs(x) == edge || std::abs(z) == edge;
      // The land has to be there before nodes are set in it.
      force_node(middle + Pos{x, 0, z});
      set_node(middle + Pos{x, -1, z}, {resolve("mapgen_stone")});
      set_node(middle + Pos{x, 0, z}, {is_wall ? resolve("mapgen_stone") : Name("air")});
    }
}

// Counts the flowing nodes of each liquid within the walls, not the source. The answer is a text
// with names, so that a failed comparison tells which liquid differs.
std::string wet_nodes(const std::vector<Name>& all) {
  constexpr Pos edge{reach, 0, reach};
  std::string counts;
  for (std::size_t i = 0; i < all.size(); ++i)
    counts += cat(all[i], " ", count_nodes(basin(i) - edge, basin(i) + edge, {item_def(all[i]).liquid_flowing}), ", ");
  return counts;
}

const Test liquids{
    "liquids flow on, and run dry, after a restart that interrupts them", [] {
      for (const char* name : {"tarnwick", "brenmoor", "lumquist"}) {
        const TestFolder folder;
        Game game({
            .game = name,
            .world = folder,
            .settings = {{"mg_name", "singlenode"}, {"active_block_range", "6"}},
        });
        // Asked anew in each game, as each defines liquids of its own.
        const std::vector<Name> all = sources();
        CHECK(!all.empty());
        Hand ann(game, "ann");
        ann.go(Vec(basin(all.size() / 2)) + Vec{0, 6.5, 0});
        // Carries her above the middle basin, out of the liquids' way and in the midst of the row.
        set_node(basin(all.size() / 2).above(5), {resolve("mapgen_stone")});
        const auto pour = [&](bool yes) {
          for (std::size_t i = 0; i < all.size(); ++i) set_node(basin(i), {yes ? all[i] : Name("air")});
        };
        const auto restart = [&] {
          ann.restart();
          ann.join("ann");
          ann.wait(until_calm, 0.5);
        };
        for (std::size_t i = 0; i < all.size(); ++i) build_basin(basin(i));
        // Measured before the first pouring, so both later results are compared with counts from
        // the same basins.
        const std::string dry = wet_nodes(all);
        pour(true);
        ann.wait(until_calm, 0.5);
        const std::string wet = wet_nodes(all);
        // Without this, liquids that never flow would pass the whole test.
        CHECK(wet != dry);
        // Takes the sources away and leaves one second, too little to run dry. The restart comes
        // in between, and the rest must drain afterwards.
        pour(false);
        ann.wait(1);
        restart();
        SAME(wet_nodes(all), dry);
        // The same the other way round: the flow is interrupted while it spreads and must still
        // reach the extent it had without a restart.
        pour(true);
        ann.wait(1);
        restart();
        SAME(wet_nodes(all), wet);
      }
    }};

const Test new_land{
    "in new land no lava or water begins to run when somebody comes", [] {
      struct Cave {
        int seed;
        Pos middle;
      };
      constexpr Pos sight{24, 20, 24};
      constexpr double until_land_is_made = 4, long_walk = 30;
      // Two places at very different depths, each in a game of its own with its own seed.
      for (const auto& [seed, middle] : {Cave{2, {0, -40, 0}}, Cave{3, {0, -28990, 0}}}) {
        Game game({
            .game = "tarnwick",
            .seed = seed,
            .settings = {{"mg_name", "v7"}, {"active_block_range", "2"}, {"enable_damage", "false"}},
        });
        std::vector<Name> running;
        for (const ItemDef* def : all_items())
          if (def->liquid == Liquid::flowing) running.push_back(def->name);
        // Looks at flowing nodes only, in a box of 49 by 41 by 49 around the middle.
        const auto cells = [&] { return count_nodes(middle - sight, middle + sight, running); };
        Hand ann(game, "ann");
        ann.go(Vec(middle)).wait(until_land_is_made);
        // Counted as soon as the land is made. Flow that starts later would change the number
        // during the long wait.
        const int seen = cells();
        // There must be some flowing liquid in sight, or the comparison below would say nothing.
        CHECK(seen > 0);
        ann.wait(long_walk);
        SAME(cells(), seen);
      }
    }};

const Test flowers{
    "the springs of a new hillside have washed away its flowers before somebody comes, and none lie about", [] {
      Game game({
          .game = "tarnwick",
          .seed = 70317,
          .settings = {{"mg_name", "v7"}, {"active_block_range", "5"}, {"enable_damage", "false"}},
      });
      Hand ann(game, "ann");
      ann.go({700, 34, -330}).wait(30);
      // A flower washed away while somebody is near would lie there as an item. A few items, up to
      // nine, are allowed.
      const auto lying = std::ranges::count_if(all_entities(), [](Object o) { return o.is("__builtin:item"); });
      CHECK(lying < 10);
    }};

const Test bushes{
    "no water of new land washes berry bushes away when somebody comes", [] {
      Game game({
          .game = "tarnwick",
          .seed = 70317,
          .settings = {{"mg_name", "v7"}, {"active_block_range", "5"}, {"enable_damage", "false"}},
      });
      constexpr Pos slope{641, 0, -304}, sight{40, 40, 40};
      const auto count = [&] { return count_nodes(slope - sight, slope + sight, {"group:sweet_berry"}); };
      constexpr int chunk = 80;
      // Makes the land around the slope before anybody joins, in steps of 80 nodes, so that the
      // box is there to be counted.
      for (int x = -chunk; x <= chunk; x += chunk)
        for (int z = -chunk; z <= chunk; z += chunk)
          for (const int y : {0, chunk}) force_node(slope + Pos{x, y, z});
      // Must be counted before she comes, because her coming is what might set the water moving.
      const int seen = count();
      Hand ann(game, "ann");
      ann.go(Vec(slope.above(10))).wait(10);
      SAME(count(), seen);
    }};

}  // namespace
}  // namespace builtin
