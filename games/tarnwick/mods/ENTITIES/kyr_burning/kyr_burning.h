// Players and entities that burn.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_burning {

inline constexpr Field<bool> fire_resistant{"fire_resistant"};                // never burns
inline constexpr Field<bool> fire_damage_resistant{"fire_damage_resistant"};  // burns without damage

inline constinit Replaceable<void(Object, double seconds)> set_on_fire;
inline constinit Replaceable<void(Object)> extinguish;
inline constinit Replaceable<bool(Object)> is_burning;
inline constinit Replaceable<bool(Object, double seconds)> tick;  // entities call it in their steps; true = the fire went out
inline constinit Replaceable<bool(Object)> is_affected_by_rain;
inline constinit Replaceable<bool(Object, int threshold)> is_affected_by_sunlight;  // more light than that; 14 = only in full sun
inline constinit Replaceable<std::vector<Pos>(Object, const Filters&)> get_touching_nodes;

}  // namespace tarnwick::kyr_burning
