// Things that are thrown by hand or by dispensers: snowballs, eggs, ender pearls, the bobber of a fishing rod.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_throwing {

inline constexpr double default_velocity = 22;
inline constexpr Field<Object> _thrower{"_thrower"};  // nobody: a dispenser

// The entity that flies for an item. It must be registered as a projectile.
void register_throwable_object(Name item, Name entity, double speed = default_velocity);
Object throw_item(Name item, Vec pos, Vec direction, Object thrower = {}, std::optional<double> speed = {});  // nobody: no such item

// Handlers of such items
Answer throw_by_hand(ItemStack& stack, Object user, const Pointed&);
Answer dispense_function(ItemStack& stack, Pos dispenser, Pos front, const Node&, Pos direction);

}  // namespace tarnwick::kyr_throwing
