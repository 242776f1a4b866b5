// A far view.
#pragma once
#include "brenmoor.h"

namespace brenmoor::binoculars {

// What the zoom key does for a player, by what they carry.
extern Replaceable<void(Player)> update_player_property;

}  // namespace brenmoor::binoculars
