// Cherry trees: their wood and what is made of it, saplings, and blossoms whose petals fall.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_cherry_blossom {
bool generate_cherry_tree(Pos pos);  // in place of the sapling there; false without room
}
