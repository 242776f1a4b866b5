// The mapping kit, without which nobody sees the minimap.
#pragma once
#include "brenmoor.h"

namespace brenmoor::map {

extern Replaceable<void(Player)> update_hud_flags;  // who may see what

}  // namespace brenmoor::map
