// Sounds and particles. They leave records that a front end plays and a check reads back.
#pragma once
#include <optional>
#include <vector>
#include "engine/base/clock.h"
#include "engine/objects/player.h"

namespace engine {

struct SoundPlace {
  std::optional<Vec> pos{};
  Object object{};                // goes with it
  std::string to{};               // only this player hears it
  std::string except{};           // all but this one
  Maybe<double> gain{}, pitch{};  // times those of the sound
  double fade = 0, distance = 32, start = 0;
  bool loop = false;
};
using SoundHandle = std::uint64_t;  // 0 = none
// Nothing is kept of a sound that plays once (`once`), so it can't be stopped either.
SoundHandle play_sound(const Sound& sound, const SoundPlace& where = {}, bool once = false);
void stop_sound(SoundHandle sound);
void fade_sound(SoundHandle sound, double gain_per_second, double to_gain);

// Words for those who only read, where a sound must not be missed: a fish bites, a fuse burns.
// What blows up so many seconds after it has a fuse.
void caption_sound(Name sound, Text words, double fuse = 0);
// Of a sound whose own name says nothing to players.
void name_sound(Name sound, std::string words);
std::string name_of_sound(Name sound);  // "" for most
struct HeardCaption {
  std::string words;
  std::optional<Vec> place;  // where its sound came from
  Object source;
  bool is_heard_by_others;  // and wasn't played to them alone
  Micros at = step_time();
};
std::vector<HeardCaption> take_captions(Player player);  // of what they have heard since the last time, in its order
// One waits for some sounds, such as a bite: they end the waiting and nothing else. Forgets those that were heard.
void await_sound(Name sound);
void take_awaited(Player player);
const std::vector<HeardCaption>& captions(Player player);  // the same, and they stay
std::vector<Vec> burning_fuses(Player player);             // where those are now that they have heard

// From one value to another; each particle draws its own between them.
template <class T> struct Between {
  T low, high;
  Between() : low(), high() {}
  Between(T both) : low(both), high(both) {}
  Between(T low, T high) : low(low), high(high) {}
};
using Range = Between<Vec>;
using Span = Between<double>;
// For one particle only the low ends count.
struct Particles {
  Range pos{}, velocity{}, acceleration{};
  Span life{1}, size{1};
  double amount = 1;
  double seconds = 1;  // over which a spawner makes them; 0 = endless, then the amount is per second
  bool collides = false, vanishes = false, object_collision = false, upright = false;
  std::string texture{};
  std::vector<std::string> textures{};  // one is drawn for each particle
  Name node{};                          // looks like pieces of it
  Tile animation{};
  int glow = 0;
  Object attached{};
  std::string to{};  // only this player sees them
  double drag = 0;
};
void add_particle(const Particles& particle);
// Ids are never used again, not even after a restart. -1 = refused.
int add_spawner(const Particles& spawner);
void remove_spawner(int id, const std::string& player = "");

}  // namespace engine
