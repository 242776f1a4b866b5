// Flower pots and the small plants in them. The name of the node says which plant a pot holds.
#pragma once
#include <map>
#include "tarnwick.h"

namespace tarnwick::kyr_flowerpots {

struct PottedPlant {
  std::string name;  // the pot with it is "kyr_flowerpots:flower_pot_NAME"
  Text desc, image;  // of the plant
  // Flowers only
  ByteKind paramtype2 = ByteKind::none;
  Text palette = "";
  int grass_palette_group = 0;  // 1: whoever repairs the colours of biomes looks after it
};
// While the game loads. Cubes are plants that look like a tall block.
void register_potted_flower(Name plant, const PottedPlant& def);
void register_potted_cube(Name plant, const PottedPlant& def);
std::map<Name, std::string>& registered_pots();  // the names of the pots by their plants

}  // namespace tarnwick::kyr_flowerpots
