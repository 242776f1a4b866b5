#include "kyr_armor/kyr_armor.h"

namespace tarnwick::kyr_armor {
namespace {

const Module module{"kyr_armor"};

}  // namespace
}  // namespace tarnwick::kyr_armor
