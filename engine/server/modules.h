// Finding, ordering and loading the modules of a game.
#pragma once
#include <map>
#include <string>
#include <vector>
#include "engine/server/module.h"

namespace engine {

// Each after what it needs and names, else by name. Throws when something needed is missing
// or modules wait for each other.
std::vector<std::string> loading_order(const std::map<std::string, ModuleInfo>& modules);

std::string game_folder(const std::string& game);  // "" when there is no such game
void find_modules(const std::string& game);        // from here on all questions about modules are answered
void load_modules();

}  // namespace engine
