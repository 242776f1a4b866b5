// silverfish.cpp: small arthropods that hide in stone and infest more of it.
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

// Suffixes shared by two node names: "cobble" stands for both "kyr_core:cobble" and
// "kyr_monster_eggs:monster_egg_cobble", so a kind belongs here only if both nodes exist under
// that same suffix.
constexpr const char* stones[] = {
    "stone", "cobble", "stonebrick", "stonebrickmossy", "stonebrickcracked", "stonebrickcarved"};

}  // namespace

void load_silverfish() {
  constexpr Name silverfish = "mobs_yrm:silverfish";
  List<kyr_mobs::Replacement> infests{};
  // Each entry leads from the plain stone to its infested twin. The list has to be full before
  // register_mob, which takes it as replace_what.
  for (const char* stone : stones)
    infests.add({cat("kyr_core:", stone), cat("kyr_monster_eggs:monster_egg_", stone), -1});
  // Equal minimum and maximum fix the health at 8 and the experience at 5. Standing, walking and
  // running share frames 0 to 20, so a change to that stretch of the mesh shows in all three.
  kyr_mobs::register_mob(silverfish,
      {
          .description = S("Silverfish"),
          .type = "monster",
          .spawn_class = "hostile",
          .mesh = "mobs_yrm_silverfish.b3d",
          .textures = {{"mobs_yrm_silverfish.png"}},
          .visual_size = {3, 3, 3},
          .collisionbox = {-0.4, -0.01, -0.4, 0.4, 0.44, 0.4},
          .animation = {.frames = {{"stand", 0, 20}, {"walk", 0, 20}, {"run", 0, 20}}, .speed_normal = 25},
          .sounds =
              {
                  .random = {"mobs_yrm_silverfish_idle"},
                  .damage = {"mobs_yrm_silverfish_hurt"},
                  .death = {"mobs_yrm_silverfish_death"},
                  .distance = usual_hearing,
              },
          .hp_min = 8,
          .hp_max = 8,
          .damage = 1,
          .armor = {{"fleshy", 100}, {"arthropod", 100}},
          .xp_min = 5,
          .xp_max = 5,
          .walk_velocity = 0.6,
          .run_velocity = 2,
          .fear_height = 4,
          .pathfinding = 1,
          .view_range = 16,
          .replace_rate = 2,
          .replace_what = infests,
          .attack_type = "dogfight",
          .reach = 1,
          .group_attack = true,
      });
  kyr_mobs::register_egg(silverfish, S("Silverfish"), "#6d6d6d", "#313131");
  kyr_mobs::non_spawn_specific(silverfish, "overworld", 0, 11);
}

}  // namespace tarnwick::mobs_yrm
