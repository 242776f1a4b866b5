// The End: its blocks, and the chorus plants that grow on them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_end {

// Grows a whole plant at once, from the flower at the position; without one there it sets one. The same surroundings
// and random numbers give the same plant.
void grow_chorus_plant(Pos pos, std::optional<Node> node, Random& random);
// One step of a live flower, whose byte is its age. Answers where live flowers stand now; often nowhere.
std::vector<Pos> grow_chorus_plant_step(Pos pos, const Node& flower, Random& random);

// Parts of a plant hold together as long as any of them touches end stone. Call these where one of them, or end stone,
// has gone: all that it held falls apart, with drops for a digger.
void detach_chorus_plant(Pos start_pos, Object digger = {});
void check_detach_chorus_plant(Pos pos, const Node& old, const OldMeta& old_meta, Object digger);
void check_blast_chorus_plant(Pos pos);  // removes the node, too

// Crystals stand on a node and explode when they are hit.
void spawn_crystal(Pos pos);
// The beam "kyr_end:crystal_beam" heals a dragon from a crystal. Both know it; there is none without it.
inline constexpr Field<Object> beam{"beam"};
extern Replaceable<void(Object beam, Object dragon, Object crystal)> init_crystal_beam;  // links the two

}  // namespace tarnwick::kyr_end
