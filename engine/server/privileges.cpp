// Who may do what: privileges, and the accounts that they are stored in.
#include <algorithm>
#include "engine/base/per_game.h"
#include "engine/client/records.h"
#include "engine/server/accounts.h"
#include "engine/server/server.h"
#include "engine/server/saving.h"

namespace engine {

// Run with the player, who did it and the privilege, in this order. Being constinit, they are
// ready before any initialiser that runs at start-up could add to them.
constinit Callbacks<void(const std::string&, const std::string&, const std::string&)> on_grant, on_revoke;

namespace {

struct BuiltIn {
  Name name;
  const char* description;
  // Becomes for_single_player. Only the three ways of moving, "fly", "fast" and "noclip", are left
  // out.
  bool given;
};
constexpr BuiltIn built_in[] = {
    {"interact", "Can dig, place, hit and use things", true},
    {"shout", "Can speak in chat", true},
    {"fly", "Can fly, on a graphical screen", false},
    {"fast", "Can move fast, on a graphical screen", false},
    {"noclip", "Can fly through solid nodes, on a graphical screen, and doesn't suffocate in them", false},
    {"teleport", "Can teleport", true},
    {"give", "Can get items and entities for nothing", true},
    {"server", "Can change how the server runs, and what others may do", true},
    {"debug", "Can see what helps to find faults", true},
    {"protection_bypass", "Can change what others protect", true},
    {"ban", "Can ban players", true},
};

// Holds pointers, so that a definition handed out by find_privilege stays where it is when the
// list grows. The constructor puts the built-in ones in, so they come before any that is
// registered.
struct PrivilegeList {
  std::vector<PrivilegeDef*> privileges;
  PrivilegeList() {
    for (const BuiltIn& p : built_in)
      privileges.push_back(
          keep(PrivilegeDef{.name = p.name, .description = p.description, .for_single_player = p.given}));
  }
};
PerGame<PrivilegeList> privilege_list;

// Tells of one change: first the privilege's own handler, then the callbacks for all privileges. A
// privilege that nobody registered has no definition, and only the callbacks hear of it. Call it
// after the account is stored, so that handlers who ask find the new state.
void report(const std::string& player, const std::string& by, const std::string& privilege, bool granted) {
  const PrivilegeDef* def = nullptr;
  for (const PrivilegeDef* p : privilege_list->privileges)
    if (privilege == p->name.text()) def = p;
  const char* what = granted ? "on_grant" : "on_revoke";
  if (def)
    if (const auto& handler = granted ? def->on_grant : def->on_revoke)
      guarded(what, def->name, [&] { handler(player, by); });
  (granted ? on_grant : on_revoke).run(what, player, by, privilege);
  if (privilege == "interact" && !granted)
    close_lost_form(find_player(player), S("You may not touch anything now; the form closes.").str());
}

}  // namespace

// Registering a known name overwrites its definition in place, so pointers to it remain good and
// show the new one. The name is set last because copying `def` has just replaced it.
void register_privilege(Name name, const PrivilegeDef& def) {
  PrivilegeDef* known = find_privilege(name);
  if (!known) privilege_list->privileges.push_back(known = keep(PrivilegeDef{}));
  *known = def;
  known->name = name;
}
PrivilegeDef* find_privilege(Name name) {
  for (PrivilegeDef* p : privilege_list->privileges)
    if (p->name == name) return p;
  return nullptr;
}
const std::vector<PrivilegeDef*>& all_privileges() { return privilege_list->privileges; }

Privileges privileges_of(const std::string& name) {
  const std::optional<Account> account = read_account(name);
  return account ? account->privileges : Privileges();
}
bool has_privilege(const std::string& name, Name privilege) { return privileges_of(name).contains(privilege.text()); }
// Keeps the order of `wanted`, and reads the account once for all of them.
std::vector<std::string> missing_privileges(const std::string& name, const List<Name>& wanted) {
  const Privileges held = privileges_of(name);
  std::vector<std::string> missing;
  for (Name privilege : wanted)
    if (!held.contains(privilege.text())) missing.push_back(privilege.str());
  return missing;
}

// Replaces the whole set and reports only the differences, grants first. From "interact, shout" to
// "shout, fly" it reports "fly" as granted and "interact" as revoked. Without an account nothing
// happens.
void set_privileges(const std::string& name, const Privileges& privileges, const std::string& by) {
  if (!read_account(name)) return;
  Account account = stored_account(name).value_or(Account());
  const Privileges before = std::exchange(account.privileges, privileges);
  store_account(name, account);
  for (const std::string& p : privileges)
    if (!before.contains(p)) report(name, by, p, true);
  for (const std::string& p : before)
    if (!privileges.contains(p)) report(name, by, p, false);
}

void take_privileges(const std::string& name, const Privileges& taken, const std::string& by) {
  Account account = stored_account(name).value_or(Account());
  // Erasing one that isn't held does nothing; the rest of the account stays as it was.
  for (const std::string& privilege : taken) account.privileges.erase(privilege);
  store_account(name, account);
  for (const std::string& privilege : taken) report(name, by, privilege, false);
}

// Finds an account whose name differs only in upper and lower case, such as "Ann" for "ann". The
// same name doesn't count; an empty answer means there is none.
std::string similar_account(const std::string& name) {
  for (const std::string& other : account_names())
    if (other != name && lower(other) == lower(name)) return other;
  return "";
}

// Answers when the player was last here, so the account is read before the new time is stored.
// Nothing is answered for a new account or one with a negative time. A new one starts with
// "interact" and "shout".
std::optional<long long> log_in(const std::string& name) {
  const std::optional<Account> known = read_account(name);
  Account account = stored_account(name).value_or(Account{.privileges = {"interact", "shout"}});
  account.last_login = wall_time();
  store_account(name, account);
  if (!known || known->last_login < 0) return {};
  return known->last_login;
}

}  // namespace engine
