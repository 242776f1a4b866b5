// Status effects of players and mobs.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_potions {
inline constinit Replaceable<bool(Name effect, Object, double factor, double seconds)> give_effect;
inline constinit Replaceable<bool(Name effect, Object, int level, double seconds)> give_effect_by_level;
inline constinit Replaceable<bool(Object, Name effect)> has_effect;
}
