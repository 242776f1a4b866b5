// What lies between two bodies.
#pragma once
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

// combat.cpp: nothing between their feet stops a blow or a flame. The first ones are the mob's own.
bool can_strike(Mob& mob, Vec own, Vec other);

}  // namespace tarnwick::kyr_mobs
