#include "kyr_minecarts/kyr_minecarts.h"

namespace tarnwick::kyr_minecarts {
namespace {

const Module module{"kyr_minecarts"};

}  // namespace
}  // namespace tarnwick::kyr_minecarts
