// Everything that modules have registered for the land. For the engine's own folders.
#pragma once
#include <deque>
#include <set>
#include "engine/mapgen/new_land.h"

namespace engine {

struct RegisteredBiome {
  Biome biome;
  int id;
};
struct RegisteredDecoration {
  Decoration decoration;
  int id;
};
struct Registered {
  std::deque<RegisteredBiome> biomes;
  std::deque<RegisteredDecoration> decorations;
  std::vector<Ore> ores;
  std::vector<BiomeBytes> biome_bytes;
  std::vector<LandShaper> shapers;
  std::set<int> reported;  // decorations
  bool report_dungeons = false;
};
const Registered& registered_land();

}  // namespace engine
