// Crops that still grow say into what: whoever names a crop to dig it means the ripe one.
#pragma once
#include "engine/defs/fields.h"

namespace engine {

inline constexpr Field<Name> ripens_into{"ripens_into"};

}  // namespace engine
