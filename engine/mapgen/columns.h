// What the generator knows of a chunk beside its nodes. For the engine's own folders.
#pragma once
#include <map>
#include <vector>
#include "engine/base/vec.h"

namespace engine {

struct Columns {
  Pos low{}, high{};  // of the chunk; columns by x, then z
  std::vector<int> heights, biomes;
  std::vector<float> heat, humidity;
  std::vector<std::uint8_t> open_below, open_above;  // whether the node right below or above the chunk isn't rock
  std::map<int, std::vector<Pos>> placed;            // by decoration: those that were asked for
  std::vector<Pos> dungeons, temples;
  int biome(std::size_t column) const { return biomes.empty() ? 0 : biomes[column]; }  // 0 in worlds without biomes
  std::size_t side() const { return static_cast<std::size_t>(high.x - low.x + 1); }
  std::size_t at(int x, int z) const {
    return static_cast<std::size_t>(z - low.z) * side() + static_cast<std::size_t>(x - low.x);
  }
};

}  // namespace engine
