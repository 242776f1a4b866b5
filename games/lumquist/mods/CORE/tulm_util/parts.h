// The files of the module, in the order in which they load.
#pragma once
#include <algorithm>
#include "tulm_util/tulm_util.h"

namespace lumquist::tulm_util {
void load_light();  // the nodes that light up the air for a moment
void load_wield();  // what is held and moved, and the field of view
void load_drops();
void load_diagnostics();
}  // namespace lumquist::tulm_util
