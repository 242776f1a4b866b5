#include "kyr_bone_meal/kyr_bone_meal.h"

namespace tarnwick::kyr_bone_meal {
namespace {

const Module module{"kyr_bone_meal"};

}  // namespace
}  // namespace tarnwick::kyr_bone_meal
