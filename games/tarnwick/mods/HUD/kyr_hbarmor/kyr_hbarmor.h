// The bar of armour points, from 0 to 20. It follows what the player wears, which is looked at many times a second.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_hbarmor {

bool get_armor(Player player);                             // looks at what the player wears; always true
void set_armor(const std::string& player, double points);  // until the next look

}  // namespace tarnwick::kyr_hbarmor
