// Each player plays in survival or in creative mode.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_gamemode {

inline constexpr const char* gamemodes[] = {"survival", "creative"};
// The old mode is "" at first.
extern Callbacks<void(Player, const std::string& old_mode, const std::string& new_mode)> on_gamemode_change;
void set_gamemode(Player player, const std::string& mode);
std::string get_gamemode(Player player);  // "creative" in a creative world

}  // namespace tarnwick::kyr_gamemode
