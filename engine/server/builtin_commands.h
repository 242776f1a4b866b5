// The commands that every game has, unless it removes them.
#pragma once
#include <string>
#include "engine/items/stack.h"

namespace engine {

void register_builtin_commands();

// "kyr_core:diamond 5", "diamond 5" or "5 diamonds". std::runtime_error tells that there is none, or that several are
// called so.
ItemStack item_asked_for(const std::string& typed);

}  // namespace engine
