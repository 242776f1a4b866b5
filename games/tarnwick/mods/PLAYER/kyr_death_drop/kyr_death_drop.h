// What players lose when they die.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_death_drop {

// Another list that is emptied, after those that are known; without `drop` its items are gone. The function finds the
// inventory, or nothing: then the list stays as it is. Without a function it is the player's own.
void register_dropped_list(Handler<Inventory*(Player)> inventory, Name list, bool drop);

}  // namespace tarnwick::kyr_death_drop
