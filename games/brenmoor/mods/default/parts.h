// The files of the module, in the order in which they load.
#pragma once
#include "default/default.h"

namespace brenmoor::default_ {
void load_world_rules();  // the rules by which the world changes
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

// By load_craftitems.
void load_books();

// By load_nodes.
void load_stone();
void load_ground();    // soils, sand, snow and ice
void load_wood();      // trees and their fruit
void load_minerals();  // ores and the blocks of what they hold
void load_plants();    // cactus, papyrus, grasses
void load_bushes();
void load_sea_life();  // kelp and corals
void load_liquids();
void load_furnishings();  // bookshelf, signs, ladders, fences, glass and lamps
void load_leaf_decay();   // of trees and bushes

// What the nodes share. Boxes are given in sixteenths of a node.
constexpr Box sixteenths(double x0, double y0, double z0, double x1, double y1, double z1) {
  return {x0 / 16, y0 / 16, z0 / 16, x1 / 16, y1 / 16, z1 / 16};
}
constexpr Box upright(double half_width, double bottom, double top) {
  return sixteenths(-half_width, bottom, -half_width, half_width, top, half_width);
}
Drop rare_drop(Name rare, double one_in, Name usual);  // one of the two
void start_growth_timer(Pos pos);                      // of saplings, fruit and berries
// Two crossed images, selected by that box.
ItemDef plant(Text description, Text image, const Box& selection);
// A sapling whose tree fills that box around it.
void register_sapling(Name name, ItemDef def, Pos low, Pos high, double interval);
}  // namespace brenmoor::default_
