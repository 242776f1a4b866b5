// Away from what is about to blow up, on foot or on an animal.
#pragma once
#include "engine/terminal/hand.h"

namespace engine {

inline constexpr const char* still_hisses = "what hisses beside you";  // since an earlier line

// Until what hisses is far enough behind them, or as far as the land allows: over no drop that hurts, nor into lava.
void run_from_fuses(Hand& hand);

}  // namespace engine
