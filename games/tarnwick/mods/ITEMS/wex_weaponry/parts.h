// Hammers and spears.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_weaponry {

inline constexpr double throw_speed = 30;  // with all one's force

// What the place key does with a spear in the hand: it may be thrown from now on.
Answer ready(ItemStack& stack, Object user, const Pointed& pointed);
void load_throwing();

}  // namespace tarnwick::wex_weaponry
