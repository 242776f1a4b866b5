// The water of pools.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_water() {}

}  // namespace lumquist::br_core
