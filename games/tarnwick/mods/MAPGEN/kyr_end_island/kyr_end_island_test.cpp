/*
 * Starts a flat world for each of several seeds and counts the gaps in a disc through the middle
 * of the End island.
 */
#include "engine/mapgen/mapgen.h"
#include "engine/testing/check.h"
#include "engine/server/game.h"
#include "tarnwick.h"

namespace tarnwick::kyr_end_island {
namespace {

const Test ground{
    "in every world the dragon's portal and the pillars around it stand on firm ground", [] {
      for (const std::uint64_t seed : {150, 29, 295}) {  // here the noise alone gives none
        Game game({
            .game = "tarnwick",
            .seed = seed,
            .settings = {{"mg_name", "flat"}, {"chunksize", "2"}, {"active_block_range", "1"}},
        });
        // At this height the dome needs 0.026 plus 0.051 at the rim of the disc, while the
        // guaranteed least thickness there is 0.16.
        constexpr int height = -27006, reach = 45;
        int holes = 0;
        for (int x = -reach; x <= reach; x += 5)
          for (int z = -reach; z <= reach; z += 5)
            if (std::hypot(x, z) <= reach) holes += force_node({x, height, z}).name == "air";
        SAME(cat("seed ", seed, ": ", holes), cat("seed ", seed, ": 0"));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_end_island
