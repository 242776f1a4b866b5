// Others see what a player holds.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_wieldview {
// The item that is seen in place of this one; "" = none.
inline constexpr Field<Name> _kyr_wieldview_item{"_kyr_wieldview_item"};
}  // namespace tarnwick::kyr_wieldview
