// What players hear on the levels. Each of these is asked once a second for each player there.
#include "zadevarur/core/achievements.h"
#include "zadevarur/core/sounds.h"
#include "zadevarur/mapgen/catalogue.h"

namespace lumquist::br_core {
namespace {

using br_sounds::master;

constexpr const char
    hum[] = "br_fluorescent_hum",
    traffic[] = "br_traffic_distant_cc0_drommelhaus", drips[] = "br_dripsandwater_WTFPL_Torvaline",
    wind[] = "br_wind_noise_WTFPL_Torvaline", gust[] = "br_wind_noise_heavy_WTFPL_Torvaline",
    beep[] = "br_level_0_beep", footsteps[] = "br_m_trigger_footsteps_concrete";

// Seconds until the next scare or gust, by level and player.
struct Frights {
  // A countdown belongs to a player and a level together, so it stands still while the player is
  // elsewhere.
  std::map<std::pair<int, Object>, double> scare, gust;
};
PerGame<Frights> frights;

// The timer of a player on a level, which begins anywhere in a range.
double& timer(std::map<std::pair<int, Object>, double>& timers, int level, Player player, int low, int high) {
  // The range is used only when the timer is new. Afterwards the callers count down and refill it
  // through the reference, which stays valid when other timers are added to the map.
  const auto [at, is_new] = timers.try_emplace({level, player});
  if (is_new) at->second = random_int(low, high);
  return at->second;
}

// A sound that is fading still counts as heard here, unlike in is_free.
bool is_silent(const char* tag, Player player) {
  const auto* const sounds = sound_get_tag(tag, player);
  return !sounds || sounds->empty();
}
// Also true when the only sound left is fading, so the next one rises while the old one sinks.
// With two in the list it is false, which keeps a third from starting during the change.
bool is_free(const char* tag, Player player) {
  const auto* const sounds = sound_get_tag(tag, player);
  return !sounds || sounds->empty() || (sounds->size() == 1 && sounds->front().fading);
}

struct Played {
  double gain, fade = 0, time = 1, distance = 32, pitch = 1;
  std::optional<Vec> pos{};
};
// Only this player hears it, even when it has a place in the world.
void play(int level, Player player, const char* tag, const char* sound, const Played& how) {
  sound_play(tag, player,
      {
          .name = sound,
          .level = level,
          .gain = how.gain * master,
          .fade = how.fade,
          .time = how.time,
          .to_player = player.name(),
          .pitch = how.pitch,
          .max_hear_distance = how.distance,
          .pos = how.pos,
      });
}
void fade_out(const char* tag, Player player, double rate) {
  // sound_stop_tag reads nothing but the fade of this spec, so the name can stay empty.
  const TaggedSoundSpec spec{.name = "", .fade = rate};
  sound_stop_tag(tag, player, &spec);
}

// One sound that begins anew whenever it has ended. Its gain lies between two values.
struct Loop {
  // The gain is drawn anew for each start, from gain up to gain + random_gain. As fading begins in
  // the last two seconds of the time, a loop of 8 seconds starts again every 7.
  int level;
  const char *tag, *sound;
  double gain, random_gain, fade, time, distance;
};
constexpr Loop loops[] = {
    // level, tag, sound, gain, random gain, fade, seconds, distance
    {5, "level5_hum", hum, 0.001, 0.02, 0.01, 8, 32},
    {17, "17_dripsandwater", drips, 0, 0.5, 0.2, 40, 50},
    {31, "level31_hum", traffic, 0.3, 0.5, 0.3, 10, 50},
    {37, "37_dripsandwater", drips, 0, 1, 0.2, 40, 50},
    {45, "level45_wind", wind, 0.1, 0.2, 0.15, 7, 32},
    {62, "level62_hum", hum, 0.001, 0.04, 0.01, 8, 32},
};

// Somewhere far away something beeps; it gets louder the nearer one comes.
void play_level_0(const LevelSoundDefinition&, double, Player player) {
  constexpr double lowest = -9, place_x = 3000;
  const Vec pos = player.pos();
  if (pos.y < lowest) return;
  if (is_free("level0_hum", player))
    play(0, player, "level0_hum", hum, {.gain = 0.02 * random_real() + 0.005, .fade = 0.02, .time = 8});
  // The distance to the place at x 3000, z 0, in units of 5000 nodes. The beep is heard within
  // 1000 nodes: right there its gain is 0.2, and 500 nodes away it is 0.2 - 0.1 = 0.1.
  const double far = std::hypot(pos.x - place_x, pos.z) / 5000;
  const auto* const beeps = sound_get_tag("level0_beep", player);
  // The beep has no fade, so is_free would not let the next one overlap. Instead a new one starts
  // when a single beep has two seconds or less left. Its gain is fixed at the start, so coming
  // nearer is heard only with the next one.
  const bool ends_soon = beeps && beeps->size() == 1 && beeps->front().time.value_or(1) <= 2;
  if (far < 0.2 && (is_silent("level0_beep", player) || ends_soon))
    play(0, player, "level0_beep", beep, {.gain = 0.2 - far, .time = 18});
}

// Behind the player, or to one side of that.
Vec place_behind(Player player) {
  // Half a turn from the view, plus nothing or 1.5 radians to either side, at a distance of 20.
  return player.pos() + yaw_direction(player.look_yaw() + 1.5 * random_int(-1, 1) + 3.14) * 20;
}

void play_level_1(const LevelSoundDefinition&, double seconds, Player player) {
  // The hum alone decides for both sounds, which have the same length and so begin together.
  if (is_free("level1_hum", player)) {
    play(1, player, "level1_traffic", traffic, {.gain = 0.1 * random_real() + 0.01, .fade = 0.02, .time = 8});
    play(1, player, "level1_hum", hum, {.gain = 0.002 * random_real() + 0.001, .fade = 0.01, .time = 8});
  }
  double& scare = timer(frights->scare, 1, player, 60, 80);
  // The subtraction comes first in the condition, so time runs on even while footsteps are still
  // heard.
  if ((scare -= seconds) >= 0 || !is_silent("level1_footsteps", player)) return;
  // The next scare is set for one to four minutes. If the player could see the place, this is
  // replaced by 2, and it is tried again in the third pass from now.
  scare = random_int(60, 240);
  achievements::achieve(player, "whatwasthat1", 5);
  const Vec behind = place_behind(player);
  // Who could see that nobody is there hears nothing.
  if (line_of_sight(behind, player.pos())) scare = 2;
  else play(1, player, "level1_footsteps", footsteps, {.gain = 1, .time = 6, .distance = 100, .pos = behind});
}

void play_level_2(const LevelSoundDefinition&, double seconds, Player player) {
  if (is_free("level2_hum", player)) {
    play(2, player, "level2_hum", hum, {.gain = 0.003 * random_real() + 0.001, .fade = 0.01, .time = 8});
    play(2, player, "2_dripsandwater", drips, {.gain = 0.3 * random_real(), .fade = 0.2, .time = 40, .distance = 50});
  }
  // Like level 1, but the first scare comes later, and the steps are heard even if the player can
  // see where they come from.
  double& scare = timer(frights->scare, 2, player, 120, 200);
  if ((scare -= seconds) >= 0 || !is_silent("level2_footsteps", player)) return;
  scare = random_int(60, 240);
  play(2, player, "level2_footsteps", footsteps, {.gain = 1, .time = 6, .distance = 100, .pos = place_behind(player)});
}

// Wind blows where daylight comes in.
void play_level_167(const LevelSoundDefinition&, double seconds, Player player) {
  constexpr int outside = 13;
  const int light = natural_light_at(node_at(player.pos()), 0.5).value_or(0);
  // Above 13 wind may begin, below 13 it fades, and at exactly 13 nothing changes, so it does not
  // flicker at the border. With light 14 the gain lies between 0.5 and 1. Unknown light counts as
  // dark.
  if (is_free("level167_wind", player) && light > outside)
    play(167, player, "level167_wind", wind,
        {.gain = (0.5 * random_real() + 0.5) * (light - 4) / 10, .fade = 0.5, .time = 7});
  else if (!is_silent("level167_wind", player) && light < outside) fade_out("level167_wind", player, 0.5);

  if (is_free("level167_traffic", player))
    play(167, player, "level167_traffic", traffic,
        {.gain = 0.2 * random_real() + 0.1, .fade = 0.3, .time = 14, .distance = 50, .pitch = 0.8});

  double& scare = timer(frights->scare, 167, player, 120, 200);
  // Time runs on in every pass; when it is up, the beep still waits until the last one has left
  // the list.
  if ((scare -= seconds) < 0 && is_silent("level167_beep", player)) {
    scare = random_int(60, 240);
    play(167, player, "level167_beep", beep, {.gain = 0.2, .time = 1});
  }

  double& next_gust = timer(frights->gust, 167, player, 10, 100);
  next_gust -= seconds;
  // Taken once before the branches, so that a gust started here is not faded by the same pass.
  const bool silent = is_silent("level167_wind_gust", player);
  if (next_gust < 0 && silent && light > outside) {
    next_gust = random_int(10, 100);
    play(167, player, "level167_wind_gust", gust, {.gain = 0.2, .fade = 0.2, .time = 31});
  } else if (!silent && light < outside) {
    fade_out("level167_wind_gust", player, 0.2);
  } else if (next_gust < 0) {
    // A gust that falls due in the dark, or while another one blows, is dropped and a new time is
    // drawn. Otherwise it would break out the moment the player steps into the light.
    next_gust = random_int(10, 100);
  }
}

}  // namespace

void register_level_sounds(int level) {
  caption_sound(footsteps, S("You hear footsteps."));
  name_sound(footsteps, "footsteps on concrete");
  name_sound(drips, "dripping water");
  name_sound(beep, "beep");
  for (const Loop& loop : loops) {
    if (loop.level != level) continue;
    // The handler keeps a reference to its row and is called long after this function has
    // returned. That works because loops lives as long as the program; a local table would not.
    const auto on_play = [&loop](const LevelSoundDefinition&, double, Player player) {
      if (is_free(loop.tag, player))
        play(loop.level, player, loop.tag, loop.sound,
            {
                .gain = loop.random_gain * random_real() + loop.gain,
                .fade = loop.fade,
                .time = loop.time,
                .distance = loop.distance,
            });
    };
    register_level_sound({.level = level, .on_play = on_play, .time = loop.time});
  }
  // These levels mix several sounds or have scares, which a row in loops cannot express.
  if (level == 0) register_level_sound({.level = 0, .on_play = play_level_0, .time = 8});
  if (level == 1) register_level_sound({.level = 1, .on_play = play_level_1, .time = 8});
  if (level == 2) register_level_sound({.level = 2, .on_play = play_level_2, .time = 8});
  if (level == 167) register_level_sound({.level = 167, .on_play = play_level_167, .time = 10});
}

}  // namespace lumquist::br_core
