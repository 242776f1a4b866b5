// The other files of this module, in the order in which load() calls them.
#pragma once
#include "kyr_tools/kyr_tools.h"

namespace tarnwick::kyr_tools {
void load_recipes();
}  // namespace tarnwick::kyr_tools
