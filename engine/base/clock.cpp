/*
 * Keeps the world's age, time of day, day count and wall time in one shared state. start_clocks
 * sets it from a saved state, and advance_clocks then moves it by each step, so the game's time
 * follows the steps and not the processor. Wall time can be switched to the system's clock, while
 * processor_time reads a steady clock of its own.
 */
#include "engine/base/clock_state.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>
#include "engine/base/keep.h"
#include "engine/base/settings.h"

namespace engine {
namespace {

constexpr Micros second = 1'000'000;
constexpr std::int64_t first_date = 1'705'320'000;

struct Clocks {
  Micros age = 0;
  double time_of_day = 0.25;
  int day = 0;
  Micros wall = first_date * second;
};
constinit Clocks clocks;
constinit bool real_wall_time = false;

std::int64_t real_now() { return std::time(nullptr); }

}  // namespace

void start_clocks(const ClockState& state) {
  // The limit keeps the age at 10^18 microseconds or less, which fits into 64 bits.
  clocks = {.age = std::llround(std::clamp(state.age, 0.0, 1e12) * second), .day = state.day};
  if (real_wall_time) clocks.wall = real_now() * second;
  set_time_of_day(state.time_of_day);
}
ClockState clock_state() { return {exact_world_age(), clocks.time_of_day, clocks.day}; }

void advance_clocks(double seconds) {
  const Micros passed = std::llround(seconds * second);
  clocks.age += passed;
  clocks.wall += passed;
  const double time = clocks.time_of_day + seconds * settings().number("time_speed", 72) / 86400;
  // A long step may pass several midnights: 2.3 adds two days and leaves 0.3.
  const double days = std::floor(time);
  clocks.day += static_cast<int>(days);
  set_time_of_day(time - days);
}

// A world that is new begins far above 0, since a "last time" of 0 would read as just now.
Micros step_time() { return 1000 * second + clocks.age; }
long long world_age() { return clocks.age / second; }
double exact_world_age() { return static_cast<double>(clocks.age) / second; }
double time_of_day() { return clocks.time_of_day; }
void set_time_of_day(double time) {
  // A tiny negative time would round to exactly 1, so the result is held just below it. Infinity
  // and NaN change nothing.
  if (std::isfinite(time)) clocks.time_of_day = std::min(time - std::floor(time), std::nextafter(1.0, 0.0));
}
void skip_to_time_of_day(double time) {
  const double before = clocks.time_of_day;
  set_time_of_day(time);
  // From 0.8 to 0.2 the way leads over midnight, so a day is added.
  if (clocks.time_of_day < before) ++clocks.day;
}
int day_count() { return clocks.day; }

Micros processor_time() {
  return std::chrono::duration_cast<std::chrono::microseconds>(std::chrono::steady_clock::now().time_since_epoch())
      .count();
}

void use_real_wall_time(bool yes) { real_wall_time = yes; }
void set_wall_time(std::int64_t seconds) { clocks.wall = seconds * second; }
std::int64_t wall_time() { return real_wall_time && !game_runs() ? real_now() : clocks.wall / second; }
Calendar calendar() {
  const std::time_t now = wall_time();
  std::tm t{};
  if (real_wall_time) localtime_r(&now, &t);
  else gmtime_r(&now, &t);
  return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec, t.tm_wday};
}

}  // namespace engine
