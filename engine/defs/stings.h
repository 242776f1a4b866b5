// Nodes that wound whoever digs them: people are asked before.
#pragma once
#include "engine/defs/fields.h"
#include "engine/defs/item_def.h"

namespace engine {

// What would wound this digger, with what they hold; "" when nothing does.
inline constexpr Field<Handler<std::string(Object digger, Pos)>> wounds_digger{"wounds_digger"};

}  // namespace engine
