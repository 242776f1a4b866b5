// roles.cpp: which of the game's nodes the engine's own terrain is made of.
#include "kyr_mapgen_core/parts.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

// `role` is the name under which the engine asks for a node, `node` the game's own that it gets.
struct Role {
  Name role, node;
};
// Each role stands here once, but several may share a node: three kinds of stairs all become the
// sandstone one, and both desert stone and sandstone become sandstone. Apples turn into ordinary
// leaves, so the engine's trees bear none.
constexpr Role roles[] = {
    {"mapgen_air", "air"},
    {"mapgen_stone", "kyr_core:stone"},
    {"mapgen_tree", "kyr_core:tree"},
    {"mapgen_leaves", "kyr_core:leaves"},
    {"mapgen_jungletree", "kyr_core:jungletree"},
    {"mapgen_jungleleaves", "kyr_core:jungleleaves"},
    {"mapgen_pine_tree", "kyr_core:sprucetree"},
    {"mapgen_pine_needles", "kyr_core:spruceleaves"},
    {"mapgen_apple", "kyr_core:leaves"},
    {"mapgen_water_source", "kyr_core:water_source"},
    {"mapgen_dirt", "kyr_core:dirt"},
    {"mapgen_dirt_with_grass", "kyr_core:dirt_with_grass"},
    {"mapgen_dirt_with_snow", "kyr_core:dirt_with_grass_snow"},
    {"mapgen_sand", "kyr_core:sand"},
    {"mapgen_gravel", "kyr_core:gravel"},
    {"mapgen_clay", "kyr_core:clay"},
    {"mapgen_lava_source", "air"},  // lava seas and springs are the game's own
    {"mapgen_cobble", "kyr_core:cobble"},
    {"mapgen_mossycobble", "kyr_core:mossycobble"},
    {"mapgen_junglegrass", "kyr_flowers:fern"},
    {"mapgen_stone_with_coal", "kyr_core:stone_with_coal"},
    {"mapgen_stone_with_iron", "kyr_core:stone_with_iron"},
    {"mapgen_desert_sand", "kyr_core:sand"},
    {"mapgen_desert_stone", "kyr_core:sandstone"},
    {"mapgen_sandstone", "kyr_core:sandstone"},
    {"mapgen_snow", "kyr_core:snow"},
    {"mapgen_snowblock", "kyr_core:snowblock"},
    {"mapgen_ice", "kyr_core:ice"},
    {"mapgen_stair_cobble", "kyr_stairs:stair_cobble"},
    {"mapgen_sandstonebrick", "kyr_core:sandstonesmooth"},
    {"mapgen_stair_sandstonebrick", "kyr_stairs:stair_sandstone"},
    {"mapgen_stair_sandstone_block", "kyr_stairs:stair_sandstone"},
    {"mapgen_stair_desert_stone", "kyr_stairs:stair_sandstone"},
    {"mapgen_river_water_source", "kyrx_core:river_water_source"},
};

}  // namespace

// The alias leads from the role to the node, so the engine's land consists of the game's nodes
// from the start and nothing has to be replaced afterwards. The order of the table doesn't matter,
// as no role refers to another.
void load_roles() {
  for (const Role& role : roles) register_alias(role.role, role.node);
}

}  // namespace tarnwick::kyr_mapgen_core
