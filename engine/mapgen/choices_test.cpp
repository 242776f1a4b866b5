/*
 * Checks that each choice changes the land it is meant to change. The first test measures bare
 * Terrain with a choice on and off; the others start small worlds with the flags as settings and
 * look at light, climate and nodes. Several rely on a Terrain with the game's seed having the same
 * shape as the game's land, which lets them find a fitting place before anything is generated.
 */
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/mapgen.h"
#include "engine/mapgen/terrain.h"
#include "engine/server/game.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

// What there is in a wide stretch of land.
struct Survey {
  // The extremes start the wrong way round, so the first column replaces both.
  int lowest = 1000, highest = -1000, rivers = 0, islands = 0, steepest = 0;
};
Survey survey(const char* generator, const Choices& chosen) {
  const Terrain terrain(Name(generator), 5, 1, 8, chosen);
  Survey found;
  std::vector<Terrain::Column> area;
  for (int i = 0; i < 60; ++i) {
    // Patches far apart: x goes from 0 to 18349 and z takes seven values from 0 to 5982, so that
    // large features are met without filling all the land between.
    terrain.fill(area, i * 311, i % 7 * 997, 48);
    for (std::size_t at = 0; at < area.size(); ++at) {
      const auto& [height, river, top, bottom] = area[at];
      found.lowest = std::min(found.lowest, height);
      found.highest = std::max(found.highest, height);
      found.rivers += river == 1;
      // A column without floating land has its top below its bottom.
      found.islands += top >= bottom;
      // The first column of a row is left out, since the one before it in the list is the far end
      // of another row.
      if (at % 48) found.steepest = std::max(found.steepest, std::abs(height - area[at - 1].height));
    }
  }
  return found;
}

const Test ground{
    "mountains, rivers, hills, lakes and floating land are there for those who choose them", [] {
      // Each is_there must hold with the choice on and fail with it off. For "flat" of "v6" that
      // means a single height when it is chosen, and more than one when it isn't.
      const struct {
        const char *generator, *what;
        bool Choices::*choice;
        bool (*is_there)(const Survey&);
      } cases[] = {
          {"v7", "mountains", &Choices::mountains, [](const Survey& s) { return s.highest > 70; }},
          {"v7", "rivers", &Choices::rivers, [](const Survey& s) { return s.rivers > 0; }},
          {"v7", "floating land", &Choices::floatlands, [](const Survey& s) { return s.islands > 0; }},
          {"carpathian", "rivers", &Choices::rivers, [](const Survey& s) { return s.rivers > 0; }},
          {"flat", "hills", &Choices::hills, [](const Survey& s) { return s.highest > 20; }},
          {"flat", "lakes", &Choices::lakes, [](const Survey& s) { return s.lowest < -2; }},
          {"fractal", "sea", &Choices::sea, [](const Survey& s) { return s.lowest > -60 && !s.islands; }},
          {"v6", "hills", &Choices::flat, [](const Survey& s) { return s.lowest == s.highest; }},
          {"v6", "gentle slopes", &Choices::mudflow, [](const Survey& s) { return s.steepest < 8; }},
      };
      for (const auto& c : cases)
        for (const bool wanted : {true, false}) {
          Choices chosen;
          // The other choices keep their defaults, so a difference comes from this one alone.
          chosen.*c.choice = wanted;
          const Survey found = survey(c.generator, chosen);
          if (c.is_there(found) == wanted) continue;
          check_failed(__FILE__, __LINE__,
              cat(c.generator, wanted ? " lacks " : " has ", c.what, ": ", found.lowest, " to ", found.highest,
                  ", rivers ", found.rivers, ", islands ", found.islands, ", steps of ", found.steepest));
        }
    }};

// Looks for a column whose floating land reaches 235 or more, then makes the land below it, the
// island and what is above, in that order. The land below is thus lit before the island arrives,
// and must have full light at the middle of the day all the same.
const Test shade{
    "under floating land it isn't night", [] {
      const Terrain terrain("v7", 5, 1, 8, {.floatlands = true});
      Pos island{};
      while (terrain.at(island.x, 0).island_top < 235) island.x += 10;
      island.y = terrain.at(island.x, 0).island_bottom;
      Game game({
          .game = "proving",
          .seed = 5,
          .settings = {{"mg_name", "v7"}, {"mgv7_spflags", "floatlands"}, {"chunksize", "1"}},
          .pass_errors_on = true,
      });
      const Pos below{island.x, Terrain::below_islands - 8, 0};
      for (const Pos pos : {below, island, island.above(16)}) force_node(pos);
      SAME(node_name(island), "ground:stone");
      SAME(*light_at(below, 0.5), 15);
    }};

// Four worlds of one seed are compared place by place, each of the last three with one flag on. At
// high places the flag must lower its own value by more than 8 and leave the other exactly equal.
const Test valleys{
    "in valleys it grows cold and dry with the height, and humid by rivers", [] {
      struct Place {
        double heat, humidity;
        int ground;
      };
      const auto places = [](const char* flags) {
        Game game({
            .game = "proving",
            .seed = 3,
            .settings = {{"mg_name", "valleys"}, {"mgvalleys_spflags", flags}},
            .pass_errors_on = true,
        });
        std::vector<Place> all;
        for (int x = 0; x < 6000; x += 30) {
          const BiomeAt at = *biome_at({x, 0, 0});
          // Where there is no place to spawn the ground counts as 0, which keeps it out of the
          // checks for high places.
          all.push_back({at.heat, at.humidity, spawn_height(x, 0).value_or(0)});
        }
        return all;
      };
      // All four are on as usual, so each has to be switched off by name. The lists below leave
      // one out, and that one stays on.
      constexpr const char* none = "noaltitude_chill,noaltitude_dry,nohumid_rivers,novary_river_depth";
      const std::vector<Place>
          plain = places(none),
          cold = places("noaltitude_dry,nohumid_rivers,novary_river_depth"),
          dry = places("noaltitude_chill,nohumid_rivers,novary_river_depth"),
          humid = places("noaltitude_chill,noaltitude_dry,novary_river_depth");
      int high = 0, wet = 0;
      for (std::size_t i = 0; i < plain.size(); ++i) {
        const bool up = plain[i].ground > 40;
        high += up;
        wet += humid[i].humidity > plain[i].humidity + 5;
        CHECK(!up || (cold[i].heat < plain[i].heat - 8 && cold[i].humidity == plain[i].humidity));
        CHECK(!up || (dry[i].humidity < plain[i].humidity - 8 && dry[i].heat == plain[i].heat));
      }
      // Keeps the checks above from passing on nothing: of the 200 places more than 10 must be
      // high, and rivers must make some of them more humid but fewer than 150.
      CHECK(high > 10 && wet > 10 && wet < 150);
    }};

// The same dry river must hold no water with the varying depth and water without it.
const Test dry_rivers{
    "rivers of valleys are dry where it is hot and hardly rains", [] {
      const Terrain terrain("valleys", 3, 1, 8);
      for (const bool vary : {true, false}) {
        const std::string flags =
            cat("noaltitude_chill,noaltitude_dry,nohumid_rivers,", vary ? "" : "no", "vary_river_depth");
        Game game({
            .game = "proving",
            .seed = 3,
            .settings = {{"mg_name", "valleys"}, {"mgvalleys_spflags", flags}, {"chunksize", "1"}},
            .pass_errors_on = true,
        });
        const auto is_dry_river = [&](Pos pos) {
          const BiomeAt at = *biome_at(pos);
          return at.heat - at.humidity > 60 && terrain.at(pos.x, pos.z).river == 1;
        };
        Pos pos{0, 1, 0};
        while (!is_dry_river(pos)) {
          // Both coordinates move, to meet many climates and rivers: x = 700 goes with z = 21700 %
          // 20000 = 1700.
          pos.x += 7;
          pos.z = pos.x * 31 % 20000;
        }
        SAME(force_node(pos).name == "ground:water", !vary);
      }
    }};

const Test classic{
    "the classic land has the trees and biomes that were chosen", [] {
      const struct {
        const char* flags;
        bool trees, snow;
      } cases[] = {{"flat", true, true}, {"flat,notrees,nojungles,nosnowbiomes", false, false}};
      for (const auto& c : cases) {
        // Static, because the function given to SmallWorld captures nothing and could not use a
        // local variable.
        static const char* flags;
        flags = c.flags;
        const SmallWorld world(
            [] {
              set_map_setting("mg_name", "v6", true);
              set_map_setting("chunksize", "2", true);
              set_map_setting("mgv6_spflags", flags, true);
              for (const char* node : {"stone", "dirt", "dirt_with_grass", "tree", "jungletree", "pine_tree"}) {
                register_node(cat("a:", node), ItemDef{});
                register_alias(cat("mapgen_", node), cat("a:", node));
              }
            },
            -1);
        int trees = 0, others = 0, chunks = 0;
        for (int x = 0; x < 20000; x += 100) {
          const Name biome = classic_biome_at({x, 0, 0})->name;
          others += biome != "Normal" && biome != "Desert";
          // Biomes are counted at all 200 places, but only the first ten outside deserts are
          // generated, which is the slow part. A desert doesn't use up one of the ten.
          if (biome == "Desert" || ++chunks > 10) continue;
          const Chunk chunk = chunk_at({x, 5, 0});
          force_node({x, 5, 0});
          trees += count_nodes(chunk.low, chunk.high, {"a:tree", "a:jungletree", "a:pine_tree"});
        }
        CHECK((trees > 0) == c.trees);
        CHECK((others > 0) == c.snow);
      }
    }};

}  // namespace
}  // namespace engine
