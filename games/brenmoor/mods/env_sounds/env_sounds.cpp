// What flows near a player is heard: water and lava, the louder the more there is of it.
#include "default/default.h"

namespace brenmoor::env_sounds {
namespace {

// Counted from the eyes to both sides, so the box is about 17 nodes wide in each direction.
constexpr Vec reach{8, 8, 8};
constexpr double seconds_between = 3.5;

struct Trigger {
  Name node;
  double volume;  // for each such node around
};
// The base volume is added once as soon as one trigger node is around, and the sum is cut off at
// the maximum.
struct Ambience {
  Name sound;
  double base_volume, max_volume;
  std::vector<Trigger> triggers;
};

std::vector<Ambience> make_sounds() {
  std::vector<Ambience> sounds{
      {"env_sounds_water", 0.04, 0.4, {{"default:water_flowing", 0.004}, {"default:river_water_flowing", 0.004}}},
      {"env_sounds_lava", 0, 0.6, {{"default:lava_source", 0.008}, {"default:lava_flowing", 0.002}}},
  };
  // Index 0 is the water sound; it has to stay first in the list above.
  if (settings().flag("river_source_sounds", false))
    sounds[0].triggers.push_back({"default:river_water_source", 0.004});
  return sounds;
}

// The names of all triggers are gathered in one list, so that a single search around a player
// serves all sounds. The list is filled in the constructor's body, when allsounds is already made.
struct State {
  std::vector<Ambience> allsounds = make_sounds();
  std::vector<Name> cache_triggers;
  State() {
    for (const Ambience& ambience : allsounds)
      for (const Trigger& trigger : ambience.triggers) cache_triggers.push_back(trigger.node);
  }
};
PerGame<State> state;

void update_sound(Player player) {
  const Vec eye = player.pos() + Vec{0, player.eye_height(), 0};
  const auto around = find_nodes_by_name(node_at(eye - reach), node_at(eye + reach), state->cache_triggers);
  if (around.empty()) return;
  for (const Ambience& ambience : state->allsounds) {
    Vec sum{0, 0, 0};
    std::size_t count = 0;
    // Five lava sources give 0 + 5 * 0.008 = 0.04. At 75 of them the maximum of 0.6 is reached.
    double gain = ambience.base_volume;
    for (const auto& [node, places] : around)
      for (const Trigger& trigger : ambience.triggers) {
        if (trigger.node != node) continue;
        for (const Pos place : places) sum += place;
        count += places.size();
        gain += trigger.volume * static_cast<double>(places.size());
      }
    // Something of another sound may be around. Going on would divide by zero and play the base
    // volume for nothing.
    if (!count) continue;
    const Vec middle = sum / static_cast<double>(count);
    play_sound({ambience.sound, std::min(gain, ambience.max_volume)}, {.pos = middle, .to = player.name()}, true);
  }
}

void cycle() {
  // Each run orders the next one, which keeps the cycle alive.
  after(seconds_between, cycle);
  for (const Player player : players()) update_sound(player);
}

void load() {
  after(0, cycle);
  // Who joins hears what is near at once instead of waiting for the next cycle.
  on_join.add(update_sound);
}

const Module module{"env_sounds", {.needs = {"default"}}, load};

}  // namespace
}  // namespace brenmoor::env_sounds
