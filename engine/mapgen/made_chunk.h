// A chunk that is ready for the map. Cutting land into blocks and flattening them for the store takes longer than all
// that is left to do with them, so it is done where the land is made.
#pragma once
#include <memory>
#include <string>
#include <vector>
#include "engine/mapgen/generator.h"
#include "engine/world/map.h"

namespace engine {

struct MadeChunk {
  MadeChunk(const Generator& generator, Land& land, Pos low, double age);  // in the memory of `land`
  struct Part {
    std::unique_ptr<Block> block;
    std::string flat;  // as the store keeps it
  };
  Columns columns;
  std::vector<Part> parts;  // by z, then y, then x
  std::vector<Land::Beyond> beyond;
};

}  // namespace engine
