// Stairs and slabs of any block, registered while the game loads.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_stairs {

// What is left out comes from the block that they are made of, which must be registered.
struct Shapes {
  Name subname, recipeitem;  // "kyr_stairs:stair_SUBNAME", "kyr_stairs:slab_SUBNAME" and their other forms
  Maybe<Groups> groups;
  List<Tile> images;
  Text stair_description, slab_description;
  Maybe<Sounds> sounds;
  Maybe<double> blast_resistance, hardness;
  Text double_description;             // else "Double" and that of the slab
  Text corner_stair_texture_override;  // "woodlike" or nothing
};
void register_stair(const Shapes& stair);
void register_slab(const Shapes& slab);
void register_stair_and_slab(const Shapes& both);

// With the tiles, sounds, hardness and dig groups of the source.
void register_stair_and_slab_simple(Name subname, Name source, Text stair_description, Text slab_description,
    Text double_description, Text corner_stair_texture_override = {});

// A second material for shapes that are there already.
void register_craft_stairs(Name subname, Name recipeitem);
void register_craft_slab(Name subname, Name recipeitem);

inline constexpr Field<Name> _kyr_other_slab_half{"_kyr_other_slab_half"};

namespace cornerstair {
// Stairs at right angles become corners as they are built.
void add(Name stair, Text texture_override);
}  // namespace cornerstair

}  // namespace tarnwick::kyr_stairs
