#include "default/parts.h"

namespace brenmoor::default_ {

void load_torch() {}

}  // namespace brenmoor::default_
