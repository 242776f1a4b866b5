// Pistons: each has a retracted base, an extended base and a head.
// Bases carry what belongs to them, heads name their base.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

// The nodes of one kind that push in one direction; sideways ones in the direction that their byte says.
struct Piston {
  bool sticky;
  int upwards;  // 1, -1 or 0 for sideways
  Name offname, onname, pusher;
};
inline constexpr Field<Piston> corvels_piston{"corvels_piston"};
inline constexpr Field<Name> corresponding_piston{"corresponding_piston"};  // the extended base

Pos piston_get_direction(const Piston& piston, const Node& node);

}  // namespace tarnwick::corvel
