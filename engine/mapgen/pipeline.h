// How a chunk gets into the map. For the engine's own folders; modules use mapgen.h.
#pragma once
#include "engine/mapgen/mapgen.h"
#include "engine/world/map.h"

namespace engine {

bool in_limits(Pos pos);         // whether anything can be generated there
bool generate_chunk(Pos pos);    // the chunk that holds the node, with all callbacks; false outside the limits and inside a callback

}  // namespace engine
