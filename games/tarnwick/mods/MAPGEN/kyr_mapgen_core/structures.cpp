// structures.cpp: buildings and other large things stand where a decoration marked their place, or at places of their own.
#include "kyr_mapgen_core/parts.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

// Rare ones come at most once to a chunk, and only as long as nothing else was placed there.
void place_structures(Pos low, Pos high, std::uint32_t seed) {
  using namespace kyr_structures;
  bool placed = false;
  for (const auto& [name, structure] : registered_structures()) {
    Random random(std::int64_t{seed} + 42);
    if (structure.deco_id) {
      for (Pos ground : placed_decorations(*structure.deco_id)) {
        if (structure.chunk_probability && (placed || random.next(1, *structure.chunk_probability) != 1)) continue;
        place_structure(ground.above(), structure, random, seed);
        placed = true;
      }
    } else {
      for (Pos pos : structure.static_pos)
        if (low_corner(pos, low) == low && high_corner(pos, high) == high) place_structure(pos, structure, random, seed);
    }
  }
}

}  // namespace

void load_structures() { register_generator("structures", {}, place_structures, 100); }

}  // namespace tarnwick::kyr_mapgen_core
