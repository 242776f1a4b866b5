#include "default/parts.h"

namespace brenmoor::default_ {

void load_crafting() {}

}  // namespace brenmoor::default_
