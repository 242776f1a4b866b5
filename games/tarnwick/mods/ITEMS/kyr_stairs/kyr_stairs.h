// Stairs and slabs of any block.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_stairs {
// What is left out comes from the block that they are made of.
struct Shapes {
  Name subname, recipeitem;
  Maybe<Groups> groups;
  List<Tile> images;
  Text stair_description, slab_description;
  Maybe<Sounds> sounds;
  Maybe<double> blast_resistance, hardness;
  Text double_description, corner_stair_texture_override;
};
inline constinit Replaceable<void(const Shapes&)> register_stair_and_slab;
}
