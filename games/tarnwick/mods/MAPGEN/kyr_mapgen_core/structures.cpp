// structures.cpp: buildings and other large things stand where a decoration marked their place,
// or at places of their own.
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/noise.h"
#include "kyr_mapgen_core/parts.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

using kyr_structures::StructureDefinition;

// Those that come only now and then go first: once a common one stands in a chunk, nothing rare comes there any more.
std::vector<const StructureDefinition*> in_order() {
  std::vector<const StructureDefinition*> all;
  for (const auto& [_, structure] : kyr_structures::registered_structures()) all.push_back(&structure);
  std::ranges::stable_sort(all, {}, [](const StructureDefinition* structure) {
    return std::pair(!structure->chunk_probability, structure->number);
  });
  return all;
}

// Nodes of the ground, as many as the noise says for the middle of the chunk.
std::vector<Pos> buried_places(const StructureDefinition& structure, Pos low, Pos high, Random& random) {
  low.y = std::max(low.y, structure.y_min.value_or(low.y));
  high.y = std::min(high.y, structure.y_max.value_or(high.y));
  if (low.y > high.y) return {};
  const int side = high.x - low.x + 1;
  const double share =
      structure.noise_params
          ? Noise(*structure.noise_params).at(low.x + side / 2, low.z + side / 2)
          : structure.fill_ratio;
  std::vector<Pos> places;
  for (int left = static_cast<int>(side * side * share + random.real()); left > 0; --left) {
    const auto draw = [&](int from, int to) { return static_cast<int>(random.next(from, to)); };
    const Pos place{draw(low.x, high.x), draw(low.y, high.y), draw(low.z, high.z)};
    if (count_nodes(place, place, structure.place_on)) places.push_back(place);
  }
  return places;
}

// Worlds of the generator "v6" mark the ground without a look at biomes. They have five of their own; "Normal" stands
// for all the others.
bool suits_classic_biome(const StructureDefinition& structure, Pos pos) {
  const auto here = classic_biome_at(pos);
  if (!here) return true;
  bool names_classic = false, names_others = false;
  for (const Name biome : structure.biomes) {
    if (biome == here->name) return true;
    if (std::ranges::count(classic_biomes(), biome)) names_classic = true;
    else names_others = true;
  }
  return !names_classic || (names_others && here->name == "Normal");
}

// Rare ones come at most once to a chunk, and only as long as nothing else was placed there.
void place_structures(Pos low, Pos high, std::uint32_t seed) {
  bool placed = false;
  for (const StructureDefinition* structure : in_order()) {
    // By name too, else the rarer of two would only be drawn where the other one is.
    Random random(static_cast<std::int64_t>(seed + 42 + structure->name.number()));
    const auto place = [&](Pos pos) { kyr_structures::place_structure(pos, *structure, random, seed); };
    if (!structure->deco_id && !structure->buried) {
      for (const Pos pos : structure->static_pos)
        if (low_corner(pos, low) == low && high_corner(pos, high) == high) place(pos);
      continue;
    }
    const std::vector<Pos> grounds =
        structure->buried ? buried_places(*structure, low, high, random) : placed_decorations(*structure->deco_id);
    for (const Pos ground : grounds) {
      const auto& one_in = structure->chunk_probability;
      if (one_in && (placed || random.next(1, *one_in) != 1)) continue;
      if (!suits_classic_biome(*structure, ground)) continue;
      place(ground.above());
      placed = true;
    }
  }
  kyr_structures::keep_buildings_dry(low, high);
}

}  // namespace

void load_structures() { register_generator("structures", {}, place_structures, 100); }

}  // namespace tarnwick::kyr_mapgen_core
