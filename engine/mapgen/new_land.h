// What games change in new land while it is made, before anybody sees it.
#pragma once
#include "engine/defs/handler.h"
#include "engine/mapgen/biomes.h"
#include "engine/world/buffer.h"

namespace engine {

// Nodes whose parameter byte follows from their biome, such as grass and leaves with their colours.
struct BiomeBytes {
  List<Name> nodes;  // names and groups
  // Asked once for each biome, and without one for land that has none. Nothing: the nodes stay as they are.
  Handler<std::optional<int>(const Biome* biome)> color;
  Default<1> shapes;        // so many bytes belong to each colour; which of them it is the byte before says
  Maybe<int> min_y, max_y;  // only in chunks that reach into these heights
};
void register_biome_bytes(const BiomeBytes& bytes);  // eight at most

// Changes nodes of a chunk before it gets its light. This runs beside the game: it may use the arrays, its arguments
// and what stays the same after loading, and nothing else.
using LandShaper = Handler<void(Buffer& land, Pos low, Pos high, std::uint32_t seed)>;
void register_land_shaper(const LandShaper& shaper);

}  // namespace engine
