#pragma once
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_structures {
void register_small_structures();  // wells, fossils, and the command that places any structure
void register_land_structures();
void register_end_structures();
void register_ruins();  // of portals, and geodes
void register_igloo();
void register_ocean_structures();
void keep_dry(Pos low, Pos high);                   // what has come there with the land, now and later
bool comes_with_land(Pos site, std::int64_t seed);  // else somebody has called it
inline constexpr int deepest_steps = 12;            // so far down they lead from a door
bool is_peaceful();                                 // no hostile mobs in this world
}  // namespace tarnwick::kyr_structures
