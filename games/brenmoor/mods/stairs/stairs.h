// Stairs, their inner and outer corners, and slabs of any material, registered while the game loads.
#pragma once
#include "brenmoor.h"

namespace brenmoor::stairs {

// Nodes "stairs:stair_NAME", "stairs:stair_inner_NAME", "stairs:stair_outer_NAME" and "stairs:slab_NAME". With a
// material come the recipes, its light and, unless sounds are given, its sounds. What it burns for counts when it is
// known by now.
struct Shape {
  Name subname, recipeitem;
  Groups groups;
  List<Tile> images;
  Text description;
  Maybe<Sounds> sounds;
  bool worldaligntex;
  Maybe<Text> full_description;  // of corners, in place of "Inner " and "Outer " before the description
};
void register_stair(const Shape& shape);
void register_stair_inner(const Shape& shape);
void register_stair_outer(const Shape& shape);
void register_slab(const Shape& shape);

// All four; the descriptions in the shape don't count.
struct Texts {
  Text stair, slab;
  Maybe<Text> stair_inner, stair_outer;
};
void register_stair_and_slab(Shape shape, const Texts& texts);

}  // namespace brenmoor::stairs
