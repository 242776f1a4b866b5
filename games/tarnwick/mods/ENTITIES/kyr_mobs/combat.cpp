// combat.cpp: how mobs fight, and what they blow up.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

bool Mob::do_states_attack(double) { return false; }
int Mob::dogswitch(double) { return 0; }
void Mob::smart_mobs(Vec, double) {}

void entity_physics(Vec, double) {}
void safe_boom(Object, Vec, double) {}
void boom(Object, Vec, double, bool) {}

}  // namespace tarnwick::kyr_mobs
