// What the files of the module share.
#pragma once
#include "kyr_spawn/kyr_spawn.h"

namespace tarnwick::kyr_spawn {

// Each file's own beginning, in the order in which they load.
void load_home();
void load_search();

// Whether somebody can stand there, unharmed and where building is allowed.
// Without a player it must be bright at noon too.
bool good_for_respawn(Pos feet, const std::string& player = "");
bool is_home(Pos pos);  // whether the dead come back to what stands there: a bed, or an anchor with a charge
bool found_world_spawn();
void check_world_spawn();  // looks for another point when something stands there now; nothing where it isn't loaded

}  // namespace tarnwick::kyr_spawn
