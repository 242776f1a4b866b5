// Places where players can look around.
#pragma once
#include "engine/base/vec.h"

namespace engine {

// For those who come into the world on that land: not in a bush or before a trunk.
Vec clearing_near(Pos land);

}  // namespace engine
