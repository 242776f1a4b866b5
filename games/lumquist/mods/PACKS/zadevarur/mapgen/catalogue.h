// The files of the catalogue: what the levels of the game are like.
#pragma once
#include "zadevarur/parts.h"

namespace lumquist::br_core {
void register_biomes_of(int level);                             // its rooms
std::string street_block(Pos segment, const NoiseSet& noises);  // chooses the biomes of level 96
void register_level_sounds(int level);
void load_daylight();  // of all levels, and what else awaits who enters them
}  // namespace lumquist::br_core
