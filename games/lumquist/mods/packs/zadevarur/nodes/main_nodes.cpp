// What rooms are built of.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_main_nodes() {}

}  // namespace lumquist::br_core
