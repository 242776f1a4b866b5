#include "kyr_biomes/parts.h"

namespace tarnwick::kyr_biomes {

void register_biomelike_ores() {}
void register_biome_ores() {}

}  // namespace tarnwick::kyr_biomes
