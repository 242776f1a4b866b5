/*
 * Checks Noise from three sides: the range of its values, the agreement of fill with at, and the
 * effect of the seed. All cases pass their seed to the constructor, so none depends on the seed of
 * a world.
 */
#include "engine/mapgen/noise.h"
#include <algorithm>
#include <cmath>
#include "engine/testing/check.h"

namespace engine {
namespace {

const Test ranges{
    "noise stays within its range and uses it", [] {
      // The bounds follow from the weights: four octaves at persistence 0.5 reach at most 1 + 0.5
      // + 0.25 + 0.125 = 1.875 either way.
      struct {
        NoiseParams params;
        double low, high;
      } const table[] = {
          {{.offset = 10, .scale = 5, .spread = {1, 1, 1}, .octaves = 1}, 5, 15},
          {{.spread = {20, 20, 20}, .octaves = 4, .persistence = 0.5}, -1.875, 1.875},
          {{.spread = {20, 20, 20}, .octaves = 1, .absvalue = true}, 0, 1},
      };
      for (const auto& [params, low, high] : table) {
        std::vector<float> values;
        Noise(params, 7).fill(values, -1000, 500, 400, 400);
        const auto [least, most] = std::minmax_element(values.begin(), values.end());
        CHECK(*least >= low && *most <= high);
        // Both ends have to come within a fifth of the range: for -1.875 to 1.875, below -1.125
        // and above 1.125.
        CHECK(*least < low + 0.2 * (high - low) && *most > high - 0.2 * (high - low));
      }
    }};

const Test lattice{
    "a lattice of samples holds what single samples give", [] {
      // Below 1, samples skip lattice points; above 1, several share a cell. Together they reach
      // both ways in which fill gets its planes.
      for (double spread : {0.7, 1.0, 3.0, 250.0}) {
        const Noise noise({.spread = {spread, spread * 2, spread}, .octaves = 3}, -5);
        std::vector<float> plane, space;
        const Vec first{-7.5, 30.25, 100000};
        noise.fill(plane, first.x, first.y, 9, 11);
        noise.fill(space, first, {9, 11, 5});
        double off = 0;
        for (int z = 0; z < 5; ++z)
          for (int y = 0; y < 11; ++y)
            for (int x = 0; x < 9; ++x) {
              off = std::max(
                  off, std::abs(plane[static_cast<std::size_t>(x + 9 * y)] - noise.at(first.x + x, first.y + y)));
              off = std::max(off,
                  std::abs(space[static_cast<std::size_t>(x + 9 * (y + 11 * z))] -
                           noise.at(first.x + x, first.y + y, first.z + z)));
            }
        // Not exact, since fill adds up in float and at in double.
        CHECK(off < 1e-4);
      }
    }};

const Test seeds{
    "the seed decides, all 64 bits of it", [] {
      const auto at = [](std::int64_t seed) { return Noise({}, seed).at(123, 456); };
      SAME(at(5), at(5));
      CHECK(at(5) != at(6));
      // This difference lies wholly in the upper 32 bits, so it shows only if fold_seed mixes them
      // in.
      CHECK(at(5) != at(5 + (std::int64_t{1} << 40)));
    }};

}  // namespace
}  // namespace engine
