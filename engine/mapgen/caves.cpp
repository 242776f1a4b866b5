// What lies below: hollows in the rock, and the water or lava that stands in them.
#include "engine/base/random.h"
#include "engine/mapgen/generator_parts.h"

namespace engine {
namespace {

// A pool stands with at most 700 cells: once a 701st is taken, the next neighbour looked at makes
// it fail. The depth for lava counts only in biomes that name no cave liquids.
constexpr int tries = 24, most_cells = 700, lava_below = -100;

}  // namespace

// Also notes how the land goes on right below and above the chunk.
void Generator::carve(Land& land, const std::vector<Terrain::Column>& ground) const {
  Columns& columns = land.columns;
  const Pos low = columns.low;
  // One byte per cell, x fastest, then y, then z, with one layer more below and above than the
  // chunk has. The loops must step through those layers too, or cell falls out of step.
  std::vector<std::uint8_t> hollow;
  hollows_.fill(hollow, low, side_, ground, terrain_);
  columns.open_below.resize(ground.size());
  columns.open_above.resize(ground.size());
  const std::uint8_t* cell = hollow.data();
  for (int z = 0; z < side_; ++z)
    for (int y = -1; y <= side_; ++y) {
      if (y < 0 || y == side_) {
        for (int x = 0; x < side_; ++x, ++cell) {
          const std::size_t column = columns.at(low.x + x, low.z + z);
          const bool rock = ground[column].is_rock(low.y + y) && nodes_of(columns.biome(column)).stone != air_id;
          (y < 0 ? columns.open_below : columns.open_above)[column] = *cell || !rock;
        }
        continue;
      }
      // Only solid ground is cleared: liquids stay even where a hollow runs through them.
      std::uint16_t* row = land.ids.data() + land.index(low.x, low.y + y, low.z + z);
      for (int x = 0; x < side_; ++x, ++cell)
        if (*cell && traits_[row[x]] & NodeTraits::ground && !(traits_[row[x]] & NodeTraits::liquid)) row[x] = air_id;
    }
}

// A pool fills a hollow up to a level, and only where rock holds it on all sides.
void Generator::fill_pools(Land& land, Random& random) const {
  const Columns& columns = land.columns;
  std::vector<std::size_t> cells;
  for (int left = hollows_.any() ? tries : 0; left > 0; --left) {
    const auto along = [&](int low, int high) { return static_cast<int>(random.next(low + 1, high - 1)); };
    Pos pos{along(columns.low.x, columns.high.x), along(columns.low.y, columns.high.y),
        along(columns.low.z, columns.high.z)};
    // Only air more than 4 nodes below the surface will do: with the ground at 10, y = 5 is taken
    // and 6 is not.
    if (land.ids[land.index(pos)] != air_id || pos.y >= columns.heights[columns.at(pos.x, pos.z)] - 4) continue;
    while (pos.y > columns.low.y && land.ids[land.index(pos.below())] == air_id) --pos.y;
    const std::vector<std::uint16_t>& kinds = nodes_of(columns.biome(columns.at(pos.x, pos.z))).cave_liquids;
    std::uint16_t liquid = roles_->water;
    if (!kinds.empty()) liquid = kinds[static_cast<std::size_t>(random.next(0, std::ssize(kinds) - 1))];
    else if (pos.y < lava_below && random.next(0, 1)) liquid = roles_->lava;
    // A biome can list air among its cave liquids to leave some hollows dry.
    if (liquid == air_id) continue;
    const int level = pos.y + static_cast<int>(random.next(0, 2));
    cells.assign(1, land.index(pos));
    land.ids[cells[0]] = liquid;
    bool holds = true;
    // The list grows while it is walked. Liquid is written as soon as a cell is found, which also
    // keeps it from being found twice.
    for (std::size_t i = 0; i < cells.size() && holds; ++i) {
      const Pos at = land.pos_of(cells[i]);
      for (Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}, {0, 1, 0}}) {
        const Pos to = at + side;
        if (to.y > level) continue;
        const std::size_t next = land.index(to);
        // An unknown node could be a way out, so the pool is given up.
        if (land.ids[next] == ignore_id || cells.size() > most_cells) holds = false;
        if (land.ids[next] == air_id) {
          land.ids[next] = liquid;
          cells.push_back(next);
        }
      }
    }
    // Every cell of the list was air before, so this undoes the pool completely.
    if (!holds)
      for (std::size_t cell : cells) land.ids[cell] = air_id;
  }
}

}  // namespace engine
