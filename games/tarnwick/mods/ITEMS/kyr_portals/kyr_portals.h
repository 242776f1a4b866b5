// Portals between the dimensions.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_portals {
inline constinit Replaceable<bool(Pos)> light_nether_portal;  // when the position lies in a finished frame
inline constinit Replaceable<bool(Object)> nether_portal_cooloff;      // it has just come through one
inline constinit Replaceable<void(Object, std::optional<Vec> from)> end_teleport;  // through a portal of the End; from where it is unless given
}
