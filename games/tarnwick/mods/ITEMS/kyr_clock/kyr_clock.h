// Clocks show the time by their frame.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_clock {
inline constinit Replaceable<int()> old_time;      // the frame of now
inline constinit Replaceable<int()> random_frame;  // where clocks don't work
}
