// What the files of this module share.
#pragma once
#include "kyr_crimson/kyr_crimson.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_crimson {

inline constexpr Name warped_nylium = "kyr_crimson:warped_nylium", crimson_nylium = "kyr_crimson:crimson_nylium",
                      netherrack = "kyr_nether:netherrack";

// What all small plants of these forests have in common; their images are named after them.
ItemDef small_plant(const char* id, Text description, std::initializer_list<Group> own_groups);

// In the order in which they load.
void load_plants();  // fungi, roots and sprouts
void load_vines();
void load_blocks();  // nylium, and what grows of the fungi besides their stems
void load_wood();
void load_pots();

}  // namespace tarnwick::kyr_crimson
