// The flashlight.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_flashlight() {}

}  // namespace lumquist::br_core
