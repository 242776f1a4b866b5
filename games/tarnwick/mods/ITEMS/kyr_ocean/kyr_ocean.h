// What lives and glows in the oceans. Plants have no node of their own: the block under them is replaced by one that
// draws the block with the plant on it, and digging gives back the block.
#pragma once
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_ocean {

// The files of the module, in the order in which they load.
void load_prismarine();
void load_corals();
void load_seagrass();
void load_kelp();
void load_sea_pickles();

Sounds coral_plant_sounds();
// The sounds of a floor block with a plant on it.
Sounds planted_sounds(const ItemDef& floor);

struct Floor { Name node; const char* surface; };  // what seagrass and kelp grow on
inline constexpr Floor floors[] = {{"kyr_core:dirt", "dirt"}, {"kyr_core:sand", "sand"}, {"kyr_core:redsand", "redsand"}, {"kyr_core:gravel", "gravel"}};

namespace kelp {
inline constexpr int MIN_AGE = 0, MAX_AGE = 25;
int get_height(int byte);   // in whole nodes, 0 to 16
int next_param2(int byte);  // after one step of growth
bool is_submerged(const Node& node);
int init_age(Pos pos);      // the stored age; a fresh one when there was none
}

}  // namespace tarnwick::kyr_ocean
