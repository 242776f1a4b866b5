// The other files of this module, in the order in which load() calls them.
#pragma once
#include "kyr_experience/kyr_experience.h"

namespace tarnwick::kyr_experience {
void load_bottle();
void load_orbs();
}  // namespace tarnwick::kyr_experience
