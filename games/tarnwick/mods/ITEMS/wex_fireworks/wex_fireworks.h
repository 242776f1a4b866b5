// Rockets and firework stars.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_fireworks {
// The rockets that everybody knows: seconds of their flight, and how strongly they burst.
struct Flight { double duration; int force; };
inline constexpr Field<List<Flight>> _wex_fireworks_std_durs_forces{"_wex_fireworks_std_durs_forces"};
}
