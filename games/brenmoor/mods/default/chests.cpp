#include "default/parts.h"

namespace brenmoor::default_ {

void load_chests() {}

}  // namespace brenmoor::default_
