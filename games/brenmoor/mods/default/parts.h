// The files of the module, in the order in which they load.
#pragma once
#include "default/default.h"

namespace brenmoor::default_ {
void load_functions();    // the rules by which the world changes
void load_trees();
void load_nodes();
void load_chests();
void load_furnace();
void load_torch();
void load_tools();
void load_item_entity();
void load_craftitems();
void load_crafting();
void load_mapgen();
void load_aliases();

// By load_nodes.
void load_stone();        // stone, ores and what is made of them
void load_ground();       // soils, sand, snow and ice
void load_wood();         // trees and their fruit
void load_plants();       // cactus, papyrus, grasses
void load_bushes();
void load_sea_life();     // kelp and corals
void load_liquids();
void load_furnishings();  // bookshelf, signs, ladders, fences, glass and lamps
void load_leaf_decay();
}
