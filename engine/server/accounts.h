// What the engine itself does with accounts. Modules use commands.h.
#pragma once
#include "engine/server/commands.h"

namespace engine {

// The account that a name would be mistaken for, as it differs only in its capital letters; "" when there is none.
std::string similar_account(const std::string& name);
// Reports each of them as taken, also one that the player didn't have: a rule may hold it back for the moment.
void take_privileges(const std::string& name, const Privileges& taken, const std::string& by);
// Notes the time, and makes the account of a new name. The last time before; nothing for a new one.
std::optional<long long> log_in(const std::string& name);

}  // namespace engine
