// The off-hand slot, for shields and totems: the player's list "offhand".
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_offhand {
ItemStack get_offhand(Player player);
}
