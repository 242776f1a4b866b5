// Cherry trees.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_cherry_blossom {
inline constinit Replaceable<void(Pos)> generate_cherry_tree;
}
