// templates.cpp: grass, sea plants and corals, each kind spread over its biomes in the same way.
#include "kyr_biomes/templates.h"
#include <stdexcept>
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_biomes {
namespace {

// brain is kind 1 and stands at place 0. Raise coral_kinds without adding a name and the last
// entry is null, which std::string can't take.
constexpr const char* corals[coral_kinds] = {"brain", "horn", "bubble", "tube", "fire"};

struct SeaFloor {
  Name floor, plant;
};
constexpr SeaFloor seagrass[] = {{"kyr_core:dirt", "kyr_ocean:seagrass_dirt"},
    {"kyr_core:sand", "kyr_ocean:seagrass_sand"}, {"kyr_core:gravel", "kyr_ocean:seagrass_gravel"},
    {"kyr_core:redsand", "kyr_ocean:seagrass_redsand"}};
// There is no row for red sand, so kelp isn't placed there, though seagrass is.
constexpr SeaFloor kelp[] = {{"kyr_core:dirt", "kyr_ocean:kelp_dirt"}, {"kyr_core:sand", "kyr_ocean:kelp_sand"},
    {"kyr_core:gravel", "kyr_ocean:kelp_gravel"}};

}  // namespace

int grass_colour(Name biome) {
  const Biome* found = find_biome(biome);
  if (!found) throw std::logic_error(cat("plants need the colour of a biome that isn't there: ", biome));
  // A biome registered without a grass index counts as colour 0.
  return found->fields[_kyr_grass_palette_index].value_or(0);
}

Text schematic_file(Name module, Name stem) { return cat(module_folder(module), "/schematics/", stem, ".mts"); }

void register_grass_decoration(Name grasstype, double offset, double scale, Names biomes) {
  const bool fern = grasstype == "fern";
  Decoration plant{
      .square = 16,
      .noise = NoiseParams{.offset = offset, .scale = scale, .spread = {200, 200, 200}, .seed = fern ? 333 : 420},
      .min_y = 1,
      .max_y = kyr_vars::vars().mg_overworld_max,
  };
  if (fern) {
    plant.on = {"group:grass_block_no_snow", "kyr_core:podzol", "kyr_mud:mud"};
    plant.nodes = {"kyr_flowers:fern"};
  } else {
    plant.on = {"group:grass_block_no_snow", "kyr_mud:mud"};
    plant.nodes = {"kyr_flowers:tallgrass"};
  }
  // One decoration for each biome, since byte holds a single colour. The same plant is used again
  // with only biome and byte changed; an empty list registers nothing.
  for (Name biome : biomes) {
    plant.biomes = {biome};
    plant.byte = grass_colour(biome);
    register_decoration(plant);
  }
}

// The plants take the place of the sea floor and hold it in them. The byte of kelp is its height in sixteenths.
void register_seagrass_decoration(Name grasstype, double offset, double scale, Names biomes) {
  const bool is_kelp = grasstype == "kelp";
  // An offset of -1 with force puts the plant into the floor node itself.
  Decoration plant{
      .square = 16,
      .noise = NoiseParams{.offset = offset, .scale = scale, .spread = {100, 100, 100}, .seed = is_kelp ? 32 : 16},
      .biomes = biomes,
      .min_y = DEEP_OCEAN_MIN,
      .max_y = is_kelp ? -6 : 0,
      .offset = -1,
      .force = true,
  };
  // From 16 / 16 = 1 up to 96 / 16 = 6 nodes high.
  if (is_kelp) {
    plant.byte = 16;
    plant.max_byte = 96;
  }
  // The tables differ in length, so both become spans to give the conditional one type.
  for (const SeaFloor& row : is_kelp ? std::span<const SeaFloor>(kelp) : std::span<const SeaFloor>(seagrass)) {
    plant.on = {row.floor};
    plant.nodes = {row.plant};
    register_decoration(plant);
  }
}

// ck must lie within 1 to coral_kinds; nothing checks it before the array is read.
void register_coral_decos(int ck) {
  const std::string kind = corals[ck - 1];
  const Decoration everywhere{
      .biomes = Names(warm_oceans),
      .min_y = coral_min,
      .max_y = coral_max,
      .force = true,
      .floors = true,
  };
  Decoration reef = everywhere;
  reef.on = {"group:sand", "kyr_core:gravel", "kyr_mud:mud"};
  reef.square = 80;
  reef.noise = reef_noise;
  reef.turn = Turn::random;
  for (int form : {1, 2}) {
    reef.file = schematic_file("kyr_structures", cat("kyr_structures_coral_", kind, "_", form));
    register_decoration(reef);
  }
  // Plants and fans look for coral blocks of their own kind, so the two reefs have to be
  // registered first.
  Decoration plant = everywhere;
  plant.on = {Name(cat("kyr_ocean:", kind, "_coral_block"))};
  plant.square = 16;
  plant.fill = 3;
  plant.nodes = {Name(cat("kyr_ocean:", kind, "_coral"))};
  register_decoration(plant);
  // Ground, square and heights stay as for the plant above; only share and node change.
  plant.fill = 7;
  plant.nodes = {Name(cat("kyr_ocean:", kind, "_coral_fan"))};
  register_decoration(plant);
}

}  // namespace tarnwick::kyr_biomes
