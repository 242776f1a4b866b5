// Target blocks give a signal for a while when something hits them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_target {
inline constinit Replaceable<void(Pos, double seconds)> hit;
}
