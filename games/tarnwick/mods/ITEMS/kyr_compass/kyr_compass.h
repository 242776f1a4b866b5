// Compasses: an item for each direction of the needle. They point to the spawn, to a lodestone or to the last death.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_compass {

inline constexpr Name stereotype = "kyr_compass:18";  // of the recipe and the help
// The item that shows the right way there, for whoever holds or frames one.
Name get_compass_itemname(Vec pos, double yaw, ItemStack& stack);
Name lying(Name compass);                    // the needles of all of a kind that lie on the ground are alike
int get_compass_image(Vec pos, double yaw);  // only the number; better ask for the item

}  // namespace tarnwick::kyr_compass
