// The lists of the push engine that its own module fills.
#pragma once
#include "corvels_mvps/corvels_mvps.h"

namespace tarnwick::corvel {

void register_usual_names();
void load_moving();

constexpr int breaks = 1;  // in the group `dig_by_piston`

}  // namespace tarnwick::corvel
