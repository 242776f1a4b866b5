// Shields, in either hand. One that is held up stops what comes from the front.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_shields {

// What they can stop.
inline constexpr Name types[] = {"mob", "player", "arrow", "generic", "explosion", "dragon_breath"};
inline constexpr Name enchantments[] = {"mending", "unbreaking"};  // the second makes them last longer

enum Hand { off_hand = 1, main_hand = 2 };
struct Blocking {
  Hand hand;
  ItemStack shield;
};
std::optional<Blocking> is_blocking(Object object);  // nothing while no shield is held up
bool wielding_shield(Object object, Hand hand = main_hand);
bool stops(Object target, Object hitter);  // whether a shield is in the way of a blow that this one deals now

}  // namespace tarnwick::kyr_shields
