// What the generator knows of a chunk beside its nodes. For the engine's own folders.
#pragma once
#include <map>
#include <vector>
#include "engine/base/vec.h"

namespace engine {

struct Columns {
  Pos low{}, high{};                            // of the chunk; columns by x, then z
  std::vector<int> heights, biomes;
  std::vector<float> heat, humidity;
  std::map<int, std::vector<Pos>> placed;       // by decoration: those that were asked for
  std::vector<Pos> dungeons, temples;
  std::size_t side() const { return static_cast<std::size_t>(high.x - low.x + 1); }
  std::size_t at(int x, int z) const { return static_cast<std::size_t>(z - low.z) * side() + static_cast<std::size_t>(x - low.x); }
};

}  // namespace engine
