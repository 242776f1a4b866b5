// Honey and wax.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_honey {

// Waxes copper with the honeycomb in the hand. Nothing when there is nothing to wax.
Answer wax_block(Pos pos, const Node& node, Object player, ItemStack& stack);

inline constexpr Field<Name> _kyr_waxed_variant{"_kyr_waxed_variant"};

}  // namespace tarnwick::kyr_honey
