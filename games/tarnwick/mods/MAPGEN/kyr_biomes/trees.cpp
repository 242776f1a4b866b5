#include "kyr_biomes/parts.h"

namespace tarnwick::kyr_biomes {

void register_coral_and_trees() {}

}  // namespace tarnwick::kyr_biomes
