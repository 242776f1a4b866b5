#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {

void load_crafting() {}

}  // namespace tarnwick::kyr_core
