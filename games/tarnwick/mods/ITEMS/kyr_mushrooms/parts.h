// The files of this module, in the order in which they load.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_mushrooms {
void load_fungi();
void load_huge_mushrooms();
}  // namespace tarnwick::kyr_mushrooms
