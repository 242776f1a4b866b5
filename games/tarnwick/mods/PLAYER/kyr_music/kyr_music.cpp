// kyr_music.cpp: at most one piece a day for each player, by where they are.
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_music {
namespace {

// Plays background pieces to players by day and stops them at night. go_on() calls itself again
// through a timer and passes each player who hasn't switched music off to entertain(), which
// compares place and day with that player's Listener and lets play() draw a fitting track. The
// Listener outlives the sound, which is how a day is known to be used up. The command only changes
// a mark in the player's data and stops what is playing.
struct Track {
  Name context, sound;
};
constexpr Track tracks[] = {
    {"overworld", "kyr_music_first_light"},
    {"overworld", "kyr_music_long_grass"},
    {"overworld", "kyr_music_far_hills"},
    {"overworld", "kyr_music_driftwood"},
    {"overworld", "kyr_music_slow_river"},
    {"overworld", "kyr_music_birch_song"},
    {"overworld", "kyr_music_late_summer"},
    {"nether", "kyr_music_embers"},
    {"nether", "kyr_music_under_ash"},
    {"end", "kyr_music_pale_island"},
    {"mining", "kyr_music_deep_stone"},
};

// The mark's presence means off, so players without it hear music.
constexpr const char* disabled = "kyr_music:disable";

struct Listener {
  SoundHandle handle = 0;
  Name dimension{};
  int day_count = 0;
};
struct State {
  std::map<std::string, Listener> listeners;
};
PerGame<State> state;

void stop_music(Player player) {
  const auto found = state->listeners.find(player.name());
  if (found == state->listeners.end() || !found->second.handle) return;
  log_action("[kyr_music] Stopping music");
  // The handle becomes 0, so a second call does nothing, while the day and dimension stay noted.
  stop_sound(std::exchange(found->second.handle, 0));
}

void play(Player player, Name context, Name dimension, int day) {
  std::vector<Name> fitting;
  for (const Track& track : tracks)
    if (track.context == context) fitting.push_back(track.sound);
  // Without a fitting track the draw below would get the range 0 to -1. No Listener is written
  // either, so the next round tries again.
  if (fitting.empty()) return;
  const Name track = fitting[static_cast<std::size_t>(random_int(0, static_cast<int>(fitting.size()) - 1))];
  log_action("[kyr_music] Playing track: ", track, ", for context: ", context);
  state->listeners[player.name()] = {play_sound({.name = track, .gain = 0.3}, {.to = player.name()}), dimension, day};
}

// A piece that has ended by itself still counts for its day, and so does one that was stopped.
void entertain(Player player, int day) {
  const Name dimension = kyr_worlds::pos_to_dimension(player.pos());
  const auto listener = state->listeners.find(player.name());
  const bool known = listener != state->listeners.end();
  if (known && listener->second.dimension != dimension) {
    // A change of dimension only stops the music. In the next round day_count still holds today if
    // a piece was played today, so the new place stays silent until tomorrow.
    stop_music(player);
    listener->second.dimension = dimension;
  } else if (!known || (!listener->second.handle && listener->second.day_count != day)) {
    // A handle isn't cleared when its piece ends, only by stop_music(), which go_on() calls at
    // night. Played on day 3, cleared that night, the player is due again on day 4. "mining" is
    // noted as overworld, so climbing out of a mine is no change of dimension.
    play(player, dimension == kyr_worlds::overworld && player.pos().y < 0 ? Name("mining") : dimension, dimension, day);
  }
}

void go_on() {
  constexpr double dawn = 0.25, dusk = 0.75, by_night = 10, by_day = 7;
  const double now = time_of_day();
  // 0.25 is already day and 0.75 already night.
  const bool night = now < dawn || now >= dusk;
  for (const Player player : players()) {
    if (night) stop_music(player);
    else if (!player.meta().has(disabled)) entertain(player, day_count());
  }
  // Each round has to order the next one, or the music would end for everybody.
  after(night ? by_night : by_day, go_on);
}

CommandAnswer switch_music(const std::string& caller, const std::string& parameter) {
  const std::vector<std::string> words = split(replace_all(parameter, "\t", " "), " ");
  const std::string action = words.empty() ? "invert" : words[0], name = words.size() > 1 ? words[1] : caller;
  if (name != caller && !has_privilege(caller, "debug")) {
    tell(caller, S("You need the debug privilege in order to turn in-game music on or off for somebody else!").str());
    return {};
  }
  const Player player = find_player(name);
  if (!player) {
    tell(caller, S("Could not find player @1!", name));
    return CommandAnswer();
  }
  // "invert" turns music on just when the mark is there. Any word besides "invert" and "on" turns
  // it off.
  const bool on = action == "invert" ? player.meta().has(disabled) : action == "on";
  if (on) player.meta().remove(disabled);
  else player.meta().set(disabled, 1);
  stop_music(player);
  tell(caller, S("Set music for @1 to: @2", name, on ? S("on") : S("off")));
  return {};
}

void load() {
  // Registered before the setting is read, so the command exists even where music is deactivated.
  register_command("music",
      {
          .parameters = S("[on|off|invert [<player name>]]"),
          .description = S("Turn music for yourself or another player on or off."),
          .run = switch_music,
      });
  if (!settings().flag("kyr_game_music", true)) return log_action("[kyr_music] In-game music is deactivated");
  log_action("[kyr_music] In-game music is activated");
  after(15, go_on);
  on_join.add(stop_music);
  // This forgets the day as well: who comes back on the same day can hear another piece.
  on_leave.add([](Player player) { state->listeners.erase(player.name()); });
  on_respawn.add([](Player player) {
    stop_music(player);
    return false;
  });
}

const Module module{"kyr_music", {.needs = {"kyr_worlds"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_music
