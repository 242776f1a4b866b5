// Loot crates.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_loot_sources() {}

}  // namespace lumquist::br_core
