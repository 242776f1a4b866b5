#include "kyr_stairs/kyr_stairs.h"

namespace tarnwick::kyr_stairs {
namespace {

const Module module{"kyr_stairs"};

}  // namespace
}  // namespace tarnwick::kyr_stairs
