// What the files of the module share. Registration order is placement order.
#pragma once
#include "kyr_biomes/kyr_biomes.h"

namespace tarnwick::kyr_biomes {

// The overworld.
void register_biomes();
void register_biomelike_ores();           // mesa strata and other landscapes
void register_biome_ores();               // ores limited to biomes
void register_coral_and_trees();          // the first half of its decorations
void register_flowers();                  // the second half
void register_classic_superflat_biome();  // its only biome there

// The Nether and the End.
void register_dimension_biomes();
void register_dimension_ores();
void register_dimension_decorations();

// Finishes what a decoration alone can't: roots of mangroves, chorus plants, light round huge fungi.
void register_finishing();

inline constexpr int OCEAN_MIN = -15, DEEP_OCEAN_MAX = OCEAN_MIN - 1, DEEP_OCEAN_MIN = -31;
inline constexpr const char *overworld_fogcolor = "#C0D8FF", *beach_skycolor = "#78A7FF", *ocean_skycolor = "#7BA4FF",
                            *nether_skycolor = "#6EB1FF", *end_skycolor = "#000000", *end_fogcolor = "#A080A0";
inline constexpr const char *
    default_waterfogcolor = "#3F76E4",
   *lukewarm_waterfogcolor = "#45ADF2", *warm_waterfogcolor = "#43D5EE", *cold_waterfogcolor = "#3D57D6",
   *frozen_waterfogcolor = "#3938C9";
inline constexpr NoiseParams blob_noise{.seed = 12345};  // of all lumps of rock and ore

}  // namespace tarnwick::kyr_biomes
