// The files of this module, in the order in which they load.
#pragma once
#include "kyr_tools/kyr_tools.h"

namespace tarnwick::kyr_tools {
void load_recipes();
}  // namespace tarnwick::kyr_tools
