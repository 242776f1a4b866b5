// The creatures of the game.
#pragma once
#include "tarnwick.h"

namespace tarnwick::mobs_yrm {
// Builds a golem of the blocks below a carved pumpkin that was just placed, when they have its shape.
inline constinit Replaceable<void(Pos pumpkin)> check_iron_golem_summon, check_snow_golem_summon;
}
