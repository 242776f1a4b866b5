// Droppers hand items on into a container, or let them fall.
#pragma once
#include "tarnwick.h"

namespace tarnwick {
// Of an item: what it does at the place before a dropper instead of being thrown. False: it is thrown all the same.
inline constexpr Field<Handler<bool(const ItemStack& item, Pos front)>> _kyr_dropper_on_drop{"_kyr_dropper_on_drop"};
}  // namespace tarnwick
