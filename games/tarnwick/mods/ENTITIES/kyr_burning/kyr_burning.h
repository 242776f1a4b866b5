// Players and entities that burn: a heart's half every second, until the time is over, it rains or they touch water.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_burning {

inline constexpr Field<bool> fire_resistant{"fire_resistant"};                // never burns
inline constexpr Field<bool> fire_damage_resistant{"fire_damage_resistant"};  // burns without damage
inline constexpr Field<double> burn_time{"burn_time"};                        // seconds left

extern Replaceable<void(Object, double seconds)> set_on_fire;  // never for a shorter time than it burns already
extern Replaceable<bool(Object)> is_burning, is_affected_by_rain;
extern Replaceable<bool(Object, int threshold)> is_affected_by_sunlight;  // more light than that; 14 = only in full sun
void extinguish(Object object);
bool tick(Object object, double seconds);  // entities call it in their steps; true = the fire went out
void update_hud(Player player);            // the flames over the view: they appear, or flicker on

// Around the position; the smaller one is 0.1 less on every side.
Box get_collisionbox(Object object, bool smaller = false);
std::vector<Pos> get_touching_nodes(Object object, const Filters& filters);

}  // namespace tarnwick::kyr_burning
