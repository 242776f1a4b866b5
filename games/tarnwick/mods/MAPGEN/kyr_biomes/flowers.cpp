// flowers.cpp: the small plants of the overworld, from lily pads to sunflowers. A later one only finds the places that
// the former ones left free.
#include "kyr_biomes/templates.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_biomes {
namespace {

constexpr Name grass = "group:grass_block_no_snow", clay = "group:hardened_clay", sand = "group:sand",
               dirt = "kyr_core:dirt", dirt_with_grass = "kyr_core:dirt_with_grass",
               coarse_dirt = "kyr_core:coarse_dirt", podzol = "kyr_core:podzol", mycelium = "kyr_core:mycelium";

// Plants stand above the sea unless they say otherwise.
void add(Decoration plant) {
  plant.min_y = plant.min_y.value_or(1);
  plant.max_y = plant.max_y.value_or(kyr_vars::vars().mg_overworld_max);
  register_decoration(plant);
}

// Nodes one upon the other, from the level of the ground on.
constexpr Schematic::Cell as_it_is{.name = "air", .chance = 0};
// The first cell falls on the ground node itself, not above it. The height is read before the
// cells are moved away, since the vector may be empty afterwards.
const Schematic* column(std::vector<Schematic::Cell> cells) {
  const int height = static_cast<int>(cells.size());
  return keep(Schematic{.size = {1, height, 1}, .cells = std::move(cells)});
}
// The ground stays as it is, the lower half stands on it and the upper half, with _top in its
// name, comes above. Both carry the same byte, so that their colours agree.
const Schematic* double_plant(const std::string& name, int color = 0) {
  const auto byte = static_cast<std::uint8_t>(color);
  return column({as_it_is, {.name = cat("kyr_flowers:", name), .byte = byte},
      {.name = cat("kyr_flowers:", name, "_top"), .byte = byte}});
}

// Double plants, in each biome with the colour of its grass

void register_doubletall_grass(double offset, double scale, Names biomes) {
  // The colour is fixed within the schematic, so a single decoration for all the biomes would give
  // them the same one. Each therefore gets its own.
  for (Name biome : biomes)
    add({
        .on = {grass},
        .square = 16,
        .noise = even_noise(offset, scale, 200, 420, 3, 0.6),
        .biomes = {biome},
        .schematic = double_plant("double_grass", grass_colour(biome)),
    });
}

// Unlike the tall grass, ferns also take podzol.
void register_double_fern(double offset, double scale, Names biomes) {
  for (Name biome : biomes)
    add({
        .on = {grass, podzol},
        .square = 16,
        .noise = even_noise(offset, scale, 250, 333, 2, 0.66),
        .biomes = {biome},
        .schematic = double_plant("double_fern", grass_colour(biome)),
    });
}

// Registers the flower for its own biome and, if there is a second offset, once more for the
// flower forest. The seed and the scale stay the same and only the density shifts. For the rose
// bush, -0.008 + 0.01 * n is above zero only where n exceeds 0.8, but with 0.003 this holds from n
// = -0.3 on.
void register_large_flower(const char* name, Name biome, int seed, double offset, Maybe<double> flower_forest_offset) {
  Decoration flower{
      .on = {grass, dirt},
      .square = 16,
      .noise = even_noise(offset, 0.01, 300, seed, 5, 0.62),
      .biomes = {biome},
      .schematic = double_plant(name),
  };
  add(flower);
  if (!flower_forest_offset) return;
  flower.noise = even_noise(*flower_forest_offset, 0.01, 300, seed, 5, 0.62);
  flower.biomes = {"FlowerForest"};
  add(flower);
}

void register_double_plants() {
  constexpr Name
      woods[] = {"Taiga", "Forest", "FlowerForest", "BirchForest", "BirchForestM", "RoofedForest"},
      plains[] = {"Plains", "SunflowerPlains"}, savannas[] = {"Savanna", "SavannaM"},
      fern_lands[] = {"Jungle", "JungleM", "JungleEdge", "JungleEdgeM", "Taiga", "ColdTaiga", "MegaTaiga",
          "MegaSpruceTaiga", "BambooJungle", "BambooJungleM", "BambooJungleEdge", "BambooJungleEdgeM"},
      dense_jungles[] = {"JungleM", "BambooJungleM", "BambooJungle"};
  // In the woods the density -0.01 + 0.03 * n needs n above a third, so grass stands in patches.
  // On the plains about 0.07 is enough.
  register_doubletall_grass(-0.01, 0.03, woods);
  register_doubletall_grass(-0.002, 0.03, plains);
  // The negative scale turns the pattern round: here grass stands where the same noise is low,
  // below about -0.017.
  register_doubletall_grass(-0.0005, -0.03, savannas);
  register_double_fern(0.01, 0.03, fern_lands);
  // These three are among the fern lands as well, so they get both passes. Around 0.15 the second
  // is by far the denser one.
  register_double_fern(0.15, 0.1, dense_jungles);
  register_large_flower("rose_bush", "Forest", 9350, -0.008, 0.003);
  register_large_flower("peony", "Forest", 10450, -0.008, 0.003);
  register_large_flower("lilac", "Forest", 10600, -0.007, 0.003);
  register_large_flower("sunflower", "SunflowerPlains", 2940, 0.01, {});
}

void register_jungle_plants() {
  // The file is the name of a schematic within kyr_core. Since min_y is always set here, the
  // default of add is not used.
  struct Bush {
    Name file;
    double offset, scale;
    int min_y;
    List<Name> biomes;
  };
  constexpr Name oak = "kyr_core_jungle_bush_oak_leaves";
  // The jungle has two kinds of bush with equal offsets, of which the second varies less from
  // place to place. All rows use one seed, so bushes grow thicker and thinner by the same pattern
  // in each biome.
  for (const Bush& bush :
      {Bush{oak, 0.0196, 0.015, 3, {"Jungle"}}, Bush{"kyr_core_jungle_bush_oak_leaves_2", 0.0196, 0.005, 3, {"Jungle"}},
          Bush{oak, 0.05, 0.025, 1, {"JungleM", "BambooJungleM"}},
          Bush{oak, 0.0085, 0.025, 3, {"JungleEdge", "JungleEdgeM", "BambooJungleEdgeM"}}})
    add({
        .on = {grass, dirt},
        .square = 80,
        .noise = even_noise(bush.offset, bush.scale, 250, 2930, 4, 0.6),
        .biomes = bush.biomes,
        .min_y = bush.min_y,
        .file = schematic_file("kyr_core", bush.file),
        .centre_x = true,
        .centre_z = true,
    });

  // Stray bamboo: 0.0043 of the 6400 places in a square of 80 is about 27 stems.
  add({
      .on = {grass, dirt},
      .square = 80,
      .fill = 0.0043,
      .biomes = {"Jungle", "JungleM", "JungleEdge", "JungleEdgeM"},
      .nodes = {"kyr_bamboo:bamboo"},
      .height = 9,
      .max_height = 11,
  });
  // The forest of bamboo: 0.095 of 6400 places is about 608 stems, some 22 times as many as in the
  // common jungles. It also grows on podzol.
  add({
      .on = {grass, dirt, podzol},
      .square = 80,
      .fill = 0.095,
      .biomes = {"BambooJungle", "BambooJungleM", "BambooJungleEdge", "BambooJungleEdgeM"},
      .nodes = {"kyr_bamboo:bamboo"},
      .height = 9,
      .max_height = 10,
  });
  constexpr Name under_bamboo[] = {"BambooJungle", "BambooJungleM", "BambooJungleEdge"};
  // The absolute value with an offset of 0 never goes below zero, so grass grows nearly everywhere
  // and thins out only along the lines where the noise crosses zero. With one octave, persistence
  // and lacunarity have no further effect.
  NoiseParams patches = even_noise(0, 0.012, 100, 354, 1, 0.5);
  patches.lacunarity = 1;
  patches.absvalue = true;
  add({
      .on = {grass},
      .square = 16,
      .noise = patches,
      .biomes = Names(under_bamboo),
      .nodes = {"kyr_flowers:tallgrass"},
  });
  // A scale ten times that of the savannas makes this grass much denser where it grows, again
  // where the noise is low.
  register_doubletall_grass(-0.0005, -0.3, under_bamboo);
  register_grass_decoration("tallgrass", -0.03, 1, under_bamboo);
}

// On the water over a floor that lies one or two nodes deep.
void register_lily_pads() {
  // The cells start at the floor: the ground stays, water comes above it and the lily on top.
  std::vector<Schematic::Cell> cells{as_it_is, {.name = "kyr_core:water_source"}, {.name = "kyr_flowers:waterlily"}};
  // Both rounds put the lily at height 2. With the floor at 0 the cells lie at 0, 1 and 2; with
  // the floor at -1 one more cell is left as it is, and they lie at -1, 0, 1 and 2. Equal limits
  // make sure that each column is used for its own depth only.
  for (int floor : {0, -1}) {
    add({
        .on = {dirt},
        .square = 16,
        .noise = even_noise(0, 0.3, 100, 503, 6, 0.7),
        .biomes = {"Swampland_shore"},
        .min_y = floor,
        .max_y = floor,
        .schematic = column(cells),
        .turn = Turn::random,
    });
    // This may change the vector because column has received a copy. The new cell goes to the
    // front, which lifts the rest by one.
    cells.insert(cells.begin(), as_it_is);
  }
}

void register_melons_and_pumpkins() {
  struct Melons {
    double offset, spread;
    int square;
    List<Name> biomes;
  };
  // The offset decides how rare melons are. With a scale of 0.006, the first row needs a noise
  // above 1.67, close to the 1.96 that three octaves at 0.6 can reach, the second anything above
  // 0, and the third above 0.83. JungleEdgeM is in the last two rows and gets melons from both.
  for (const Melons& melons :
      {Melons{-0.01, 250, 16, {"Jungle", "BambooJungle"}}, Melons{0, 250, 16, {"JungleM", "BambooJungleM"}},
          Melons{-0.005, 250, 16, {"JungleEdge", "JungleEdgeM", "BambooJungleEdge", "BambooJungleEdgeM"}},
          Melons{0.013, 125, 80, {"JungleEdgeM"}}})
    add({
        .on = {grass},
        .square = melons.square,
        .noise = even_noise(melons.offset, 0.006, melons.spread, 333, 3, 0.6),
        .biomes = melons.biomes,
        .nodes = {"kyr_farming:melon"},
    });
  // A pumpkin needs a noise above 0.016 / 0.01332, or about 1.2, so they come in few and small
  // patches. The byte may be anything from 0 to 3.
  add({
      .on = {grass},
      .square = 16,
      .noise = even_noise(-0.016, 0.01332, 125, 666, 6, 0.666),
      .biomes = {"ExtremeHills", "ExtremeHillsM", "ExtremeHills+", "Taiga", "MegaTaiga", "MegaSpruceTaiga", "Plains",
          "SunflowerPlains", "Swampland", "MangroveSwamp"},
      .nodes = {"kyr_farming:pumpkin"},
      .max_byte = 3,
  });
}

// A biome can be in several lists, and then it gets the rows of each. Plains, for example, is in
// the lists for forests and for plains.
constexpr Name
    grass_forest[] = {"Plains", "Taiga", "Forest", "FlowerForest", "BirchForest", "BirchForestM", "RoofedForest",
        "Swampland"},
    grass_mpf[] = {"MesaPlateauF_grasstop"},
    grass_plains[] = {"Plains", "SunflowerPlains", "JungleEdge", "JungleEdgeM", "MangroveSwamp"},
    grass_savanna[] = {"Savanna", "SavannaM"},
    grass_sparse[] = {"ExtremeHills", "ExtremeHills+", "ExtremeHills+_snowtop", "ExtremeHillsM", "Jungle"},
    grass_mpfm[] = {"MesaPlateauFM_grasstop"},
    fern_minimal[] = {"Jungle", "JungleM", "JungleEdge", "JungleEdgeM", "Taiga", "MegaTaiga", "MegaSpruceTaiga",
        "ColdTaiga", "MangroveSwamp"},
    fern_low[] = {"Jungle", "JungleM", "JungleEdge", "JungleEdgeM", "Taiga", "MegaTaiga", "MegaSpruceTaiga"},
    fern_Jungle[] = {"Jungle", "JungleM", "JungleEdge", "JungleEdgeM"}, fern_dense[] = {"JungleM"};
// The density is offset + scale * n. A negative scale makes the plants denser where the noise is
// low.
struct GrassRow {
  Name type;
  double offset, scale;
  Names biomes;
};
// Each row is a decoration of its own, and those of one biome add up. In the first five rows
// offset and scale sum to 0.06, so all agree where n = 1. Where n = 0 they range from -0.03, which
// is nothing, to 0.03. Together they give some grass nearly everywhere and much of it in the
// patches.
constexpr GrassRow grasses[] = {
    {"tallgrass", -0.03, 0.09, grass_forest},
    {"tallgrass", -0.015, 0.075, grass_forest},
    {"tallgrass", 0, 0.06, grass_forest},
    {"tallgrass", 0.015, 0.045, grass_forest},
    {"tallgrass", 0.03, 0.03, grass_forest},
    {"tallgrass", -0.03, 0.09, grass_mpf},
    {"tallgrass", -0.015, 0.075, grass_mpf},
    {"tallgrass", 0, 0.06, grass_mpf},
    {"tallgrass", 0.01, 0.045, grass_mpf},
    {"tallgrass", 0.01, 0.05, grass_forest},
    {"tallgrass", 0.03, 0.03, grass_plains},
    {"tallgrass", 0.05, 0.01, grass_plains},
    {"tallgrass", 0.07, -0.01, grass_plains},
    {"tallgrass", 0.09, -0.03, grass_plains},
    {"tallgrass", 0.18, -0.03, grass_savanna},
    {"tallgrass", 0.05, -0.03, grass_sparse},
    {"tallgrass", 0.05, 0.05, grass_mpfm},
    {"fern", -0.03, 0.09, fern_minimal},
    {"fern", -0.015, 0.075, fern_minimal},
    {"fern", 0, 0.06, fern_minimal},
    {"fern", 0.015, 0.045, fern_low},
    {"fern", 0.03, 0.03, fern_low},
    {"fern", 0.01, 0.05, fern_Jungle},
    {"fern", 0.03, 0.03, fern_Jungle},
    {"fern", 0.05, 0.01, fern_Jungle},
    {"fern", 0.07, -0.01, fern_Jungle},
    {"fern", 0.09, -0.03, fern_Jungle},
    {"fern", 0.12, -0.03, fern_dense},
};

// Builds names from those of the lands: Plains becomes Plains_deep_ocean. The result is right only
// if biomes are registered under names of this form.
std::vector<Name> deep_seas(Names lands) {
  std::vector<Name> seas;
  for (Name land : lands) seas.push_back(cat(land, "_deep_ocean"));
  return seas;
}
// Deep seas come first, then the ordinary ones: Plains and Taiga give Plains_deep_ocean,
// Taiga_deep_ocean, Plains_ocean and Taiga_ocean. Inside, the vector hides the function of the
// same name.
std::vector<Name> seas(Names lands) {
  std::vector<Name> seas = deep_seas(lands);
  for (Name land : lands) seas.push_back(cat(land, "_ocean"));
  return seas;
}

void register_sea_plants() {
  // The three lists differ in the lands left out. ColdTaiga and Desert, for instance, have
  // seagrass but no kelp, and sponges are missing from the sea of every taiga.
  constexpr Name seagrass_lands[] = {"ColdTaiga", "ExtremeHills", "ExtremeHillsM", "ExtremeHills+", "Taiga",
      "MegaTaiga", "MegaSpruceTaiga", "StoneBeach", "Plains", "SunflowerPlains", "Forest", "FlowerForest",
      "BirchForest", "BirchForestM", "RoofedForest", "Swampland", "Jungle", "JungleM", "JungleEdge", "JungleEdgeM",
      "MushroomIsland", "Desert", "Savanna", "SavannaM", "Mesa", "MesaBryce", "MesaPlateauF", "MesaPlateauFM"};
  constexpr Name kelp_lands[] = {"ExtremeHillsM", "ExtremeHills+", "MegaTaiga", "MegaSpruceTaiga", "Plains",
      "SunflowerPlains", "Forest", "FlowerForest", "BirchForest", "BirchForestM", "RoofedForest", "Swampland", "Jungle",
      "JungleM", "JungleEdge", "JungleEdgeM", "MushroomIsland"};
  constexpr Name sponge_lands[] = {"Plains", "SunflowerPlains", "Forest", "FlowerForest", "BirchForest", "BirchForestM",
      "RoofedForest", "Jungle", "JungleM", "JungleEdge", "JungleEdgeM", "MushroomIsland", "Desert", "Savanna",
      "SavannaM", "Mesa", "MesaBryce", "MesaPlateauF", "MesaPlateauFM"};
  std::vector<Name> shallows = seas(seagrass_lands);
  // Shores don't follow the pattern of land and suffix that seas relies on, so they are named in
  // full.
  for (Name shore : {"Mesa_sandlevel", "MesaBryce_sandlevel", "MesaPlateauF_sandlevel", "MesaPlateauFM_sandlevel",
           "Swampland_shore", "Jungle_shore", "JungleM_shore", "Savanna_beach", "FlowerForest_beach",
           "ColdTaiga_beach_water", "ExtremeHills_beach"})
    shallows.push_back(shore);
  register_seagrass_decoration("seagrass", 0, 0.5, shallows);
  // Kelp needs a noise above 0.5 and so forms forests, whereas seagrass, with an offset of 0,
  // begins at half that range already.
  register_seagrass_decoration("kelp", -0.5, 1, seas(kelp_lands));
  // Sponges stand on the floor of deep seas only, at -20 or lower. Their place is full of water
  // rather than air, so they need force to appear there. At least one neighbour has to be water.
  add({
      .on = {dirt, "kyr_core:sand", "kyr_core:gravel"},
      .square = 16,
      .noise = even_noise(0.00495, 0.006, 250, 999, 3, 0.666),
      .biomes = deep_seas(sponge_lands),
      .min_y = kyr_vars::vars().mg_lava_overworld_max + 5,
      .max_y = -20,
      .nodes = {"kyr_sponges:sponge_wet"},
      .force = true,
      .next_to = {"group:water"},
      .next_to_count = 1,
  });
}

// Snow covers the ground there already. The grass takes its place, and the ground under it is green.
void register_snowy_grass() {
  struct Row {
    double offset;
    Name biome;
  };
  // The tops of the hills have the higher offset and so more grass than the ice plains, where the
  // noise must be above about 0.89. The offset of -1 lowers the column by one node from the snow:
  // its first cell replaces the ground under the snow, its second the snow itself. Both places are
  // occupied, hence the force. Snow at 2 or higher keeps the new ground at 1 or above.
  for (const Row& row : {Row{-0.08, "IcePlains"}, Row{0, "ExtremeHills+_snowtop"}})
    add({
        .on = {"kyr_core:snow"},
        .square = 16,
        .noise = even_noise(row.offset, 0.09, 15, 420, 3, 0.6),
        .biomes = {row.biome},
        .min_y = 2,
        .schematic = column({{.name = dirt_with_grass},
            {.name = "kyr_flowers:tallgrass", .byte = static_cast<std::uint8_t>(grass_colour(row.biome))}}),
        .offset = -1,
        .force = true,
        .floors = true,
    });
}

void register_dead_bushes() {
  struct Row {
    double scale;
    List<Name> on, biomes;
  };
  // The scale sets how uneven the bushes are. With 0.003 the density stays near 0.01 throughout,
  // while 0.06 gives bare stretches and thick ones. MesaPlateauFM_grasstop has a row for soil and
  // another for clay, which do not compete for the same ground.
  for (const Row& row :
      {Row{0.003, {podzol, dirt, dirt_with_grass, coarse_dirt, clay}, {"MegaSpruceTaiga", "MegaTaiga"}},
          Row{0.006, {sand, clay}, {"Desert"}},
          Row{0.06, {sand, podzol, dirt, dirt_with_grass, coarse_dirt, clay},
              {"Mesa", "Mesa_sandlevel", "MesaPlateauF", "MesaPlateauF_sandlevel", "MesaPlateauF_grasstop",
                  "MesaBryce"}},
          Row{0.06, {sand, dirt, dirt_with_grass, coarse_dirt}, {"MesaPlateauFM_grasstop"}},
          Row{0.06, {sand}, {"MesaPlateauFM", "MesaPlateauFM_sandlevel"}},
          Row{0.06, {clay}, {"MesaPlateauFM", "MesaPlateauFM_sandlevel", "MesaPlateauFM_grasstop"}}})
    add({
        .on = row.on,
        .square = 16,
        .noise = even_noise(0.01, row.scale, 100, 1972, 3, 0.6),
        .biomes = row.biomes,
        .min_y = 4,
        .nodes = {"kyr_core:deadbush"},
    });
}

// Two separate ways for mushrooms to grow: spread evenly over the soils that suit them, and next
// to the trunks of trees.
void register_mushrooms() {
  constexpr Name red = "kyr_mushrooms:mushroom_red", brown = "kyr_mushrooms:mushroom_brown";
  struct Home {
    Name soil;
    double fill;
    List<Name> biomes;
  };
  // On mycelium 0.009 of 6400 places is about 58 of each colour in a square, on podzol about 19.
  // The lower limit is the bottom of the overworld, so soil below the sea counts as well.
  for (const Home& home : {Home{mycelium, 0.009, {"MushroomIsland", "MushroomIslandShore"}},
           Home{podzol, 0.003, {"Taiga", "MegaTaiga", "MegaSpruceTaiga"}}})
    for (Name mushroom : {red, brown})
      add({
          .on = {home.soil},
          .square = 80,
          .fill = home.fill,
          .biomes = home.biomes,
          .min_y = kyr_vars::vars().mg_overworld_min,
          .nodes = {mushroom},
      });
  for (Name mushroom : {red, brown}) {
    // Separate seeds keep the two colours from growing in the same patches.
    const int seed = mushroom == red ? 7133 : 8244;
    // No biomes are named, so the trunk is what decides: without one of these four beside it the
    // mushroom is not placed.
    Decoration near_trees{
        .on = {grass, dirt, podzol, mycelium, "kyr_core:stone", "kyr_core:andesite", "kyr_core:diorite",
            "kyr_core:granite"},
        .square = 16,
        .noise = even_noise(0, 0.003, 250, seed, 3, 0.66),
        .nodes = {mushroom},
        .next_to = {"kyr_core:tree", "kyr_core:sprucetree", "kyr_core:darktree", "kyr_core:birchtree"},
        .next_to_count = 1,
    };
    add(near_trees);
    // The same decoration goes on with a higher offset for swamps. It still needs a trunk, and a
    // swamp gets the earlier one as well, since that has no limit of biomes.
    near_trees.noise = even_noise(0.05, 0.003, 250, seed, 3, 0.6);
    near_trees.biomes = {"Swampland"};
    add(near_trees);
  }
}

constexpr Name flower_biomes1[] = {"Plains", "SunflowerPlains", "RoofedForest", "Forest", "BirchForest", "BirchForestM",
    "Taiga", "ColdTaiga", "Jungle", "JungleM", "JungleEdge", "JungleEdgeM", "Savanna", "SavannaM", "ExtremeHills",
    "ExtremeHillsM", "ExtremeHills+", "ExtremeHills+_snowtop"},
               flower_biomes2[] = {"Plains", "SunflowerPlains"}, swamps[] = {"Swampland"};
// Without biomes a flower grows in the flower forest only. The last two members have defaults, so
// a common flower needs just its name, biomes and seed.
struct Flower {
  const char* name;
  Names biomes;
  int seed;
  bool is_in_flower_forest = true;
  // Added to the usual offset, so a negative value makes the flower rarer.
  double custom_rarity_mod = 0;
};
// Allium and lily of the valley have no biomes of their own and are found in the flower forest
// alone. The blue orchid and both clovers are kept out of it.
constexpr Flower flowers[] = {
    {"dandelion", flower_biomes1, 8},
    {"poppy", flower_biomes1, 9439},
    {"tulip_red", flower_biomes2, 436},
    {"tulip_orange", flower_biomes2, 536},
    {"tulip_pink", flower_biomes2, 636},
    {"tulip_white", flower_biomes2, 736},
    {"azure_bluet", flower_biomes2, 800},
    {"oxeye_daisy", flower_biomes2, 3490},
    {"allium", {}, 0},
    {"blue_orchid", swamps, 64500, false},
    {"lily_of_the_valley", {}, 325},
    {"cornflower", flower_biomes2, 486},
    {"clover", flower_biomes1, 3, false, 0.04},
    {"fourleaf_clover", flower_biomes1, 13, false, -0.002},
};

// One decoration serves twice: first for the flower's own biomes, then changed for the flower
// forest. A row without biomes and with is_in_flower_forest off would register nothing.
void register_flower(const Flower& flower) {
  constexpr double usual = 0.0008;
  Decoration plant{.on = {grass, dirt}, .nodes = {Name(cat("kyr_flowers:", flower.name))}};
  if (!flower.biomes.empty()) {
    plant.square = 16;
    plant.biomes = flower.biomes;
    // Usually the density is 0.0008 + 0.006 * n, above zero from n = -0.13 on. The clover starts
    // from 0.0408 and is common everywhere, the one with four leaves from -0.0012 and needs n
    // above 0.2.
    plant.noise = even_noise(usual + flower.custom_rarity_mod, 0.006, 100, flower.seed, 3, 0.6);
    add(plant);
  }
  if (flower.is_in_flower_forest) {
    // Square, biomes and noise are all set anew, so nothing of the first use is left but the
    // ground and the node. The offset is 40 * 0.0008 = 0.032, far above the scale of 0.003, which
    // means that flowers cover the forest without gaps.
    plant.square = 80;
    plant.biomes = {"FlowerForest"};
    plant.noise = even_noise(40 * usual, 0.003, 100, flower.seed, 3, 0.6);
    add(plant);
  }
}

}  // namespace

void register_flowers() {
  register_double_plants();
  register_jungle_plants();
  register_lily_pads();
  register_melons_and_pumpkins();
  // The rows of a table are registered in turn, so their order decides over free places just as
  // the order of the calls does.
  for (const GrassRow& row : grasses) register_grass_decoration(row.type, row.offset, row.scale, row.biomes);
  register_sea_plants();
  register_snowy_grass();
  register_dead_bushes();
  register_mushrooms();
  for (const Flower& flower : flowers) register_flower(flower);
}

}  // namespace tarnwick::kyr_biomes
