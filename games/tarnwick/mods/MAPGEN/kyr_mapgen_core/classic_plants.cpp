// classic_plants.cpp: what grows in worlds of the generator "v6". They have no biomes, so plants keep to the ground,
// the height and their neighbours.
#include "engine/mapgen/biomes.h"
#include "kyr_mapgen_core/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

// Grass blocks without snow. No plant here asks for the snowy ones; they get the snow cover at the
// end of register_mgv6_decorations.
constexpr Name meadow = "group:grass_block_no_snow";

// Two nodes, one upon the other, over the surface node.
const Schematic* pair(Name lower, Name upper, Name in = "air") {
  // A column of three cells: in is the bottom one, lower and upper stand on it. The schematic
  // built here ends with the statement, so only the pointer from keep may be passed on.
  return keep(Schematic{.size = {1, 3, 1}, .cells = {{in, 0, 0}, {lower}, {upper}}});
}
// The upper half must be registered under the same name with _top: kyr_flowers:peony needs
// kyr_flowers:peony_top.
const Schematic* double_plant(Name name) { return pair(name, cat(name, "_top")); }

// Each kind has its own seed, so their patches don't coincide. The offset shifts the noise, and
// that of the sunflower is the highest of the four.
struct LargeFlower {
  Name name;
  int seed;
  double offset;
};
constexpr LargeFlower large_flowers[] = {
    {"kyr_flowers:rose_bush", 9350, -0.008},
    {"kyr_flowers:peony", 10450, -0.008},
    {"kyr_flowers:lilac", 10600, -0.007},
    {"kyr_flowers:sunflower", 2940, -0.005},
};
void register_large_flower(Name name, int seed, double offset) {
  register_decoration({
      .on = {meadow},
      .square = 16,
      .noise = even_noise(offset, 0.01, 300, seed, 5, 0.62),
      .min_y = 1,
      .max_y = vars().mg_overworld_max,
      .schematic = double_plant(name),
  });
}

// C++ evaluates the default for y_max anew at each call that leaves it out, so the height is read
// when the flower is registered and not when the program starts.
void register_mgv6_flower(Name name, int seed, double offset = 0, int y_max = vars().mg_overworld_max) {
  register_decoration({
      .on = {meadow},
      .square = 16,
      .noise = even_noise(offset, 0.006, 100, seed),
      .min_y = 1,
      .max_y = y_max,
      .nodes = {name},
  });
}

// They take the place of the sea floor, and only where there is water.
void register_sea_plants(Name floor, Name seagrass, Name kelp) {
  // The rows overlap in depth and add up: at y -3 only the first applies, at y -20 all four. Both
  // rows of seagrass use the seed 421 and the same spread, so they follow one pattern. The deeper
  // row of kelp has the higher range of bytes.
  struct SeaPlant {
    Name name;
    int square;
    NoiseParams noise;
    int max_y, byte, max_byte;
  };
  for (const SeaPlant& plant : {SeaPlant{seagrass, 8, even_noise(0.04, 0.3, 100, 421), 0, 0, 0},
           SeaPlant{seagrass, 8, even_noise(0.08, 0.03, 100, 421), -5, 0, 0},
           SeaPlant{kelp, 16, even_noise(0.01, 0.01, 300, 505, 5, 0.62), -6, 16, 96},
           SeaPlant{kelp, 16, even_noise(0.01, 0.01, 100, 506, 5, 0.62), -15, 32, 160}})
    register_decoration({
        .on = {floor},
        .square = plant.square,
        .noise = plant.noise,
        .min_y = vars().mg_overworld_min,
        .max_y = plant.max_y,
        .nodes = {plant.name},
        .byte = plant.byte,
        .max_byte = plant.max_byte,
        .offset = -1,
        .force = true,
        .next_to = {"group:water"},
    });
}

void register_cactus_and_reeds() {
  const int top = vars().mg_overworld_max;
  // Cactuses start at y 4, which leaves out the sand of low shores.
  register_decoration({
      .on = {"group:sand"},
      .square = 16,
      .noise = even_noise(-0.012, 0.024, 100, 257),
      .min_y = 4,
      .max_y = top,
      .nodes = {"kyr_core:cactus"},
      .max_height = 3,
  });
  // Sand, dirt and grass are found nearly everywhere; it is next_to that ties reeds to the edge of
  // water or frosted ice.
  register_decoration({
      .on = {"kyr_core:dirt", "kyr_core:coarse_dirt", meadow, "group:sand", "kyr_core:podzol", "kyr_core:reeds"},
      .square = 16,
      .noise = even_noise(-0.3, 0.7, 100, 465, 3, 0.7),
      .min_y = 1,
      .max_y = top,
      .nodes = {"kyr_core:reeds"},
      .max_height = 3,
      .next_to = {"kyr_core:water_source", "group:frosted_ice"},
  });
}

void register_tall_plants() {
  const int top = vars().mg_overworld_max;
  // Seed and spread are those of the short grass in register_thick_grass, so tall and short grass
  // tend to share their patches.
  register_decoration({
      .on = {meadow},
      .square = 8,
      .noise = even_noise(-0.0025, 0.03, 100, 420, 3, 0),
      .min_y = 1,
      .max_y = top,
      .schematic = double_plant("kyr_flowers:double_grass"),
  });
  // No biome tells where a jungle is, so a jungle trunk or a small fern nearby has to show it.
  // Melons are placed by the same sign.
  register_decoration({
      .on = {meadow},
      .square = 16,
      .noise = even_noise(0, 0.01, 250, 333, 2, 0.66),
      .min_y = 1,
      .max_y = top,
      .schematic = double_plant("kyr_flowers:double_fern"),
      .next_to = {"kyr_core:jungletree", "kyr_flowers:fern"},
  });
  for (const LargeFlower& flower : large_flowers) register_large_flower(flower.name, flower.seed, flower.offset);
}

void register_lilies_and_fruit() {
  const int top = vars().mg_overworld_max;
  // Both limits are 0, so only one height is considered. Water takes the place of air in the
  // bottom cell and fills the middle one, and the lily is the cell on top of it.
  register_decoration({
      .on = {"kyr_core:dirt"},
      .square = 16,
      .noise = even_noise(-0.12, 0.3, 200, 503, 6, 0.7),
      .min_y = 0,
      .max_y = 0,
      .schematic = pair("kyr_core:water_source", "kyr_flowers:waterlily", "kyr_core:water_source"),
      .turn = Turn::random,
  });
  register_decoration({
      .on = {meadow},
      .square = 16,
      .noise = even_noise(-0.008, 0.00666, 250, 666, 6, 0.666),
      .min_y = 1,
      .max_y = top,
      .nodes = {"kyr_farming:pumpkin"},
      .max_byte = 3,
  });
  // Unlike the other plants of the meadow, which go up to the top of the overworld or to a layer,
  // melons end at y 40.
  register_decoration({
      .on = {meadow},
      .square = 16,
      .noise = even_noise(0.002, 0.006, 250, 333),
      .min_y = 1,
      .max_y = 40,
      .nodes = {"kyr_farming:melon"},
      .next_to = {"kyr_core:jungletree", "kyr_flowers:fern"},
  });
}

void register_thick_grass() {
  const int top = vars().mg_overworld_max;
  // Both entries for this grass have the same seed and spread, so they thicken the same patches
  // instead of making new ones. They differ in the offset and in how far the noise swings.
  register_decoration({
      .on = {meadow},
      .square = 8,
      .noise = even_noise(0.01, 0.3, 100, 420),
      .min_y = 1,
      .max_y = top,
      .nodes = {"kyr_flowers:tallgrass"},
  });
  register_decoration({
      .on = {meadow},
      .square = 8,
      .noise = even_noise(0.04, 0.03, 100, 420),
      .min_y = 1,
      .max_y = top,
      .nodes = {"kyr_flowers:tallgrass"},
  });
}

void register_sea_life() {
  // The plant replaces the floor node itself, so each kind of floor needs nodes of its own that
  // stand for floor and plant together.
  register_sea_plants("kyr_core:dirt", "kyr_ocean:seagrass_dirt", "kyr_ocean:kelp_dirt");
  register_sea_plants("kyr_core:sand", "kyr_ocean:seagrass_sand", "kyr_ocean:kelp_sand");
  // Without an offset of -1 a sponge stands on the floor and not in its place. The cell there
  // holds water, which is why force is needed.
  register_decoration({
      .on = {"kyr_core:dirt", "kyr_core:sand"},
      .square = 16,
      .noise = even_noise(0.00295, 0.006, 250, 999, 3, 0.666),
      .min_y = vars().mg_lava_overworld_max + 5,
      .max_y = -20,
      .nodes = {"kyr_sponges:sponge_wet"},
      .force = true,
      .next_to = {"group:water"},
  });
}

void register_undergrowth() {
  const int top = vars().mg_overworld_max;
  // A fixed share instead of noise: 0.004 is about 4 in 1000 columns, so there is some grass
  // between the patches of register_thick_grass, too.
  register_decoration({
      .on = {meadow},
      .square = 8,
      .fill = 0.004,
      .min_y = 1,
      .max_y = top,
      .nodes = {"kyr_flowers:tallgrass"},
  });

  // The two kinds differ in nothing but name and seed, which gives them separate patches near the
  // same trees.
  struct Mushroom {
    Name name;
    int seed;
  };
  // Stone and bare dirt are allowed as ground, but a trunk of one of four trees must be near, so
  // open rock stays empty.
  for (const Mushroom& m :
      {Mushroom{"kyr_mushrooms:mushroom_red", 7133}, Mushroom{"kyr_mushrooms:mushroom_brown", 8244}})
    register_decoration({
        .on = {meadow, "kyr_core:dirt", "kyr_core:podzol", "kyr_core:mycelium", "kyr_core:stone", "kyr_core:andesite",
            "kyr_core:diorite", "kyr_core:granite"},
        .square = 16,
        .noise = even_noise(0.04, 0.04, 100, m.seed),
        .min_y = 1,
        .max_y = top,
        .nodes = {m.name},
        .next_to = {"kyr_core:tree", "kyr_core:sprucetree", "kyr_core:darktree", "kyr_core:birchtree"},
    });
  register_decoration({
      .on = {"group:sand", "kyr_core:podzol", "kyr_core:dirt", "kyr_core:coarse_dirt", "group:hardened_clay"},
      .square = 16,
      .noise = even_noise(0, 0.035, 100, 1972),
      .min_y = 4,
      .max_y = top,
      .nodes = {"kyr_core:deadbush"},
  });
}

void register_small_flowers() {
  // The seeds differ from flower to flower; with the same one, two kinds would compete for the
  // same patches.
  register_mgv6_flower("kyr_flowers:tulip_red", 436);
  register_mgv6_flower("kyr_flowers:tulip_orange", 536);
  register_mgv6_flower("kyr_flowers:tulip_pink", 636);
  register_mgv6_flower("kyr_flowers:tulip_white", 736);
  register_mgv6_flower("kyr_flowers:azure_bluet", 800);
  register_mgv6_flower("kyr_flowers:dandelion", 8);
  // The negative offset lowers the noise everywhere, so alliums are rarer than the flowers that
  // keep the default of 0.
  register_mgv6_flower("kyr_flowers:allium", 0, -0.001);
  // Blue orchids keep to low land, up to layer 67. The result of layer_to_y is used without a
  // check, so the layer must be one that it knows.
  register_mgv6_flower("kyr_flowers:blue_orchid", 64500, 0, static_cast<int>(*kyr_worlds::layer_to_y(67)));
  register_mgv6_flower("kyr_flowers:oxeye_daisy", 3490);
  register_mgv6_flower("kyr_flowers:poppy", 9439);
}

}  // namespace

// load_classic calls this for the generator "v6" alone. The heights come from vars(), which must
// be set by then.
void register_mgv6_decorations() {
  register_cactus_and_reeds();
  register_tall_plants();
  register_lilies_and_fruit();
  register_thick_grass();
  register_sea_life();
  register_undergrowth();
  register_small_flowers();
  // A fill this high is no share but full cover: snow lies on all snowy grass blocks from y 1 up.
  register_decoration({
      .on = {"group:grass_block_snow"},
      .square = 16,
      .fill = 11,
      .min_y = 1,
      .max_y = vars().mg_overworld_max,
      .nodes = {"kyr_core:snow"},
  });
}

}  // namespace tarnwick::kyr_mapgen_core
