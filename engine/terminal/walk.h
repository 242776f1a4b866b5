// Walking a given way, as somebody does who watches the path.
#pragma once
#include "engine/terminal/hand.h"

namespace engine {

struct Walk {
  double nodes = 0;
  std::string stopped_by;  // "" when it went all the way
};
// Holds the key, jumps at steps, swims, and stops before deep drops, fire and walls.
Walk walk(Hand& hand, double nodes, Key key = Key::up);
// Round what stands in the way, to a place or, when it is filled, beside it; straight on when no way is known.
Walk walk_to(Hand& hand, Vec goal);

}  // namespace engine
