// The lines of the debug display.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_info {
// Shown to players whose debug level is at least this one; without one to all who have the display.
void register_debug_field(const std::string& name, std::optional<int> level, Handler<std::string(Player, Vec)> text);
}  // namespace tarnwick::kyr_info
