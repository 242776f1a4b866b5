/*
 * Adds the chat command "killme", which kills the caller or, where damage is off, has the respawn
 * handlers move them.
 */
#include "brenmoor.h"

namespace brenmoor::game_commands {
namespace {

CommandAnswer kill_caller(const std::string& caller) {
  Player player = find_player(caller);
  if (!player) return {false, S("You need to be online to be killed!")};
  if (settings().flag("enable_damage", false)) {
    player.set_health(0);
    return {};
  }
  // Handlers are asked in turn until one returns true; if none does, the caller gets the message
  // below.
  for (const auto& place : on_respawn.all())
    if (place(player)) return {};
  return {false, S("No static_spawnpoint defined")};
}

const Module module{"game_commands", {},
    [] { register_command("killme", {.description = S("Kill yourself to respawn"), .run = kill_caller}); }};

}  // namespace
}  // namespace brenmoor::game_commands
