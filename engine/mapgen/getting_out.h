// Who leaves a vehicle.
#pragma once
#include "engine/objects/objects.h"

namespace engine {

// Where they stand then: on top of it, beside it when the roof is too low for that, or where else there is room.
Vec place_to_get_out(Object vehicle, Object rider);

// Whether there is room, but only under water. See has_place.
bool can_dive(Vec feet, const Box& body);

}  // namespace engine
