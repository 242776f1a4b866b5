// Walls of any block.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_walls {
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
inline constinit Replaceable<void(const Wall&)> register_wall;
}
