// What a click with shift lays into the lists of a node.
#pragma once
#include "engine/defs/fields.h"
#include "engine/defs/handler.h"
#include "engine/items/stack.h"

namespace engine {

// Whether such a list has a use for the stack. Nodes that don't say so get all that may be put there.
inline constexpr Field<Handler<bool(Pos, Name list, const ItemStack&)>> wants{"wants"};

}  // namespace engine
