// Creative mode, player by player.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_creative() {}

}  // namespace lumquist::br_core
