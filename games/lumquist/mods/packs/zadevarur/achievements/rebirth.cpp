// The photo for who comes back from the end.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_rebirth() {}

}  // namespace lumquist::br_core
