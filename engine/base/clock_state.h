// Who drives the clocks: the game at its start and in each step.
#pragma once
#include "engine/base/clock.h"

namespace engine {

void advance_clocks(double seconds);
// As the world stores it.
struct ClockState {
  double age = 0;
  double time_of_day = 0.25;
  int day = 0;
};
ClockState clock_state();
void start_clocks(const ClockState& state);

// The wall clock starts with each game and follows its steps. For people it starts at the real time, in their own time
// zone; otherwise at noon of 15 January 2024, in the same zone everywhere.
void use_real_wall_time(bool yes);
void set_wall_time(std::int64_t seconds);  // when it isn't the real one

}  // namespace engine
