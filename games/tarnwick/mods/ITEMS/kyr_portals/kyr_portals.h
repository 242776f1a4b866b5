// Portals between the dimensions.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_portals {
inline constinit Replaceable<bool(Pos)> light_nether_portal;  // when the position lies in a finished frame
}
