// The sounds of levels: for each player, by tags, with a lifetime. And the sounds of nodes.
#pragma once
#include "lumquist.h"

namespace lumquist::br_core {

struct TaggedSoundSpec {
  Name name;
  int level = 0;                 // when the player leaves it, the tag stops
  double gain = 1, fade = 0;     // to be reached; per second, 0 = at once
  std::optional<double> time{};  // lifetime in seconds, else 1
  bool single_sound = false;     // in place of what the tag plays
  std::string to_player{};
  double pitch = 1, max_hear_distance = 32;
  std::optional<Vec> pos{};
};
struct RunningSound : TaggedSoundSpec {
  SoundHandle handle = 0;
  bool fading = false;
};

struct LevelSoundDefinition {
  int level = 0;
  Handler<void(const LevelSoundDefinition&, double seconds, Player)> on_play{};  // once a second for each player there
  double time = 0;
};
void register_level_sound(const LevelSoundDefinition& definition);

void sound_play(const std::string& tag, Player player, const TaggedSoundSpec& spec);
const std::vector<RunningSound>* sound_get_tag(const std::string& tag, Player player);  // nothing = it never played
// Fades out when the spec says so.
void sound_stop_tag(const std::string& tag, Player player, const TaggedSoundSpec* spec = nullptr);

}  // namespace lumquist::br_core

namespace lumquist::br_sounds {

inline constexpr double master = 1;  // the gain of all sounds of the game

Sounds default_();
Sounds carpet();
Sounds concrete();
Sounds steel();
Sounds tile();
Sounds water();

}  // namespace lumquist::br_sounds
