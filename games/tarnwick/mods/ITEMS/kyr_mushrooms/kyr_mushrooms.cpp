/*
 * Declares the module and its needs, and loads the fungi before the huge mushrooms.
 */
#include "kyr_mushrooms/parts.h"

namespace tarnwick::kyr_mushrooms {
namespace {

void load() {
  load_fungi();
  load_huge_mushrooms();
}

const Module module{"kyr_mushrooms", {.needs = {"kyr_core", "kyr_util", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_mushrooms
