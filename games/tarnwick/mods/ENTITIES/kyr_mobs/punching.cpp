// punching.cpp: what a hit does to a mob.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

void Mob::on_punch(Object, std::optional<double>, const ToolCaps&, Vec) {}

}  // namespace tarnwick::kyr_mobs
