// The sounds of nodes.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_soundspecs() {}

}  // namespace lumquist::br_core
