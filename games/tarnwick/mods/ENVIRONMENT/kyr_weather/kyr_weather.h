// Weather.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_weather {
inline constinit Replaceable<bool(Vec)> has_rain, has_snow;  // whether it can rain or snow there
inline constinit Replaceable<bool(Vec)> is_outdoor;
inline constinit Replaceable<bool()> raining;      // or thunder
inline constinit Replaceable<Name()> state;        // none, rain, snow, thunder
inline constinit Replaceable<double()> end_time;   // of the present one: the world's age in seconds
inline constinit Replaceable<void(Name)> change_weather;
// Each player's sky follows the weather, the place and the effects. None given: those of all players.
namespace skycolor { inline constinit Replaceable<void(const std::vector<Player>&)> update_sky_color; }
}
