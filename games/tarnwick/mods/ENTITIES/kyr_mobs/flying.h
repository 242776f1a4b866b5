// How those that fly come after their prey.
#pragma once
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

inline constexpr Field<bool> changes_height{
    "kyr_mobs:changes_height"};                  // to come level with its target, or over a wall
void rise(Mob& mob, double speed);               // below 0 it sinks
bool leaves_water(Mob& mob);                     // or fire: a bird that got into it; a fish lies on the shore
void hover(Mob& mob);                            // on the level, or to the height of whom it comes along with
void hunt_by_air(Mob& mob, double shoots_from);  // after whom it fights, until it is so near and can hit them

}  // namespace tarnwick::kyr_mobs
