// Players run while they hold the special key and go ahead.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_sprint {
bool is_sprinting(const std::string& player);
}
