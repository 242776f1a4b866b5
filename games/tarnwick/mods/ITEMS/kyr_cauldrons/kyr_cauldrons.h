// Cauldrons hold a liquid in three levels: "kyr_cauldrons:cauldron_2" is one with two thirds of water.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_cauldrons {

enum class Filling { water, lava, river_water };
void register_filled_cauldron(int level, Text description, Filling filling = Filling::water);

}  // namespace tarnwick::kyr_cauldrons
