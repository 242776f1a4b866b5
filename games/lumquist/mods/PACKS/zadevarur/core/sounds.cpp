// Plays the sounds of levels and counts how long they last.
#include "zadevarur/core/sounds.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

constexpr double silent = 0.001;  // sounds that fade in begin so

// A tag stays in playing with an empty list after its sounds have ended, while a tag that was not
// played for the player has no entry at all.
struct LevelSounds {
  std::map<int, LevelSoundDefinition> levels;
  std::map<Object, std::map<std::string, std::vector<RunningSound>>> playing;  // by tag, the oldest first
  std::map<int, std::set<std::string>> tags;                                   // ever played with a level
  double since_pass = 0;
};
PerGame<LevelSounds> level_sounds;

SoundHandle start(const TaggedSoundSpec& spec) {
  return play_sound({spec.name, spec.fade != 0 ? silent : spec.gain, spec.pitch},
      {.pos = spec.pos, .to = spec.to_player, .distance = spec.max_hear_distance});
}

void fade_out(RunningSound& sound, double rate) {
  fade_sound(sound.handle, rate, 0);
  sound.fading = true;
}

// True when the sound has ended.
bool count_down(RunningSound& sound) {
  // A pass takes one second off. With a time of 8 and a fade, pass 7 leaves 1 and starts the
  // fading, pass 8 leaves 0, and pass 9 goes below 0 and stops the sound. Without a time it counts
  // from 1 and ends in the second pass.
  sound.time = sound.time.value_or(1) - 1;
  if (!sound.fading && sound.fade != 0 && *sound.time < 2) {
    fade_out(sound, sound.fade);
    return false;
  }
  if (*sound.time >= 0) return false;
  stop_sound(sound.handle);
  return true;
}

// Steps are added up until they reach a second, and the step after that does the pass. The players
// are copied, because on_play may run code that changes the list.
void step_sounds(double seconds) {
  if (level_sounds->since_pass < 1) {
    level_sounds->since_pass += seconds;
    return;
  }
  level_sounds->since_pass = 0;
  for (const Player player : std::vector(players())) {
    // Lifetimes are counted before on_play is called, so a level sees in the same pass that its
    // sound has ended or begun to fade, and can start the next one without a gap.
    for (auto& [_, sounds] : level_sounds->playing[player]) std::erase_if(sounds, count_down);
    const auto level = level_sounds->levels.find(br_spawn::recorded_level(player.name()).value_or(-1));
    if (level != level_sounds->levels.end()) level->second.on_play(level->second, 1, player);
  }
}

}  // namespace

void register_level_sound(const LevelSoundDefinition& definition) {
  level_sounds->levels[definition.level] = definition;
}

void sound_play(const std::string& tag, Player player, const TaggedSoundSpec& spec) {
  level_sounds->tags[spec.level].insert(tag);
  auto& sounds = level_sounds->playing[player][tag];
  // With a fade the old sounds stay in the list, fading, and the new one is added behind them.
  // Without a fade they are removed at once.
  if (spec.single_sound && !sounds.empty()) sound_stop_tag(tag, player, &spec);
  RunningSound& sound = sounds.emplace_back(RunningSound{spec});
  sound.handle = start(spec);
  if (spec.fade != 0) fade_sound(sound.handle, spec.fade, spec.gain);
}

const std::vector<RunningSound>* sound_get_tag(const std::string& tag, Player player) {
  const auto own = level_sounds->playing.find(player);
  if (own == level_sounds->playing.end()) return nullptr;
  const auto sounds = own->second.find(tag);
  return sounds == own->second.end() ? nullptr : &sounds->second;
}

void sound_stop_tag(const std::string& tag, Player player, const TaggedSoundSpec* spec) {
  if (!sound_get_tag(tag, player)) return;
  std::erase_if(level_sounds->playing[player][tag], [&](RunningSound& sound) {
    // A sound that fades gets a time of 1, so it is stopped in the second pass from now. One that
    // is already fading is not spared again: a second call cuts it off.
    if (spec && spec->fade != 0 && !sound.fading) {
      fade_out(sound, spec->fade);
      sound.time = 1;
      return false;
    }
    stop_sound(sound.handle);
    return true;
  });
}

void load_sounds() {
  if (!vars().dev_mode) on_step.add(step_sounds);
  // The tags of the level that is left stop at once, without fading, even if such a tag was last
  // played for another level.
  register_on_changed_level([](Player player, int from, int) {
    for (const std::string& tag : level_sounds->tags[from]) sound_stop_tag(tag, player);
  });
  on_leave.add([](Player player) { level_sounds->playing.erase(player); });
}

}  // namespace lumquist::br_core
