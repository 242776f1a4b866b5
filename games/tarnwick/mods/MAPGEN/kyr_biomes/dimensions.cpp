#include "kyr_biomes/parts.h"

namespace tarnwick::kyr_biomes {

void register_dimension_biomes() {}

}  // namespace tarnwick::kyr_biomes
