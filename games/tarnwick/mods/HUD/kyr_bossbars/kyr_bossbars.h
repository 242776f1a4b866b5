// Bars at the top of the screen, for bosses and events.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_bossbars {
struct Bar { std::string color, text; double percentage; };
// A dynamic bar is shown for one step: add it again in each.
inline constinit Replaceable<int(Player, const Bar&, bool dynamic, int priority)> add_bar;
}
