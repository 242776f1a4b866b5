// Things that are thrown by hand or by dispensers: snowballs, eggs, ender pearls, the bobber of a fishing rod.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_throwing {

inline constexpr double default_velocity = 22;
inline constexpr Field<Object> _thrower{"_thrower"};  // nobody: a dispenser

// The entity that flies for an item. It must be registered as a projectile.
void register_throwable_object(Name item, Name entity, double speed = default_velocity);
// Nobody: no such item.
Object throw_item(Name item, Vec pos, Vec direction, Object thrower = {}, std::optional<double> speed = {});

// Handlers of such items. What flies is the entity of the item that is used, whatever its user names here.
using Thrower = Handler<Answer(ItemStack& stack, Object user, const Pointed&)>;
Thrower get_player_throw_function(Name entity = {}, std::optional<double> speed = {});
Answer dispense_function(ItemStack& stack, Pos dispenser, Pos front, const Node&, Pos direction);

}  // namespace tarnwick::kyr_throwing
