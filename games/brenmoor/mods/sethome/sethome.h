// A place that players come back to by a command.
#pragma once
#include "brenmoor.h"

namespace brenmoor::sethome {

bool set(const std::string& player, std::optional<Vec> pos);  // false when the player isn't there
std::optional<Vec> get(const std::string& player);            // nothing without a home
bool go(const std::string& player);                           // false in both cases

}  // namespace brenmoor::sethome
