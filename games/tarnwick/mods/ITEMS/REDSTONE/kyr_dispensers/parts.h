// What the files of this module share among themselves.
#pragma once
#include "kyr_dispensers/kyr_dispensers.h"

namespace tarnwick::kyr_dispensers {

// The first animal there that can be shorn is, and the shears wear.
void shear(const Front& front, ItemStack& shears);

}  // namespace tarnwick::kyr_dispensers
