// Players come and go, and say things. The hand and every front end call these.
#pragma once
#include "engine/server/commands.h"

namespace engine {

// The way into the game: account, stored player, callbacks. Throws std::runtime_error with the reason when refused.
Player join_game(const std::string& name);
std::string why_no_name(const std::string& name);        // "" when a player may be called so
void leave_game(Player player, bool timed_out = false);  // callbacks, then the player is saved

// A line as it is typed: "/command and more", or something to be heard by all. What a command answers is told to the
// player as well.
CommandAnswer say(const std::string& player, const std::string& line);

void run_leaves();  // of those who were sent away since the last step
// The last thing that such a player was told; "" when nothing is left to say.
std::string take_parting_words(const std::string& name);
struct Shutdown {
  bool wanted = false, reconnect = false;
  std::string message;
};
const Shutdown& shutdown_wanted();

}  // namespace engine
