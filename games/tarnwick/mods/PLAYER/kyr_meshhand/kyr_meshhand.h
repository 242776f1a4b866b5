// The bare hand: an item in the player's list "hand", another one in creative mode.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_meshhand {
const ToolCaps& survival_hand_tool_caps();
// After the player's look or game mode has changed.
extern Replaceable<Name(Player)> hand_of;
void update_player(Player player);
}
