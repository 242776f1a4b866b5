// Daylight on the levels: dimmed for good, or coming and going within ten minutes; dust in it;
// where the last one is entered.
#include "world_storage/world_storage.h"
#include "zadevarur/mapgen/catalogue.h"

namespace lumquist::br_core {
namespace {

constexpr double cycle_length = 600;  // seconds
constexpr int dim_level = 12, last_level = 180;
constexpr double dim_ratio = 0.2;

struct Cycle {
  int level;
  const char* key;        // its time in the store of the world
  double start;           // the time in a world that has never seen its end
  double darkest, range;  // of the day-night ratio
  bool dust;
};
constexpr Cycle cycles[] = {
    {96, "l96timer", 0.4 * cycle_length, 0, 1, false},
    {167, "l167timer", 0.2 * cycle_length, 0.2, 0.3, true},
};

struct Running {
  std::optional<double> time;
  std::set<Object> players;
};
struct LightCycles {
  std::map<int, Running> cycles;  // by level
};
PerGame<LightCycles> light_cycles;

void set_ratio(Player player, double ratio) { view(player).day_night_ratio = ratio; }

void blow_dust(Player player) {
  constexpr int tries = 4, bright = 14;
  const Vec at = player.pos();
  for (int i = 0; i < tries; ++i) {
    if (natural_light_at(node_at(at), 0.5).value_or(0) < bright) continue;
    add_particle({
        .pos = Vec{at.x + random_real(-40, 40) - 10, at.y + random_real(-2, 18), at.z + random_real(-40, 40) - 10},
        .velocity = Vec{random_real(3, 8), random_real(-1, 1), random_real(3, 8)},
        .life = 4,
        .size = 1,
        .collides = true,
        .vanishes = true,
        .texture = "br_dust_particle.png",
        .to = player.name(),
    });
  }
}

void run_cycle(const Cycle& cycle, double seconds) {
  Running& running = light_cycles->cycles[cycle.level];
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

bool has_own_light(int level) {
  return level == dim_level || std::ranges::find(cycles, level, &Cycle::level) != std::end(cycles);
}

void enter(Player player, int level) {
  if (level == dim_level) set_ratio(player, dim_ratio);
  else if (has_own_light(level)) light_cycles->cycles[level].players.insert(player);
}

// Full daylight follows on a level with a light of its own, unless the new one has one, too.
void change_light(Player player, int from, int to) {
  if (has_own_light(from) || has_own_light(to)) set_ratio(player, 1);
  light_cycles->cycles[from].players.erase(player);
  enter(player, to);
}

}  // namespace

void load_daylight() {
  register_on_changed_level([](Player player, int from, int to) {
    if (to == last_level && from != -1) player.set_pos({50, br_spawn::get_level_y(last_level), 50});
  });
  if (!has_level_skies()) return;
  register_on_changed_level(change_light);
  // Who has left the game on a level finds its light again.
  on_join.add([](Player player) {
    if (const auto level = br_spawn::recorded_level(player.name())) enter(player, *level);
  });
  on_step.add([](double seconds) {
    for (const Cycle& cycle : cycles) run_cycle(cycle, seconds);
  });
}

}  // namespace lumquist::br_core
