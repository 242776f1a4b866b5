// Droppers hand items on into a container, or let them fall.
#pragma once
#include "tarnwick.h"

namespace tarnwick {
// Of an item: what it does at the place before a dropper, free or not, instead of being thrown. False: nothing, so it
// is thrown if there is room.
inline constexpr Field<Handler<bool(const ItemStack& item, Pos front)>> _kyr_dropper_on_drop{"_kyr_dropper_on_drop"};
}  // namespace tarnwick
