#include "default/parts.h"

namespace brenmoor::default_ {

void load_item_entity() {}

}  // namespace brenmoor::default_
