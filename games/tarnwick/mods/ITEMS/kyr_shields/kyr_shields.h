// Shields, in either hand.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_shields {

enum Hand { off_hand = 1, main_hand = 2 };
struct Blocking { Hand hand; ItemStack shield; };
inline constinit Replaceable<std::optional<Blocking>(Object)> is_blocking;  // nothing while no shield is held up
inline constinit Replaceable<bool(Object, Hand)> wielding_shield;

}  // namespace tarnwick::kyr_shields
