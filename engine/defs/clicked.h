// What clicks do, for those who read about them.
#pragma once
#include <optional>
#include "engine/defs/fields.h"
#include "engine/defs/item_def.h"

namespace engine {

// Of nodes that a click changes only with certain items in the hand: whether it does with this one.
inline constexpr Field<Handler<bool(const ItemStack& held, Pos)>> clicked_with{"clicked_with"};
// Of items that did nothing there: why; "" when it is plain.
inline constexpr Field<Handler<std::string(Object user, const Pointed&)>> why_in_vain{"why_in_vain"};

// Of tools with a battery, whose charge is gone when they are worn: how long it lasts, and what fills it.
inline constexpr Field<Text> battery{"battery"};

// Of nodes with a lid: the node that keeps it shut there, if any does.
inline constexpr Field<Handler<std::optional<Pos>(Pos)>> kept_shut_by{"kept_shut_by"};

// Of what leads elsewhere, and has no room for who walks: what takes them in.
inline constexpr Field<Text> entered_by{"entered_by"};

// Of a slab: another one that is laid onto it makes it whole, and whoever stands there is lifted.
inline constexpr Field<bool> joins_its_kind{"joins_its_kind"};

}  // namespace engine
