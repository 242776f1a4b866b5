// squid.cpp: a harmless swimmer full of ink.
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name squid = "mobs_yrm:squid";

List<Name> biomes() {
  // Shores, beaches, plateau tops and sand levels are spelled out because none of the suffixes
  // given to add_biomes below yields them. Another one has to be added here by hand.
  List<Name> all{"MushroomIslandShore", "ExtremeHills+_snowtop", "MesaPlateauF_grasstop", "MesaPlateauFM_grasstop",
      "ColdTaiga_beach", "ExtremeHills_beach", "FlowerForest_beach", "Forest_beach", "Plains_beach", "Savanna_beach",
      "Taiga_beach", "ColdTaiga_beach_water", "Jungle_shore", "JungleM_shore", "Swampland_shore", "Mesa_sandlevel",
      "MesaBryce_sandlevel", "MesaPlateauF_sandlevel", "MesaPlateauFM_sandlevel"};
  // Extends the list in place, joining the lands with the suffixes, so that a land "Plains" also
  // brings in "Plains_ocean".
  add_biomes(all, lands, "", "_ocean", "_deep_ocean", "_underground");
  return all;
}

}  // namespace

void load_squid() {
  // It moves up and down by flying, which fly_in ties to water and river water; that is why it
  // needs no jump. Health is fixed at 10, while experience varies from 1 to 3.
  kyr_mobs::register_mob(squid,
      {
          .description = S("Squid"),
          .type = "animal",
          .spawn_class = "water",
          .can_despawn = true,
          .mesh = "mobs_yrm_squid.b3d",
          .textures = {{"mobs_yrm_squid.png"}},
          .visual_size = {3, 3, 3},
          .collisionbox = {-0.4, 0, -0.4, 0.4, 0.9, 0.4},
          .animation = {{{"stand", 1, 60}, {"walk", 1, 60}, {"run", 1, 60}}},
          .sounds =
              {
                  .damage = {"mobs_yrm_squid_hurt", 0.3},
                  .death = {"mobs_yrm_squid_death", 0.4},
                  .flop = {"mobs_yrm_squid_flop"},
                  .distance = usual_hearing,
              },
          .hp_min = 10,
          .hp_max = 10,
          .xp_min = 1,
          .xp_max = 3,
          .breathes_in_water = true,
          .drops = {{"kyr_mobitems:ink_sac", 1, 1, 3, Looting::common}},
          .jump = false,
          .fly = true,
          .fly_in = {water, river_water},
          .fear_height = 4,
          .view_range = 16,
          .runaway = true,
          .passive = true,
      });
  // The heights hang on the water level as it is when this runs: with a level of 1 they would
  // reach from -15 to 2.
  kyr_mobs::spawn_specific({
      .name = squid,
      .type_of_spawning = "water",
      .biomes = biomes(),
      .chance = 80,
      .aoc = 3,
      .min_height = water_level() - 16,
      .max_height = water_level() + 1,
  });
  kyr_mobs::register_egg(squid, S("Squid"), "#223b4d", "#708999");
}

}  // namespace tarnwick::mobs_yrm
