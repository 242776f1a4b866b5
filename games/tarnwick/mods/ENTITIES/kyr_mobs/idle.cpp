// idle.cpp: what mobs do when nothing happens.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

void Mob::env_danger_movement_checks(bool) {}
void Mob::do_states_walk() {}
void Mob::do_states_stand(bool) {}
void Mob::do_states_runaway() {}

}  // namespace tarnwick::kyr_mobs
