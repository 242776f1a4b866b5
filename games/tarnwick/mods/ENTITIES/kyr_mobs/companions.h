// Pets come along with their owner.
#pragma once
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

inline constexpr Field<bool> comes_along{"kyr_mobs:comes_along"};  // of a kind, once it is tame
Player leader_of(const Mob& pet);                                  // its owner, unless it was told to sit
bool can_be_caught(Object creature);                               // by an empty boat or cart
void keep_footing(Mob& pet);  // others may push it about, and it turns in a curve, but not off a tower or a bridge
// Of a vehicle: a creature that rides it falls asleep.
inline constexpr Field<Handler<void(Object vehicle, Object rider)>> on_rider_sleeps{"kyr_mobs:on_rider_sleeps"};

}  // namespace tarnwick::kyr_mobs
