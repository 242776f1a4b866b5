// The grindstone takes enchantments off, and makes one tool of two.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_grindstone {
Name remove_enchant_name(const ItemStack& stack);  // the plain item of an enchanted one; else its own name
}
