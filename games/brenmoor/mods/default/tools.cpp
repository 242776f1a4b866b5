#include "default/parts.h"

namespace brenmoor::default_ {

void load_tools() {}

}  // namespace brenmoor::default_
