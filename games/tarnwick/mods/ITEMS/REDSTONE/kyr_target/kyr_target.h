// Targets: blocks that give a short signal when something hits them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_target {

void hit(Pos pos, double time);  // for an unlit target there, "kyr_target:target_off": so many seconds

}  // namespace tarnwick::kyr_target
