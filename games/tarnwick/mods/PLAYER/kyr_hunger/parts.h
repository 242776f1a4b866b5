// The files of this module, in the order in which they load.
#pragma once
#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick::kyr_hunger {
void load_meals();
void load_poisoning();
}  // namespace tarnwick::kyr_hunger
