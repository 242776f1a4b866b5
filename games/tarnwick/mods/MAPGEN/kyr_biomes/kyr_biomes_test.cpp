/*
 * Starts small games with fixed settings and checks the land they make against known values. The
 * tests for the overworld and the depths read the biome registry, then ask which biome lies at
 * given positions; the Nether part also generates chunks and compares their ground. The other two
 * look for dropped items around a player and at a single column of the classic flat land. The
 * expected counts and places belong to the registered biomes and the seeds used here, so a change
 * to either can call for new numbers.
 */
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_biomes/kyr_biomes.h"

namespace tarnwick::kyr_biomes {
namespace {

const Test overworld{
    "each climate of the overworld has its land, its seas and its underground", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "v7"}, {"chunksize", "2"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      int count = 0;
      // Biomes count when their top is at -62 or above, so Swampland_underground with its top at
      // -32 is in. One without a max_y adds nothing.
      for (const Biome* biome : all_biomes()) count += biome->max_y && *biome->max_y >= -62;
      SAME(count, 162);
      struct Row {
        Name name;
        double heat, humidity;
        int low, high;
        const char* sky;
        int grass, foliage, water;
        const char* under_water;
      };
      for (const Row& row : {Row{"IcePlains_ocean", 8, 24, -15, 0, "#7FA1FF", 10, 2, 5, "#3938C9"},
               Row{"IcePlains_deep_ocean", 8, 24, -31, -16, "#7BA4FF", 10, 0, 5, "#3938C9"},
               Row{"Swampland_underground", 50, 90, -62, -32, "#78A7FF", 28, 5, 1, "#617B64"},
               Row{"BambooJungleEdge_ocean", 88, 95, -15, 0, "#7BA4FF", 26, 0, 2, "#45ADF2"},
               Row{"Taiga_beach", 22, 58, 1, 3, "#78A7FF", 12, 1, 4, "#3D57D6"}}) {
        const Biome* biome = find_biome(row.name);
        if (!biome) {
          check_failed(__FILE__, __LINE__, cat(row.name, " is missing"));
          continue;
        }
        const Fields& f = biome->fields;
        // Joining the values into one text lets a single comparison show the whole row when it
        // fails.
        SAME(cat(biome->name, " ", biome->heat, " ", biome->humidity, " ", *biome->min_y, " ", *biome->max_y, " ",
                 *f[_kyr_skycolor], " ", *f[_kyr_grass_palette_index], " ", *f[_kyr_foliage_palette_index], " ",
                 *f[_kyr_water_palette_index], " ", *f[_kyr_waterfogcolor]),
            cat(row.name, " ", row.heat, " ", row.humidity, " ", row.low, " ", row.high, " ", row.sky, " ", row.grass,
                " ", row.foliage, " ", row.water, " ", row.under_water));
      }
      const Biome& beach = *find_biome("StoneBeach_deep_ocean");
      SAME(beach.top.text(), "kyr_core:gravel");
      CHECK(beach.filler.empty() && beach.filler_depth == 3);
    }};

// The first place of a biome in the Nether, with all of its chunk's columns of that biome.
Chunk nether_chunk(Name name) {
  for (int x = 0; x < 6000; x += 64)
    for (int z = 0; z < 6000; z += 64) {
      // The step of 64 is twice the 32 nodes that a chunk is wide with chunksize 2, so the search
      // looks at every second chunk in both directions.
      const Chunk chunk = chunk_at({x, -28970, z});
      bool whole = true;
      // Nine columns stand for the whole chunk: the first, a middle and the last along each axis.
      for (int dx : {0, 16, 31})
        for (int dz : {0, 16, 31}) whole = whole && biome_here(chunk.low + Pos{dx, 0, dz})->name == name;
      // The biome is compared before force_node, so chunks of other biomes are not forced and the
      // search stays cheap.
      if (!whole) continue;
      force_node(chunk.low);
      // The caller looks for ground under air, so a nearly solid chunk is no use to it and the
      // search goes on.
      if (count_nodes(chunk.low, chunk.high, {"air"}) > 5000) return chunk;
    }
  throw std::runtime_error(cat(name, " is nowhere"));
}

const Test depths{
    "the End is an island, a bare ring and wide lands; in the Nether each biome has its own ground", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .seed = 5,
          .settings = {{"mg_name", "v7"}, {"chunksize", "2"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      SAME(all_biomes().size(), 174);
      struct Place {
        int x, z, climate;
      };
      // Heat serves to tell the zones apart: 50 at x 600, 500 at x 700 and 1000 at x 1300. The
      // diagonal place is about 1697 from the origin, farther than the last one, yet still expects
      // 500.
      for (const Place& p : {Place{600, 0, 50}, {700, 0, 500}, {-1200, 1200, 500}, {1300, 0, 1000}})
        SAME(biome_here({p.x, -27003, p.z})->heat, p.climate);
      std::map<Name, int> beyond;
      // 107 samples along one line, from x 1300 to 11900; the map's keys gather the distinct
      // names, of which there must be five.
      for (int x = 1300; x < 12000; x += 100) ++beyond[biome_here({x, -27003, 0})->name];
      SAME(beyond.size(), 5);

      constexpr Name grounds[] = {"kyr_nether:netherrack", "kyr_blackstone:soul_soil", "kyr_blackstone:basalt"};
      constexpr Name biomes[] = {"Nether", "SoulsandValley", "BasaltDelta"};
      for (int i = 0; i < 3; ++i) {
        const Chunk chunk = nether_chunk(biomes[i]);
        int own = 0, all = 0;
        // All three grounds are searched for in each biome, so a patch of another biome's ground
        // raises all but not own.
        for (Pos pos : find_nodes_under_air(chunk.low, {chunk.high.x, -28951, chunk.high.z}, grounds)) {
          ++all;
          own += node_name(pos) == grounds[i];
        }
        // Without this, a chunk where nothing was found would pass the next check with 0 equal to
        // 0.
        CHECK(own > 20);
        SAME(own, all);
      }
    }};

const Test tidy{
    "no plants lie about in new land: none has grown there that couldn't stay", [] {
      // Beside a reef, at a lake in a jungle, and in a dark forest.
      for (const Pos place : {Pos{1483, 3, 1652}, Pos{2504, 16, 2904}, Pos{-438, 26, 908}}) {
        // Each place gets a fresh game with the same seed; with another seed these positions could
        // hold different land.
        Game game({.game = "tarnwick", .seed = 77, .settings = {{"active_block_range", "3"}}});
        Hand anna(game, "anna");
        anna.go(Vec(place));
        anna.wait(60, 0.5);
        for (Object object : all_entities())
          if (const std::string* item = object[item_entity::itemstring])
            if (item->find("minecart") == item->npos)
              check_failed(__FILE__, __LINE__, cat(*item, " lies at ", node_at(object.pos())));
      }
    }};

const Test classic{
    "the classic flat land is grass over dirt over bedrock", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      force_node({0, 8, 0});
      // Read upwards from y 4: void at 4, bedrock at 5, dirt at 6 and 7, grass at 8 and air at 9.
      const char* column[] = {
          "kyr_core:void", "kyr_core:bedrock", "kyr_core:dirt", "kyr_core:dirt", "kyr_core:dirt_with_grass", "air"};
      for (int i = 0; i < 6; ++i) SAME(force_node({0, 4 + i, 0}).name.text(), column[i]);
    }};

}  // namespace
}  // namespace tarnwick::kyr_biomes
