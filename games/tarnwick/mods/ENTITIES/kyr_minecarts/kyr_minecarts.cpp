/*
 * Declares the module with the modules it needs; its load function runs the loaders in a fixed
 * order, the store first and the cart types last.
 */
#include "kyr_minecarts/parts.h"

namespace tarnwick::kyr_minecarts {
namespace {

void load() {
  load_store();
  load_rails();
  load_movement();
  load_carts();
  load_types();
}

const Module module{"kyr_minecarts",
    {
        .needs = {"corvels", "corvels_commandblock", "kyr_entity_invs", "kyr_explosions", "kyr_mobs", "kyr_player",
            "kyr_playerinfo", "kyr_sounds", "kyr_title", "kyr_tnt", "kyr_util", "kyr_wip", "wex_legacy", "doc",
            "kyr_achievements"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_minecarts
