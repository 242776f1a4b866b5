// ocean.cpp: ruins, wrecks and temples on the sea floor.
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_structures/parts.h"

namespace tarnwick::kyr_structures {
namespace {

// Registers wrecks, temples and ruins for the sea floor. Their biomes are built by oceans from the
// names of the lands beside the sea, and the same two lists keep cold and warm ruins apart. Once
// ruins and temples stand, drain clears the water from their parts above the sea. finish_temple
// does this first and then puts guardians on the steps that still have water above them.
// spawn_mobs marks those steps, and the two spawn registrations watch the same node for later
// guardians.
constexpr const char* chest = "kyr_chests:chest_small";
constexpr const char* cold_lands[] = {"RoofedForest", "BirchForestM", "BirchForest", "IcePlains", "ExtremeHillsM",
    "SunflowerPlains", "MegaSpruceTaiga", "IcePlainsSpikes", "StoneBeach", "ColdTaiga", "Forest", "FlowerForest",
    "MegaTaiga", "ExtremeHills+", "ExtremeHills", "Taiga"};
constexpr const char* warm_lands[] = {"JungleEdgeM", "Jungle", "Savanna", "MesaPlateauF", "Swampland", "Mesa", "Plains",
    "MesaPlateauFM", "MushroomIsland", "SavannaM", "JungleEdge", "MesaBryce", "Desert", "JungleM"};
constexpr Name step = "kyr_stairs:slab_prismarine_dark";

// What lies in their chests

constexpr LootRow ruins_loot[] = {
    // item, weight, least, most, enchanted
    {"kyr_core:coal_lump", 25, 1, 4},
    {"kyr_farming:wheat_item", 25, 2, 3},
    {"kyr_core:gold_nugget", 25, 1, 3},
    {"kyr_books:book", 10, 1, 1, enchanted},
    {"kyr_fishing:fishing_rod_enchanted", 20, 1, 1, enchanted},
    {"kyr_core:emerald", 15},
    {"kyr_armor:chestplate_leather", 15},
    {"kyr_core:apple_gold", 20},
    {"kyr_armor:helmet_gold", 15},
    {"kyr_core:gold_ingot", 15, 2, 7},
    {"kyr_core:iron_ingot", 15, 1, 5},
    {"kyr_core:apple_gold_enchanted", 2},
};

constexpr LootRow wreck_supplies[] = {
    {"kyr_sus_stew:stew", 10},
    {"kyr_core:paper", 8, 1, 12},
    {"kyr_farming:wheat_item", 7, 8, 21},
    {"kyr_farming:carrot_item", 7, 4, 8},
    {"kyr_farming:potato_item_poison", 7, 2, 6},
    {"kyr_farming:potato_item", 7, 2, 6},
    {"kyr_core:coal_lump", 6, 2, 8},
    {"kyr_mobitems:rotten_flesh", 5, 5, 24},
    {"kyr_farming:potato_item", 3, 1, 5},
    {"kyr_armor:helmet_leather_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:chestplate_leather_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:leggings_leather_enchanted", 3, 1, 1, enchanted},
    {"kyr_armor:boots_leather_enchanted", 3, 1, 1, enchanted},
    {"kyr_bamboo:bamboo", 2, 1, 3},
    {"kyr_farming:pumpkin", 2, 1, 3},
    {"kyr_tnt:tnt", 1, 1, 2},
};

// The weights add up to 230, so iron ingots with 90 make up about 39 of 100 draws.
constexpr LootRow wreck_treasure[] = {
    {"kyr_core:iron_ingot", 90, 1, 5},
    {"kyr_core:iron_nugget", 50, 1, 10},
    {"kyr_core:emerald", 40, 1, 5},
    {"kyr_core:lapis", 20, 1, 10},
    {"kyr_core:gold_ingot", 10, 1, 5},
    {"kyr_core:gold_nugget", 10, 1, 10},
    {"kyr_experience:bottle", 5},
    {"kyr_core:diamond", 5},
};

constexpr LootRow wreck_charts[] = {
    {"kyr_core:paper", 20, 1, 10},
    {"kyr_mobitems:feather", 10, 1, 5},
    {"kyr_books:book", 5, 1, 5},
    {"kyr_clock:clock"},
    {"kyr_compass:compass"},
    {"kyr_maps:empty_map"},
    {"kyr_armor:coast", 20, 2, 2},
};

constexpr LootRow temple_supplies[] = {
    {"kyr_sus_stew:stew", 10},
    {"kyr_core:paper", 8, 1, 12},
    {"kyr_fishing:fish_raw", 5, 8, 21},
    {"kyr_fishing:salmon_raw", 7, 4, 8},
    {"kyr_tnt:tnt", 1, 1, 2},
};

constexpr LootRow temple_treasure[] = {
    {"kyr_core:iron_ingot", 10, 1, 5},
    {"kyr_core:goldblock", 1, 1, 2},
    {"kyr_experience:bottle", 5},
    {"kyr_core:diamond", 5},
    {"kyr_fishing:fishing_rod"},
};

constexpr LootRow temple_charts[] = {
    {"kyr_books:book", 1, 1, 5},
    {"kyr_clock:clock"},
    {"kyr_compass:compass"},
    {"kyr_maps:empty_map"},
};

// The seas beside these lands.
List<Name> oceans(std::initializer_list<std::span<const char* const>> shores) {
  // Each land gives two names: Desert becomes Desert_ocean and Desert_deep_ocean. The sixteen cold
  // lands make 32 and the fourteen warm ones 28. No land is in both lists, so cold and warm ruins
  // share no biome.
  List<Name> biomes{};
  for (const auto lands : shores)
    for (const char* land : lands)
      for (const char* sea : {"_ocean", "_deep_ocean"}) biomes.add(cat(land, sea));
  return biomes;
}

// With a persistence of 0.001 the second octave counts for a thousandth of the first and the third
// for a millionth. The first practically decides alone, and scale sets how high the noise rises.
// absvalue folds its negative half up.
NoiseParams rare(int seed, double scale) {
  return {.scale = scale, .seed = seed, .octaves = 3, .persistence = 0.001, .absvalue = true};
}

// Falls back to 1 when the setting is missing or isn't a whole number.
int water_level() { return static_cast<int>(read_whole(map_setting("water_level")).value_or(1)); }

// Their rooms are drawn full of water. In shallow seas they reach out of it.
void drain(Pos, const StructureDefinition&, Random&, std::int64_t, const Placed& placed) {
  Pos low = placed.low;
  // Starts one above the sea, so the sea around stays. A ruin from -10 to 4 with the water at 1 is
  // cleared from 2 to 4; one that ends at 1 or lower leaves an empty range and keeps its water.
  low.y = std::max(low.y, water_level() + 1);
  if (low.y <= placed.high.y) set_nodes(find_nodes(low, placed.high, {"kyr_core:water_source"}), {"air"});
}

void finish_temple(Pos pos, const StructureDefinition& def, Random& random, std::int64_t seed, const Placed& placed) {
  // Must come before the spawning: spawn_mobs asks for water above a step, so steps in the drained
  // part get neither guardians nor a mark. The other way round, guardians could be left in dry
  // rooms.
  drain(pos, def, random, seed, placed);
  const Pos low = pos - Pos{9, 0, 9}, high = pos + Pos{9, 32, 9};
  spawn_mobs("mobs_yrm:guardian", {step}, low, high, 5, true);
  // Where guardians are many, no other elder follows.
  let_stay(spawn_mobs("mobs_yrm:guardian_elder", {step}, low, high, 1, true));
  construct_nodes(low, high, {"group:wall"});
}

// Cold and warm ruins differ in name, biomes and drawings alone. Their upper limit is a fixed -2,
// while that of wrecks and temples follows the water level.
void register_ocean_ruins(Name name, const List<Name>& biomes, const List<Text>& files) {
  register_structure(name,
      {
          .place_on = {"group:sand", "kyr_core:gravel", "kyr_core:dirt", "kyr_core:clay", "group:material_stone"},
          .spawn_by = {"kyr_core:water_source"},
          .biomes = biomes,
          .num_spawn_by = 2,
          .fill_ratio = 0.01,
          .y_min = kyr_vars::vars().mg_overworld_min,
          .y_max = -2,
          .chunk_probability = 400,
          .y_offset = [](Random&) { return -1; },
          .sidelen = 20,
          .solid_ground = true,
          .make_foundation = true,
          .filenames = files,
          .after_place = drain,
          .loot = {{chest, {pool(2, 4, ruins_loot)}}},
      });
}

}  // namespace

void register_ocean_structures() {
  const int bottom = kyr_vars::vars().mg_overworld_min, top = kyr_vars::vars().mg_overworld_max;
  const List<Name> sea_floor{"group:sand", "kyr_core:gravel"};
  // With the water at 1 the upper limit is -3. There is no after_place, so a wreck isn't drained
  // as ruins and temples are; its offset sinks it two to four nodes.
  register_structure("shipwreck",
      {
          .place_on = sea_floor,
          .spawn_by = {"group:water"},
          .biomes = oceans({cold_lands, warm_lands}),
          .num_spawn_by = 4,
          .noise_params = rare(3, 0.000022),
          .y_min = bottom,
          .y_max = water_level() - 4,
          .y_offset = [](Random& random) { return static_cast<int>(random.next(-4, -2)); },
          .sidelen = 16,
          .filenames = {"kyr_structures_shipwreck_full_damaged", "kyr_structures_shipwreck_full_normal",
              "kyr_structures_shipwreck_full_back_damaged", "kyr_structures_shipwreck_half_front",
              "kyr_structures_shipwreck_half_back"},
          .loot = {{chest, {pool(3, 10, wreck_supplies), pool(2, 6, wreck_treasure), pool(3, 3, wreck_charts)}}},
      });
  // Its scale of 0.0000122 is little more than half that of the wrecks, so its noise stays lower,
  // and a seed of its own gives it another pattern than theirs.
  register_structure("ocean_temple",
      {
          .place_on = sea_floor,
          .spawn_by = {"group:water"},
          .biomes = oceans({cold_lands, warm_lands}),
          .num_spawn_by = 4,
          .noise_params = rare(32345, 0.0000122),
          .y_min = bottom,
          .y_max = water_level() - 4,
          .y_offset = [](Random& random) { return static_cast<int>(random.next(-2, 0)); },
          .sidelen = 32,
          .filenames = {"kyr_structures_ocean_temple", "kyr_structures_ocean_temple_2"},
          .after_place = finish_temple,
          .loot = {{chest, {pool(3, 10, temple_supplies), pool(2, 6, temple_treasure), pool(4, 4, temple_charts)}}},
      });
  register_ocean_ruins("cold_ocean_ruins", oceans({cold_lands}),
      {"kyr_structures_ocean_ruins_cold_1", "kyr_structures_ocean_ruins_cold_2", "kyr_structures_ocean_ruins_cold_3"});
  register_ocean_ruins("warm_ocean_ruins", oceans({warm_lands}),
      {"kyr_structures_ocean_ruins_warm_1", "kyr_structures_ocean_ruins_warm_2", "kyr_structures_ocean_ruins_warm_3",
          "kyr_structures_ocean_ruins_warm_4"});
  // The type water makes has_room ask for water above the step instead of air.
  register_structure_spawn({
      .name = "mobs_yrm:guardian",
      .spawnon = {step},
      .y_min = bottom,
      .y_max = top,
      .chance = 10,
      .limit = 9,
      .type_of_spawning = "water",
  });
  // Guardians count too, so four of them near are enough to keep an elder from coming again.
  register_structure_spawn({
      .name = "mobs_yrm:guardian_elder",
      .spawnon = {step},
      .y_min = bottom,
      .y_max = top,
      .chance = 100,
      .limit = 4,
      .type_of_spawning = "water",
  });
}

}  // namespace tarnwick::kyr_structures
