// Buildings, ruins and other large things that stand in the land.
#pragma once
#include <map>
#include "engine/mapgen/biomes.h"
#include "tarnwick.h"

namespace tarnwick::kyr_structures {

struct StructureDefinition {
  Maybe<int> deco_id;            // the decoration that marks its places
  Maybe<int> chunk_probability;  // one in so many chunks that have such a place; not given = at every place
  List<Pos> static_pos;          // without a decoration: exactly there
};
std::map<std::string, StructureDefinition>& registered_structures();

// True when it begins to stand there. All draws come from `random`; the seed is that of the new chunk, or the caller's mark.
extern Replaceable<bool(Pos, const StructureDefinition&, Random& random, std::int64_t seed)> place_structure;

}  // namespace tarnwick::kyr_structures
