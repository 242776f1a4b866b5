#pragma once
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_structures {
void register_small_structures();  // wells, fossils, and the command that places any structure
void register_land_structures();
}
