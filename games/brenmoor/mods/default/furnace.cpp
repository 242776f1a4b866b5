#include "default/parts.h"

namespace brenmoor::default_ {

void load_furnace() {}

}  // namespace brenmoor::default_
