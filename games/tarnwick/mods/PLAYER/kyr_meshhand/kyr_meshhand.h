// The bare hand: an item in the player's list "hand", by the skin and the game mode.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_meshhand {

inline constexpr Field<std::string> _kyr_hand_id{"_kyr_hand_id"};  // of the skin; "hand" without skins

const ToolCaps& survival_hand_tool_caps();
Name hand_of(Player player);
void update_player(Player player);  // after the player's look or game mode has changed

}  // namespace tarnwick::kyr_meshhand
