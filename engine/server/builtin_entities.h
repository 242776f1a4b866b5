// The entities that every game has, registered before its modules load, so that these can put their own in their place.
#pragma once

namespace engine {
void register_item_entity();     // "__builtin:item"
void register_falling_entity();  // "__builtin:falling_node"
}  // namespace engine
