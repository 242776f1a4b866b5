// Decorations that come in families, and what the tables of ores and decorations share.
#pragma once
#include <span>
#include "kyr_biomes/parts.h"

namespace tarnwick::kyr_biomes {

using Names = std::span<const Name>;

// The share of places that get them is a noise, offset + scale * n, with the same n for all calls of a kind.
// "tallgrass" or "fern": in each biome with the colour of its grass. Biomes must be registered.
void register_grass_decoration(Name grasstype, double offset, double scale, Names biomes);
// "seagrass" or "kelp", rooted in the sea floor.
void register_seagrass_decoration(Name grasstype, double offset, double scale, Names biomes);
// The reefs of one kind of coral, with the plants and fans on them. Kinds count from 1.
void register_coral_decos(int ck);

int grass_colour(Name biome);                 // the byte of its plants; std::logic_error when there is no such biome
Text schematic_file(Name module, Name stem);  // in the module's own folder

inline constexpr int coral_kinds = 5;
inline constexpr int coral_min = OCEAN_MIN, coral_max = -10;
inline constexpr Name warm_oceans[] = {"JungleEdgeM_ocean", "Jungle_deep_ocean", "Savanna_ocean", "MesaPlateauF_ocean",
    "Swampland_ocean", "Mesa_ocean", "Plains_ocean", "MesaPlateauFM_ocean", "MushroomIsland_ocean", "SavannaM_ocean",
    "JungleEdge_ocean", "MesaBryce_ocean", "Jungle_ocean", "Desert_ocean", "JungleM_ocean", "MangroveSwamp_ocean"};
// Where reefs stand: few places, but there whole fields of them.
inline constexpr NoiseParams reef_noise{
    .offset = -0.0085,
    .scale = 0.002,
    .spread = {25, 120, 25},
    .seed = 235,
    .octaves = 5,
    .persistence = 1.8,
    .lacunarity = 3.5,
    .absvalue = true,
};

}  // namespace tarnwick::kyr_biomes
