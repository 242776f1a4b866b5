// What everybody reads when a player has died.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_death_messages {

// @1 = who died, @2 = who killed them or fought them before, @3 = the killer's item. Empty ones don't count.
struct Messages {
  Text plain{}, assist{}, killer{}, item{};
};
std::map<Name, Messages>& messages();  // by the type of the damage

}  // namespace tarnwick::kyr_death_messages
