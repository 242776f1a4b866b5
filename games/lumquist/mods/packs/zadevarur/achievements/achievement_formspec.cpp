// The album.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_achievement_formspec() {}

}  // namespace lumquist::br_core
