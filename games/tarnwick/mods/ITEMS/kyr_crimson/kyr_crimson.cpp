/*
 * Declares the module with the modules it needs, and on loading registers plants, vines, blocks,
 * wood and pots in that order.
 */
#include "kyr_crimson/parts.h"

namespace tarnwick::kyr_crimson {
namespace {

void load() {
  load_plants();
  load_vines();
  load_blocks();
  load_wood();
  load_pots();
}

const Module module{"kyr_crimson",
    {
        .needs = {"kyr_bone_meal", "kyr_core", "kyr_doors", "kyr_dye", "kyr_fences", "kyr_flowerpots", "kyr_nether",
            "kyr_sounds", "kyr_stairs", "kyr_util"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_crimson
