// Events of the world, such as a raid: started by chance or by a player, with stages and a boss bar.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_events {

struct Event;
struct EventDef;  // see kyr_events.cpp's owner: filled in with the module
void register_event(Name name, const EventDef& def);

}  // namespace tarnwick::kyr_events
