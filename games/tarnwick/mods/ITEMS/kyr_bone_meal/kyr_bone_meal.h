// Bone meal makes plants grow.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_bone_meal {
inline constinit Replaceable<ItemStack(ItemStack&, Object user, const Pointed&)> use_bone_meal;
inline constinit Replaceable<void(Pos)> add_bone_meal_particle;
}
