// The installed games, in the order of their titles. They stay the same while the menu runs.
#pragma once
#include "engine/menu/content.h"

namespace mainmenu::pkgmgr {

const std::vector<engine::GameEntry>& games();
const engine::GameEntry* find_by_gameid(std::string_view id);
void reload_games();

// What a world's file says, its game as "id".
std::map<std::string, std::string> get_worldconfig(const std::string& world_folder);

}  // namespace mainmenu::pkgmgr
