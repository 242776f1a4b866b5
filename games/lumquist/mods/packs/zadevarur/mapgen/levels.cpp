// The levels of the game.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_levels() {}

}  // namespace lumquist::br_core
