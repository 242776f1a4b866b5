#include "kyr_core/meadow.h"
#include "kyr_villages/kyr_villages.h"

namespace tarnwick::kyr_villages {
namespace {

const Test village{"a village stands around its tower, with paths, beds and filled chests", [] {
  Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"chunksize", "2"}, {"active_block_range", "1"}}, .pass_errors_on = true});
  const Pos low{-40, -20, -40}, high{40, 59, 40};
  for (int x = low.x; x <= high.x; x += 16) for (int y = 0; y <= 32; y += 16) for (int z = low.z; z <= high.z; z += 16) force_node({x, y, z});
  build_a_settlement(low, high, 3);
  game.run(10, 0.5);
  const auto count = [&](const Filters& nodes) { return count_nodes(low - Pos{60, 0, 60}, high + Pos{60, 0, 60}, nodes); };
  SAME(count({"kyr_bells:bell"}) >= 1, true);
  CHECK(count({"kyr_core:grass_path"}) > 50);
  CHECK(count({"kyr_beds:bed_red_bottom"}) > 5);
  int filled = 0;
  for (const Pos chest : find_nodes(low - Pos{60, 0, 60}, high + Pos{60, 0, 60}, {"kyr_chests:chest_small"})) filled += !inventory(chest).empty("main");
  CHECK(filled > 3);
}};

}  // namespace
}  // namespace tarnwick::kyr_villages
