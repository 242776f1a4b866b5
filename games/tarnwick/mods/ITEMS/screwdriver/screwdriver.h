// The rotation tool.
#pragma once
#include "tarnwick.h"

namespace tarnwick::screwdriver {
inline constexpr int ROTATE_FACE = 1, ROTATE_AXIS = 2;
inline constinit Replaceable<bool(Pos, const Node&, Object user, int mode, int new_byte)> rotate_3way, rotate_simple;
inline constinit Replaceable<int(Pos, const Node&, int mode)> wallmounted;  // the next facing
}
