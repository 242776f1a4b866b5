// Weather.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_weather {
inline constinit Replaceable<bool(Vec)> has_snow;  // whether it can snow there
}
