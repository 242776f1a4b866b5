// The map generator of the platform makes no ground: there is nothing but the levels.
#include "lumquist.h"

namespace lumquist::kelv_mapgen {
namespace {

void load() {
  for (const char* role : {"mapgen_stone", "mapgen_water_source", "mapgen_river_water_source"})
    register_alias(role, "air");
}

const Module module{"kelv_mapgen", {}, load};

}  // namespace
}  // namespace lumquist::kelv_mapgen
