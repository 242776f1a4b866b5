// What burns fuel to cook, in game time: the furnace, and those that cook only some things, but faster.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_furnaces {

struct Unlock { Name item, achievement; };  // for whoever takes it out
struct Furnace {
  Name node, burning;
  Text title, burning_title, tip, longdesc, usagehelp;
  Tile top, bottom, side, front, burning_front;
  Name cooks;                // only what is in this group; "" = all that can be cooked
  Default<1> speed;
  bool takes_empty_buckets;  // for the water of sponges that dry
  List<Unlock> unlocks;
};
// Both nodes, with everything that they do.
void register_furnace(const Furnace& furnace);

}  // namespace tarnwick::kyr_furnaces
