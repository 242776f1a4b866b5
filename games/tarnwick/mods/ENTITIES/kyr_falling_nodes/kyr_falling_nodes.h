// Sand, gravel and anvils that fall, as the entity "__builtin:falling_node".
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_falling_nodes {
// Runs where the block became a node again.
inline constexpr Field<Handler<void(Pos, double depth)>> _kyr_after_falling{"_kyr_after_falling"};
}  // namespace tarnwick::kyr_falling_nodes
