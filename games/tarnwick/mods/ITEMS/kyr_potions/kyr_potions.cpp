#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_potions {
namespace {

const Module module{"kyr_potions"};

}  // namespace
}  // namespace tarnwick::kyr_potions
