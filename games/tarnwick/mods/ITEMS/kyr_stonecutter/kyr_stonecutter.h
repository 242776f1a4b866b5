// What the stonecutter makes of a block.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_stonecutter {
inline constinit Replaceable<void(Name input, Name output, int count)> register_recipe;
}
