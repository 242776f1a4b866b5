// Villages: in one of 77 chunks whose ground isn't too steep, houses stand around a bell tower.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_villages {
void build_a_settlement(Pos low, Pos high, std::int64_t seed);  // now; the box is generated already
}
