// pathfinding.cpp: mobs find their way to a distant place, through doors and gates.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

bool Mob::ready_to_path(bool) { return false; }
bool Mob::gopath(Vec, Handler<void(Mob&)>, bool) { return false; }
void Mob::check_gowp(double) {}
void Mob::do_pathfind_action(const PathAction&) {}
void Mob::interact_with_door(bool, Pos) {}

}  // namespace tarnwick::kyr_mobs
