#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {

void load_nodes_glass() {}

}  // namespace tarnwick::kyr_core
