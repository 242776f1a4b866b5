// Land as a test wants it.
#pragma once
#include "engine/world/world.h"

namespace engine {

inline void fill(Pos corner, Pos other_corner, Name node) {
  for (int x = corner.x; x <= other_corner.x; ++x)
    for (int y = corner.y; y <= other_corner.y; ++y)
      for (int z = corner.z; z <= other_corner.z; ++z) set_node({x, y, z}, {node});
}

}  // namespace engine
