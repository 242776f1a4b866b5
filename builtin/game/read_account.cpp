// What players may do on a server beyond what was granted to them.
#include "engine/server/commands.h"
#include "engine/server/server.h"

namespace engine {
namespace {

// On a server everybody but its admin may fly, run and teleport.
Privileges given_by_play(const std::string& name) {
  const bool admin = !single_player() && name == settings().text("name");
  if (!single_player() && !admin) return {"fly", "fast", "teleport"};
  Privileges given;
  for (const PrivilegeDef* p : all_privileges())
    if (admin ? p->for_admin.value_or(p->for_single_player) : bool(p->for_single_player)) given.insert(p->name.str());
  return given;
}

}  // namespace

constinit Replaceable<std::optional<Account>(const std::string& name)> read_account{[](const std::string& name) {
  std::optional<Account> account = stored_account(name);
  if (account) account->privileges.merge(given_by_play(name));
  return account;
}};

}  // namespace engine
