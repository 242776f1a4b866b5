// The grid of chunks in which the land is generated, and what the map's settings say of it.
#include "engine/base/text.h"
#include "engine/base/per_game.h"
#include "engine/mapgen/pipeline.h"
#include "engine/server/server.h"

namespace engine {
namespace {

constexpr int hard_limit = 31000;

struct Grid {
  int side, first, limit;  // in nodes; the chunk at the origin begins at -first
  Grid() {
    const int blocks = static_cast<int>(std::clamp(read_number(map_setting("chunksize")).value_or(5), 1.0, 10.0));
    side = blocks * Block::side;
    first = blocks / 2 * Block::side;
    limit = static_cast<int>(
        std::clamp(read_number(map_setting("mapgen_limit")).value_or(hard_limit), 0.0, 1.0 * hard_limit));
  }
};
PerGame<Grid> grid;

int down(int a, int b) { return a >= 0 ? a / b : -((b - 1 - a) / b); }

}  // namespace

int chunk_side() { return grid->side; }
Chunk chunk_at(Pos pos) {
  const int side = grid->side, first = grid->first;
  const auto low = [&](int v) { return down(v + first, side) * side - first; };
  const Pos corner{low(pos.x), low(pos.y), low(pos.z)};
  return {corner, corner + Pos{side - 1, side - 1, side - 1}};
}

// Whole chunks only, and round the outermost ones there is room for a margin of one block.
Chunk map_limits() {
  const int side = grid->side, first = grid->first, room = grid->limit - Block::side;
  const int low = -down(room - first, side) * side - first;
  const int high = down(room + first + 1, side) * side - first - 1;
  return {{low, low, low}, {high, high, high}};
}
bool in_limits(Pos pos) {
  const auto [low, high] = map_limits();
  return low.x <= pos.x && pos.x <= high.x && low.y <= pos.y && pos.y <= high.y && low.z <= pos.z && pos.z <= high.z;
}

std::uint32_t chunk_seed(Pos low) { return chunk_seed(world_seed(), low); }
std::uint32_t chunk_seed(std::uint64_t n, Pos low) {
  for (int v : {low.x, low.y, low.z}) {
    n = (n ^ static_cast<std::uint32_t>(v)) * 0x9E3779B97F4A7C15u;
    n ^= n >> 32;
  }
  return static_cast<std::uint32_t>(n * 0xD6E8FEB86659FD93u >> 32);
}

const std::vector<Name>& generator_names() {
  struct Names {
    std::vector<Name> all{"v7", "valleys", "carpathian", "v5", "flat", "fractal", "singlenode", "v6"};
  };
  static const Names names;
  return names.all;
}

}  // namespace engine
