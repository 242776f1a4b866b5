// Observers: a short signal whenever the node before their face is written.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_observers {

void observer_activate(Pos pos);  // the observer there sends its signal one redstone tick later

}  // namespace tarnwick::kyr_observers
