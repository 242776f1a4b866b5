// breeding.cpp: mobs are fed, tamed and have young ones.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

bool Mob::feed_tame(Player, int, bool, bool, bool) { return false; }
void Mob::check_breeding() {}
void Mob::toggle_sit(Object, double) {}

Object spawn_child(Vec, Name) { return {}; }

}  // namespace tarnwick::kyr_mobs
