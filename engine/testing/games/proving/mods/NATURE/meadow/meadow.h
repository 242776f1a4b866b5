// Meadows, tundra and deserts: what the land is made of in the generators that know biomes.
#pragma once
#include "ground/ground.h"
