// An item that is seen in the hand of a mob or anywhere else. Whoever shows it removes it.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_held_item {
Object create_item_entity(Vec pos, Name item);
}
