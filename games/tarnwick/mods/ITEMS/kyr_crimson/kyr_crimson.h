// The forests of the underworld: their fungi, vines and soils, and the two woods that don't burn.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_crimson {
// Lengthens the column of vines that holds the one at `pos`, by up to so many at its free end. Direction 1 = up, -1 =
// down. False when nothing grew.
bool grow_vines(Pos pos, int moreontop, Name vine, int dir = 1);
}  // namespace tarnwick::kyr_crimson
