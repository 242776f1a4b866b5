/*
 * Runs the loaders of the module's parts in order, load_gateways last because it copies the
 * definition of kyr_portals:portal_end, which has to be registered by then.
 */
#include "kyr_portals/parts.h"

namespace tarnwick::kyr_portals {
namespace {

void load() {
  load_exits();
  load_mapping();
  load_frames();
  load_travel();
  load_end();
  load_gateways();
}

const Module module{"kyr_portals",
    {
        .needs = {"kyr_core", "kyr_credits", "kyr_end", "kyr_particles", "kyr_sounds", "kyr_spawn", "kyr_structures",
            "kyr_throwing", "kyr_util", "kyr_worlds", "screwdriver", "doc", "kyr_achievements"},
    },
    load};

}  // namespace

Metadata& storage() { return module_storage("kyr_portals"); }

}  // namespace tarnwick::kyr_portals
