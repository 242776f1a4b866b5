// Each player plays in survival or in creative mode.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_gamemode {

inline constexpr const char* gamemodes[] = {"survival", "creative"};
// The old mode is "" at first.
using GamemodeChange = void(Player, const std::string& old_mode, const std::string& new_mode);
extern Callbacks<GamemodeChange> registered_on_gamemode_change;
inline void register_on_gamemode_change(Handler<GamemodeChange> f) { registered_on_gamemode_change.add(f); }
void set_gamemode(Player player, const std::string& mode);
std::string get_gamemode(Player player);  // "creative" in a creative world

}  // namespace tarnwick::kyr_gamemode
