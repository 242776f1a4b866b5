// Walls of any block, registered while the game loads.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_walls {

// What is left out comes from the source. The part after the colon has no underscore: "kyr_walls:mossycobble".
struct Wall {
  Name name;
  Text description;
  Name source;
  List<Tile> tiles;
  Text inventory_image;
  Maybe<Groups> groups;
  Maybe<Sounds> sounds;
  Maybe<double> hardness, blast_resistance;
};
void register_wall(const Wall& wall);

}  // namespace tarnwick::kyr_walls
