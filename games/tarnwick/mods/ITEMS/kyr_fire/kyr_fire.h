// Fire spreads to what is flammable, burns it away and goes out. Eternal fire goes on until it is put out.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_fire {

inline constexpr Name fire = "kyr_fire:fire", eternal_fire = "kyr_fire:eternal_fire";

// What a block does in place of burning away: TNT lights itself.
inline constexpr Field<Handler<void(Pos)>> _on_burn{"_on_burn"};

// Lights a fire in front of the pointed face. False when that place is protected, isn't air or lies over water, when
// the player stands in it, or when a fire itself is pointed at and that isn't allowed.
bool set_fire(const Pointed& pointed, Object player = {}, bool allow_on_fire = true);

// For blocks that keep a fire on their top burning for ever, as their `_on_ignite` and `after_destruct`. The blue fire
// of soul blocks goes with them, too.
bool light_eternal_fire(Object user, const Pointed& pointed);
void put_out_eternal_fire(Pos removed);

// The sound of all flames around a player begins anew.
extern Replaceable<void(Player)> update_player_sound;

}  // namespace tarnwick::kyr_fire
