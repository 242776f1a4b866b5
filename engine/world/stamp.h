// A schematic made ready for placing: turned, its names looked up. For the engine's own folders.
#pragma once
#include "engine/base/random.h"
#include "engine/world/schematic.h"

namespace engine {

struct Stamp {
  struct Cell {
    std::uint16_t id = 0;
    std::uint8_t byte = 0, chance = 0;
    bool force = false;
  };
  Stamp() = default;
  Stamp(const Schematic& schematic, int quarters, const std::vector<std::pair<Name, Name>>& replace = {});

  Pos size{};
  std::vector<Cell> cells;  // x fastest, then y, then z
  std::vector<std::uint8_t> layer_chance;
  std::vector<Name> missing;  // nodes that nobody has registered: their cells stay open
  Cell& at(int x, int y, int z) { return cells[static_cast<std::size_t>(x + size.x * (y + size.y * z))]; }

  Pos lowest(Pos pos, const Placement& how) const;  // corner of the placed box

  // Calls put(pos, cell) for all that chance lets be. What stands above a layer that is left out sinks by one.
  template <class Put> void each(Pos low, Random& random, Put put) const {
    const Cell* cell = cells.data();
    std::vector<int> sunk(static_cast<std::size_t>(size.y), 0);
    int down = 0;
    for (std::size_t y = 0; !layer_chance.empty() && y < sunk.size(); ++y) {
      const int chance = y < layer_chance.size() ? layer_chance[y] : 255;
      const bool out = chance != 255 && random.next(1, 255) > chance;
      sunk[y] = out ? -1 : down;
      down += out;
    }
    for (int z = 0; z < size.z; ++z)
      for (int y = 0; y < size.y; ++y) {
        const int by = sunk[static_cast<std::size_t>(y)];
        for (int x = 0; x < size.x; ++x, ++cell)
          if (by >= 0 && cell->chance && (cell->chance == 255 || random.next(1, 255) <= cell->chance))
            put(low + Pos{x, y - by, z}, *cell);
      }
  }
};

}  // namespace engine
