// mapgen.cpp: what the engine's map generators build with, and the ores. The generator "v6" has biomes of its own, so
// it gets other ores and decorations.
#include "default/parts.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::default_ {
namespace {

struct Role {
  // The first is the alias a generator asks for, the second the node that answers to it.
  Name name, node;
};
constexpr Role roles[] = {
    {"mapgen_stone", "default:stone"},
    {"mapgen_water_source", "default:water_source"},
    {"mapgen_river_water_source", "default:river_water_source"},
    // Only the classic generator asks for the others.
    {"mapgen_lava_source", "default:lava_source"},
    {"mapgen_dirt", "default:dirt"},
    {"mapgen_dirt_with_grass", "default:dirt_with_grass"},
    {"mapgen_sand", "default:sand"},
    {"mapgen_gravel", "default:gravel"},
    {"mapgen_desert_stone", "default:desert_stone"},
    {"mapgen_desert_sand", "default:desert_sand"},
    {"mapgen_dirt_with_snow", "default:dirt_with_snow"},
    {"mapgen_snowblock", "default:snowblock"},
    {"mapgen_snow", "default:snow"},
    {"mapgen_ice", "default:ice"},
    {"mapgen_tree", "default:tree"},
    {"mapgen_leaves", "default:leaves"},
    {"mapgen_apple", "default:apple"},
    {"mapgen_jungletree", "default:jungletree"},
    {"mapgen_jungleleaves", "default:jungleleaves"},
    {"mapgen_junglegrass", "default:junglegrass"},
    {"mapgen_pine_tree", "default:pine_tree"},
    {"mapgen_pine_needles", "default:pine_needles"},
    {"mapgen_cobble", "default:cobble"},
    {"mapgen_stair_cobble", "stairs:stair_cobble"},
    {"mapgen_mossycobble", "default:mossycobble"},
    {"mapgen_stair_desert_stone", "stairs:stair_desert_stone"},
};

// The limits for ores that have no lower or upper end of their own.
constexpr int bottom = -31000, highest = 31000;

// Bands in the rock of deserts, which all follow the same noise.
struct Stratum {
  // The ore replaces only the node named by in, and only within that biome.
  Name ore, in, biome;
  // The height is the middle around which the band wanders, not its lower edge.
  int height, thickness;
};
constexpr Stratum strata[] = {
    {"default:silver_sandstone", "default:stone", "cold_desert", 28, 4},
    {"default:silver_sandstone", "default:stone", "cold_desert", 24, 2},
    {"default:desert_sandstone", "default:desert_stone", "desert", 28, 4},
    {"default:desert_sandstone", "default:desert_stone", "desert", 24, 2},
    {"default:sandstone", "default:desert_stone", "desert", 21, 2},
};

// Clay comes first, so that it never lies inside other blobs.
struct Blob {
  // A row may name one node or two; names_in makes the list from what is given.
  Name ore, in[2];
  int min_y, max_y, seed;
  // Left empty by rows that name no biomes, as is every row of the classic table.
  Name biomes[8];
};
constexpr Blob classic_blobs[] = {
    {"default:clay", {"default:sand"}, -15, 0, -316},
    {"default:sand", {"default:stone", "default:desert_stone"}, -31, 0, 2316},
    {"default:dirt", {"default:stone"}, -31, highest, 17676},
    {"default:gravel", {"default:stone"}, bottom, highest, 766},
};
constexpr Blob blobs[] = {
    {"default:clay", {"default:sand"}, -15, 0, -316},
    {"default:silver_sand", {"default:stone"}, bottom, highest, 2316},
    {"default:dirt", {"default:stone"}, -31, highest, 17676,
        {"taiga", "snowy_grassland", "grassland", "coniferous_forest", "deciduous_forest", "deciduous_forest_shore",
            "rainforest", "rainforest_swamp"}},
    {"default:gravel", {"default:stone"}, bottom, highest, 766},
};

// One cluster to a cube of that edge.
struct Scatter {
  Name ore;
  // In nodes: edge is the side of the cube that holds one cluster on average, size the side of the
  // cluster itself, and count the number of ore nodes in it.
  int edge, count, size, min_y, max_y;
};
// Rows for one ore may overlap and then add up: below 0 coal comes both in small clusters and in
// large ones of 27. No row covers heights from 65 to 1024, so that stretch has no ore from this
// table.
constexpr Scatter classic_scatter[] = {
    // ore, edge, nodes in a cluster, size of a cluster, from, up to
    {"default:stone_with_coal", 8, 9, 3, 1025, highest},
    {"default:stone_with_coal", 8, 8, 3, bottom, 64},
    {"default:stone_with_coal", 24, 27, 6, bottom, 0},
    {"default:stone_with_iron", 9, 12, 3, 1025, highest},
    {"default:stone_with_iron", 7, 5, 3, bottom, 0},
    {"default:stone_with_iron", 24, 27, 6, bottom, -64},
    {"default:stone_with_copper", 9, 5, 3, 1025, highest},
    {"default:stone_with_copper", 12, 4, 3, -63, -16},
    {"default:stone_with_copper", 9, 5, 3, bottom, -64},
    {"default:stone_with_tin", 10, 5, 3, 1025, highest},
    {"default:stone_with_tin", 13, 4, 3, -127, -32},
    {"default:stone_with_tin", 10, 5, 3, bottom, -128},
    {"default:stone_with_gold", 13, 5, 3, 1025, highest},
    {"default:stone_with_gold", 15, 3, 2, -255, -64},
    {"default:stone_with_gold", 13, 5, 3, bottom, -256},
    {"default:stone_with_mese", 14, 5, 3, 1025, highest},
    {"default:stone_with_mese", 18, 3, 2, -255, -64},
    {"default:stone_with_mese", 14, 5, 3, bottom, -256},
    {"default:stone_with_diamond", 15, 4, 3, 1025, highest},
    {"default:stone_with_diamond", 17, 4, 3, -255, -128},
    {"default:stone_with_diamond", 15, 4, 3, bottom, -256},
    {"default:mese", 36, 3, 2, 1025, highest},
    {"default:mese", 36, 3, 2, bottom, -1024},
};
// Here the two lower bands of each ore meet without overlapping, as coal does at -127 and -128, so
// moving one limit means moving its neighbour. Heights from 65 to 1024 are left out as in the
// classic table.
constexpr Scatter scatter[] = {
    // ore, edge, nodes in a cluster, size of a cluster, from, up to
    {"default:stone_with_coal", 8, 9, 3, 1025, highest},
    {"default:stone_with_coal", 8, 8, 3, -127, 64},
    {"default:stone_with_coal", 12, 30, 5, bottom, -128},
    {"default:stone_with_tin", 10, 5, 3, 1025, highest},
    {"default:stone_with_tin", 13, 4, 3, -127, -64},
    {"default:stone_with_tin", 10, 5, 3, bottom, -128},
    {"default:stone_with_copper", 9, 5, 3, 1025, highest},
    {"default:stone_with_copper", 12, 4, 3, -127, -64},
    {"default:stone_with_copper", 9, 5, 3, bottom, -128},
    {"default:stone_with_iron", 9, 12, 3, 1025, highest},
    {"default:stone_with_iron", 7, 5, 3, -255, -128},
    {"default:stone_with_iron", 12, 29, 5, bottom, -256},
    {"default:stone_with_gold", 13, 5, 3, 1025, highest},
    {"default:stone_with_gold", 15, 3, 2, -511, -256},
    {"default:stone_with_gold", 13, 5, 3, bottom, -512},
    {"default:stone_with_mese", 14, 5, 3, 1025, highest},
    {"default:stone_with_mese", 18, 3, 2, -1023, -512},
    {"default:stone_with_mese", 14, 5, 3, bottom, -1024},
    {"default:stone_with_diamond", 15, 4, 3, 1025, highest},
    {"default:stone_with_diamond", 17, 4, 3, -2047, -1024},
    {"default:stone_with_diamond", 15, 4, 3, bottom, -2048},
    {"default:mese", 36, 3, 2, 1025, highest},
    {"default:mese", 36, 3, 2, -4095, -2048},
    {"default:mese", 28, 5, 3, bottom, -4096},
};

// The noise moves the band up to about 16 from its height, and a thickness of 4 adds 2 on either
// side, which is why the limits lie 18 away: a height of 28 gives 10 to 46. With the same seed in
// every call, the bands at 28 and 24 rise and fall together and stay 4 apart.
void add_stratum(const Stratum& s) {
  register_ore({
      .kind = OreKind::stratum,
      .ore = s.ore,
      .in = {s.in},
      .scarcity = 1,
      .min_y = s.height - 18,
      .max_y = s.height + 18,
      .biomes = {s.biome},
      .noise = even_noise(s.height, 16, 128, 90122, 1, 0.6),
      .thickness = static_cast<double>(s.thickness),
  });
}
// Blobs are sized alike, about one to a cube of 16, which is 4096 nodes. Only the seed shapes the
// noise differently, so two blobs with the same seed in one table would tend to appear in the same
// pattern.
void add_blob(const Blob& b) {
  register_ore({
      .kind = OreKind::blob,
      .ore = b.ore,
      .in = names_in(b.in),
      .scarcity = 16 * 16 * 16,
      .size = 5,
      .min_y = b.min_y,
      .max_y = b.max_y,
      .biomes = names_in(b.biomes),
      .noise = even_noise(0.5, 0.2, 5, b.seed, 1, 0),
  });
}
// The scarcity is a volume, hence the cube of the edge: an edge of 8 means one cluster in 512
// nodes. Halving the edge makes an ore eight times as frequent. All of these ores lie in plain
// stone, so desert stone holds none.
void add_scatter(const Scatter& s) {
  register_ore({
      .kind = OreKind::scatter,
      .ore = s.ore,
      .in = {"default:stone"},
      .scarcity = s.edge * s.edge * s.edge,
      .count = s.count,
      .size = s.size,
      .min_y = s.min_y,
      .max_y = s.max_y,
  });
}

}  // namespace

// Has no strata, as those are tied to biomes that are registered only for the other generators.
// The order within classic_blobs matters and is kept by the loop.
void register_mgv6_ores() {
  for (const Blob& blob : classic_blobs) add_blob(blob);
  for (const Scatter& ore : classic_scatter) add_scatter(ore);
}

// Strata come before blobs and blobs before scattered ores. A later ore finds only what the
// earlier ones left of the node it replaces, so the order of the loops shapes the result.
void register_ores() {
  for (const Stratum& stratum : strata) add_stratum(stratum);
  for (const Blob& blob : blobs) add_blob(blob);
  for (const Scatter& ore : scatter) add_scatter(ore);
}

void load_mapgen() {
  // The aliases are registered whichever generator runs, even those that only the classic one asks
  // for.
  for (const Role& role : roles) register_alias(role.name, role.node);
  // The two branches exclude each other: a world gets either the classic ores and decorations or
  // the ones that rely on biomes.
  if (map_setting("mg_name") == "v6") {
    register_mgv6_ores();
    register_mgv6_decorations();
  } else {
    // Biomes come first because the strata and the blobs of dirt refer to them by name.
    register_biomes();
    register_ores();
    register_decorations();
  }
}

}  // namespace brenmoor::default_
