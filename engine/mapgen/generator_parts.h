// The generator's tables, for its own files.
#pragma once
#include <algorithm>
#include "engine/mapgen/generator.h"

namespace engine {

// What nodes are to the generator, by content id.
struct NodeTraits {
  static constexpr std::uint8_t solid = 1, liquid = 2, ground = 4, carries_dust = 8;
};

// The nodes that play the parts of the terrain itself.
struct Generator::Roles {
  Roles();
  std::uint16_t stone, water, river_water, lava, dirt, grass, sand, gravel, desert_stone, desert_sand, snowy_grass,
      snow, snow_block, ice;
  std::uint16_t cobble, mossy_cobble, stair, desert_stair, jungle_grass;
};

struct Generator::BiomeNodes {
  BiomeNodes(const RegisteredBiome& from, const Roles& roles);
  int id;
  std::uint16_t stone, top, filler, water, water_top, river_water, riverbed, dust, dungeon, dungeon_alternative,
      dungeon_stair;
  int top_depth, filler_depth, water_top_depth, riverbed_depth;
  std::vector<std::uint16_t> cave_liquids;
};

struct Generator::OrePlan {
  OreKind kind;
  std::uint16_t ore;
  const IdSet* in;
  int scarcity, count, size, min_y, max_y;
  std::vector<bool> biomes;  // by id; empty = all
  std::optional<Noise> noise, thickness_noise;
  float threshold, thickness, midpoint;
  int min_height, max_height;
  std::uint32_t seed;
};

struct Generator::DecorationPlan {
  int id;
  std::uint32_t seed;  // its place in the order
  const Decoration* from;
  const IdSet* on;
  const IdSet* next_to;
  int min_y, max_y;
  std::vector<bool> biomes;
  std::optional<Noise> noise;
  std::vector<std::uint16_t> nodes;
  Stamp stamps[4];
  bool report;
};

// Lists of biomes as sets of their ids; no list = all of them.
std::vector<bool> biome_set(const List<Name>& names);

// Which biomes a chunk has at all: most ores and decorations can be left out by that.
class PresentBiomes {
 public:
  explicit PresentBiomes(const Columns& columns);
  bool any_of(const std::vector<bool>& wanted) const;

 private:
  std::vector<int> ids_;
};

// Whether the land of a column has one of a list's biomes; every column does when there is no list or are no biomes.
class BiomeTest {
 public:
  BiomeTest(const Columns& columns, const std::vector<bool>& wanted)
      : columns_(columns), wanted_(columns.biomes.empty() || wanted.empty() ? nullptr : &wanted) {}
  bool operator()(int x, int z) const {
    if (!wanted_) return true;
    const std::size_t column =
        columns_.at(std::clamp(x, columns_.low.x, columns_.high.x), std::clamp(z, columns_.low.z, columns_.high.z));
    return (*wanted_)[static_cast<std::size_t>(columns_.biomes[column])];
  }

 private:
  const Columns& columns_;
  const std::vector<bool>* wanted_;
};

}  // namespace engine
