// The files of the module, in the order in which they load.
#pragma once
#include "kyr_core/kyr_core.h"

namespace tarnwick::kyr_core {
void load_world_rules();  // growth, spread, decay, snow and ice, vines
void load_saplings();     // tree generators and the growth of saplings
void load_nodes_base();   // stone, ores, soils, sand, snow, ice
void load_nodes_liquid();
void load_nodes_cactuscane();
void load_nodes_trees();
void load_nodes_glass();
void load_nodes_climb();
void load_nodes_misc();
void load_craftitems();
void load_crafting();

// What the files share among themselves.
void load_vines();  // by load_world_rules
void decay_vine(Pos pos, const Node& vine);
// The saplings give way to a tree. False, and nothing changes, when its drawing can't be read, or when a classic oak
// has no air above it.
bool grow_into_tree(const std::vector<Pos>& saplings, Pos pos, int type, TreeForm form);

// By load_nodes_base.
void load_soils();  // dirt, sand, gravel, sandstone
void load_ice_and_snow();

void load_technical_nodes();  // by load_nodes_misc: what builds and lights maps unseen
}  // namespace tarnwick::kyr_core
