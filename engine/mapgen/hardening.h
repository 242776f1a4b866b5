// Lava that becomes rock around whoever stands in it.
#pragma once
#include "engine/world/world.h"

namespace engine {

// Lava, or the water below it, becomes rock. Who stood in it stands on the rock then, and isn't walled up in it, nor
// below it in the lava.
using RockOf = Name (*)(const Node&);  // what the game's lava becomes; no name for any other node
void harden(Pos pos, Name into, RockOf rock_of);

}  // namespace engine
