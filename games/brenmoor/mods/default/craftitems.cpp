#include "default/parts.h"

namespace brenmoor::default_ {

void load_craftitems() {}

}  // namespace brenmoor::default_
