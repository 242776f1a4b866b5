// Photos that players earn and keep in their album.
#pragma once
#include "lumquist.h"

namespace lumquist::br_core::achievements {

void register_default(int level);  // the photo of a level
bool achieve(Player player, const std::string& name, double delay = 0, bool silent = false);  // false: has it already

}  // namespace lumquist::br_core::achievements
