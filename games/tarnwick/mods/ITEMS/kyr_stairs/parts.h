// What the files of the module share.
#pragma once
#include "kyr_stairs/kyr_stairs.h"

namespace tarnwick::kyr_stairs::cornerstair {
void load();  // from then on corners follow what is built and dug beside them
}
