/*
 * Checks the chunk arithmetic, the record of generated chunks and the heights of the dimensions,
 * each in a freshly started game. The expected numbers are written out, so a change to the chunk
 * size, the numbering or the heights shows up here.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_vars {
namespace {

const Test numbers{
    "chunks have their numbers, and the generated ones are remembered", [] {
      Game game("tarnwick");
      SAME(get_chunk_number({0, 0, 0}), 233945764);
      // -33 and 48 are the first nodes outside the central chunk, which spans -32 to 47.
      SAME(get_chunk_number({-33, 0, 0}), 233945763);
      SAME(get_chunk_number({47, 0, 0}), 233945764);
      SAME(get_chunk_number({48, 0, 0}), 233945765);
      // One chunk up adds 4 * 388 * 388 = 602176.
      SAME(get_chunk_number({0, 48, 0}), 234547940);
      // Steps of 80 along x give neighbouring numbers, so these chunks can touch in the record.
      const auto chunk = [](int n) { return Pos{n * 80, 0, 2000}; };
      // 7, 5 and 9 stand alone in turn, then 8 joins 7 and 9. Chunk 6 later joins 5 to that run.
      for (int n : {7, 5, 9, 8}) add_chunk(chunk(n));
      for (int n = 4; n <= 10; ++n) CHECK(kyr_vars::is_generated(chunk(n)) == (n == 5 || (n >= 7 && n <= 9)));
      add_chunk(chunk(6));
      CHECK(kyr_vars::is_generated(chunk(6)) && kyr_vars::is_generated(chunk(5)) && !kyr_vars::is_generated(chunk(4)));
    }};

const Test heights{
    "each kind of world has its heights", [] {
      // A nether_floor of 0 stands for no value, as in the worlds that are not flat.
      struct Row {
        std::map<std::string, std::string> settings;
        int overworld_min, end_max, barrier_min, nether_lava, nether_floor;
      };
      for (const Row& row : {Row{{{"mg_name", "v7"}}, -62, -2062, -2073, -29036, 0},
               Row{{{"mg_name", "singlenode"}}, -66, -2066, -2077, -29036, 0},
               Row{{{"mg_name", "flat"}}, -62, -2062, -2073, -29036, -29032},
               Row{{{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}}, 5, -1995, -2006, -29065, -29063}}) {
        Game game(GameOptions{.game = "tarnwick", .settings = row.settings});
        SAME(vars().mg_overworld_min, row.overworld_min);
        SAME(vars().mg_end_max, row.end_max);
        SAME(vars().mg_realm_barrier_overworld_end_min, row.barrier_min);
        SAME(vars().mg_lava_nether_max, row.nether_lava);
        SAME(vars().mg_flat_nether_floor.value_or(0), row.nether_floor);
        // The edges depend on the chunk size and the limit, so they are equal in each row.
        SAME(vars().mapgen_edge_min, -30912);
        SAME(vars().mapgen_edge_max, 30927);
        SAME(map_setting("wex_world_version"), "0.9");
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_vars
