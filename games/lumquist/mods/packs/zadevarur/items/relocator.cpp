// The relocator.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_relocator() {}

}  // namespace lumquist::br_core
