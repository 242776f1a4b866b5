#include "kyr_walls/kyr_walls.h"

namespace tarnwick::kyr_walls {
namespace {

const Module module{"kyr_walls"};

}  // namespace
}  // namespace tarnwick::kyr_walls
