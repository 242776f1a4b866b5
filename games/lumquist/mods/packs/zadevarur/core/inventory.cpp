// The inventory form.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_inventory() {}

}  // namespace lumquist::br_core
