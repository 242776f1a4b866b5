// The moon shows another phase each day.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_moon {
inline constexpr int MOON_PHASES = 8;
int get_moon_phase();  // 0 to 7
}  // namespace tarnwick::kyr_moon
