// biomes.cpp: twelve climates, each with its layers from the land down to the deep rock.
#include "default/parts.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::default_ {
namespace {

constexpr int top = 31000;

struct Ground {
  Name node;
  int depth;
};
struct Dungeon {
  Name wall, other_wall, stair;
};
constexpr Dungeon cobble{"default:cobble", "default:mossycobble", "stairs:stair_cobble"},
    desert_stone{"default:desert_stone", "", "stairs:stair_desert_stone"},
    sandstone{"default:sandstonebrick", "", "stairs:stair_sandstone_block"}, ice{"default:ice", "", "stairs:stair_ice"};
// none has no node and a depth of 0. It must be written out where a layer should have no riverbed,
// since Rest starts with a sandy one.
constexpr Ground sandy{"default:sand", 2}, gravelly{"default:gravel", 2}, none{};
constexpr Name wet = "default:water_source";

// What a layer leaves out takes these values: a riverbed of sand two deep, dungeons of cobble, no
// blending, and no stone, river water or cave liquid of its own. A change here therefore reaches
// each layer that doesn't name the field.
struct Rest {
  int blend = 0;
  Name cave_liquid = {};
  Ground riverbed = sandy;
  Dungeon dungeon = cobble;
  Name stone = {}, river_water = {};
  Ground water_top = {};
};
// The heights of a climate join without gap or overlap: in the tundra 47 and up, 2 to 46, -3 to 1
// and -255 to -4. Whoever moves one border must move the neighbour's too.
struct Layer {
  Name name;
  int min_y, max_y;
  Name dust;
  Ground top, filler;
  Rest rest = {};
};
// From the top down; the rock below all of them has a name of its own.
constexpr int most_layers = 4;
// Heat and humidity stand here once, so that the layers of a climate share them and differ by
// height. Places in layers that are not filled have an empty name, by which register_biomes skips
// them. The tundra uses all four, so a fifth layer needs a higher most_layers.
struct Climate {
  Name deep;
  double heat, humidity;
  Layer layers[most_layers];
};

// The taiga row reads: from y 4 up to 31000, dusted with snow, one node of snowy dirt over three
// of dirt. The lowest layer of each climate ends at -255, where the deep biome takes over, and is
// the one that names water as its cave liquid. Stone and dungeons belong to a layer and not to the
// climate, so both layers of the desert have to name desert stone.
constexpr Climate climates[] = {
    // its deep biome, heat, humidity, layers by height
    {"icesheet_under", 0, 73,
        {
            {"icesheet", -8, top, "default:snowblock", {"default:snowblock", 1}, {"default:snowblock", 3},
                {
                    .riverbed = gravelly,
                    .dungeon = ice,
                    .stone = "default:cave_ice",
                    .river_water = "default:ice",
                    .water_top = {"default:ice", 10},
                }},
            {"icesheet_ocean", -255, -9, "default:snowblock", {"default:sand", 1}, {"default:sand", 3},
                {.cave_liquid = wet, .riverbed = none, .water_top = {"default:ice", 10}}},
        }},
    {"tundra_under", 0, 40,
        {
            {"tundra_highland", 47, top, "default:snow", none, none, {.riverbed = gravelly}},
            {"tundra", 2, 46, "", {"default:permafrost_with_stones", 1}, {"default:permafrost", 1},
                {.blend = 4, .riverbed = gravelly}},
            {"tundra_beach", -3, 1, "", {"default:gravel", 1}, {"default:gravel", 2},
                {.blend = 1, .riverbed = gravelly}},
            {"tundra_ocean", -255, -4, "", {"default:sand", 1}, {"default:sand", 3},
                {.blend = 1, .cave_liquid = wet, .riverbed = gravelly}},
        }},
    {"taiga_under", 25, 70,
        {
            {"taiga", 4, top, "default:snow", {"default:dirt_with_snow", 1}, {"default:dirt", 3}},
            {"taiga_ocean", -255, 3, "default:snow", {"default:sand", 1}, {"default:sand", 3},
                {.blend = 1, .cave_liquid = wet}},
        }},
    {"snowy_grassland_under", 20, 35,
        {
            {"snowy_grassland", 4, top, "default:snow", {"default:dirt_with_snow", 1}, {"default:dirt", 1}},
            {"snowy_grassland_ocean", -255, 3, "default:snow", {"default:sand", 1}, {"default:sand", 3},
                {.blend = 1, .cave_liquid = wet}},
        }},
    {"grassland_under", 50, 35,
        {
            {"grassland", 6, top, "", {"default:dirt_with_grass", 1}, {"default:dirt", 1}},
            {"grassland_dunes", 4, 5, "", {"default:sand", 1}, {"default:sand", 2}, {.blend = 1}},
            {"grassland_ocean", -255, 3, "", {"default:sand", 1}, {"default:sand", 3}, {.cave_liquid = wet}},
        }},
    {"coniferous_forest_under", 45, 70,
        {
            {"coniferous_forest", 6, top, "", {"default:dirt_with_coniferous_litter", 1}, {"default:dirt", 3}},
            {"coniferous_forest_dunes", 4, 5, "", {"default:sand", 1}, {"default:sand", 3}, {.blend = 1}},
            {"coniferous_forest_ocean", -255, 3, "", {"default:sand", 1}, {"default:sand", 3}, {.cave_liquid = wet}},
        }},
    {"deciduous_forest_under", 60, 68,
        {
            {"deciduous_forest", 1, top, "", {"default:dirt_with_grass", 1}, {"default:dirt", 3}},
            {"deciduous_forest_shore", -1, 0, "", {"default:dirt", 1}, {"default:dirt", 3}},
            {"deciduous_forest_ocean", -255, -2, "", {"default:sand", 1}, {"default:sand", 3},
                {.blend = 1, .cave_liquid = wet}},
        }},
    {"desert_under", 92, 16,
        {
            {"desert", 4, top, "", {"default:desert_sand", 1}, {"default:desert_sand", 1},
                {.dungeon = desert_stone, .stone = "default:desert_stone"}},
            {"desert_ocean", -255, 3, "", {"default:sand", 1}, {"default:sand", 3},
                {.blend = 1, .cave_liquid = wet, .dungeon = desert_stone, .stone = "default:desert_stone"}},
        }},
    {"sandstone_desert_under", 60, 0,
        {
            {"sandstone_desert", 4, top, "", {"default:sand", 1}, {"default:sand", 1},
                {.dungeon = sandstone, .stone = "default:sandstone"}},
            {"sandstone_desert_ocean", -255, 3, "", {"default:sand", 1}, {"default:sand", 3},
                {.cave_liquid = wet, .dungeon = sandstone, .stone = "default:sandstone"}},
        }},
    {"cold_desert_under", 40, 0,
        {
            {"cold_desert", 4, top, "", {"default:silver_sand", 1}, {"default:silver_sand", 1}},
            {"cold_desert_ocean", -255, 3, "", {"default:sand", 1}, {"default:sand", 3},
                {.blend = 1, .cave_liquid = wet}},
        }},
    {"savanna_under", 89, 42,
        {
            {"savanna", 1, top, "", {"default:dry_dirt_with_dry_grass", 1}, {"default:dry_dirt", 1}},
            {"savanna_shore", -1, 0, "", {"default:dry_dirt", 1}, {"default:dry_dirt", 3}},
            {"savanna_ocean", -255, -2, "", {"default:sand", 1}, {"default:sand", 3}, {.blend = 1, .cave_liquid = wet}},
        }},
    {"rainforest_under", 86, 65,
        {
            {"rainforest", 1, top, "", {"default:dirt_with_rainforest_litter", 1}, {"default:dirt", 3}},
            {"rainforest_swamp", -1, 0, "", {"default:dirt", 1}, {"default:dirt", 3}},
            {"rainforest_ocean", -255, -2, "", {"default:sand", 1}, {"default:sand", 3},
                {.blend = 1, .cave_liquid = wet}},
        }},
};

// Joins the climate's heat and humidity with one layer and splits each Ground into a node and a
// depth. C++ wants the named fields in the order in which Biome declares them, so a new one must
// go in its proper place.
Biome biome_of(const Layer& layer, const Climate& climate) {
  Biome biome{
      .name = layer.name,
      .heat = climate.heat,
      .humidity = climate.humidity,
      .min_y = layer.min_y,
      .max_y = layer.max_y,
      .blend = layer.rest.blend,
      .top = layer.top.node,
      .filler = layer.filler.node,
      .stone = layer.rest.stone,
      .water_top = layer.rest.water_top.node,
      .river_water = layer.rest.river_water,
      .riverbed = layer.rest.riverbed.node,
      .dust = layer.dust,
      .top_depth = layer.top.depth,
      .filler_depth = layer.filler.depth,
      .water_top_depth = layer.rest.water_top.depth,
      .riverbed_depth = layer.rest.riverbed.depth,
      .dungeon = layer.rest.dungeon.wall,
      .dungeon_alternative = layer.rest.dungeon.other_wall,
      .dungeon_stair = layer.rest.dungeon.stair,
  };
  // The biome takes a list of liquids. Without a name it is left untouched, because a list with
  // one empty name is not the same as no list.
  if (!layer.rest.cave_liquid.empty()) biome.cave_liquid = {layer.rest.cave_liquid};
  return biome;
}

}  // namespace

// Registers a climate's layers from the top down and then its deep biome. The table yields 31
// layers and 12 deep biomes, 43 in all.
void register_biomes() {
  for (const Climate& climate : climates) {
    // The array has four places for each climate, whether they are filled or not; the taiga, for
    // example, leaves two empty.
    for (const Layer& layer : climate.layers)
      if (!layer.name.empty()) register_biome(biome_of(layer, climate));
    // Begins one node below the -255 of the lowest layers; if that border moves, -256 must move
    // with it. It sets no top, filler or stone, so those keep what Biome gives them. Its dungeons
    // are of cobble even under the deserts, and its caves may hold water or lava.
    register_biome({
        .name = climate.deep,
        .heat = climate.heat,
        .humidity = climate.humidity,
        .min_y = -31000,
        .max_y = -256,
        .cave_liquid = {"default:water_source", "default:lava_source"},
        .dungeon = cobble.wall,
        .dungeon_alternative = cobble.other_wall,
        .dungeon_stair = cobble.stair,
    });
  }
}

}  // namespace brenmoor::default_
