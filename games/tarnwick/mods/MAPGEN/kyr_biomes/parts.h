// What the files of the module share.
#pragma once
#include "kyr_biomes/kyr_biomes.h"

namespace tarnwick::kyr_biomes {

void register_biomes();                   // of the overworld
void register_classic_superflat_biome();  // its only one there

inline constexpr const char *overworld_fogcolor = "#C0D8FF", *beach_skycolor = "#78A7FF", *ocean_skycolor = "#7BA4FF";

}  // namespace tarnwick::kyr_biomes
