// The names of those who made the game, rolling over the screen.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_credits {
void show(Player player);
void hide(Player player);
}  // namespace tarnwick::kyr_credits
