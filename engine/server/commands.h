// Chat commands, privileges and accounts.
#pragma once
#include <set>
#include <string>
#include <vector>
#include "engine/defs/callbacks.h"
#include "engine/objects/player.h"

namespace engine {

// commands.cpp
struct CommandAnswer {
  bool success = true;
  std::string text{};
  CommandAnswer() = default;
  CommandAnswer(bool success, std::string_view text = {}) : success(success), text(text) {}
};
struct Command {
  Name name;  // given by the registration
  Text parameters, description;
  List<Name> privileges;
  Handler<CommandAnswer(const std::string& caller, const std::string& parameter)> run;
  Name module;
};
void register_command(Name name, const Command& command);
void unregister_command(Name name);
Command* find_command(Name name);  // to change or call it; nothing when there is none
const std::vector<Command*>& all_commands();
// What typing the line does: privileges are checked.
CommandAnswer run_command(const std::string& caller, const std::string& line);

// privileges.cpp
struct PrivilegeDef {
  Name name;
  Text description;
  Default<true> for_single_player;
  Maybe<bool> for_admin;                                                  // not given: as for the single player
  using Change = void(const std::string& player, const std::string& by);  // by "" = by code
  Handler<Change> on_grant, on_revoke;
};
void register_privilege(Name name, const PrivilegeDef& def);
PrivilegeDef* find_privilege(Name name);
const std::vector<PrivilegeDef*>& all_privileges();

using Privileges = std::set<std::string>;
struct Account {
  std::string password_hash;
  Privileges privileges;
  long long last_login = -1;
};
// The effective privileges: the stored ones and those that come with the way of playing. Nothing for unknown names.
extern Replaceable<std::optional<Account>(const std::string& name)> read_account;
std::optional<Account> stored_account(const std::string& name);  // saving.cpp
Privileges privileges_of(const std::string& name);
bool has_privilege(const std::string& name, Name privilege);
std::vector<std::string> missing_privileges(const std::string& name, const List<Name>& wanted);
void set_privileges(const std::string& name, const Privileges& privileges, const std::string& by = "");
using PrivilegeChange = void(const std::string& name, const std::string& by, const std::string& privilege);
extern Callbacks<PrivilegeChange> on_grant, on_revoke;

// joining.cpp
std::string ban_list();
bool ban(const std::string& player);
bool unban(const std::string& name_or_address);
bool kick(const std::string& player, const std::string& reason = "");
void request_shutdown(const std::string& message = "", bool reconnect = false, double delay = 0);

}  // namespace engine
