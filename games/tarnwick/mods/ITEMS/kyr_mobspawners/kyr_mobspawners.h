// Cages that make mobs appear around them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_mobspawners {
// The spawner stands there already.
inline constinit Replaceable<void(Pos, Name mob, int min_light, int max_light)> setup_spawner;
}
