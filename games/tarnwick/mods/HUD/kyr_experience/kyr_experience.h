// Experience: levels of players, and orbs that lie in the world.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_experience {
// Orbs whose amounts add up to the total; nothing when one could not be added.
inline constinit Replaceable<std::optional<std::vector<Object>>(Vec, int total)> throw_xp;
}
