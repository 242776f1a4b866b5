#pragma once
#include "engine/defs/item_def.h"

namespace engine {

// What the first says itself; the rest from the second. Groups and fields are taken together. A flag or number that is
// false or 0 counts as not given, unless it is a Default.
ItemDef with_defaults(const ItemDef& given, const ItemDef& usual);

}  // namespace engine
