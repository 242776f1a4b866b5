/*
 * Runs the module's three load functions in a fixed order when the module loads.
 */
#include "kyr_item_entity/parts.h"

namespace tarnwick::kyr_item_entity {
namespace {

void load() {
  load_dig();
  load_item();
  load_pickup();
}

const Module module{"kyr_item_entity", {.needs = {"kyr_util", "kyr_worlds"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_item_entity
