/*
 * Takes each call without effect: achieve returns false for any player and name.
 */
#include "zadevarur/core/achievements.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void achievements::register_default(int) {}
bool achievements::achieve(Player, const std::string&, double, bool) { return false; }

void load_achievements() {}

}  // namespace lumquist::br_core
