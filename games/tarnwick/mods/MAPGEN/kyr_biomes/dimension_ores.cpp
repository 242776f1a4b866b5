#include "kyr_biomes/parts.h"

namespace tarnwick::kyr_biomes {

void register_dimension_ores() {}

}  // namespace tarnwick::kyr_biomes
