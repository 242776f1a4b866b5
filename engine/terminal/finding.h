// Finding things by what they are called, as somebody does who looks round.
#pragma once
#include "engine/objects/player.h"

namespace engine {

// Who has just joined sees what stands there before the land has woken.
void load_land(Pos middle, int radius);

// Nodes and objects whose names contain the words: first those called just so, and the nearest of them first.
std::vector<Pointed> things_called(Player player, const std::string& words, int radius);
bool can_see(Player player, const Pointed& thing);  // nothing solid lies between

// What has fallen down, but not onto a tree.
bool can_be_picked_up(Player player, const Pointed& thing);
// The nearest thing that is called so, also out of reach. What lies there to be picked up comes first.
std::optional<Pointed> find_in_sight(Player player, const std::string& words);

}  // namespace engine
