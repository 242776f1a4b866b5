/*
 * Registers the cherry tree module with the modules it needs, and loads its nodes first, then its
 * recipes, then its growth.
 */
#include "kyr_cherry_blossom/parts.h"

namespace tarnwick::kyr_cherry_blossom {
namespace {

void load() {
  load_nodes();
  load_recipes();
  load_growth();
}

const Module module{"kyr_cherry_blossom",
    {
        .needs = {"kyr_core", "kyr_doors", "kyr_fences", "kyr_signs", "kyr_sounds", "kyr_stairs", "corvels_button",
            "corvels_pressureplates"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_cherry_blossom
