// Who holds the special key while walking forward runs, as long as the breath lasts.
#pragma once
#include "lumquist.h"

namespace lumquist::br_sprint {

// Read at every use, so a change acts at once.
struct Vars {
  double stamina = 20;         // of who is rested
  double sprint_time = 4;      // seconds of running that use it up
  double sprint_recovery = 3;  // seconds of rest that bring it back
};
Vars& vars();

void to_walk(Player player);   // at the usual speed
void on_step(double seconds);  // of all players

}  // namespace lumquist::br_sprint
