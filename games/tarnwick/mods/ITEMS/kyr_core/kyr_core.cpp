/*
 * Loads the module: `load` registers the digging groups first and then runs the load functions of
 * the parts in turn. The Module constant hands it over with the names of the modules it needs.
 */
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

void load() {
  // Only pickaxey has named levels, five of them, matching the ratings 1 to 5 in nodes_base.cpp.
  for (const Name group : {Name("handy"), Name("pickaxey"), Name("axey"), Name("shovely"), Name("shearsy"),
           Name("shearsy_wool"), Name("shearsy_cobweb"), Name("swordy"), Name("swordy_cobweb"), Name("hoey")})
    if (group == "pickaxey")
      kyr_autogroup::register_diggroup(group, {.levels = {"wood", "gold", "stone", "iron", "diamond"}});
    else kyr_autogroup::register_diggroup(group);

  // Soils, ice and snow come in through load_nodes_base.
  for (void (*part)() : {load_world_rules, load_saplings, load_nodes_base, load_nodes_liquid, load_nodes_cactuscane,
           load_nodes_trees, load_nodes_glass, load_nodes_climb, load_nodes_misc, load_craftitems, load_crafting})
    part();
}

const Module module{"kyr_core",
    {
        .needs = {"kyr_init", "kyr_autogroup", "kyr_sounds", "kyr_util", "kyr_worlds", "kyr_particles", "doc",
            "kyr_stonecutter", "screwdriver"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_core
