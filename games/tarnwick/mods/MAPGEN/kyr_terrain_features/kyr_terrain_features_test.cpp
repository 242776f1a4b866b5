/*
 * Visits two slopes in a world with a fixed seed, waits at each for the land and its water, and
 * adds up the flowing water and the items lying above height 0.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_terrain_features {
namespace {

const Test swamp{
    "the lakes of a new mangrove swamp run off without leaving seeds of grass", [] {
      Game game({
          .game = "tarnwick",
          .seed = 5,
          .settings = {{"active_block_range", "3"}, {"kyr_disabled_structures", ""}},
      });
      Hand anna(game, "anna");
      int flowing = 0;
      std::string lying;
      for (const Pos slope : {Pos{-794, 12, -114}, {-755, 4, -124}}) {
        anna.go(slope).wait(15);
        flowing += count_nodes(slope - Pos{20, 10, 20}, slope + Pos{20, 10, 20}, {"kyr_core:water_flowing"});
        for (const Object object : all_entities())
          if (const std::string* item = object[item_entity::itemstring]; item && object.pos().y > 0)
            lying += *item + " ";
      }
      // Without this the test would also pass where no lake has run off at all.
      CHECK(flowing > 20);
      SAME(lying, "");
    }};

}  // namespace
}  // namespace tarnwick::kyr_terrain_features
