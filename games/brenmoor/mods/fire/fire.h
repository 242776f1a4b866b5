// Flames: how they are lit, spread, are heard and go out. Nodes answer them with the fields on_ignite and on_burn.
#pragma once
#include "brenmoor.h"

namespace brenmoor::fire {

inline constexpr Name basic_flame = "fire:basic_flame";
inline constexpr Name permanent_flame = "fire:permanent_flame";  // until it is dug or flooded

extern Replaceable<void(Player)> update_player_sound;            // no effect when the setting "flame_sound" is off
template <class... A> void update_sounds_around(const A&...) {}  // for callers that still expect it

}  // namespace brenmoor::fire
