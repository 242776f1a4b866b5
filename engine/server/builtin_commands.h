// The commands that every game has, unless it removes them.
#pragma once

namespace engine {
void register_builtin_commands();
}
