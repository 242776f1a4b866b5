#include "kyr_biomes/parts.h"

namespace tarnwick::kyr_biomes {

void register_finishing() {}

}  // namespace tarnwick::kyr_biomes
