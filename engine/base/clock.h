// The clocks. All follow the simulated steps, except the one of the processor.
#pragma once
#include <cmath>
#include <cstdint>

namespace engine {

using Micros = std::int64_t;
// Rounded, so that ten steps of 0.1 s are exactly a second. What is no number, or no sane one, is cut to 30,000 years.
inline Micros to_micros(double seconds) {
  constexpr double most = 1e12;
  return std::llround((seconds > -most ? seconds < most ? seconds : most : -most) * 1e6);
}
Micros step_time();     // whole microseconds, the same during a step, never behind a stored value
long long world_age();  // whole seconds played in this world
double exact_world_age();
double time_of_day();                   // 0 = midnight, 0.5 = noon, below 1
void set_time_of_day(double time);      // keeps the day count
void skip_to_time_of_day(double time);  // forwards, as when a night is slept through: past midnight a new day begins
int day_count();
Micros processor_time();  // real time, for measuring

// Months count from January = 1, days of the week from Sunday = 0.
struct Calendar {
  int year, month, day, hour, minute, second, weekday;
};
std::int64_t wall_time();  // seconds since 1970
Calendar calendar();       // local

}  // namespace engine
