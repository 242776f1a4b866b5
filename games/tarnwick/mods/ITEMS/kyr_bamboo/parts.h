// What the files of this module share.
#pragma once
#include "kyr_bamboo/kyr_bamboo.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_bamboo {

inline constexpr Name
    bamboo = bamboo_index[0],
    endcap = "kyr_bamboo:bamboo_endcap", scaffolding = "kyr_bamboo:scaffolding", block = "kyr_bamboo:bamboo_block",
    stripped_block = "kyr_bamboo:bamboo_block_stripped", plank = "kyr_bamboo:bamboo_plank",
    mosaic = "kyr_bamboo:bamboo_mosaic";
inline constexpr int least_height = 12, most_height = 16;  // of a stalk

// The node there breaks with a crack and leaves an item.
void bring_down(Pos pos, Name item);

// In the order in which they load.
void load_stalks();
void load_growth();
void load_blocks();
void load_wood_set();
void load_scaffolding();
void load_recipes();

}  // namespace tarnwick::kyr_bamboo
