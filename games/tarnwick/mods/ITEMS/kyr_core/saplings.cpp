#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {

void load_saplings() {}

}  // namespace tarnwick::kyr_core
