// kyr_privs.cpp: the game's privileges. Flying comes and goes with creative mode, until somebody decides otherwise.
#include "tarnwick.h"

namespace tarnwick::kyr_privs {
namespace {

// Key in the player's metadata. The value 1 means that somebody has decided about flying, and from
// then on the mode has no say.
constexpr const char* changed = "kyr_privs:fly_changed";

struct State {
  // True only while follow_mode sets privileges, so that remember doesn't take the game's own
  // change for somebody's decision.
  bool own_change = false;
};
PerGame<State> state;

void follow_mode(Player player) {
  if (player.meta().whole(changed) == 1) return;
  const auto account = stored_account(player.name());
  if (!account) return;
  // Works on a copy of the whole set, since set_privileges replaces all of them and the others
  // must survive.
  Privileges privileges = account->privileges;
  if (is_creative(player.name())) privileges.insert("fly");
  else privileges.erase("fly");
  state->own_change = true;
  set_privileges(player.name(), privileges);
  state->own_change = false;
}

// Serves grants and revocations alike, as either is a decision. The mark lies with the player, who
// must therefore be found.
void remember(const std::string& name, const std::string&, const std::string& privilege) {
  const Player player = find_player(name);
  if (privilege == "fly" && player && !state->own_change) player.meta().set(changed, 1);
}

void load() {
  register_privilege("maphack",
      {
          .description = S("Can place and use advanced blocks like mob spawners, command blocks and barriers."),
      });
  register_privilege("announce", {.description = S("Can use /say"), .for_single_player = false});
  on_join.add(follow_mode);
  on_grant.add(remember);
  on_revoke.add(remember);
}

const Module module{"kyr_privs", {.needs = {"kyr_gamemode"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_privs
