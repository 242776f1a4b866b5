// Small rooms of cobblestone under the land, with chests and something that guards them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_dungeons {
bool spawn_dungeon(Pos corner, Random& random);  // wherever that is; false in worlds without dungeons
}
