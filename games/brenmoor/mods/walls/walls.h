// Walls of any stone, registered while the game loads.
#pragma once
#include "brenmoor.h"

namespace brenmoor::walls {

// With the recipe of six. The name may lie in another module: ":MODULE:NAME".
void register_(Name wall_name, Text wall_desc, List<Tile> wall_texture_table, Name wall_mat, const Sounds& wall_sounds);

}  // namespace brenmoor::walls
