// Who made the game.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_credits() {}

}  // namespace lumquist::br_core
