// targeting.cpp: whom mobs fight, and when they let go.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

bool Mob::day_docile() { return false; }
void Mob::do_attack(Object) {}
void Mob::monster_attack() {}
void Mob::npc_attack() {}
void Mob::check_aggro(double) {}
void Mob::clear_aggro() {}

}  // namespace tarnwick::kyr_mobs
