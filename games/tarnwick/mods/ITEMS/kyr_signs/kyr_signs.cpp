#include "kyr_signs/kyr_signs.h"

namespace tarnwick::kyr_signs {
namespace {

const Module module{"kyr_signs"};

}  // namespace
}  // namespace tarnwick::kyr_signs
