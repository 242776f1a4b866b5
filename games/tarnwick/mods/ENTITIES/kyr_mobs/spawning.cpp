// spawning.cpp: mobs come into the world around players.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

void spawn_setup(const SpawnEntry&) {}
void non_spawn_specific(Name, Name, int, int) {}
LightRange mob_light_lvl(Name, Name) { return {}; }

}  // namespace tarnwick::kyr_mobs
