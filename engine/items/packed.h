// Items that carry others in them, such as a box that keeps what lay in it when it is broken.
#pragma once
#include <vector>
#include "engine/defs/fields.h"
#include "engine/items/stack.h"

namespace engine {

inline constexpr Field<Handler<std::vector<ItemStack>(const ItemStack& box)>> packed{"packed"};

}  // namespace engine
