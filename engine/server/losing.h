// Nodes that go without being dug.
#pragma once
#include "engine/base/vec.h"

namespace engine {

// It was blown up, burnt or washed away, or it fell. It leaves nothing by itself. Whoever listens to digging hears of
// it, with nobody as the digger. False when nothing could be changed there.
bool lose_node(Pos pos);

}  // namespace engine
