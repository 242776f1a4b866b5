/*
 * Defines a load function with an empty body; calling it changes nothing.
 */
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {

void load_functions() {}

}  // namespace tarnwick::kyr_core
