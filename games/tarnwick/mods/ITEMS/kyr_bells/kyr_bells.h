// A bell calls the villagers around it.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_bells {
void ring_once(Vec pos);  // whether a bell stands there or not
}
