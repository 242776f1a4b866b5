// What surrounds the players, looked at twice a second, and what modules remember of each player for good.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_playerinfo {

// The nodes along the body. "" from joining until the first look, "air" where nothing is known.
struct Surroundings {
  Name node_stand{}, node_stand_below{};  // under the feet, and one lower
  Name node_feet{}, node_head{}, node_head_top{};
  Record fields{};  // what modules remember until the player leaves
};
Surroundings* surroundings(const std::string& player);  // nothing when not connected

// A table of the module for this player, connected or not. Change it in place: it is saved when the server stops.
Value& get_mod_meta(const std::string& player, const std::string& module);

}  // namespace tarnwick::kyr_playerinfo
