// How mobs get to whom they fight or follow, for the other files of this module.
#pragma once
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {

Vec next_to_leader(Mob& mob);          // for who neither sees its leader nor the way that they went
bool can_get_to(Mob& mob, Vec place);  // on foot
bool turn_to_another(Mob& mob);        // targeting.cpp: that it can get at, if there is one

}  // namespace tarnwick::kyr_mobs
