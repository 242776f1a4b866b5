// Firework rockets, and the stars that burst in the sky.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_fireworks {

int generic_particle_explosion(Vec pos, int size = 0);  // 1 to 3, or drawn; the size it has
void shoot_firework(const ItemStack& rocket, Vec pos, Vec direction = {0, 1, 0});

// The rockets that everybody knows, by the gunpowder in them: seconds of their flight, and how fast they become.
struct Flight {
  double duration;
  int force;
};
inline constexpr Field<List<Flight>> _wex_fireworks_std_durs_forces{"_wex_fireworks_std_durs_forces"};

const ItemDef& firework_def();  // that of the rocket, with these standards

// Lines of tooltips
std::string star_tt(const Value& star);
inline constexpr Field<Handler<std::string(double duration, const Value& stars)>> _wex_fireworks_tt{
    "_wex_fireworks_tt"};

}  // namespace tarnwick::wex_fireworks
