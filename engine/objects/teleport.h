#pragma once
#include "engine/defs/callbacks.h"
#include "engine/objects/objects.h"

namespace engine {

// Puts it there at once. A player leaves any seat for that; whatever else is attached stays where its parent holds it.
void teleport(Object object, Vec pos);
extern Callbacks<void(Object)> on_teleport;  // it is there now, and has neither fallen nor walked

}  // namespace engine
