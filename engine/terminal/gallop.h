// Away on an animal from what is about to blow up.
#pragma once
#include "engine/terminal/hand.h"

namespace engine {

// Until what hisses is far enough behind them, or as far as the land allows: over no drop that hurts, nor into lava.
void gallop_from_fuses(Hand& hand);

}  // namespace engine
