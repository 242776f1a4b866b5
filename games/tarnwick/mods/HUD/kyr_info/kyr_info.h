// The lines of the debug display.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_info {
// Shown to players whose debug level is at least this one.
inline constinit Replaceable<void(const std::string& name, int level, Handler<std::string(Player, Vec)> text)> register_debug_field;
}
