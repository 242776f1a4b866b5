/*
 * Loads the chests module: the lid entity and its load action are registered first, then the nodes
 * that make use of them.
 */
#include "kyr_chests/parts.h"

namespace tarnwick::kyr_chests {
namespace {

void load() {
  register_lids();
  register_chests();
  register_plain_chests();
  register_ender_chest();
  register_shulker_boxes();
}

const Module module{"kyr_chests",
    {
        .needs = {"corvels", "kyr_dye", "kyr_formspec", "kyr_sounds", "kyr_util", "screwdriver", "doc"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_chests
