// A cake of seven slices.
#pragma once
#include "ground/ground.h"

namespace proving::cake {
std::string slice_name(int left);
// What one bite does for the eater. False: full, and nothing was eaten.
extern Replaceable<bool(Player eater)> bite;
}  // namespace proving::cake
