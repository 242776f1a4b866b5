// Metal that ages in the air, one stage after the other.
#pragma once
#include "tarnwick.h"

namespace tarnwick {
// The next stage of a node of the group `oxidizable`.
inline constexpr Field<Name> _kyr_oxidized_variant{"_kyr_oxidized_variant"};
}  // namespace tarnwick
