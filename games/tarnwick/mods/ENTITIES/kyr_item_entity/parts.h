// The files of this module, in the order in which they load.
#pragma once
#include "kyr_item_entity/kyr_item_entity.h"

namespace tarnwick::kyr_item_entity {
void load_dig();
void load_item();
void load_pickup();
bool catches(Player player, Pos from);  // what falls down from there
}  // namespace tarnwick::kyr_item_entity
