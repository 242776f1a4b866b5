// What the node of each content id does to light, one byte each. For the engine's own folders.
#pragma once
#include <cstdint>

namespace engine {

struct LightTraits {
  static constexpr int source = 15, passes = 16, sun_passes = 32;  // its own light in the lower four bits
};
// For all ids that there are; valid until the game ends. Other threads may read it.
const std::uint8_t* light_traits();

}  // namespace engine
