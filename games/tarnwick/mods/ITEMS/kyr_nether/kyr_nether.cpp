/*
 * Declares the module with its needs, and loads blocks, nether wart and lava in turn.
 */
#include "kyr_nether/parts.h"

namespace tarnwick::kyr_nether {
namespace {

void load() {
  load_blocks();
  load_nether_wart();
  load_underworld_lava();
}

const Module module{"kyr_nether", {.needs = {"kyr_core", "doc", "kyr_stonecutter"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_nether
