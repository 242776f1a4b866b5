// Daylight on the levels: dimmed for good, or coming and going within ten minutes; dust in it; and the way to the last one.
#include "world_storage/world_storage.h"
#include "engine/objects/teleport.h"
#include "zadevarur/mapgen/catalogue.h"

namespace lumquist::br_core {
namespace {

constexpr double cycle_length = 600;  // seconds

struct Cycle {
  int level;
  const char* key;             // its time in the store of the world
  double start;                // the time in a world that has never seen its end
  double darkest, range;       // of the day-night ratio
  bool dust;
};
constexpr Cycle cycles[] = {
    {96, "l96timer", 0.4 * cycle_length, 0, 1, false},
    {167, "l167timer", 0.2 * cycle_length, 0.2, 0.3, true},
};

struct Running { std::optional<double> time; std::set<Object> players; };
struct State { std::map<int, Running> cycles; };  // by level
PerGame<State> state;

void set_ratio(Player player, double ratio) { view(player).day_night_ratio = ratio; }

void blow_dust(Player player) {
  constexpr int tries = 4, bright = 14;
  const Vec at = player.pos();
  for (int i = 0; i < tries; ++i) {
    if (natural_light_at(node_at(at), 0.5).value_or(0) < bright) continue;
    add_particle({.pos = Vec{at.x + random_real(-40, 40) - 10, at.y + random_real(-2, 18), at.z + random_real(-40, 40) - 10},
                  .velocity = Vec{random_real(3, 8), random_real(-1, 1), random_real(3, 8)},
                  .life = 4,
                  .size = 1,
                  .collides = true,
                  .vanishes = true,
                  .texture = "br_dust_particle.png",
                  .to = player.name()});
  }
}

void run_cycle(const Cycle& cycle, double seconds) {
  Running& running = state->cycles[cycle.level];
  if (!running.time) {
    const Value* const stored = world_storage::get_key(cycle.key);
    running.time = stored ? stored->number(cycle.start) : cycle.start;
  }
  const double time = std::fmod(*running.time + seconds, cycle_length);
  running.time = time;
  if (time - seconds < 0) world_storage::set_key(cycle.key, time);
  for (const Player player : std::vector(players())) {
    if (!running.players.contains(player)) continue;
    set_ratio(player, cycle.darkest + cycle.range * std::sin(3.14 * time / cycle_length));
    if (cycle.dust) blow_dust(player);
  }
}

// Who has left the game on a level finds its light again.
template <class F> void on_return_to(int level, F f) {
  on_join.add([level, f](Player player) {
    if (br_spawn::recorded_level(player.name()) == level) f(player);
  });
}

}  // namespace

void register_light_of(int level) {
  if (level == 12) {
    register_on_changed_level([](Player player, int from, int to) {
      if (to == 12) set_ratio(player, 0.2);
      else if (from == 12) set_ratio(player, 1);
    });
    on_return_to(level, [](Player player) { set_ratio(player, 0.2); });
  }
  for (const Cycle& cycle : cycles) {
    if (cycle.level != level) continue;
    register_on_changed_level([level](Player player, int from, int to) {
      if (to != level && from != level) return;
      std::set<Object>& inside = state->cycles[level].players;
      if (to == level) inside.insert(player);
      else inside.erase(player);
      set_ratio(player, 1);
    });
    on_return_to(level, [level](Player player) { state->cycles[level].players.insert(player); });
    on_step.add([&cycle](double seconds) { run_cycle(cycle, seconds); });
  }
  if (level == 180)
    register_on_changed_level([](Player player, int from, int to) {
      if (to == 180 && from != -1) teleport(player, {50, br_spawn::get_level_y(180), 50});
    });
}

}  // namespace lumquist::br_core
