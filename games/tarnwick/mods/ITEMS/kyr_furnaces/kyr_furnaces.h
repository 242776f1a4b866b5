// What burns fuel to cook, in game time: the furnace, and those that cook only some things, but faster.
#pragma once
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_furnaces {

// Whoever takes such an item out has achieved this.
struct Unlock {
  Name item, achievement;
};
struct Furnace {
  Name node, burning;
  Text title, burning_title, tip, longdesc, usagehelp;
  Tile top, bottom, side, front, burning_front;
  Name cooks;  // only what is in this group; "" = all that can be cooked
  Default<1> speed;
  bool takes_empty_buckets;  // for the water of sponges that dry
  List<Unlock> unlocks;
};
// Both nodes, with everything that they do.
void register_furnace(const Furnace& furnace);

// How hoppers serve it: from above they fill in what is cooked, from the side fuel. They take out what is done, and
// what burning has left of the fuel.
kyr_util::HopperSlot hoppers_on_try_pull(Pos furnace, Pos hopper, Inventory& items, Name list);
kyr_util::HopperSlot hoppers_on_try_push(Pos furnace, Pos hopper, Inventory& items, Name list);

}  // namespace tarnwick::kyr_furnaces
