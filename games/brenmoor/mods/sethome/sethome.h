// A place that players come back to by a command.
#pragma once
#include "brenmoor.h"

namespace brenmoor::sethome {

bool set(const std::string& player, std::optional<Vec> pos);  // false when the player isn't there
struct Home {
  std::optional<Vec> pos{};  // nothing without a home
  Text refusal{};            // why there is no answer: the player isn't there
};
Home get(const std::string& player);
bool go(const std::string& player);  // false in both cases

}  // namespace brenmoor::sethome
