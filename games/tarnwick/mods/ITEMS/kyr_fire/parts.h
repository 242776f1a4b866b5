// The other files of this module, in the order in which load() calls them.
#pragma once
#include "kyr_fire/kyr_fire.h"

namespace tarnwick::kyr_fire {
void load_igniters();
}  // namespace tarnwick::kyr_fire
