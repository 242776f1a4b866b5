// Sculk spreads where something dies near a catalyst, and keeps its experience.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_sculk {
bool handle_death(Vec pos, int experience);  // true: it took the experience
}
