// movement.cpp: mobs judge the ground and move of their own accord.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

void Mob::stand() { set_speed(0), state = "stand", set_animation("stand"); }
bool Mob::is_node_dangerous(Name) { return false; }
bool Mob::is_node_waterhazard(Name) { return false; }
bool Mob::target_visible(Vec) { return false; }
bool Mob::can_see(Vec, Vec, double) { return false; }
bool Mob::can_jump_cliff() { return false; }
std::string Mob::is_at_cliff_or_danger() { return {}; }
Name Mob::is_at_water_danger() { return {}; }
bool Mob::do_jump() { return false; }
bool Mob::follow_holding(Player) { return false; }
void Mob::replace_node(Vec) {}
void Mob::check_runaway_from() {}
void Mob::check_follow() {}
void Mob::flop() {}
bool Mob::go_to_pos(Vec, std::optional<double>) { return false; }
void Mob::check_herd(double) {}
void Mob::teleport(Object) {}
void Mob::animate_walk_or_fly() {}

}  // namespace tarnwick::kyr_mobs
