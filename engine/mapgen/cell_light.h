// Light within a box of cells that are held as arrays.
#pragma once
#include "engine/world/buffer.h"

namespace engine {

// The light of the box holds what its cells have at least. Sunlight comes in from above by column (x fastest), 0 to 15,
// other light from the cells around the box that the buffer holds.
void light_up_cells(
    Buffer& to, Pos low, Pos high, const std::vector<std::uint8_t>& sun_from_above, const std::uint8_t* traits);

}  // namespace engine
