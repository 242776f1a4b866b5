/*
 * Stores a player's mode as text in their metadata and makes `is_creative` heed it. The command
 * checks its words and then goes through `set_gamemode`, which stores the mode and tells the
 * registered callbacks.
 */
#include "kyr_gamemode/kyr_gamemode.h"

namespace tarnwick::kyr_gamemode {
namespace {

constexpr const char* key = "gamemode";

CommandAnswer change_gamemode(const std::string& caller, const std::string& parameter) {
  const std::vector<std::string> words = split(parameter, " ");
  const Player target = find_player(words.size() > 1 ? words[1] : caller);
  if (!target) return {false, S("Player not online").str()};
  // An unknown mode is refused before the world is asked about, so the answer is the same in a
  // creative one.
  if (!words.empty() && std::ranges::find(gamemodes, words[0]) == std::end(gamemodes))
    return {false, S(cat("Gamemode ", words[0], " does not exist.").c_str()).str()};
  if (is_creative("")) return {words.empty(), S("This world is creative for everybody.").str()};
  if (!words.empty()) set_gamemode(target, words[0]);
  const std::string stored = target.meta().text(key);
  return {
      true, cat(S("Gamemode for player "), target.name(), S(cat(": ", stored.empty() ? "survival" : stored).c_str()))};
}

void load() {
  is_creative.wrap([](auto creative_world, const std::string& name) {
    // The world's own answer comes first; the player's mode can only add to it.
    if (creative_world(name)) return true;
    const Player player = find_player(name);
    return player && player.meta().text(key) == "creative";
  });
  register_command("gamemode",
      {
          .parameters = S("[<gamemode>] [<player>]"),
          .description = S("Change gamemode (survival/creative) for yourself or player"),
          .privileges = {"server"},
          .run = change_gamemode,
      });
}

const Module module{"kyr_gamemode", {}, load};

}  // namespace

constinit Callbacks<GamemodeChange> registered_on_gamemode_change;

void set_gamemode(Player player, const std::string& mode) {
  // Read before it is overwritten; the callbacks then run with the new mode already stored, also
  // when it equals the old.
  const std::string old = player.meta().text(key);
  player.meta().set(key, mode);
  for (const auto& f : registered_on_gamemode_change.all()) f(player, old, mode);
}

std::string get_gamemode(Player player) {
  if (is_creative("")) return "creative";
  // Asking stores the default, so the next change reports survival as the old mode instead of an
  // empty text.
  if (!player.meta().has(key)) player.meta().set(key, "survival");
  return player.meta().text(key);
}

}  // namespace tarnwick::kyr_gamemode
