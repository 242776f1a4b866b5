// Tooltips.
#pragma once
#include "tarnwick.h"

namespace tarnwick::tt {
inline constinit Replaceable<void(ItemStack&)> reload_itemstack_description;
}
