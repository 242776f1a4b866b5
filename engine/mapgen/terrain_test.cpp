/*
 * Starts worlds with several generators and settings and checks that newcomers get room, and
 * ground or at least air, where they begin. These tests run whole games and look at the nodes
 * around the place that spawn_point() or a joining player gets. The last one needs no game and
 * compares Terrain::at() with Terrain::fill().
 */
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/mapgen.h"
#include "engine/mapgen/terrain.h"
#include "engine/server/game.h"
#include "engine/objects/body.h"
#include "engine/terminal/hand.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

const Test standing{
    "every generator but the empty one has dry ground to begin on", [] {
      for (Name name : generator_names()) {
        if (name == "singlenode") continue;
        for (std::uint64_t seed : {1u, 2u, 3u}) {
          Game game({
              .game = "proving",
              .seed = seed,
              .settings = {{"mg_name", name.str()}, {"chunksize", "1"}, {"active_block_range", "1"}},
              .pass_errors_on = true,
          });
          const Pos feet = node_at(spawn_point());
          force_node(feet.below());
          const ItemDef& there = item_def(force_node(feet));  // a cover of snow is no hindrance
          // A node at the feet may be walkable as long as it isn't drawn as a full cube, but the
          // one below must always bear.
          if ((!there.walkable || there.draw != Draw::cube) && item_def(force_node(feet.below())).walkable) continue;
          check_failed(__FILE__, __LINE__, cat(name, " ", static_cast<int>(seed), ": ", node_name(feet), " at ", feet));
        }
      }
    }};

const Test no_land{
    "on a small map and in a world of sea alone newcomers begin where they have room and air", [] {
      struct Row {
        const char *generator, *setting, *value;
      };
      for (const Row& row : {Row{"v7", "mapgen_limit", "200"}, {"flat", "water_level", "60"}}) {
        Game game({
            .game = "proving",
            .seed = 4,
            .settings = {{"mg_name", row.generator}, {row.setting, row.value}, {"active_block_range", "1"}},
            .pass_errors_on = true,
        });
        const Vec feet = Hand(game, "anna").player().pos();
        // has_place() also turns down a body under water, so room at the bottom of the sea isn't
        // enough.
        CHECK(in_limits(node_at(feet)) && has_place(feet));
      }
    }};

const Test clearing{
    "in a thicket players begin where there is room, and some before their eyes", [] {
      Game game({
          .game = "proving",
          .seed = 1,
          .settings = {{"mg_name", "flat"}, {"chunksize", "2"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
          .define =
              [] {
                register_decoration(
                    {.on = {"ground:grass"}, .square = 16, .fill = 1, .nodes = {"ground:stone"}, .height = 3});
              },
      });
      const Pos feet = node_at(spawn_point());
      // The layer has 32 * 32 = 1024 nodes. Without this count the checks below could pass in a
      // world where no thicket grew.
      CHECK(count_nodes({-16, 10, -16}, {15, 10, 15}, {"ground:stone"}) > 500);
      SAME(count_nodes(feet, feet + Pos{0, 1, 0}, {"air"}), 2);
      // Three nodes ahead towards +z, one above the feet, leave something to see.
      CHECK(count_nodes(feet + Pos{0, 1, 1}, feet + Pos{0, 1, 3}, {"air"}) == 3);
    }};

const Test seamless{
    "one column is as high as the same one within an area", [] {
      for (const char* name : {"v7", "fractal"}) {
        const Terrain terrain(Name(name), 5, 1, 8);
        std::vector<Terrain::Column> area;
        // -37 belongs to the grid point -40, so this covers rounding below zero, and 20 columns
        // span several cells of 4.
        terrain.fill(area, -37, 1003, 20);
        // 7 and 20 share no factor, so the samples meet each x offset. fill() puts x first, hence
        // % for x and / for z.
        for (int i = 0; i < 400; i += 7)
          SAME(terrain.at(-37 + i % 20, 1003 + i / 20).height, area[static_cast<std::size_t>(i)].height);
      }
    }};

}  // namespace
}  // namespace engine
