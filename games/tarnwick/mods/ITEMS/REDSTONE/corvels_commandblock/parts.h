// The other files of this module, in the order in which load() calls them.
#pragma once
#include "corvels_commandblock/corvels_commandblock.h"

namespace tarnwick::corvel::commandblock {
void load_commands();
}  // namespace tarnwick::corvel::commandblock
