// The photo for who heard something.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_scare() {}

}  // namespace lumquist::br_core
