// kyr_end_island.cpp: the island in the middle of the End, a dome of end stone, and the rovers that walk on it.
#include <algorithm>
#include "kyr_mapgen_core/kyr_mapgen_core.h"

namespace tarnwick::kyr_end_island {
namespace {

constexpr Name end_stone = "kyr_end:end_stone", rover = "mobs_yrm:rover";
constexpr int half_width = 200, offset = -2, bottom = -27025 + offset, top = -27000 + offset;
constexpr Pos island_low{-half_width, bottom + 4, -half_width}, island_high{half_width, top, half_width};
constexpr int most_rovers = 5;

bool misses(Pos low, Pos high) {
  return high.y < bottom || low.y > top + 4 || high.x < -half_width || low.x > half_width || high.z < -half_width ||
         low.z > half_width;
}

// Thick in the middle, thinner toward the rim and downwards. Whatever the noise says, the dragon's portal and the
// pillars around it stand on firm ground.
kyr_mapgen_core::Changes raise_island(Pos low, Pos high) {
  if (misses(low, high)) return {};
  const Noise noise({
      .offset = 0.5,
      .scale = 0.5,
      .spread = {210, 210, 210},
      .seed = 99999,
      .octaves = 4,
      .persistence = 0.85,
  });
  ChunkBuffer& buffer = chunk_buffer();
  const std::uint16_t stone = id_of(end_stone);
  low = high_corner(low, island_low);
  high = low_corner(high, island_high);
  if (low.y > high.y) return {.changed = true};

  // The noise lies turned over the land: its x runs along z.
  std::vector<float> thickness;
  const Pos size{high.z - low.z + 1, high.y - low.y + 1, high.x - low.x + 1};
  noise.fill(thickness, Vec{low.z + half_width, low.y - bottom, low.x + half_width}, size);
  const auto square = [](double n) { return n * n; };
  const auto least = [&](int x, int z) { return 0.25 - square(x / 150.0) - square(z / 150.0); };
  std::size_t at = 0;
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z, ++at)
        if (std::max<double>(thickness[at], least(x, z)) >
            square(1 - (y - bottom) / 25.0) + square(x / 200.0) + square(z / 200.0))
          buffer.ids[buffer.index(x, y, z)] = stone;
  return {.changed = true};
}

void add_rovers(Pos low, Pos high, std::uint32_t seed) {
  if (misses(low, high) || !find_entity_def(rover)) return;
  std::vector<Pos> ground = find_nodes_under_air(low, high, {end_stone});
  if (ground.empty()) return;
  shuffle(ground);
  ground.resize(
      static_cast<std::size_t>(Random(seed).next(1, std::min<std::int64_t>(most_rovers, std::ssize(ground)))));
  for (Pos pos : ground) add_entity(pos.above(), rover);
}

void load() { kyr_mapgen_core::register_generator("end_island", raise_island, add_rovers, 15); }

const Module module{"kyr_end_island", {.needs = {"kyr_mapgen_core", "kyr_end"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_end_island
