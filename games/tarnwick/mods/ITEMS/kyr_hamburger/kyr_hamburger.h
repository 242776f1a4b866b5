// Hamburgers lure villagers.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_hamburger {
void register_burger_craft(Name cooked_meat);
}
