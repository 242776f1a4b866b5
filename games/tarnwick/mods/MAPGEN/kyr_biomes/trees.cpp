// trees.cpp: the first half of what grows and stands on the overworld's ground: reefs, trees, huge mushrooms, ice
// spikes, boulders, cacti. Each row sees what the former ones left.
#include <array>
#include "kyr_biomes/templates.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_biomes {
namespace {

// Row::on is a span and owns nothing, so these lists have to be static and can't be temporaries
// written into a row.
constexpr Name turf[] = {"group:grass_block", "kyr_core:dirt"};
constexpr Name snowless_turf[] = {"group:grass_block_no_snow", "kyr_core:dirt"};
constexpr Name plain_turf[] = {"kyr_core:dirt_with_grass", "kyr_core:dirt"};
constexpr Name turf_or_podzol[] = {"group:grass_block", "kyr_core:dirt", "kyr_core:podzol"};
constexpr Name grass[] = {"group:grass_block"};
constexpr Name snowless_grass[] = {"group:grass_block_no_snow"};
constexpr Name grass_or_podzol[] = {"group:grass_block", "kyr_core:podzol"};
constexpr Name plain_grass_or_podzol[] = {"kyr_core:dirt_with_grass", "kyr_core:podzol"};
constexpr Name savanna_ground[] = {"kyr_core:dirt_with_grass", "kyr_core:dirt", "kyr_core:coarse_dirt"};
constexpr Name taiga_ground[] = {"kyr_core:podzol", "kyr_core:dirt", "kyr_core:coarse_dirt"};
constexpr Name snow[] = {"kyr_core:snowblock", "kyr_core:snow", "group:grass_block_snow"};
constexpr Name snowy_grass[] = {"kyr_core:dirt_with_grass_snow"};
constexpr Name mud[] = {"kyr_mud:mud"};
constexpr Name mangrove_roots[] = {"kyr_mangrove:mangrove_roots"};
constexpr Name water_source[] = {"kyr_core:water_source"};
constexpr Name mycelium[] = {"kyr_core:mycelium"};
constexpr Name rock[] = {"group:material_stone"};
constexpr Name sand[] = {"group:sand"};
// Reeds are ground for reeds as well, so the second reeds row of the table ground may build on
// what the first one placed.
constexpr Name reed_ground[] = {"kyr_core:dirt", "kyr_core:coarse_dirt", "group:grass_block_no_snow", "group:sand",
    "kyr_core:podzol", "kyr_core:reeds"};
constexpr Name air[] = {"air"};
constexpr Name water[] = {"group:water"};
constexpr Name water_or_ice[] = {"kyr_core:water_source", "group:frosted_ice"};

// How much of the ground gets it: a fixed share, or a noise.
struct Share {
  // The constructors are implicit, so a row can write 0.004 for a fixed share, a NoiseParams, or
  // six bare numbers in braces for a noise.
  constexpr Share(double fill) : fill(fill) {}
  constexpr Share(NoiseParams noise) : varies(true), noise(noise) {}
  // With the share at offset + scale * n, the -0.025 and 0.025 of kyr_core_spruce_matchstick give
  // nothing until n passes 1.
  constexpr Share(double offset, double scale, double spread, int seed, int octaves, double persistence)
      : Share(even_noise(offset, scale, spread, seed, octaves, persistence)) {}
  // Stays 0 when a noise decides.
  double fill = 0;
  // Tells place whether to hand the noise over; noise itself can't show it, as it is there in both
  // cases.
  bool varies = false;
  NoiseParams noise{};
};
struct How {
  // Set only for the mangrove trees and their bee nest; the other rows leave it empty.
  Name name;
  // Counts only for schematics, since place doesn't pass it on for nodes. Random unless the row
  // says otherwise.
  Default<Turn::random> turn;
  // A Maybe, because 0 is a real limit: the water-logged mangrove roots end there. Without a value
  // the top of the overworld holds.
  Maybe<int> max_y;
  int max_height, offset;
  bool force, floors, ceilings, liquid_surface;
  // What has to be beside the place, with next_to_count for how many of it. Left out, the list is
  // empty and the count 0.
  Names next_to;
  int next_to_count, next_to_offset;
};
using Biomes = std::array<Name, 7>;  // none = all
struct Row {
  // The colon tells the two apart: kyr_core:cactus is a node, kyr_core_birch a schematic, given
  // without its ending.
  Name what;  // a node, or a schematic that stands in the middle of its place
  Names on;
  int square;
  Share share;
  // Seven at most, which the cactus row uses up. Free slots are empty names that place skips.
  Biomes biomes;
  int min_y;
  How how;
};

// place takes the larger of this and mg_overworld_min, so such a row begins at the floor as long
// as that lies above -100000.
constexpr int lowest = -100000;  // down to the overworld's floor
// For schematics that keep one direction; the default of How would turn them at random.
constexpr How straight{.turn = Turn::by_0};

// The tables below have these columns: what grows, on which ground, the side of the squares that are looked at, its
// share of them (or offset, scale, spread, seed, octaves and persistence of a noise), biomes,
// lowest height, and the rest.
constexpr Row bushes_and_ice[] = {
    {"kyr_sweet_berry:sweet_berry_bush_3", plain_grass_or_podzol, 16,
        NoiseParams{
            .offset = 0,
            .scale = 0.012,
            .spread = {100, 100, 100},
            .seed = 354,
            .octaves = 1,
            .persistence = 0.5,
            .lacunarity = 1,
            .absvalue = true,
        },
        {"Taiga", "ColdTaiga", "MegaTaiga", "MegaSpruceTaiga", "Forest"}, 2},
    {"kyr_structures_ice_spike_large", snow, 80, {0.0004, 0.001, 250, 1133, 4, 0.67}, {"IcePlainsSpikes"}, 4},
    {"kyr_structures_ice_spike_small", snow, 80, {0.005, 0.001, 250, 1133, 4, 0.67}, {"IcePlainsSpikes"}, 4},
};

// The land of the three kinds of hills and the snowtop; their beach and oceans aren't listed and
// get no oaks from these rows.
constexpr Biomes extreme_hills = {"ExtremeHills", "ExtremeHillsM", "ExtremeHills+", "ExtremeHills+_snowtop"};
// Both are in extreme_hills too, so from 50 up two rows of kyr_core_oak_classic apply to them,
// with offsets of 0 and 0.006.
constexpr Biomes high_hills = {"ExtremeHills+", "ExtremeHills+_snowtop"};
// Those with bee nests stand among the others; the flowers that bees want grow later.
constexpr Row oaks[] = {
    {"kyr_core_oak_large_1", snowless_turf, 80, {0.000545, 0.0011, 250, 8, 3, 0.66}, {"Forest"}, 1},
    {"kyr_core_oak_large_1", turf, 80, {-0.0007, 0.001, 250, 3, 3, 0.6}, extreme_hills, 1},
    {"kyr_core_oak_large_2", snowless_turf, 80, {0.000545, 0.0011, 250, 13, 3, 0.66}, {"Forest"}, 1},
    {"kyr_core_oak_large_2", turf, 80, {-0.0007, 0.001, 250, 3, 3, 0.6}, extreme_hills, 1},
    {"kyr_core_oak_large_3", snowless_turf, 80, {0.000545, 0.0011, 250, 18, 3, 0.66}, {"Forest"}, 1},
    {"kyr_core_oak_large_3", turf, 80, {-0.0007, 0.001, 250, 3, 3, 0.6}, extreme_hills, 1},
    {"kyr_core_oak_large_4", snowless_turf, 80, {0.000545, 0.0011, 250, 23, 3, 0.66}, {"Forest"}, 1},
    {"kyr_core_oak_large_4", turf, 80, {-0.0007, 0.001, 250, 3, 3, 0.6}, extreme_hills, 1},
    {"kyr_core_oak_classic", snowless_turf, 16, {0.025, 0.0022, 250, 2, 3, 0.66}, {"Forest"}, 1},
    {"kyr_core_oak_classic", snowless_turf, 16, {0.01, 0.0022, 250, 2, 3, 0.66}, {"FlowerForest"}, 1},
    {"kyr_core_oak_classic", turf, 16, {0.0, 0.002, 250, 2, 3, 0.7}, extreme_hills, 1},
    {"kyr_core_oak_classic", turf, 16, {0.006, 0.002, 250, 2, 3, 0.7}, high_hills, 50},
    {"kyr_core_oak_classic", plain_turf, 16, {0.015, 0.002, 250, 2, 3, 0.7}, {"MesaPlateauF_grasstop"}, 30},
    {"kyr_core_oak_classic", plain_turf, 16, {0.008, 0.002, 250, 2, 3, 0.7}, {"MesaPlateauFM_grasstop"}, 30},
    {"kyr_core_oak_classic", turf, 16, {0.0, 0.0002, 250, 2, 3, 0.7}, {"IcePlains"}, 1},
    {"kyr_core_oak_classic", snowless_turf, 80, 0.004, {"Jungle", "JungleM"}, 1},
    {"kyr_core_oak_classic", snowless_turf, 80, 0.0004, {"JungleEdge", "JungleEdgeM", "Savanna"}, 1},
    {"kyr_core_oak_classic_bee_nest", snowless_turf, 16, 0.0002, {"FlowerForest"}, 1},
    {"kyr_core_oak_classic_bee_nest", snowless_turf, 16, 0.00002, {"Forest"}, 1},
    {"kyr_core_oak_balloon", snowless_turf, 16, {0.002083, 0.0022, 250, 3, 3, 0.6}, {"Forest"}, 1},
    {"kyr_core_oak_swamp", snowless_turf, 80, {0.0055, 0.0011, 250, 5005, 5, 0.6}, {"Swampland", "Swampland_shore"}, 0},
};

constexpr Biomes mangroves = {"MangroveSwamp", "MangroveSwamp_shore"};
// The order matters. After the trees come water-logged roots on mud, at height 0 exactly, and then
// those at ceilings of mangrove_roots with at least 2 water nodes beside them. That row can only
// find roots that are already there, and its share of 10 is far more than the whole ground. The
// mud roots use offset -1 to take the place of the mud itself.
constexpr Row mangrove_swamp[] = {
    {"kyr_mangrove_tree_1", mud, 80, 0.0065, mangroves, 1, {.name = "kyr_biomes:mangrove_tree_1", .force = true}},
    {"kyr_mangrove_tree_2", mud, 80, 0.0045, mangroves, -1, {.name = "kyr_biomes:mangrove_tree_2", .force = true}},
    {"kyr_mangrove_tree_3", mud, 80, 0.023, mangroves, -1, {.name = "kyr_biomes:mangrove_tree_3", .force = true}},
    {"kyr_mangrove_tree_4", mud, 80, 0.023, mangroves, -1, {.name = "kyr_biomes:mangrove_tree_4", .force = true}},
    {"kyr_mangrove_tree_5", mud, 80, 0.023, mangroves, -1, {.name = "kyr_biomes:mangrove_tree_5", .force = true}},
    {"kyr_mangrove_bee_nest", mud, 80, 0.0005, {"MangroveSwamp"}, 1,
        {.name = "kyr_biomes:mangrove_bee_nest", .force = true}},
    {"kyr_mangrove:water_logged_roots", mud, 80, 0.045, mangroves, 0, {.max_y = 0, .force = true}},
    {"kyr_mangrove:water_logged_roots", mangrove_roots, 80, 10, mangroves, 0,
        {.max_y = 0, .force = true, .ceilings = true, .next_to = water, .next_to_count = 2}},
    {"kyr_mangrove:mangrove_mud_roots", mud, 80, 0.045, mangroves, lowest, {.offset = -1, .force = true}},
    {"kyr_core:deadbush", mud, 80, 0.008, mangroves, lowest},
    {"kyr_flowers:waterlily", water_source, 80, 0.035, mangroves, lowest, {.liquid_surface = true}},
};

// The four shapes of huge tree add up to 4 * 0.0008 = 0.0032 in Jungle and 4 * 0.003 = 0.012 in
// JungleM, and they come before the smaller trees can take the ground. kyr_core_jungle_tree has
// two rows that name Jungle, so its shares add up to 0.05 there, against 0.025 in BambooJungle.
constexpr Row jungle[] = {
    {"kyr_core_jungle_tree_huge_1", snowless_turf, 80, 0.0008, {"Jungle"}, 4},
    {"kyr_core_jungle_tree_huge_1", snowless_turf, 80, 0.003, {"JungleM"}, 4},
    {"kyr_core_jungle_tree_huge_2", snowless_turf, 80, 0.0008, {"Jungle"}, 4},
    {"kyr_core_jungle_tree_huge_2", snowless_turf, 80, 0.003, {"JungleM"}, 4},
    {"kyr_core_jungle_tree_huge_3", snowless_turf, 80, 0.0008, {"Jungle"}, 4},
    {"kyr_core_jungle_tree_huge_3", snowless_turf, 80, 0.003, {"JungleM"}, 4},
    {"kyr_core_jungle_tree_huge_4", snowless_turf, 80, 0.0008, {"Jungle"}, 4},
    {"kyr_core_jungle_tree_huge_4", snowless_turf, 80, 0.003, {"JungleM"}, 4},
    {"kyr_core_jungle_tree", snowless_turf, 80, 0.025, {"Jungle"}, 1},
    {"kyr_core_jungle_tree_2", snowless_turf, 80, 0.015, {"Jungle"}, 1},
    {"kyr_core_jungle_tree_3", snowless_turf, 80, 0.005, {"Jungle"}, 1},
    {"kyr_core_jungle_tree_4", snowless_turf, 80, 0.005, {"Jungle"}, 1},
    {"kyr_core_jungle_tree", snowless_turf, 80, 0.025, {"Jungle", "BambooJungle"}, 1},
    {"kyr_core_jungle_tree", snowless_turf, 80, 0.0045,
        {"JungleEdge", "JungleEdgeM", "BambooJungleEdge", "BambooJungleEdgeM"}, 1},
    {"kyr_core_jungle_tree_2", snowless_turf, 80, 0.09, {"JungleM", "BambooJungleM"}, 1},
};

// A shorter row for spruces that have ground, square, scale and spread in common; quick_spruce
// fills those in.
struct Spruce {
  // Rows with the same seed follow the same noise: kyr_core_spruce_1 has 2500 throughout, so its
  // rows differ by offset, biomes and height but not by where the noise is high.
  int seed;
  double offset;
  Name name;
  Biomes biomes;
  // The lowest height: 1 unless given, 50 in the rows for the high hills.
  Default<1> y;
};
constexpr Biomes taigas = {"MegaSpruceTaiga", "MegaTaiga", "Taiga", "ColdTaiga"};
// The offsets for these are tiny beside the scale of 0.0006. With 0.00005 the share is above 0
// only where n is above about -0.083, so whole stretches have no spruces.
constexpr Biomes low_hills = {"ExtremeHills", "ExtremeHillsM"};
// For kyr_core_spruce_huge_1 the share is 0.003 + 0.0006 * n: 0.0036 where n is 1 and 0.0024 where
// it is -1, so the noise thins the trees out but doesn't clear them there.
constexpr Spruce spruces[] = {
    {3000, 0.003, "kyr_core_spruce_huge_1", {"MegaSpruceTaiga"}},
    {4000, 0.0036, "kyr_core_spruce_huge_2", {"MegaSpruceTaiga"}},
    {6000, 0.0036, "kyr_core_spruce_huge_3", {"MegaSpruceTaiga"}},
    {6600, 0.0036, "kyr_core_spruce_huge_4", {"MegaSpruceTaiga"}},
    {3000, 0.0008, "kyr_core_spruce_huge_up_1", {"MegaTaiga"}},
    {4000, 0.0008, "kyr_core_spruce_huge_up_2", {"MegaTaiga"}},
    {6000, 0.0008, "kyr_core_spruce_huge_up_3", {"MegaTaiga"}},
    {11000, 0.0015, "kyr_core_spruce_5", {"Taiga", "ColdTaiga"}},
    {2500, 0.00325, "kyr_core_spruce_1", taigas},
    {7000, 0.00425, "kyr_core_spruce_3", taigas},
    {9000, 0.00325, "kyr_core_spruce_4", {"MegaTaiga", "Taiga", "ColdTaiga"}},
    {9500, 0.005, "kyr_core_spruce_tall", {"MegaTaiga"}},
    {5000, 0.0025, "kyr_core_spruce_2", {"MegaSpruceTaiga", "MegaTaiga"}},
    {11000, 0.000025, "kyr_core_spruce_5", low_hills},
    {2500, 0.00005, "kyr_core_spruce_1", low_hills},
    {7000, 0.00005, "kyr_core_spruce_3", low_hills},
    {9000, 0.00005, "kyr_core_spruce_4", low_hills},
    {11000, 0.001, "kyr_core_spruce_5", high_hills, 50},
    {2500, 0.002, "kyr_core_spruce_1", high_hills, 50},
    {7000, 0.003, "kyr_core_spruce_3", high_hills, 50},
    {9000, 0.002, "kyr_core_spruce_4", high_hills, 50},
};

// Seven acacias at 0.0002 each make 0.0014 in both biomes.
constexpr Biomes savannas = {"Savanna", "SavannaM"};
// A negative scale turns the noise round. Birches in Forest have 0.000333 - 0.0015 * n and grow
// where n is below 0.222; the spruce of IcePlains has -0.00075 - 0.0015 * n and needs n below
// -0.5.
constexpr Row other_trees[] = {
    {"kyr_core_spruce_lollipop", grass_or_podzol, 16, {0.004, 0.0022, 250, 2500, 3, 0.66}, {"Taiga", "ColdTaiga"}, 2,
        straight},
    {"kyr_core_spruce_matchstick", grass_or_podzol, 80, {-0.025, 0.025, 250, 2566, 5, 0.6}, {"Taiga", "ColdTaiga"}, 3,
        straight},
    {"kyr_core_spruce_5", grass, 16, {-0.00075, -0.0015, 250, 11, 3, 0.7}, {"IcePlains"}, 1, straight},

    {"kyr_core_acacia_1", savanna_ground, 16, 0.0002, savannas, 1},
    {"kyr_core_acacia_2", savanna_ground, 16, 0.0002, savannas, 1},
    {"kyr_core_acacia_3", savanna_ground, 16, 0.0002, savannas, 1},
    {"kyr_core_acacia_4", savanna_ground, 16, 0.0002, savannas, 1},
    {"kyr_core_acacia_5", savanna_ground, 16, 0.0002, savannas, 1},
    {"kyr_core_acacia_6", savanna_ground, 16, 0.0002, savannas, 1},
    {"kyr_core_acacia_7", savanna_ground, 16, 0.0002, savannas, 1},
    {"kyr_core_birch", snowless_grass, 16, {0.03, 0.0025, 250, 11, 3, 0.66}, {"BirchForest"}, 1, straight},
    {"kyr_core_birch_tall", snowless_grass, 16, {0.03, 0.0025, 250, 11, 3, 0.66}, {"BirchForestM"}, 1, straight},
    {"kyr_core_birch", snowless_turf, 16, {0.000333, -0.0015, 250, 11, 3, 0.66}, {"Forest", "FlowerForest"}, 1,
        straight},
    {"kyr_core_birch_bee_nest", snowless_turf, 16, 0.00002, {"Forest", "BirchForest", "BirchForestM"}, 1},
    {"kyr_core_dark_oak", snowless_grass, 16, {0.05, 0.0015, 125, 223, 3, 0.66}, {"RoofedForest"}, 4},
};

// One in twelve huge mushrooms is a giant.
constexpr double in_forest = 0.0001, on_mycelium = 0.002, huge = 11.0 / 12, giant = 1.0 / 12;
constexpr Biomes mushroom_island = {"MushroomIsland", "MushroomIslandShore"};
constexpr Row mushrooms[] = {
    {"kyr_mushrooms_huge_brown", snowless_turf, 80, in_forest* huge, {"RoofedForest"}, 1, straight},
    {"kyr_mushrooms_giant_brown", snowless_turf, 80, in_forest* giant, {"RoofedForest"}, 1, straight},
    {"kyr_mushrooms_huge_brown", mycelium, 80, on_mycelium* huge, mushroom_island, 1, straight},
    {"kyr_mushrooms_giant_brown", mycelium, 80, on_mycelium* giant, mushroom_island, 1, straight},
    {"kyr_mushrooms_huge_red", snowless_turf, 80, in_forest* huge, {"RoofedForest"}, 1, straight},
    {"kyr_mushrooms_giant_red", snowless_turf, 80, in_forest* giant, {"RoofedForest"}, 1, straight},
    {"kyr_mushrooms_huge_red", mycelium, 80, on_mycelium* huge, mushroom_island, 1, straight},
    {"kyr_mushrooms_giant_red", mycelium, 80, on_mycelium* giant, mushroom_island, 1, straight},
};

constexpr Biomes mega_taigas = {"MegaTaiga", "MegaSpruceTaiga"};
// A single neighbour is enough, and frosted ice counts like water.
constexpr How beside_water{.max_height = 3, .next_to = water_or_ice, .next_to_count = 1};
// Rows with no biomes go by ground and height alone. The cactus asks for 16 nodes of air beside it
// and for -0.01 + 0.024 * n above 0, which means n above 0.42. Swamps get both reeds rows: the
// general one where n is above 0.43 and their own as soon as n is above 0.
constexpr Row ground[] = {
    {"kyr_core:snow", snowy_grass, 80, 10, {}, lowest, {.floors = true}},
    {"kyr_mushrooms:mushroom_red", rock, 80, 0.009, {}, lowest, {.floors = true}},
    {"kyr_mushrooms:mushroom_brown", rock, 80, 0.009, {}, lowest},
    {"kyr_structures_boulder", taiga_ground, 80, {0.00015, 0.001, 300, 775703, 4, 0.63}, mega_taigas, 1},
    {"kyr_structures_boulder_small", taiga_ground, 80, {0.001, 0.001, 300, 775703, 4, 0.63}, mega_taigas, 1},
    {"kyr_core:cactus", sand, 16, {-0.01, 0.024, 100, 257, 3, 0.6},
        {"Desert", "Mesa", "Mesa_sandlevel", "MesaPlateauF", "MesaPlateauF_sandlevel", "MesaPlateauFM",
            "MesaPlateauFM_sandlevel"},
        4, {.max_height = 3, .next_to = air, .next_to_count = 16, .next_to_offset = 1}},
    {"kyr_core:reeds", reed_ground, 16, {-0.3, 0.7, 200, 2, 3, 0.7}, {}, 1, beside_water},
    {"kyr_core:reeds", reed_ground, 16, {0.0, 0.5, 200, 2, 3, 0.7}, {"Swampland", "Swampland_shore"}, 1, beside_water},
};

// The schematics of a module begin with its name.
Name owner_of(Name stem) {
  // None of these names is the start of another, so their order is free. kyr_mushrooms_huge_red
  // gives kyr_mushrooms, while stems with none of the three fall through to kyr_structures.
  // Schematics of a further module need an entry, or they are looked for in the wrong folder.
  for (Name module : {Name("kyr_core"), Name("kyr_mangrove"), Name("kyr_mushrooms")})
    if (stem.starts_with(module.text())) return module;
  return "kyr_structures";
}

void place(const Row& row) {
  const How& how = row.how;
  const kyr_vars::Vars& v = kyr_vars::vars();
  // The limits of the row are drawn in to those of the world here. What a row leaves out is 0,
  // false or empty and goes through as such. A row with a noise has a fill of 0 at this point.
  Decoration d{
      .name = how.name,
      .on = row.on,
      .square = row.square,
      .fill = row.share.fill,
      .min_y = std::max(row.min_y, v.mg_overworld_min),
      .max_y = how.max_y.value_or(v.mg_overworld_max),
      .max_height = how.max_height,
      .offset = how.offset,
      .force = how.force,
      .floors = how.floors,
      .ceilings = how.ceilings,
      .liquid_surface = how.liquid_surface,
      .next_to = how.next_to,
      .next_to_count = how.next_to_count,
      .next_to_offset = how.next_to_offset,
  };
  // Set only for rows that vary; the others keep the default of Decoration and go by fill.
  if (row.share.varies) d.noise = row.share.noise;
  // A short list is padded with empty names up to seven, and these must not be added as biomes.
  for (Name biome : row.biomes)
    if (!biome.empty()) d.biomes.add(biome);
  if (row.what.str().find(':') != std::string::npos) d.nodes = {row.what};
  else {
    // kyr_core_birch becomes schematics/kyr_core_birch.mts in the folder of kyr_core.
    d.file = schematic_file(owner_of(row.what), row.what);
    d.turn = how.turn;
    d.centre_x = d.centre_z = true;
  }
  register_decoration(d);
}
void place_all(std::span<const Row> rows) {
  for (const Row& row : rows) place(row);
}

// y is the lowest height. Of the noise only seed and offset differ between these spruces. Those in
// other_trees have their own scales and grounds, so they are written as full rows and don't come
// through here.
void quick_spruce(int seed, double offset, Name sprucename, const Biomes& biomes, int y) {
  place({sprucename, turf_or_podzol, 16, {offset, 0.0006, 250, seed, 3, 0.66}, biomes, y, straight});
}

// Dead coral takes the place of the sea floor here and there, and sea pickles grow on it;
// rarely a whole reef stands alone.
void place_dead_reefs() {
  // Used both as the block that is laid and as the ground the pickles look for; the two have to
  // stay the same.
  constexpr Name dead = "kyr_ocean:dead_brain_coral_block";
  const Decoration reef{.biomes = Names(warm_oceans), .min_y = coral_min, .max_y = coral_max, .force = true};
  Decoration block = reef;
  block.square = 16;
  // Down into the floor, where force lets the block replace what is there.
  block.offset = -1;
  block.on = {"group:sand", "kyr_core:gravel", "kyr_mud:mud"};
  block.noise = reef_noise;
  block.nodes = {dead};
  register_decoration(block);
  // From here on block serves for the pickles. It keeps offset -1 and force, so a node with
  // pickles takes the place of the dead block it was found on, and later rows find only the blocks
  // still bare.
  block.on = {dead};
  // Has to be cleared, or the pickles would still carry reef_noise beside their fill.
  block.noise = {};
  block.floors = true;
  for (int pickles = 1; pickles <= 4; ++pickles) {
    // Groups of one and two get 3 each, groups of three and four get 2.
    block.fill = pickles <= 2 ? 3 : 2;
    block.nodes = {Name(cat("kyr_ocean:sea_pickle_", pickles, "_dead_brain_coral_block"))};
    register_decoration(block);
  }
  // Starts again from reef and not from block, so no offset, noise or floors are left over.
  Decoration velm = reef;
  velm.on = {"group:sand", "kyr_core:gravel"};
  velm.square = 80;
  // About one place in 10,000.
  velm.fill = 0.0001;
  velm.file = schematic_file("kyr_structures", "coral_velm");
  velm.turn = Turn::random;
  velm.centre_x = velm.centre_z = true;
  register_decoration(velm);
}

}  // namespace

// Placement follows the order of these calls, from the reefs of the sea to the small things on
// land. Moving a table changes which rows find free ground, and with it what worlds look like.
void register_coral_and_trees() {
  // From 1, because register_coral_decos takes one off before it reads its table.
  for (int ck = 1; ck <= coral_kinds; ++ck) register_coral_decos(ck);
  place_dead_reefs();
  place_all(bushes_and_ice);
  place_all(oaks);
  place_all(mangrove_swamp);
  place_all(jungle);
  // Spruces have a row type of their own, hence this loop instead of place_all; they keep their
  // turn between the jungle and the other trees.
  for (const Spruce& s : spruces) quick_spruce(s.seed, s.offset, s.name, s.biomes, s.y);
  place_all(other_trees);
  place_all(mushrooms);
  place_all(ground);
}

}  // namespace tarnwick::kyr_biomes
