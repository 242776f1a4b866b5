// The biomes of the dimensions, and what the game adds to them: their weather and colours.
#pragma once
#include "engine/mapgen/biomes.h"
#include "tarnwick.h"

namespace tarnwick::kyr_biomes {

inline constexpr Field<Text> _kyr_biome_type{"_kyr_biome_type"};  // "snowy", "cold", "medium" or "hot"
// The colours of grass, leaves and water as bytes of their nodes.
inline constexpr Field<int> _kyr_grass_palette_index{"_kyr_grass_palette_index"},
    _kyr_foliage_palette_index{"_kyr_foliage_palette_index"}, _kyr_water_palette_index{"_kyr_water_palette_index"};
inline constexpr Field<Text> _kyr_skycolor{"_kyr_skycolor"}, _kyr_fogcolor{"_kyr_fogcolor"},
    _kyr_waterfogcolor{"_kyr_waterfogcolor"};

}  // namespace tarnwick::kyr_biomes
