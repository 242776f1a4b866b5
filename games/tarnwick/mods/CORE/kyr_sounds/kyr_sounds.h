// What nodes sound like. Each builder fills in what its caller left out.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_sounds {

// The general set, which the other builders fall back on. A field that has a name or a gain is
// kept as the caller gave it.
Sounds node_sound_defaults(Sounds own = {});
Sounds node_sound_stone_defaults(Sounds own = {});
Sounds node_sound_metal_defaults(Sounds own = {});
Sounds node_sound_dirt_defaults(Sounds own = {});
Sounds node_sound_sand_defaults(Sounds own = {});
Sounds node_sound_gravel_defaults(Sounds own = {});
Sounds node_sound_snow_defaults(Sounds own = {});
Sounds node_sound_ice_defaults(Sounds own = {});
Sounds node_sound_wood_defaults(Sounds own = {});
Sounds node_sound_wool_defaults(Sounds own = {});
Sounds node_sound_leaves_defaults(Sounds own = {});
Sounds node_sound_glass_defaults(Sounds own = {});
// Digging takes the general sound unless the caller gives one.
Sounds node_sound_water_defaults(Sounds own = {});
// Footsteps are silent unless the caller names a sound for them.
Sounds node_sound_lava_defaults(Sounds own = {});

}  // namespace tarnwick::kyr_sounds
