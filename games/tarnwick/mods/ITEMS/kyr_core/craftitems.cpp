#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {

void load_craftitems() {}

}  // namespace tarnwick::kyr_core
