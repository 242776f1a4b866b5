// What costs people their health or their things, for those who are asked or told about it.
#pragma once
#include <optional>
#include "engine/defs/fields.h"
#include "engine/defs/item_def.h"
#include "engine/defs/replaceable.h"

namespace engine {

// Of filled buckets: the liquid that comes out at a place; and of those that look for that place by themselves, where a
// click would pour it, or nothing when none would run there.
inline constexpr Field<Handler<Name(Pos)>> pours{"pours"};
inline constexpr Field<Handler<std::optional<Pos>(Object user, const Pointed&)>> pours_at{"pours_at"};

// Of beds and the like: whether one blows up when it is clicked with what they hold.
inline constexpr Field<Handler<bool(Object user, Pos)>> blows_up{"blows_up"};

// Of what is drunk: the stronger effect under which it would be lost; "" when it would do something.
inline constexpr Field<Handler<std::string(Object drinker, const ItemStack&)>> lost_under{"lost_under"};

// Of bones: all that their owner carried when they died lies in them.
inline constexpr Field<bool> holds_loss{"holds_loss"};

// Of sticks and the like, which are found everywhere.
inline constexpr Field<bool> is_common{"is_common"};
// Whether somebody who has dug this and sees it burn would miss it: a gem, and not the rock that lies everywhere.
inline constinit Replaceable<bool(const ItemStack&)> is_missed{[](const ItemStack& stack) {
  return stack.def().kind != ItemKind::node && !stack.def().fields[is_common];
}};
// Whether they would fetch this before all else, even when it is neither enchanted nor named: a diamond sword.
inline constinit Replaceable<bool(const ItemStack&)> is_treasured{[](const ItemStack&) { return false; }};
// Whether what somebody digs there, and would miss, would burn in lava below it: it doesn't come to them before, and
// isn't proof against fire. In some games all goes into their pockets at once.
inline constinit Replaceable<bool(Object digger, Pos)> would_burn_below;

// Whether somebody burns on away from the fire, until water puts it out.
inline constinit Replaceable<bool(Object)> is_aflame;

}  // namespace engine
