// Maps: pictures of the land from above, drawn once and kept as files of the world.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_maps {

// In the metadata of filled maps.
inline constexpr const char *id_key = "kyr_maps:id", *low_key = "kyr_maps:minp", *high_key = "kyr_maps:maxp";

ItemStack create_map(Vec pos);  // of the cube around it; its picture comes later
// The texture, once players have it; `done` gets it then. `refused`: there is no picture, or not yet.
struct Loaded {
  std::string texture;
  bool refused;
};
Loaded load_map(const std::string& id, Closure<void(const std::string& texture)> done = {});
Loaded load_map_item(const ItemStack& map);

}  // namespace tarnwick::kyr_maps
