// What mobs leave, what is made of it, and what they wear.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_mobitems {

// Of horse armour, whose group "horse_armor" is what it lets through, in percent.
inline constexpr Field<Text> _horse_overlay_image{"_horse_overlay_image"};  // laid over the horse
inline constexpr Field<Name> _kyr_armor_equip{"_kyr_armor_equip"};          // its sound

}  // namespace tarnwick::kyr_mobitems
