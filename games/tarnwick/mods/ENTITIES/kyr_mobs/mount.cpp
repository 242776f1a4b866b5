// mount.cpp: players ride mobs.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

void Mob::drive(Name, Name, bool, double) {}
void Mob::fly_ridden(double, bool, Name, Name, Name) {}
void Mob::on_detach_child(Object child) { if (driver == child) driver = {}; }

void attach(Mob&, Player) {}
void detach(Player) {}

}  // namespace tarnwick::kyr_mobs
