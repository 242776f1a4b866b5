// What is dug lies on the ground until somebody collects it.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_item_entity {
// Of a dropped item: true = collected at once, false = only after its first second.
inline constexpr Field<bool> _insta_collect{"_insta_collect"};
inline constexpr Field<double> age{"age"};
}
