// Achievements of players, by ids such as "kyr:stoneAge".
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_achievements {
inline constinit Replaceable<void(const std::string& player, Name id)> unlock{unlock_achievement};
}
