// kyr_moon.cpp: the phase moves on at noon, from one that the seed of the world decides.
#include "kyr_moon/kyr_moon.h"

namespace tarnwick::kyr_moon {
namespace {

constexpr double interval = 8, size = 3.75;
constexpr int columns = 4, rows = 2;

struct State {
  // Drawn from the seed alone, so a world has the same offset after every restart.
  int offset = static_cast<int>(Random(static_cast<std::int64_t>(world_seed())).next(0, MOON_PHASES - 1));
  double since_look = 0;
  std::optional<int> shown{};
};
PerGame<State> state;

std::string texture(int phase) {
  // Phases run along the rows: phase 5 is column 1, row 1.
  return cat("kyr_moon_moon_phases.png^[sheet:", columns, "x", rows, ":", phase % columns, ",", phase / columns);
}

void look(double seconds) {
  if ((state->since_look += seconds) < interval) return;
  state->since_look = 0;
  const int phase = get_moon_phase();
  if (state->shown == phase) return;
  log_info("[kyr_moon] New moon phase: ", phase);
  state->shown = phase;
  // Touches the texture alone; the scale is set on joining, and what another module makes of it
  // later stays.
  for (const Player player : players()) view(player).moon.texture = texture(phase);
}

const Module module{
    "kyr_moon", {}, [] {
      log_info("[kyr_moon] Moon phase offset of this world: ", state->offset);
      on_step.add(look);
      on_join.add([](Player player) {
        view(player).moon.texture = texture(get_moon_phase());
        view(player).moon.scale = size;
      });
    }};

}  // namespace

// On day 10 with offset 3 the phase is 5 until noon and 6 after it. At midnight the day gains one
// and the noon term loses one, so nothing jumps.
int get_moon_phase() { return (day_count() + state->offset + (time_of_day() > 0.5 ? 1 : 0)) % MOON_PHASES; }

}  // namespace tarnwick::kyr_moon
