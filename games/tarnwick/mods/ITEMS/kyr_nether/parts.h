// The files of this module, in the order in which they load.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_nether {
void load_blocks();
void load_nether_wart();
void load_underworld_lava();
}  // namespace tarnwick::kyr_nether
