// ocean.cpp: ruins, wrecks and temples on the sea floor.
#include <span>
#include "kyr_init/kyr_vars.h"
#include "kyr_structures/parts.h"

namespace tarnwick::kyr_structures {
namespace {

constexpr const char *chest = "kyr_chests:chest_small", *prefix = "kyr_structures_";
constexpr const char* cold_lands[] = {"RoofedForest", "BirchForestM", "BirchForest", "IcePlains", "ExtremeHillsM", "SunflowerPlains", "MegaSpruceTaiga", "IcePlainsSpikes", "StoneBeach", "ColdTaiga",
                                      "Forest", "FlowerForest", "MegaTaiga", "ExtremeHills+", "ExtremeHills", "Taiga"};
constexpr const char* warm_lands[] = {"JungleEdgeM", "Jungle", "Savanna", "MesaPlateauF", "Swampland", "Mesa", "Plains", "MesaPlateauFM", "MushroomIsland", "SavannaM", "JungleEdge", "MesaBryce",
                                      "Desert", "JungleM"};
constexpr Name step = "kyr_stairs:slab_prismarine_dark";

void add_oceans(List<Name>& biomes, std::span<const char* const> lands) {
  for (const char* land : lands) for (const char* sea : {"_ocean", "_deep_ocean"}) biomes.add(cat(land, sea));
}
NoiseParams rare(int seed, double scale) { return {.scale = scale, .spread = Vec{250, 250, 250}, .seed = seed, .octaves = 3, .persistence = 0.001, .absvalue = true}; }

void finish_temple(Pos pos, const StructureDefinition&, Random&, Pos) {
  const Pos low = pos - Pos{9, 0, 9}, high = pos + Pos{9, 32, 9};
  spawn_mobs("mobs_yrm:guardian", {step}, low, high, 5, true);
  spawn_mobs("mobs_yrm:guardian_elder", {step}, low, high, 1, true);
  construct_nodes(low, high, {"group:wall"});
}

void register_ocean_ruins() {
  StructureDefinition def{
      .place_on = {"group:sand", "kyr_core:gravel", "kyr_core:dirt", "kyr_core:clay", "group:material_stone"}, .spawn_by = {"kyr_core:water_source"}, .num_spawn_by = 2, .fill_ratio = 0.01,
      .y_min = kyr_vars::vars().mg_overworld_min, .y_max = -2, .chunk_probability = 400, .y_offset = [](Random&) { return -1; }, .sidelen = 20, .solid_ground = true, .make_foundation = true,
      .filenames = {"kyr_structures_ocean_ruins_cold_1", "kyr_structures_ocean_ruins_cold_2", "kyr_structures_ocean_ruins_cold_3"},
      .loot = {{chest, {{2, 4, {
          item("kyr_core:coal_lump", 25, 1, 4), item("kyr_farming:wheat_item", 25, 2, 3), item("kyr_core:gold_nugget", 25, 1, 3), enchanted("kyr_books:book", 10),
          enchanted("kyr_fishing:fishing_rod_enchanted", 20), item("kyr_core:emerald", 15), item("kyr_armor:chestplate_leather", 15), item("kyr_core:apple_gold", 20),
          item("kyr_armor:helmet_gold", 15), item("kyr_core:gold_ingot", 15, 2, 7), item("kyr_core:iron_ingot", 15, 1, 5), item("kyr_core:apple_gold_enchanted", 2)}}}}}};
  add_oceans(def.biomes, cold_lands);
  register_structure("cold_ocean_ruins", def);
  def.biomes = {};
  add_oceans(def.biomes, warm_lands);
  def.filenames = {"kyr_structures_ocean_ruins_warm_1", "kyr_structures_ocean_ruins_warm_2", "kyr_structures_ocean_ruins_warm_3", "kyr_structures_ocean_ruins_warm_4"};
  register_structure("warm_ocean_ruins", def);
}

}  // namespace

void register_ocean_structures() {
  register_ocean_ruins();
  const auto& vars = kyr_vars::vars();
  const int water_level = static_cast<int>(read_whole(map_setting("water_level")).value_or(1));
  StructureDefinition def{
      .place_on = {"group:sand", "kyr_core:gravel"}, .spawn_by = {"group:water"}, .num_spawn_by = 4, .noise_params = rare(3, 0.000022), .y_min = vars.mg_overworld_min, .y_max = water_level - 4,
      .y_offset = [](Random& random) { return static_cast<int>(random.next(-4, -2)); }, .sidelen = 16,
      .loot = {{chest, {
          {3, 10, {item("kyr_sus_stew:stew", 10), item("kyr_core:paper", 8, 1, 12), item("kyr_farming:wheat_item", 7, 8, 21), item("kyr_farming:carrot_item", 7, 4, 8),
                   item("kyr_farming:potato_item_poison", 7, 2, 6), item("kyr_farming:potato_item", 7, 2, 6), item("kyr_core:coal_lump", 6, 2, 8), item("kyr_mobitems:rotten_flesh", 5, 5, 24),
                   item("kyr_farming:potato_item", 3, 1, 5), enchanted("kyr_armor:helmet_leather_enchanted", 3), enchanted("kyr_armor:chestplate_leather_enchanted", 3),
                   enchanted("kyr_armor:leggings_leather_enchanted", 3), enchanted("kyr_armor:boots_leather_enchanted", 3), item("kyr_bamboo:bamboo", 2, 1, 3),
                   item("kyr_farming:pumpkin", 2, 1, 3), item("kyr_tnt:tnt", 1, 1, 2)}},
          {2, 6, {item("kyr_core:iron_ingot", 90, 1, 5), item("kyr_core:iron_nugget", 50, 1, 10), item("kyr_core:emerald", 40, 1, 5), item("kyr_core:lapis", 20, 1, 10),
                  item("kyr_core:gold_ingot", 10, 1, 5), item("kyr_core:gold_nugget", 10, 1, 10), item("kyr_experience:bottle", 5), item("kyr_core:diamond", 5)}},
          {3, 3, {item("kyr_core:paper", 20, 1, 10), item("kyr_mobitems:feather", 10, 1, 5), item("kyr_books:book", 5, 1, 5), item("kyr_clock:clock"), item("kyr_compass:compass"),
                  item("kyr_maps:empty_map"), item("kyr_armor:coast", 20, 2, 2)}}}}}};
  add_oceans(def.biomes, cold_lands), add_oceans(def.biomes, warm_lands);
  for (const char* form : {"full_damaged", "full_normal", "full_back_damaged", "half_front", "half_back"}) def.filenames.add(cat(prefix, "shipwreck_", form));
  register_structure("shipwreck", def);

  def.noise_params = rare(32345, 0.0000122);
  def.y_offset = [](Random& random) { return static_cast<int>(random.next(-2, 0)); };
  def.sidelen = 32;
  def.filenames = {"kyr_structures_ocean_temple", "kyr_structures_ocean_temple_2"};
  def.after_place = finish_temple;
  def.loot = {{chest, {
      {3, 10, {item("kyr_sus_stew:stew", 10), item("kyr_core:paper", 8, 1, 12), item("kyr_fishing:fish_raw", 5, 8, 21), item("kyr_fishing:salmon_raw", 7, 4, 8), item("kyr_tnt:tnt", 1, 1, 2)}},
      {2, 6, {item("kyr_core:iron_ingot", 10, 1, 5), item("kyr_core:goldblock", 1, 1, 2), item("kyr_experience:bottle", 5), item("kyr_core:diamond", 5), item("kyr_fishing:fishing_rod")}},
      {4, 4, {item("kyr_books:book", 1, 1, 5), item("kyr_clock:clock"), item("kyr_compass:compass"), item("kyr_maps:empty_map")}}}}};
  register_structure("ocean_temple", def);
  register_structure_spawn({.name = "mobs_yrm:guardian", .spawnon = {step}, .y_min = vars.mg_overworld_min, .y_max = vars.mg_overworld_max, .chance = 10, .interval = 60.0, .limit = 9});
  register_structure_spawn({.name = "mobs_yrm:guardian_elder", .spawnon = {step}, .y_min = vars.mg_overworld_min, .y_max = vars.mg_overworld_max, .chance = 100, .interval = 60.0, .limit = 4});
}

}  // namespace tarnwick::kyr_structures
