#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {

void load_nodes_climb() {}

}  // namespace tarnwick::kyr_core
