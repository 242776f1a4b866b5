// overworld.cpp: the biomes of the overworld. Each of 35 climates is cut by height into land, shores and sea floors.
#include <algorithm>
#include <stdexcept>
#include "kyr_biomes/parts.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_biomes {
namespace {

// Stands for no upper limit in the tables: biome_of cuts it to mg_overworld_max, which works as
// long as the world ends below 100000.
constexpr int sky = 100000;  // up to the end of the world

// A layer left out of a row is an empty node name with depth 0, since an aggregate
// value-initialises what isn't given.
struct Layer {
  Name node;
  // 0 when left out, as in {hardened_clay}, the filler of Mesa, whose stone names the same node.
  int depth;
};
// What the ground of a biome is made of, with its rivers. The rows name these fields, and
// designators have to follow the order of declaration, so moving a field here stops both tables
// from compiling. What a row leaves out stays empty or 0.
struct Ground {
  Layer top, filler;
  Name stone;
  // Only snowy climates give a water_top, and it is ice: 2 nodes in IcePlains, 1 in
  // ColdTaiga_beach.
  Layer riverbed, water_top;
  // Where given, river_water is ice and dust is snow. The other rows leave them empty, and
  // register_depths doesn't carry them down from the sea above.
  Name river_water, dust;
  // 0 unless a row gives it. register_depths sets 5 for each deep ocean, whatever the sea above
  // has.
  int blend;
};
// A climate and its main stretch of height. The first columns of a row are positional, so heat and
// humidity, or min_y and max_y, can trade places without a compile error; keep to the order of the
// fields.
struct BaseBiome {
  Name name;
  double heat, humidity;
  // Both ends belong to the biome, so neighbours meet without sharing a height: ExtremeHills+ ends
  // at 41 and its snowtop starts at 42.
  int min_y, max_y;
  // One of "snowy", "cold", "medium" and "hot". Variants have no type of their own, so a beach or
  // a sea has the type of its base.
  const char* type;
  // Places in palettes, not colour values. The water also picks an entry of waterfogcolors and
  // must stay within 0 to 7. Grass and water hold for the whole climate, while variants bring
  // their own leaves.
  int grass, foliage, water;  // colours
  // For this biome and the underground far below it; variants bring their own sky and the deep
  // ocean takes ocean_skycolor.
  const char* skycolor;
  Ground ground;
};
struct Climate {
  double heat, humidity;
};
// A further slice of height of a base: a shore, a sea, or a top such as MesaPlateauF_grasstop from
// 30 up. Type, grass and water come from the base through look, so a row holds only what may
// differ by height.
struct Variant {
  // The base has to equal a name in bases. register_biomes reaches variants only through their
  // base, so a row with a misspelt one is passed over in silence; if that row is an ocean,
  // register_depths then throws because the sea is missing.
  Name base, name;
  int min_y, max_y, foliage;
  const char* skycolor;
  Ground ground;
  // Four bamboo rows give one: BambooJungle_ocean lies at 90 and 95, its land at 95 and 90. It is
  // written with double braces, the outer for the Maybe and the inner for the Climate.
  Maybe<Climate> climate;  // else that of its base
};

// With constants in the rows a misspelt node fails to compile; as plain text it would go unnoticed
// until run time.
constexpr Name
    hardened_clay = "kyr_colorblocks:hardened_clay",
    hardened_clay_orange = "kyr_colorblocks:hardened_clay_orange", coarse_dirt = "kyr_core:coarse_dirt",
    dirt = "kyr_core:dirt", dirt_with_grass = "kyr_core:dirt_with_grass",
    dirt_with_grass_snow = "kyr_core:dirt_with_grass_snow", gravel = "kyr_core:gravel", ice = "kyr_core:ice",
    mycelium = "kyr_core:mycelium", podzol = "kyr_core:podzol", redsand = "kyr_core:redsand", sand = "kyr_core:sand",
    sandstone = "kyr_core:sandstone", snow = "kyr_core:snow", snowblock = "kyr_core:snowblock", mud = "kyr_mud:mud";

// The heights of a row and those of its variants have to be changed together: Plains starts at 3
// because Plains_beach ends at 2, and StoneBeach reaches down to -7 because its ocean ends at -8.
// MangroveSwamp, Swampland and MushroomIsland stop at 27, 23 and 20 and have no variant above, so
// higher up these climates have no biome of their own.
constexpr BaseBiome bases[] = {
    // name, heat, humidity, from, up to, type, colours of grass, leaves and water, sky
    {"IcePlainsSpikes", -5, 24, 1, sky, "snowy", 2, 2, 5, "#7FA1FF",
        {
            .top = {snowblock, 1},
            .filler = {dirt, 2},
            .riverbed = {sand, 2},
            .water_top = {ice, 1},
            .river_water = ice,
        }},
    {"ColdTaiga", 8, 58, 3, sky, "snowy", 3, 2, 5, "#839EFF",
        {.top = {dirt_with_grass_snow, 1}, .filler = {dirt, 2}, .riverbed = {sand, 2}, .dust = snow}},
    {"MegaTaiga", 10, 76, 1, sky, "cold", 4, 9, 4, "#7CA3FF",
        {.top = {podzol, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"MegaSpruceTaiga", 8, 100, 1, sky, "cold", 5, 10, 4, "#7DA3FF",
        {.top = {podzol, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"ExtremeHills", 45, 10, 4, sky, "cold", 6, 11, 4, "#7DA2FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 4}, .riverbed = {sand, 4}}},
    {"ExtremeHillsM", 25, 0, 1, sky, "cold", 7, 11, 4, "#7DA2FF",
        {.top = {gravel, 1}, .filler = {gravel, 3}, .riverbed = {gravel, 3}}},
    {"ExtremeHills+", 25, 24, 1, 41, "cold", 8, 11, 4, "#7DA2FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 4}, .riverbed = {sand, 4}, .blend = 6}},
    {"StoneBeach", 8, 0, -7, sky, "cold", 9, 11, 4, "#7DA2FF", {.riverbed = {sand, 1}}},
    {"IcePlains", 8, 24, 1, sky, "snowy", 10, 2, 5, "#7FA1FF",
        {
            .top = {dirt_with_grass_snow, 1},
            .filler = {dirt, 2},
            .riverbed = {sand, 2},
            .water_top = {ice, 2},
            .river_water = ice,
            .dust = snow,
        }},
    {"Plains", 58, 39, 3, sky, "medium", 0, 1, 0, "#78A7FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 2}, .riverbed = {sand, 2}}},
    {"SunflowerPlains", 45, 28, 4, sky, "medium", 11, 1, 0, "#78A7FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"Taiga", 22, 58, 4, sky, "cold", 12, 10, 4, "#7DA3FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"Forest", 45, 61, 1, sky, "medium", 13, 7, 0, "#79A6FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"FlowerForest", 32, 44, 3, sky, "medium", 14, 7, 0, "#79A6FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"BirchForest", 31, 78, 1, sky, "medium", 15, 8, 0, "#7AA5FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"BirchForestM", 27, 77, 1, sky, "medium", 16, 8, 0, "#7AA5FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"Desert", 94, 26, 1, sky, "hot", 17, 3, 3, "#6EB1FF",
        {.top = {sand, 1}, .filler = {sand, 2}, .stone = sandstone, .riverbed = {sand, 2}}},
    {"RoofedForest", 27, 94, 1, sky, "medium", 18, 7, 0, "#79A6FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 2}, .riverbed = {sand, 2}}},
    {"Mesa", 100, 0, 11, sky, "hot", 19, 4, 3, "#6EB1FF",
        {
            .top = {hardened_clay, 1},
            .filler = {hardened_clay},
            .stone = hardened_clay,
            .riverbed = {redsand, 1},
        }},
    {"MesaBryce", 100, -5, 4, sky, "hot", 20, 4, 3, "#6EB1FF",
        {
            .top = {hardened_clay, 1},
            .filler = {hardened_clay},
            .stone = hardened_clay,
            .riverbed = {hardened_clay, 1},
        }},
    {"MesaPlateauF", 60, 0, 11, 29, "hot", 21, 4, 3, "#6EB1FF",
        {
            .top = {hardened_clay, 1},
            .filler = {hardened_clay},
            .stone = hardened_clay,
            .riverbed = {redsand, 1},
        }},
    {"MesaPlateauFM", 60, -5, 12, 29, "hot", 22, 4, 3, "#6EB1FF",
        {
            .top = {hardened_clay, 1},
            .filler = {hardened_clay},
            .stone = hardened_clay,
            .riverbed = {redsand, 2},
            .blend = 5,
        }},
    {"Savanna", 79, 36, 1, sky, "hot", 1, 3, 2, "#6EB1FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 2}, .riverbed = {sand, 2}}},
    {"SavannaM", 100, 48, 1, sky, "hot", 23, 3, 2, "#6EB1FF",
        {.top = {dirt_with_grass, 1}, .filler = {coarse_dirt, 3}, .riverbed = {sand, 2}}},
    {"Jungle", 81, 88, 1, sky, "medium", 24, 12, 2, "#77A8FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"JungleM", 81, 92, 1, sky, "medium", 25, 12, 2, "#77A8FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"JungleEdge", 76, 88, 1, sky, "medium", 26, 13, 2, "#77A8FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 2}, .riverbed = {sand, 2}}},
    {"JungleEdgeM", 79, 90, 1, sky, "medium", 27, 13, 2, "#77A8FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 4}, .riverbed = {sand, 2}}},
    {"MangroveSwamp", 94, 95, 1, 27, "hot", 27, 6, 7, "#78A7FF",
        {.top = {mud, 1}, .filler = {mud, 3}, .riverbed = {dirt, 2}}},
    {"Swampland", 50, 90, 1, 23, "medium", 28, 5, 1, "#78A7FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"MushroomIsland", 50, 106, 4, 20, "medium", 29, 17, 0, "#77A8FF",
        {.top = {mycelium, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}, .blend = 1}},
    {"BambooJungle", 95, 90, 1, sky, "medium", 24, 12, 2, "#77A8FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"BambooJungleM", 95, 95, 1, sky, "medium", 25, 12, 2, "#77A8FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"BambooJungleEdge", 90, 92, 1, sky, "medium", 26, 13, 2, "#77A8FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 2}, .riverbed = {sand, 2}}},
    {"BambooJungleEdgeM", 95, 95, 1, sky, "medium", 27, 13, 2, "#77A8FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 4}, .riverbed = {sand, 2}}},
};

// With its base, the rows of a climate cut the heights into slices. For ColdTaiga that is land
// from 3 up, beach from 1 to 2, beach water from -4 to 0 and ocean from OCEAN_MIN, -15, to -5;
// register_depths goes on from -16. Each climate has a row named after its base with _ocean at the
// end, which register_depths looks up by that name to copy its nodes. The rows of a base needn't
// stand together, but they are registered in the order they have here.
constexpr Variant variants[] = {
    // base, name, from, up to, colour of leaves, sky
    {"IcePlainsSpikes", "IcePlainsSpikes_ocean", OCEAN_MIN, 0, 2, "#7FA1FF",
        {.top = {gravel, 2}, .filler = {gravel, 3}, .riverbed = {sand, 2}, .river_water = ice}},
    {"ColdTaiga", "ColdTaiga_beach", 1, 2, 16, "#7FA1FF",
        {
            .top = {sand, 2},
            .filler = {sandstone, 2},
            .riverbed = {sand, 2},
            .water_top = {ice, 1},
            .dust = snow,
        }},
    {"ColdTaiga", "ColdTaiga_beach_water", -4, 0, 16, "#7FA1FF",
        {.top = {sand, 2}, .filler = {sandstone, 2}, .riverbed = {sand, 2}, .water_top = {ice, 1}}},
    {"ColdTaiga", "ColdTaiga_ocean", OCEAN_MIN, -5, 2, "#7FA1FF",
        {.top = {gravel, 1}, .filler = {gravel, 3}, .riverbed = {sand, 2}, .blend = 1}},
    {"MegaTaiga", "MegaTaiga_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {gravel, 1}, .filler = {gravel, 3}, .riverbed = {sand, 2}}},
    {"MegaSpruceTaiga", "MegaSpruceTaiga_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {gravel, 1}, .filler = {gravel, 3}, .riverbed = {sand, 2}}},
    {"ExtremeHills", "ExtremeHills_beach", -4, 3, 1, beach_skycolor,
        {.top = {sand, 2}, .filler = {sandstone, 3}, .riverbed = {sand, 4}}},
    {"ExtremeHills", "ExtremeHills_ocean", OCEAN_MIN, -5, 0, ocean_skycolor,
        {.top = {gravel, 1}, .filler = {gravel, 4}, .riverbed = {sand, 4}, .blend = 1}},
    {"ExtremeHillsM", "ExtremeHillsM_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {gravel, 1}, .filler = {gravel, 3}, .riverbed = {sand, 3}}},
    {"ExtremeHills+", "ExtremeHills+_snowtop", 42, sky, 11, "#7DA2FF",
        {
            .top = {dirt_with_grass_snow, 1},
            .filler = {dirt, 4},
            .riverbed = {sand, 4},
            .river_water = ice,
            .dust = snow,
        }},
    {"ExtremeHills+", "ExtremeHills+_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {gravel, 1}, .filler = {gravel, 4}, .riverbed = {sand, 4}}},
    {"StoneBeach", "StoneBeach_ocean", OCEAN_MIN, -8, 0, ocean_skycolor,
        {.top = {gravel, 1}, .riverbed = {sand, 1}, .blend = 2}},
    {"IcePlains", "IcePlains_ocean", OCEAN_MIN, 0, 2, "#7FA1FF",
        {.top = {gravel, 1}, .filler = {gravel, 3}, .riverbed = {sand, 2}}},
    {"Plains", "Plains_beach", 0, 2, 1, beach_skycolor,
        {.top = {sand, 2}, .filler = {sandstone, 2}, .riverbed = {sand, 2}}},
    {"Plains", "Plains_ocean", OCEAN_MIN, -1, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}}},
    {"SunflowerPlains", "SunflowerPlains_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {dirt, 2}}},
    {"Taiga", "Taiga_beach", 1, 3, 1, beach_skycolor,
        {.top = {sand, 2}, .filler = {sandstone, 1}, .riverbed = {sand, 2}}},
    {"Taiga", "Taiga_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {gravel, 1}, .filler = {gravel, 3}, .riverbed = {sand, 2}}},
    {"Forest", "Forest_beach", -1, 0, 1, beach_skycolor,
        {.top = {sand, 2}, .filler = {sandstone, 1}, .riverbed = {sand, 2}}},
    {"Forest", "Forest_ocean", OCEAN_MIN, -2, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}}},
    {"FlowerForest", "FlowerForest_beach", -2, 2, 1, beach_skycolor,
        {.top = {sand, 2}, .filler = {sandstone, 1}, .riverbed = {sand, 2}}},
    {"FlowerForest", "FlowerForest_ocean", OCEAN_MIN, -3, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}}},
    {"BirchForest", "BirchForest_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}}},
    {"BirchForestM", "BirchForestM_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {gravel, 3}, .riverbed = {sand, 2}}},
    {"Desert", "Desert_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}}},
    {"RoofedForest", "RoofedForest_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {gravel, 1}, .filler = {gravel, 2}, .riverbed = {sand, 2}}},
    {"Mesa", "Mesa_sandlevel", -4, 10, 4, "#6EB1FF",
        {
            .top = {redsand, 1},
            .filler = {hardened_clay_orange, 3},
            .stone = hardened_clay_orange,
            .riverbed = {redsand, 1},
        }},
    {"Mesa", "Mesa_ocean", OCEAN_MIN, -5, 0, ocean_skycolor,
        {.top = {sand, 3}, .filler = {sand, 2}, .riverbed = {sand, 2}, .blend = 1}},
    {"MesaBryce", "MesaBryce_sandlevel", -4, 3, 4, "#6EB1FF",
        {
            .top = {redsand, 1},
            .filler = {hardened_clay_orange, 3},
            .stone = hardened_clay_orange,
            .riverbed = {hardened_clay, 1},
        }},
    {"MesaBryce", "MesaBryce_ocean", OCEAN_MIN, -5, 0, ocean_skycolor,
        {.top = {sand, 3}, .filler = {sand, 2}, .riverbed = {sand, 2}, .blend = 1}},
    {"MesaPlateauF", "MesaPlateauF_grasstop", 30, sky, 4, "#6EB1FF",
        {.top = {dirt_with_grass, 1}, .filler = {dirt, 1}, .stone = hardened_clay, .riverbed = {redsand, 1}}},
    {"MesaPlateauF", "MesaPlateauF_sandlevel", -5, 10, 4, "#6EB1FF",
        {
            .top = {redsand, 2},
            .filler = {hardened_clay_orange, 3},
            .stone = hardened_clay_orange,
            .riverbed = {redsand, 1},
        }},
    {"MesaPlateauF", "MesaPlateauF_ocean", OCEAN_MIN, -6, 0, ocean_skycolor,
        {.top = {sand, 3}, .filler = {sand, 2}, .riverbed = {sand, 2}, .blend = 1}},
    {"MesaPlateauFM", "MesaPlateauFM_grasstop", 30, sky, 4, "#6EB1FF",
        {
            .top = {dirt_with_grass, 1},
            .filler = {coarse_dirt, 2},
            .stone = hardened_clay,
            .riverbed = {redsand, 1},
        }},
    {"MesaPlateauFM", "MesaPlateauFM_sandlevel", -7, 11, 4, "#6EB1FF",
        {
            .top = {redsand, 3},
            .filler = {hardened_clay_orange, 3},
            .stone = hardened_clay,
            .riverbed = {redsand, 2},
            .blend = 4,
        }},
    {"MesaPlateauFM", "MesaPlateauFM_ocean", OCEAN_MIN, -8, 0, ocean_skycolor,
        {.top = {sand, 3}, .filler = {sand, 3}, .riverbed = {sand, 3}, .blend = 2}},
    {"Savanna", "Savanna_beach", -1, 0, 1, beach_skycolor,
        {.top = {sand, 3}, .filler = {sandstone, 2}, .riverbed = {sand, 2}}},
    {"Savanna", "Savanna_ocean", OCEAN_MIN, -2, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}}},
    {"SavannaM", "SavannaM_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}}},
    {"Jungle", "Jungle_shore", -2, 0, 12, "#77A8FF", {.top = {dirt, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"Jungle", "Jungle_ocean", OCEAN_MIN, -3, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}, .blend = 1}},
    {"JungleM", "JungleM_shore", -2, 0, 12, "#77A8FF", {.top = {dirt, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"JungleM", "JungleM_ocean", OCEAN_MIN, -3, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}, .blend = 1}},
    {"JungleEdge", "JungleEdge_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 2}, .riverbed = {sand, 2}}},
    {"JungleEdgeM", "JungleEdgeM_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 4}, .riverbed = {sand, 2}}},
    {"MangroveSwamp", "MangroveSwamp_shore", -5, 0, 6, "#78A7FF",
        {.top = {mud, 1}, .filler = {mud, 3}, .riverbed = {dirt, 2}}},
    {"MangroveSwamp", "MangroveSwamp_ocean", OCEAN_MIN, -6, 0, ocean_skycolor,
        {.top = {dirt, 1}, .filler = {dirt, 3}, .riverbed = {gravel, 2}, .blend = 1}},
    {"Swampland", "Swampland_shore", -5, 0, 5, "#78A7FF",
        {.top = {dirt, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"Swampland", "Swampland_ocean", OCEAN_MIN, -6, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}, .blend = 1}},
    {"MushroomIsland", "MushroomIslandShore", 1, 3, 17, "#77A8FF",
        {.top = {mycelium, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"MushroomIsland", "MushroomIsland_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {gravel, 1}, .filler = {gravel, 3}, .riverbed = {sand, 2}}},
    {"BambooJungle", "BambooJungle_shore", -2, 0, 12, "#77A8FF",
        {.top = {dirt, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}},
    {"BambooJungle", "BambooJungle_ocean", OCEAN_MIN, -3, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}, .blend = 1}, {{90, 95}}},
    {"BambooJungleM", "BambooJungleM_shore", -2, 0, 12, "#77A8FF",
        {.top = {dirt, 1}, .filler = {dirt, 3}, .riverbed = {sand, 2}}, {{90, 95}}},
    {"BambooJungleM", "BambooJungleM_ocean", OCEAN_MIN, -3, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 3}, .riverbed = {sand, 2}, .blend = 1}},
    {"BambooJungleEdge", "BambooJungleEdge_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 2}, .riverbed = {sand, 2}}, {{88, 95}}},
    {"BambooJungleEdgeM", "BambooJungleEdgeM_ocean", OCEAN_MIN, 0, 0, ocean_skycolor,
        {.top = {sand, 1}, .filler = {sand, 4}, .riverbed = {sand, 2}}, {{90, 97}}},
};

// The climates that get a deep ocean and an underground, in the order in which these are
// registered, which isn't that of bases. A climate added to bases but not here would have nothing
// below its ocean; a name here that bases lacks makes base_named throw.
constexpr Name overworld_biomes[] = {
    "IcePlains",
    "IcePlainsSpikes",
    "ColdTaiga",
    "ExtremeHills",
    "ExtremeHillsM",
    "ExtremeHills+",
    "Taiga",
    "MegaTaiga",
    "MegaSpruceTaiga",
    "StoneBeach",
    "Plains",
    "SunflowerPlains",
    "Forest",
    "FlowerForest",
    "BirchForest",
    "BirchForestM",
    "RoofedForest",
    "Swampland",
    "Jungle",
    "JungleM",
    "JungleEdge",
    "JungleEdgeM",
    "MushroomIsland",
    "Desert",
    "Savanna",
    "SavannaM",
    "Mesa",
    "MesaBryce",
    "MesaPlateauF",
    "MesaPlateauFM",
    "MangroveSwamp",
    "BambooJungle",
    "BambooJungleM",
    "BambooJungleEdge",
    "BambooJungleEdgeM",
};

// The colour under water goes with the colour of the water.
constexpr const char* waterfogcolors[] = {default_waterfogcolor, "#617B64", lukewarm_waterfogcolor, warm_waterfogcolor,
    cold_waterfogcolor, frozen_waterfogcolor, "", "#3A7A6A"};

// The water is used twice: as a palette index and, with no check, as the place in waterfogcolors,
// so it must be 0 to 7. The 2 of Savanna gives lukewarm_waterfogcolor, the 5 of IcePlains
// frozen_waterfogcolor. The flat biome calls this form directly because it has no base; the rest
// come through the form below.
Fields look(const char* type, int grass, int foliage, int water, const char* skycolor) {
  return {_kyr_biome_type(type), _kyr_grass_palette_index(grass), _kyr_foliage_palette_index(foliage),
      _kyr_water_palette_index(water), _kyr_waterfogcolor(waterfogcolors[water]), _kyr_skycolor(skycolor),
      _kyr_fogcolor(overworld_fogcolor)};
}
// Serves each slice of a climate: type, grass and water stay those of the base, leaves and sky are
// passed in. Jungle_shore passes 12, the same leaves as its base, while Jungle_ocean passes 0.
Fields look(const BaseBiome& base, int foliage, const char* skycolor) {
  return look(base.type, base.grass, foliage, base.water, skycolor);
}

// Land, variants, depths and the flat biome all become a Biome here, where each Layer is split
// into a node and a depth. Only the upper end is cut to the world. The lower end goes in as given,
// so a caller that wants the floor of the world has to pass it.
Biome biome_of(Name name, Climate climate, int min_y, int max_y, const Ground& ground, const Fields& fields) {
  return {
      .name = name,
      .heat = climate.heat,
      .humidity = climate.humidity,
      .min_y = min_y,
      .max_y = std::min(max_y, kyr_vars::vars().mg_overworld_max),
      .blend = ground.blend,
      .top = ground.top.node,
      .filler = ground.filler.node,
      .stone = ground.stone,
      .water_top = ground.water_top.node,
      .river_water = ground.river_water,
      .riverbed = ground.riverbed.node,
      .dust = ground.dust,
      .top_depth = ground.top.depth,
      .filler_depth = ground.filler.depth,
      .water_top_depth = ground.water_top.depth,
      .riverbed_depth = ground.riverbed.depth,
      .fields = fields,
  };
}

// A linear search, enough for 35 rows. The reference points into the static table and stays valid.
// An unknown name throws std::logic_error, so a slip in overworld_biomes shows during
// registration.
const BaseBiome& base_named(Name name) {
  const auto found = std::ranges::find(bases, name, &BaseBiome::name);
  if (found == std::end(bases)) throw std::logic_error(cat("there is no biome ", name));
  return *found;
}

// The floor of the deep sea continues that of the sea above; further down only stone is left.
void register_depths(const BaseBiome& base) {
  // The sea must be registered by now, under the name of its base with _ocean: for Plains that is
  // Plains_ocean. Hence register_biomes gets here only after all variants are in.
  const Biome* ocean = find_biome(Name(cat(base.name, "_ocean")));
  if (!ocean) throw std::logic_error(cat(base.name, " has no ocean"));
  // The climate of the land, even where the sea above has its own: BambooJungle_ocean lies at 90
  // and 95, but BambooJungle_deep_ocean at 95 and 90.
  const Climate climate{base.heat, base.humidity};
  // The nodes come from the sea, the depths are fixed: ExtremeHills_ocean has 1 gravel, 4 gravel
  // as filler and 4 sand as riverbed, which become 2, 3 and 2. The names are copied before the
  // next biome is registered and ocean isn't read again, so it doesn't matter whether registering
  // moves the stored biomes.
  const Ground floor{
      .top = {ocean->top, 2},
      .filler = {ocean->filler, 3},
      .riverbed = {ocean->riverbed, 2},
      .blend = 5,
  };
  // From -31 to -16, directly below OCEAN_MIN. Leaves of 0 and ocean_skycolor hold for all
  // climates, even for ColdTaiga, whose ocean has leaves of 2 and another sky.
  register_biome(biome_of(
      cat(base.name, "_deep_ocean"), climate, DEEP_OCEAN_MIN, DEEP_OCEAN_MAX, floor, look(base, 0, ocean_skycolor)));
  // Starts one below the deep ocean, at -32, and goes down to the floor of the world. The empty
  // Ground leaves all nodes unset and all depths at 0. Leaves and sky are those of the base again.
  register_biome(biome_of(cat(base.name, "_underground"), climate, kyr_vars::vars().mg_overworld_min,
      DEEP_OCEAN_MIN - 1, {}, look(base, base.foliage, base.skycolor)));
}

}  // namespace

// The first pass registers each base followed by its variants; the depths wait for a second pass,
// since they read the seas. Plains gives Plains, Plains_beach and Plains_ocean in the first and
// Plains_deep_ocean and Plains_underground in the second. The limits in kyr_vars must be set
// before this runs, as biome_of reads them for each biome. register_grass_decoration looks up its
// colours in these biomes, so it has to come later.
void register_biomes() {
  for (const BaseBiome& base : bases) {
    const Climate climate{base.heat, base.humidity};
    register_biome(
        biome_of(base.name, climate, base.min_y, base.max_y, base.ground, look(base, base.foliage, base.skycolor)));
    // The whole table is scanned for each base, and rows that name it are taken in table order.
    // value_or falls back on the climate of the base when the row has none.
    for (const Variant& variant : variants)
      if (variant.base == base.name)
        register_biome(biome_of(variant.name, variant.climate.value_or(climate), variant.min_y, variant.max_y,
            variant.ground, look(base, variant.foliage, variant.skycolor)));
  }
  // An exception here leaves the depths registered so far in place and the remaining ones out.
  for (Name name : overworld_biomes) register_depths(base_named(name));
}

// One layer of grass, 3 of dirt, and dirt again in place of stone. There are no variants or depths
// for this biome, so its one range has to span all heights.
void register_classic_superflat_biome() {
  const Ground ground{.top = {"kyr_core:dirt_with_grass", 1}, .filler = {"kyr_core:dirt", 3}, .stone = "kyr_core:dirt"};
  // The look is that of Plains. biome_of leaves the lower end alone, so the range begins 512 below
  // mg_overworld_min, while sky is cut to mg_overworld_max.
  register_biome(biome_of(
      "flat", {50, 50}, kyr_vars::vars().mg_overworld_min - 512, sky, ground, look("medium", 0, 1, 0, "#78A7FF")));
}

}  // namespace tarnwick::kyr_biomes
