/*
 * Ties the parts of the mangrove module together and loads wood, then roots, then propagules.
 */
#include "kyr_mangrove/parts.h"

namespace tarnwick::kyr_mangrove {
namespace {

void load() {
  load_wood();
  load_roots();
  load_propagules();
}

const Module module{"kyr_mangrove",
    {
        .needs = {"kyr_core", "kyr_doors", "kyr_fences", "kyr_flowerpots", "kyr_mud", "kyr_sounds", "kyr_stairs"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_mangrove
