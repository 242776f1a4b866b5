// The sounds of nodes.
#include "zadevarur/core/sounds.h"

namespace lumquist::br_sounds {
namespace {

constexpr Name soft = "br_step_carpet";

// The footstep has a gain of its own, while digging and placing share the other sound at the gain
// of the game. So concrete sounds like carpet when it is dug, but water uses its step sound for
// everything.
Sounds step_on(Name footstep, double gain, Name other = soft) {
  const Sound rest{other, master};
  return {.footstep = {footstep, gain * master, 1.0}, .dig = rest, .dug = rest, .place = rest};
}

}  // namespace

Sounds default_() { return carpet(); }
Sounds carpet() { return step_on(soft, 0.15); }
Sounds concrete() { return step_on("br_concrete_step", 1); }
Sounds steel() { return concrete(); }
Sounds tile() { return step_on("br_tile_step", 1); }
Sounds water() { return step_on("br_water_step", 1, "br_water_step"); }

}  // namespace lumquist::br_sounds
