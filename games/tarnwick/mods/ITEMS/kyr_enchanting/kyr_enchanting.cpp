#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_enchanting {
namespace {

const Module module{"kyr_enchanting"};

}  // namespace
}  // namespace tarnwick::kyr_enchanting
