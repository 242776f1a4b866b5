// dimensions.cpp: the biomes of the Nether and the End, and the ground of the Nether's.
#include "kyr_biomes/templates.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_biomes {
namespace {

constexpr Name netherrack = "kyr_nether:netherrack", soul_soil = "kyr_blackstone:soul_soil",
               soul_sand = "kyr_nether:soul_sand", glowstone = "kyr_nether:glowstone", magma = "kyr_nether:magma",
               gravel = "kyr_core:gravel", blackstone = "kyr_blackstone:blackstone";

// Blackstone has to stay last, since the list below is this one without its end.
constexpr Name ground[] = {
    netherrack, glowstone, "kyr_blackstone:nether_gold", "kyr_nether:quartz_ore", gravel, soul_sand, magma, blackstone};
// The first seven of the eight nodes. A node added to the list must go before blackstone, and the
// 7 must grow with it.
constexpr Names ground_without_blackstone{ground, 7};
constexpr Name ground_of_valley[] = {netherrack, glowstone, magma};
constexpr Name around_soul_sand[] = {netherrack, soul_soil}, around_blackstone[] = {netherrack, glowstone, gravel};

// A count of 0, as an empty pair of braces gives, means that the biome has no lumps.
struct Lumps {
  Name ore;
  Names in;
  int count, size;
};
// Heat and humidity decide where a biome lies among the others. The lists in covered and in lumps
// point to the arrays above.
struct NetherBiome {
  Name name, top;
  double heat, humidity;
  const char* fogcolor;
  Names covered;  // by its top node
  bool ceilings;  // these, too
  Lumps lumps;
};
// Each list of covered nodes contains netherrack, the filler and stone of all these biomes, so the
// top node can settle on the plain rock.
constexpr NetherBiome nether_biomes[] = {
    {"Nether", netherrack, 100, 0, "#330808", ground_without_blackstone, false, {}},
    {"SoulsandValley", soul_soil, 77, 33, "#1B4745", ground_of_valley, true, {soul_sand, around_soul_sand, 225, 15}},
    {"CrimsonForest", "kyr_crimson:crimson_nylium", 60, 47, "#330303", ground, false, {}},
    {"WarpedForest", "kyr_crimson:warped_nylium", 37, 70, "#1A051A", ground, false, {}},
    {"BasaltDelta", "kyr_blackstone:basalt", 27, 80, "#685F70", ground, false,
        {blackstone, around_blackstone, 400, 20}},
};

// The island of the End lies in the middle, a bare ring around it. The other biomes share what is beyond.
struct EndBiome {
  // One number serves as both heat and humidity. A reach of 0 means that the biome has no area of
  // its own.
  Name name;
  double climate;
  int reach;
};
// The first five have the same climate, so it does not favour any of them over the others. The
// last two are limited by their reach: a place at x = 700, z = 0 is within 1250 but not within
// 650, so it can be EndBorder and not EndIsland.
constexpr EndBiome end_biomes[] = {
    {"End", 1000, 0},
    {"EndBarrens", 1000, 0},
    {"EndMidlands", 1000, 0},
    {"EndHighlands", 1000, 0},
    {"EndSmallIslands", 1000, 0},
    {"EndBorder", 500, 1250},
    {"EndIsland", 50, 650},
};

// Grass and foliage are indices into palettes. The water index and the colour of the fog under
// water are the same for all biomes of both dimensions.
Fields look(const char* type, int grass, int foliage, const char* skycolor, const char* fogcolor) {
  return {_kyr_biome_type(type), _kyr_grass_palette_index(grass), _kyr_foliage_palette_index(foliage),
      _kyr_water_palette_index(0), _kyr_waterfogcolor(default_waterfogcolor), _kyr_skycolor(skycolor),
      _kyr_fogcolor(fogcolor)};
}

// Nothing is left bare of the bedrock that closes the Nether above and below.
void cover_bedrock() {
  const kyr_vars::Vars& v = kyr_vars::vars();
  // A fill of 10 means every place, so no bedrock is skipped.
  const Decoration cover{.on = {"kyr_core:bedrock"}, .square = 16, .fill = 10, .nodes = {netherrack}};
  // The roof gets 6 to 10 nodes hanging from the bedrock and the floor 7 to 14 standing on it.
  // Their ranges meet at the top of the lava sea, so that neither treats the bedrock of the other.
  Decoration roof = cover;
  roof.min_y = v.mg_lava_nether_max;
  roof.max_y = v.mg_nether_max + 15;
  roof.ceilings = true;
  roof.height = 6;
  roof.max_height = 10;
  register_decoration(roof);
  Decoration floor = cover;
  floor.min_y = v.mg_nether_min - 10;
  floor.max_y = v.mg_lava_nether_max;
  // With force the column also replaces what already fills its place. The roof has no force and
  // only fills what is free.
  floor.floors = floor.force = true;
  floor.height = 7;
  floor.max_height = 14;
  register_decoration(floor);
}

// Registers the biome first and then the decoration and the lumps that name it. Water and cave
// liquid are air, so no water appears in the Nether.
void register_nether_biome(const NetherBiome& biome) {
  const kyr_vars::Vars& v = kyr_vars::vars();
  register_biome({
      .name = biome.name,
      .heat = biome.heat,
      .humidity = biome.humidity,
      .min_y = v.mg_nether_min,
      .max_y = v.mg_nether_max + 80,
      .top = biome.top,
      .filler = netherrack,
      .stone = netherrack,
      .water = "air",
      .river_water = "air",
      .cave_liquid = {"air"},
      .fields = look("hot", 17, 3, nether_skycolor, biome.fogcolor),
  });
  // Lays the top node on open floors above the lava sea, and under ceilings too where the biome
  // asks for it.
  register_decoration({
      .on = biome.covered,
      .square = 16,
      .fill = 10,
      .biomes = {biome.name},
      .min_y = v.mg_lava_nether_max,
      .max_y = v.mg_nether_deco_max,
      .nodes = {biome.top},
      .floors = true,
      .ceilings = biome.ceilings,
  });
  if (biome.lumps.count)
    register_ore({
        .kind = OreKind::blob,
        .ore = biome.lumps.ore,
        .in = biome.lumps.in,
        .scarcity = 100,
        .count = biome.lumps.count,
        .size = biome.lumps.size,
        .min_y = v.mg_lava_nether_max,
        .max_y = v.mg_nether_deco_max,
        .biomes = {biome.name},
        .noise = blob_noise,
    });
}

void register_end_biome(const EndBiome& biome) {
  const kyr_vars::Vars& v = kyr_vars::vars();
  Biome def{
      .name = biome.name,
      .heat = biome.climate,
      .humidity = biome.climate,
      .blend = 16,
      .filler = "air",
      .stone = "air",
      .water = "air",
      .river_water = "air",
      .cave_liquid = {"air"},
      .fields = look("medium", 0, 0, end_skycolor, end_fogcolor),
  };
  // The area is a box around the origin. A reach of 650 gives x and z from -650 to 650, and 512
  // nodes of height from the bottom of the End.
  if (const int r = biome.reach) def.area = Biome::Area{{-r, v.mg_end_min, -r}, {r, v.mg_end_min + 512, r}};
  // EndIsland is bounded by its area alone. EndBorder has both an area and these limits.
  if (biome.name != "EndIsland") {
    def.min_y = v.mg_end_min;
    def.max_y = v.mg_end_max + 80;
  }
  register_biome(def);
}

}  // namespace

void register_dimension_biomes() {
  // The bedrock is covered first, so that the top nodes of the biomes find netherrack there to lie
  // on.
  cover_bedrock();
  for (const NetherBiome& biome : nether_biomes) register_nether_biome(biome);
  for (const EndBiome& biome : end_biomes) register_end_biome(biome);
}

}  // namespace tarnwick::kyr_biomes
