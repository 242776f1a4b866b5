// clearing.cpp: what gives way to something that comes in play, and what of it is only land.
#include <algorithm>
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_structures {
namespace {

// People build with coloured clay: outside of the mesas it is theirs.
bool is_built_of_clay(Pos pos) {
  if (!group(get_node(pos), "hardened_clay")) return false;
  const Biome* biome = biome_here(pos);
  return !biome || !biome->name.starts_with("Mesa");
}

// All that lies there in masses: the layers of the biomes, and their lumps, sheets and bands of other rock.
bool is_land(Pos pos) {
  constexpr Name glowstone = "kyr_nether:glowstone",
                 shell_of_geodes[] = {"kyr_amethyst:calcite", "kyr_blackstone:basalt_smooth"};
  const Name node = node_name(pos);
  if (node == "air" || node == glowstone || is_built_of_clay(pos)) return false;
  const auto is_it = [&](Name layer) { return !layer.empty() && item_def(layer).name == node; };
  return is_it("mapgen_stone") || std::ranges::any_of(shell_of_geodes, is_it) ||
         std::ranges::any_of(
             all_ores(), [&](const Ore& ore) { return ore.kind != OreKind::scatter && is_it(ore.ore); }) ||
         std::ranges::any_of(all_biomes(), [&](const Biome* biome) {
           return is_it(biome->top) || is_it(biome->filler) || is_it(biome->stone);
         });
}

// Whoever builds there doesn't get it either.
bool is_grass(Pos pos) {
  const ItemDef& def = def_at(pos);
  return def.buildable_to && def.liquid == Liquid::none;
}

}  // namespace

bool is_land_or_grass(Pos pos) { return is_land(pos) || is_grass(pos); }

bool clear_place(Pos pos) { return (is_land_or_grass(pos) && lose_node(pos)) || make_room(pos); }

}  // namespace tarnwick::kyr_structures
