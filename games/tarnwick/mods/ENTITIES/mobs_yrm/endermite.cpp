// endermite.cpp: a small arthropod that comes along with ender pearls.
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {

void load_endermite() {
  constexpr Name endermite = "mobs_yrm:endermite";
  kyr_mobs::register_mob(endermite,
      {
          .description = S("Endermite"),
          .type = "monster",
          .spawn_class = "hostile",
          .mesh = "mobs_yrm_endermite.b3d",
          .textures = {{"mobs_yrm_endermite.png"}},
          .visual_size = {3, 3, 3},
          .collisionbox = {-0.2, -0.01, -0.2, 0.2, 0.29, 0.2},
          .sounds =
              {
                  .random = {"mobs_yrm_endermite_random"},
                  .damage = {"mobs_yrm_endermite_hurt"},
                  .death = {"mobs_yrm_endermite_death"},
                  .distance = usual_hearing,
              },
          .hp_min = 8,
          .hp_max = 8,
          .damage = 2,
          .armor = {{"fleshy", 100}, {"arthropod", 100}},
          .xp_min = 3,
          .xp_max = 3,
          .walk_velocity = 1,
          .run_velocity = 2,
          .fear_height = 4,
          .view_range = 16,
          .attack_type = "dogfight",
          .reach = 1,
          .group_attack = true,
      });
  kyr_mobs::register_egg(endermite, S("Endermite"), "#161616", "#6d6d6d");
  kyr_mobs::non_spawn_specific(endermite, "overworld", 0, 7);
}

}  // namespace tarnwick::mobs_yrm
