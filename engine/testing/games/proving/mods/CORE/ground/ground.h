// The ground of the proving game: what every test needs to stand on. Its roles name the nodes of the flat land.
#pragma once
#include "engine/module_api.h"

namespace proving {
using namespace engine;
}

namespace proving::ground {
inline constexpr Field<double> _hardness{"_hardness"};
}
