// Of nodes that a click changes only with certain items in the hand: whether it does with this one.
#pragma once
#include "engine/defs/fields.h"
#include "engine/defs/item_def.h"

namespace engine {

inline constexpr Field<Handler<bool(const ItemStack& held, Pos)>> clicked_with{"clicked_with"};

}  // namespace engine
