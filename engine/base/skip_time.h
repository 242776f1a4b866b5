// The time of day goes on at once, as when a night is slept through.
#pragma once

namespace engine {

void skip_to_time_of_day(double time);  // forwards: past midnight a new day begins

}  // namespace engine
