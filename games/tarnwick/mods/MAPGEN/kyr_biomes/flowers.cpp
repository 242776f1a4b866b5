#include "kyr_biomes/parts.h"

namespace tarnwick::kyr_biomes {

void register_flowers() {}

}  // namespace tarnwick::kyr_biomes
