// Nodes that go without being dug.
#pragma once
#include "engine/base/vec.h"

namespace engine {

// It was blown up, burnt or washed away, or it fell. It leaves nothing by itself, but what stood or hung on it comes
// down. Whoever listens to digging hears of it, with nobody as the digger. False when nothing could be changed there.
bool lose_node(Pos pos);

// All that the node there holds falls out of it.
void spill(Pos pos);

// In the next step, when whatever takes its place stands there.
void check_falling_soon(Pos pos);

}  // namespace engine
