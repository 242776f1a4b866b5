// decorations.cpp: what stands on the ground of new land. The order counts:
// each decoration sees what the former ones left.
#include "default/parts.h"
#include "engine/mapgen/biomes.h"

namespace brenmoor::default_ {
namespace {

// The upper limit for whatever may grow at any height above its lowest.
constexpr int land_top = 31000;
constexpr Name grassy = "default:dirt_with_grass", snowy = "default:dirt_with_snow",
               jungle_ground = "default:dirt_with_rainforest_litter",
               pine_ground = "default:dirt_with_coniferous_litter", savanna_ground = "default:dry_dirt_with_dry_grass";

// The same field tells trees where to stand and others to stay away.
constexpr NoiseParams in_woods(double offset, double scale) { return even_noise(offset, scale, 250, 2, 3, 0.66); }
// Bushes need a noise above 0.4, since -0.004 + 0.01 * 0.4 is 0 and a share below zero plants
// nothing. Callers that pass the same seed get the same field, as the bush and the pine bush do.
constexpr NoiseParams in_bushes(int seed) { return even_noise(-0.004, 0.01, 100, seed, 3, 0.7); }
// Shared on purpose between rows: the drawn large cactus and the plain one gather in the same
// spots, and so do both kinds of papyrus. Cacti need a noise above a third, reeds one above 3/7.
constexpr NoiseParams cacti = even_noise(-0.0003, 0.0009, 200, 230, 3, 0.6),
                      reeds = even_noise(-0.3, 0.7, 200, 354, 3, 0.7);

// Drawings. Logs lie on the ground, along either axis, and need it flat.
enum Copying { turned, as_drawn, log_, corner };
// A row of the tables below, turned into a Decoration by add. A second ground or biome may be left
// out. Where fill isn't 0 the noise is ignored and can be {}.
struct Drawing {
  Name name, on[2];
  int square;
  NoiseParams noise;
  Name biomes[2];
  int min_y, max_y;
  const char* file;
  Copying kind;
  int offset = 0;
  double fill = 0;  // in place of the noise: the same share of the ground everywhere
};
// Opposite signs on the same field part the kinds of tree. At a noise of 0.5 the tall pine gets
// 0.01 + 0.024 = 0.034 and the small one 0.01 - 0.024, less than zero; at -0.5 it is the other way
// round. Between about -0.2 and 0.2 both grow. Apple trees and aspens lean apart in the same way.
constexpr Drawing forests[] = {
    // name, ground, side of the square, noise, biomes, from, up to, file, kind, offset, share in place of the noise
    {"default:apple_tree", {grassy}, 16, in_woods(0.024, 0.015), {"deciduous_forest"}, 1, land_top, "apple_tree",
        turned},
    {"default:apple_log", {grassy}, 16, in_woods(0.0012, 0.0007), {"deciduous_forest"}, 1, land_top, "apple_log", log_},
    {"default:emergent_jungle_tree", {jungle_ground}, 80, even_noise(0, 0.0025, 250, 2685, 3, 0.7), {"rainforest"}, 1,
        32, "emergent_jungle_tree", turned, -4},
    {"default:jungle_tree", {jungle_ground}, 80, {}, {"rainforest"}, 1, land_top, "jungle_tree", turned, 0, 0.1},
    {"default:jungle_tree(swamp)", {"default:dirt"}, 16, even_noise(0, -0.1, 200, 354, 1, 0.5), {"rainforest_swamp"},
        -1, 0, "jungle_tree", turned},
    {"default:jungle_log", {jungle_ground}, 80, {}, {"rainforest"}, 1, land_top, "jungle_log", log_, 0, 0.005},
    {"default:pine_tree", {snowy, pine_ground}, 16, in_woods(0.01, 0.048), {"taiga", "coniferous_forest"}, 4, land_top,
        "pine_tree", as_drawn},
    {"default:small_pine_tree", {snowy, pine_ground}, 16, in_woods(0.01, -0.048), {"taiga", "coniferous_forest"}, 4,
        land_top, "small_pine_tree", as_drawn},
    {"default:pine_log", {snowy, pine_ground}, 80, {}, {"taiga", "coniferous_forest"}, 4, land_top, "pine_log", log_, 0,
        0.0018},
    {"default:acacia_tree", {savanna_ground}, 16, in_woods(0, 0.002), {"savanna"}, 1, land_top, "acacia_tree", turned},
    {"default:acacia_log", {savanna_ground}, 16, in_woods(0, 0.001), {"savanna"}, 1, land_top, "acacia_log", log_},
    {"default:aspen_tree", {grassy}, 16, in_woods(0, -0.015), {"deciduous_forest"}, 1, land_top, "aspen_tree",
        as_drawn},
    {"default:aspen_log", {grassy}, 16, in_woods(0, -0.0008), {"deciduous_forest"}, 1, land_top, "aspen_log", log_},
    {"default:large_cactus", {"default:desert_sand"}, 16, cacti, {"desert"}, 4, land_top, "large_cactus", turned},
};
// Papyrus has 0 as both its lowest and highest level, so it grows at that one height only.
constexpr Drawing shrubs[] = {
    {"default:papyrus_on_dirt", {"default:dirt"}, 16, reeds, {"rainforest_swamp"}, 0, 0, "papyrus_on_dirt", corner},
    {"default:papyrus_on_dry_dirt", {"default:dry_dirt"}, 16, reeds, {"savanna_shore"}, 0, 0, "papyrus_on_dry_dirt",
        corner},
    {"default:bush", {grassy}, 16, in_bushes(137), {"grassland", "deciduous_forest"}, 1, land_top, "bush", as_drawn},
    {"default:blueberry_bush", {grassy, snowy}, 16, in_bushes(697), {"grassland", "snowy_grassland"}, 1, land_top,
        "blueberry_bush", as_drawn, 1},
    {"default:acacia_bush", {savanna_ground}, 16, in_bushes(90155), {"savanna"}, 1, land_top, "acacia_bush", as_drawn},
    {"default:pine_bush", {snowy}, 16, in_bushes(137), {"taiga", "snowy_grassland"}, 4, land_top, "pine_bush",
        as_drawn},
};

// Translates a row into what the engine takes. The kind decides how the drawing is turned and
// centred: turned and log_ get a random turn, corner is centred on neither axis, and a log on x
// only. A log always lies one above the usual place, whatever offset its row gives.
void add(const Drawing& d) {
  Decoration decoration{
      .name = d.name,
      .on = names_in(d.on),
      .square = d.square,
      .biomes = names_in(d.biomes),
      .min_y = d.min_y,
      .max_y = d.max_y,
      .file = cat(module_folder("default"), "/schematics/", d.file, ".mts"),
      .turn = d.kind == turned || d.kind == log_ ? Turn::random : Turn::by_0,
      .centre_x = d.kind != corner,
      .centre_z = d.kind == turned || d.kind == as_drawn,
      .offset = d.kind == log_ ? 1 : d.offset,
  };
  // Only one of the two is set. A fill of 0 means none was given, so a row can't ask for a share
  // of 0 this way.
  if (d.fill) decoration.fill = d.fill;
  else decoration.noise = d.noise;
  if (d.kind == log_) {
    // A log wants eight neighbours of the same ground as its own, which rules out slopes and
    // edges.
    decoration.next_to = decoration.on;
    decoration.next_to_count = 8;
  }
  register_decoration(decoration);
}

// Long grass gathers where the noise is high, short grass fills in where it is low.
struct Stage {
  Name name;
  double offset, scale;
};
// All five lengths read one field and meet at the same share: with a noise of 1 each row gives
// 0.06. At -0.5 grass_1 still has 0.03 - 0.015 = 0.015, while grass_2 to grass_5 are below zero
// and don't grow. To keep this, offset and scale of a new row should add up to 0.06.
constexpr Stage grass_stages[] = {{"default:grass_5", -0.03, 0.09}, {"default:grass_4", -0.015, 0.075},
    {"default:grass_3", 0, 0.06}, {"default:grass_2", 0.015, 0.045}, {"default:grass_1", 0.03, 0.03}};
// These add up to 0.06 as well, but the two shortest have a negative scale and get denser as the
// noise falls: at -1 the shortest has 0.12 and the longest -0.04.
constexpr Stage dry_grasses[] = {{"default:dry_grass_5", 0.01, 0.05}, {"default:dry_grass_4", 0.03, 0.03},
    {"default:dry_grass_3", 0.05, 0.01}, {"default:dry_grass_2", 0.07, -0.01}, {"default:dry_grass_1", 0.09, -0.03}};
struct Fern {
  Name name;
  int seed;
};
// Each length has a seed of its own, so unlike the grasses they spread independently of each
// other.
constexpr Fern ferns[] = {{"default:fern_3", 14936}, {"default:fern_2", 801}, {"default:fern_1", 5}};

// The common case of a single plant on top of the ground, with the name used for both the
// decoration and the node. Callers change the fields in which their plant differs before they
// register it.
Decoration plants(Name name, List<Name> on, const NoiseParams& noise, List<Name> biomes, int min_y, int max_y) {
  return {
      .name = name,
      .on = on,
      .square = 16,
      .noise = noise,
      .biomes = biomes,
      .min_y = min_y,
      .max_y = max_y,
      .nodes = {name},
  };
}

void add_grasses() {
  for (const Stage& grass : grass_stages)
    register_decoration(plants(grass.name, {grassy}, even_noise(grass.offset, grass.scale, 200, 329, 3, 0.6),
        {"grassland", "deciduous_forest"}, 1, land_top));
  for (const Stage& grass : dry_grasses)
    register_decoration(plants(grass.name, {savanna_ground}, even_noise(grass.offset, grass.scale, 200, 329, 3, 0.6),
        {"savanna"}, 1, land_top));
  for (const Fern& fern : ferns)
    register_decoration(plants(
        fern.name, {pine_ground}, even_noise(0, 0.2, 100, fern.seed, 3, 0.7), {"coniferous_forest"}, 6, land_top));

  Decoration jungle_grass = plants("default:junglegrass", {jungle_ground}, {}, {"rainforest"}, 1, land_top);
  jungle_grass.noise = {};
  // A fixed share in place of the noise, as with the jungle trees: one node in ten throughout the
  // rainforest.
  jungle_grass.fill = 0.1;
  jungle_grass.square = 80;
  register_decoration(jungle_grass);
  Decoration shrub = plants("default:dry_shrub", {"default:desert_sand", "default:sand", "default:silver_sand"},
      even_noise(0, 0.02, 200, 329, 3, 0.6), {"desert", "sandstone_desert", "cold_desert"}, 2, land_top);
  shrub.byte = 4;
  register_decoration(shrub);
  // With absvalue the noise is folded to its distance from zero, so marram grows where that is
  // more than 0.175, as 4 * 0.175 = 0.7. A spread of 16 keeps the tufts small, and squares of 4
  // are fine enough to follow them.
  NoiseParams dunes = even_noise(-0.7, 4.0, 16, 513337, 1, 0);
  dunes.absvalue = dunes.eased = dunes.eased_given = true;
  Decoration marram =
      plants("default:marram_grass", {"default:sand"}, dunes, {"coniferous_forest_dunes", "grassland_dunes"}, 4, 6);
  marram.square = 4;
  // Replaces the one node that plants took from the name, because marram comes in three lengths.
  marram.nodes = {"default:marram_grass_1", "default:marram_grass_2", "default:marram_grass_3"};
  register_decoration(marram);
}

// Takes the place of the surface node itself.
Decoration patches(List<Name> on, const NoiseParams& noise, List<Name> biomes, int min_y, int max_y, List<Name> nodes) {
  // The offset of -1 moves the node from above the ground down into it, and force is needed
  // because that place is already filled. No name is set; callers that want one add it.
  return {
      .on = on,
      .square = 4,
      .noise = noise,
      .biomes = biomes,
      .min_y = min_y,
      .max_y = max_y,
      .nodes = nodes,
      .offset = -1,
      .force = true,
  };
}

void add_tundra_patches() {
  // Has to come before the snow, which lists moss among the grounds it lies on.
  register_decoration(patches({"default:permafrost_with_stones"}, even_noise(-0.8, 2.0, 100, 53995, 3, 1.0), {"tundra"},
      2, 50, {"default:permafrost_with_moss"}));
  // Snow lies on top and replaces nothing, hence no offset and no force, and patches isn't used.
  register_decoration({
      .on = {"default:permafrost_with_moss", "default:permafrost_with_stones", "default:stone", "default:gravel"},
      .square = 4,
      .noise = even_noise(0, 1.0, 100, 172555, 3, 1.0),
      .biomes = {"tundra", "tundra_beach"},
      .min_y = 1,
      .max_y = 50,
      .nodes = {"default:snow"},
  });
}

// Corals and kelp both replace sand, and their depths overlap from -8 to -5, but they have no
// ocean in common, so neither takes the other's place.
void add_sea_life() {
  // -4 + 4 * noise is above zero only for a noise above 1, which takes several octaves adding up.
  // Corals therefore stay rare but stand dense where they occur.
  Decoration corals = patches({"default:sand"}, even_noise(-4, 4, 50, 7013, 3, 0.7),
      {"desert_ocean", "savanna_ocean", "rainforest_ocean"}, -8, -2,
      {"default:coral_green", "default:coral_pink", "default:coral_cyan", "default:coral_brown", "default:coral_orange",
          "default:coral_skeleton"});
  corals.name = "default:corals";
  register_decoration(corals);
  Decoration kelp = patches({"default:sand"}, even_noise(-0.04, 0.1, 200, 87112, 3, 0.7),
      {"taiga_ocean", "snowy_grassland_ocean", "grassland_ocean", "coniferous_forest_ocean", "deciduous_forest_ocean",
          "sandstone_desert_ocean", "cold_desert_ocean"},
      -10, -5, {"default:sand_with_kelp"});
  kelp.name = "default:kelp";
  // Wider squares than the 4 that patches sets, so the noise is sampled more coarsely than for
  // corals.
  kelp.square = 16;
  kelp.byte = 48;
  kelp.max_byte = 96;
  register_decoration(kelp);
}

}  // namespace

// A separate and smaller set for the v6 map generator. The biome lists are empty, so ground,
// height and noise alone decide where things grow.
void register_mgv6_decorations() {
  Decoration papyrus = plants("default:papyrus", {grassy}, even_noise(-0.3, 0.7, 100, 354, 3, 0.7), {}, 1, 1);
  papyrus.height = 2;
  papyrus.max_height = 4;
  // At least one neighbour must be water. Together with the fixed level of 1 this keeps papyrus on
  // the shore, two to four nodes high.
  papyrus.next_to = {"default:water_source"};
  papyrus.next_to_count = 1;
  register_decoration(papyrus);
  Decoration cactus =
      plants("default:cactus", {"default:desert_sand"}, even_noise(-0.012, 0.024, 100, 230, 3, 0.6), {}, 1, 30);
  cactus.height = 3;
  cactus.max_height = 4;
  register_decoration(cactus);
  // All five lengths share one field and one density here, so they stand mixed instead of in
  // stages.
  for (int length = 1; length <= 5; ++length)
    register_decoration(
        plants(cat("default:grass_", length), {grassy}, even_noise(0, 0.007, 100, 329, 3, 0.6), {}, 1, 30));
  Decoration shrub =
      plants("default:dry_shrub", {"default:desert_sand", snowy}, even_noise(0, 0.035, 100, 329, 3, 0.6), {}, 1, 30);
  shrub.byte = 4;
  register_decoration(shrub);
}

// Bare patches come first because they turn the savanna's ground into dry dirt, on which the later
// savanna grasses, bushes and trees find no place. Their share, -1.5 - 1.5 * noise, is above zero
// only for a noise below -1. Drawings go before the small plants, which then fill what is left.
void register_decorations() {
  // Bare ground where the dry grass is thinnest, before anything stands on it.
  register_decoration(patches(
      {savanna_ground}, even_noise(-1.5, -1.5, 200, 329, 4, 1.0), {"savanna"}, 1, land_top, {"default:dry_dirt"}));
  // The giant tree needs chunks of at least 5 blocks, 80 nodes, a side. A setting that is missing
  // or no number counts as 0 and leaves the tree out.
  const bool has_room_for_giants = read_number(map_setting("chunksize")).value_or(0) >= 5;
  // The string_view makes this compare the text; two bare char pointers would be compared by
  // address.
  for (const Drawing& drawing : forests)
    if (has_room_for_giants || std::string_view(drawing.file) != "emergent_jungle_tree") add(drawing);
  // Comes after the large cactus of the forests table and uses its field, with plain columns of
  // two to five nodes.
  Decoration cactus = plants("default:cactus", {"default:desert_sand"}, cacti, {"desert"}, 4, land_top);
  cactus.height = 2;
  cactus.max_height = 5;
  register_decoration(cactus);
  for (const Drawing& drawing : shrubs) add(drawing);
  add_grasses();
  add_tundra_patches();
  add_sea_life();
}

}  // namespace brenmoor::default_
