// Boxes of frames in openings.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_frames() {}

}  // namespace lumquist::br_core
