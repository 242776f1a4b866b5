#include "default/chest.h"
#include "default/parts.h"

namespace brenmoor::default_ {

void chest::register_chest(Name, const ChestDef&) {}

void load_chests() {}

}  // namespace brenmoor::default_
