// A world that is one endless maze.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_ryokou_generator() {}

}  // namespace lumquist::br_core
