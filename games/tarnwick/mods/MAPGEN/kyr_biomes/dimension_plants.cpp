// dimension_plants.cpp: what grows, burns and lies about in the Nether, and the chorus plants of the End.
#include "kyr_biomes/templates.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_biomes {
namespace {

// Two of these lists hold vines next to the usual ground, so that vines can also start from vines
// which are there already.
constexpr Name
    netherrack[] = {"kyr_nether:netherrack"},
    hot_ground[] = {"kyr_nether:netherrack", "kyr_nether:magma"}, warped_nylium[] = {"kyr_crimson:warped_nylium"},
    crimson_nylium[] = {"kyr_crimson:crimson_nylium"},
    warped_or_vines[] = {"kyr_crimson:warped_nylium", "kyr_crimson:twisting_vines"},
    rock_or_vines[] = {"kyr_nether:netherrack", "kyr_crimson:weeping_vines"},
    soul_ground[] = {"kyr_blackstone:soul_soil", "kyr_nether:soul_sand"};

// Either a node, perhaps a column of it, or a schematic of the module that is named.
struct Growth {
  // An empty schematic is what marks a growth as a node. The module matters only together with a
  // schematic, and the node only without one.
  Name node, module, schematic;
  Names on;
  // The share of fitting places that get one. In a square of 16 by 16, 0.04 comes to about 10 of
  // 256 places.
  double fill;
  // Left out, the growth has no upper limit of its own.
  Maybe<int> below_top;  // where it ends, from the top of the Nether
  // A height of 0 keeps the defaults of Decoration, and max_height is then ignored as well.
  int height, max_height;
  bool hangs;  // from ceilings
  Name name;
};
constexpr Growth nether[] = {
    {.node = "kyr_fire:eternal_fire", .on = hot_ground, .fill = 0.04, .below_top = 1},
    {.node = "kyr_mushrooms:mushroom_brown", .on = netherrack, .fill = 0.013, .below_top = 1},
    {.node = "kyr_mushrooms:mushroom_red", .on = netherrack, .fill = 0.012, .below_top = 1},
};
// The trees end at different distances below the top, which leaves each schematic its own room
// under the roof.
constexpr Growth warped_forest[] = {
    {.node = "kyr_crimson:warped_fungus", .on = warped_nylium, .fill = 0.02, .below_top = 10},
    {
        .module = "kyr_crimson",
        .schematic = "warped_fungus_1",
        .on = warped_nylium,
        .fill = 0.007,
        .below_top = 15,
        .name = "kyr_biomes:warped_tree1",
    },
    {
        .module = "kyr_crimson",
        .schematic = "warped_fungus_2",
        .on = warped_nylium,
        .fill = 0.005,
        .below_top = 10,
        .name = "kyr_biomes:warped_tree2",
    },
    {
        .module = "kyr_crimson",
        .schematic = "warped_fungus_3",
        .on = warped_nylium,
        .fill = 0.003,
        .below_top = 14,
        .name = "kyr_biomes:warped_tree3",
    },
    {
        .node = "kyr_crimson:twisting_vines",
        .on = warped_or_vines,
        .fill = 0.032,
        .height = 2,
        .max_height = 8,
    },
    {
        .node = "kyr_crimson:warped_roots",
        .on = warped_nylium,
        .fill = 0.0812,
        .height = 1,
        .max_height = 5,
    },
    {.node = "kyr_crimson:nether_sprouts", .on = warped_nylium, .fill = 0.052},
};
// The weeping vines are the one growth in these tables that hangs. They need netherrack or other
// vines above them, while the rest stand on nylium.
constexpr Growth crimson_forest[] = {
    {.node = "kyr_crimson:crimson_fungus", .on = crimson_nylium, .fill = 0.02, .below_top = 10},
    {
        .module = "kyr_crimson",
        .schematic = "crimson_fungus_1",
        .on = crimson_nylium,
        .fill = 0.008,
        .below_top = 10,
        .name = "kyr_biomes:crimson_tree",
    },
    {
        .module = "kyr_crimson",
        .schematic = "crimson_fungus_2",
        .on = crimson_nylium,
        .fill = 0.006,
        .below_top = 15,
        .name = "kyr_biomes:crimson_tree2",
    },
    {
        .module = "kyr_crimson",
        .schematic = "crimson_fungus_3",
        .on = crimson_nylium,
        .fill = 0.004,
        .below_top = 20,
        .name = "kyr_biomes:crimson_tree3",
    },
    {
        .node = "kyr_crimson:weeping_vines",
        .on = rock_or_vines,
        .fill = 0.063,
        .below_top = 11,
        .height = 2,
        .max_height = 8,
        .hangs = true,
    },
    {
        .node = "kyr_crimson:crimson_roots",
        .on = crimson_nylium,
        .fill = 0.082,
        .height = 1,
        .max_height = 5,
    },
};
// The fossils are rare: 0.000212 of 256 places is about 0.054 for each square, or one in some 18
// squares.
constexpr Growth souls_valley[] = {
    {.node = "kyr_blackstone:soul_fire", .on = soul_ground, .fill = 0.062, .height = 1, .max_height = 5},
    {
        .module = "kyr_blackstone",
        .schematic = "kyr_blackstone_nether_fossil_1",
        .on = soul_ground,
        .fill = 0.000212,
    },
    {
        .module = "kyr_blackstone",
        .schematic = "kyr_blackstone_nether_fossil_2",
        .on = soul_ground,
        .fill = 0.0002233,
    },
    {
        .module = "kyr_blackstone",
        .schematic = "kyr_blackstone_nether_fossil_3",
        .on = soul_ground,
        .fill = 0.000225,
    },
    {
        .module = "kyr_blackstone",
        .schematic = "kyr_blackstone_nether_fossil_4",
        .on = soul_ground,
        .fill = 0.00022323,
    },
};

// Turns each row into one decoration of the given biome. The name must match a registered biome
// exactly, and a row needs either a node or a module with a schematic.
void register_growths(Name biome, std::span<const Growth> growths) {
  const kyr_vars::Vars& v = kyr_vars::vars();
  for (const Growth& g : growths) {
    // Growths start one node above the sea of lava. Floors and ceilings exclude each other here,
    // so a row that hangs never stands as well.
    Decoration plant{
        .name = g.name,
        .on = g.on,
        .square = 16,
        .fill = g.fill,
        .biomes = {biome},
        .min_y = v.mg_lava_nether_max + 1,
        .floors = !g.hangs,
        .ceilings = g.hangs,
    };
    if (g.below_top) plant.max_y = v.mg_nether_max - *g.below_top;
    if (g.schematic.empty()) {
      plant.nodes = {g.node};
      if (g.height) {
        plant.height = g.height;
        plant.max_height = g.max_height;
      }
    } else {
      // The schematic is turned at random and centred on its place along both axes; otherwise it
      // would extend to one side from its corner.
      plant.file = schematic_file(g.module, g.schematic);
      plant.turn = Turn::random;
      plant.centre_x = plant.centre_z = true;
    }
    register_decoration(plant);
  }
}

// Pillars of basalt, magma, and lava in the hollows.
void register_basalt_delta() {
  const kyr_vars::Vars& v = kyr_vars::vars();
  constexpr Name basalt = "kyr_blackstone:basalt", blackstone = "kyr_blackstone:blackstone";
  // The pillars, the magma and the lava all start as copies of this, so a change here reaches all
  // of them. Both floors and ceilings are used unless a copy says otherwise.
  const Decoration everywhere{
      .on = {basalt, "kyr_nether:netherrack", blackstone},
      .square = 80,
      .biomes = {"BasaltDelta"},
      .min_y = v.mg_lava_nether_max + 1,
      .floors = true,
      .ceilings = true,
  };
  // A fill of 0 means that noise decides the density. Otherwise the fill does, and scale, seed and
  // persistence are not read.
  struct Pillars {
    double scale;
    int seed;
    double persistence, fill;
    int max_height, below_top;
  };
  // Tall pillars of up to 55 nodes, lower ones of up to 15, and stumps of up to 3 that cover much
  // of the ground by a plain fill of 0.4.
  for (const Pillars& p : {Pillars{0.002, 2325, 2, 0, 55, 50}, {0.004, 235, 2.5, 0, 15, 15}, {0, 0, 0, 0.4, 3, 15}}) {
    Decoration pillar = everywhere;
    pillar.nodes = {basalt};
    pillar.max_height = p.max_height;
    pillar.max_y = v.mg_nether_deco_max - p.below_top;
    pillar.fill = p.fill;
    // The absolute values add up to zero or more, and the negative offset cuts off the low part.
    // With a scale of 0.002 the sum must exceed 0.0085 / 0.002 = 4.25 before a pillar stands. A
    // persistence above 1 makes the finer octaves the stronger ones: five of them at 2 weigh 1, 2,
    // 4, 8 and 16, so pillars gather in tight groups.
    if (!p.fill)
      pillar.noise = NoiseParams{
          .offset = -0.0085,
          .scale = p.scale,
          .spread = {25, 120, 25},
          .seed = p.seed,
          .octaves = 5,
          .persistence = p.persistence,
          .lacunarity = 3.5,
          .absvalue = true,
      };
    register_decoration(pillar);
  }
  Decoration magma = everywhere;
  magma.nodes = {"kyr_nether:magma"};
  magma.fill = 0.082323;
  // One node down is the surface itself. That node is solid, so force has to go with the offset.
  magma.offset = -1;
  magma.force = true;  // in place of the surface
  register_decoration(magma);
  // The copy brings the offset and the force along, so lava also replaces the surface instead of
  // lying on it.
  Decoration lava = magma;
  lava.nodes = {"kyr_nether:nether_lava_source"};
  // This asks for more lava than there are places. The choice is left to the neighbours: only
  // where at least 14 of them are basalt or blackstone does lava appear, which means that it is
  // enclosed.
  lava.fill = 4;
  lava.max_y = v.mg_nether_max - 5;
  lava.ceilings = false;
  lava.next_to = {basalt, blackstone};
  lava.next_to_count = 14;
  register_decoration(lava);
}

// Each stem gets a flower, from which the whole plant grows when the chunk is finished.
void register_chorus() {
  const kyr_vars::Vars& v = kyr_vars::vars();
  // The density is -0.012 + 0.024 * n, so stems stand only where the noise n is above 0.5, in
  // groves. At n = 1 it is 0.012.
  Decoration stem{
      .name = "kyr_biomes:chorus",
      .on = {"kyr_end:end_stone"},
      .square = 16,
      .noise = NoiseParams{.offset = -0.012, .scale = 0.024, .spread = {100, 100, 100}, .seed = 257},
      .biomes = {"End", "EndMidlands", "EndHighlands", "EndBarrens", "EndSmallIslands"},
      .min_y = v.mg_end_min,
      .max_y = v.mg_end_max,
      .nodes = {"kyr_end:chorus_plant"},
      .max_height = 8,
      .floors = true,
  };
  register_decoration(stem);
  // The flower looks for stems to stand on, so it has to be registered after them. The copy keeps
  // the same biomes and heights.
  Decoration flower = stem;
  // register_finishing looks the flowers up by this name to learn where they were placed. Under
  // another name they would not grow.
  flower.name = "kyr_biomes:chorus_plant";
  flower.on = {"kyr_end:chorus_plant"};
  flower.nodes = {"kyr_end:chorus_flower"};
  // The noise must go, or the flowers would follow it instead of the fill. A fill of 10 then
  // covers every stem.
  flower.noise = {};
  flower.fill = 10;
  flower.max_height = 0;
  register_decoration(flower);
}

}  // namespace

// The names of biomes here have to agree with those in the tables of dimensions.cpp.
void register_dimension_decorations() {
  register_growths("Nether", nether);
  register_growths("WarpedForest", warped_forest);
  register_growths("CrimsonForest", crimson_forest);
  register_growths("SoulsandValley", souls_valley);
  register_basalt_delta();
  register_chorus();
}

}  // namespace tarnwick::kyr_biomes
