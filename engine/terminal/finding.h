// Finding things by what they are called, as somebody does who looks round.
#pragma once
#include "engine/objects/player.h"

namespace engine {

// Nodes and objects whose names contain the words, the nearest first.
std::vector<Pointed> things_called(Player player, const std::string& words, int radius);
bool can_see(Player player, const Pointed& thing);  // nothing solid lies between

}  // namespace engine
