// What is installed: the games, and the worlds of this user.
#pragma once
#include <map>
#include <string>
#include <vector>
#include "engine/base/settings.h"

namespace engine {

std::string data_folder();    // of this user: worlds
std::string config_folder();  // of this user: settings
std::string cache_folder();   // of this user: what can be found out again

// The network protocols that this program speaks: the settings "protocol_version_min" and "protocol_version_max".
struct Protocols {
  int lowest, highest;
};
Protocols supported_protocols(const Settings& settings);

struct GameEntry {
  std::string id, title, name, path, menuicon_path, description;
};
std::vector<GameEntry> installed_games();

struct WorldEntry {
  std::string name, path, gameid;
};
std::vector<WorldEntry> all_worlds();
// The reason why not, else "". The seed is "fixed_map_seed": a number, any other text, or "" for a random one.
// Its switches are as they stand in the settings.
std::string create_world(
    const std::string& name, const std::string& game, const std::map<std::string, std::string>& map_settings);
std::string delete_world(const WorldEntry& world);  // the reason why not, else ""

}  // namespace engine
