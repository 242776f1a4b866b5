// How mobs get to whom they fight or follow, for the other files of this module.
#pragma once
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {

Vec next_to_leader(Mob& mob);                // for who neither sees its leader nor the way that they went
bool runs_straight(const Mob& mob, Vec to);  // past walls and over firm ground
bool runs_up_to(Mob& mob, Vec foe);          // and isn't kept off by the fence before them
bool can_get_to(Mob& mob, Vec place);        // on foot
bool leave_alone(Mob& mob);  // targeting.cpp: whom it can't get at, if it can turn to another or to nobody

// Blows at a rider meet what they sit on, for as long as they do.
struct Ridden {
  Object seat, rider;
};
inline constexpr Field<Ridden> strikes_seat{"kyr_mobs:strikes_seat"};

}  // namespace tarnwick::kyr_mobs
