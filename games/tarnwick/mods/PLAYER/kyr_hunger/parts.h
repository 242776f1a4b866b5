// The other files of this module, in the order in which load() calls them.
#pragma once
#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick::kyr_hunger {
void load_meals();
void load_poisoning();
}  // namespace tarnwick::kyr_hunger
