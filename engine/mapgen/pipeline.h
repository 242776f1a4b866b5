// How a chunk gets into the map. For the engine's own folders; modules use mapgen.h.
#pragma once
#include "engine/mapgen/columns.h"
#include "engine/mapgen/generator.h"
#include "engine/mapgen/mapgen.h"
#include "engine/world/map.h"

namespace engine {

std::uint32_t chunk_seed(std::uint64_t world_seed, Pos low);

const Generator& generator();                   // made when it is first asked for
void want_chunks(const std::vector<Pos>& low);  // made ahead in the background, the first one first
bool chunk_is_made(Pos low);
// The one that holds the node, with all callbacks. False outside of the limits and inside of a callback.
bool generate_chunk(Pos pos);
// Those of the chunk whose callbacks run; nothing outside of them.
const Columns* current_columns();

}  // namespace engine
