// Portals and rifts.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_core_nodes() {}

}  // namespace lumquist::br_core
