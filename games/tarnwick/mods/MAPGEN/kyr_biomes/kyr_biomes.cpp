/*
 * Decides at load time which biomes, ores and decorations are registered, from the map generator's
 * name and the superflat mode. The classic mode clears what was there before adding its one biome,
 * v6 gets ores alone, and the dimensions follow in each case but singlenode.
 */
#include "kyr_biomes/parts.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_biomes {
namespace {

void register_decorations() {
  register_coral_and_trees();
  register_flowers();
}

void load() {
  const std::string generator = map_setting("mg_name");
  if (generator == "singlenode") return;
  if (kyr_vars::vars().mode == kyr_vars::Mode::classic_superflat) {
    clear_biomes();
    clear_decorations();
    clear_schematics();
    register_classic_superflat_biome();
  } else if (generator == "v6") {
    register_biome_ores();
  } else {
    register_biomes();
    register_biomelike_ores();
    register_biome_ores();
    register_decorations();
  }
  register_dimension_biomes();
  register_dimension_ores();
  register_dimension_decorations();
  register_finishing();
}

const Module module{"kyr_biomes", {.needs = {"kyr_mapgen_core"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_biomes
