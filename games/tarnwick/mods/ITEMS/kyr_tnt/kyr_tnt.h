// TNT. Once it is lit it falls, blinks and explodes.
#pragma once
#include "tarnwick.h"

namespace tarnwick::tnt {

inline constexpr double BOOMTIMER = 4, BLINKTIMER = 0.25;  // seconds
Object ignite(Pos pos);    // the node there becomes the entity that explodes; nobody when it can't be made
void smoke_step(Vec pos);  // for what burns down to its explosion

}  // namespace tarnwick::tnt
