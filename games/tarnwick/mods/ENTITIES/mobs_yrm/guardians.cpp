// guardians.cpp: the guardians of ocean temples, where they come from: nowhere else do they spawn by themselves.
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name guardian = "mobs_yrm:guardian", elder = "mobs_yrm:guardian_elder";

constexpr Name shard = "kyr_ocean:prismarine_shard", crystals = "kyr_ocean:prismarine_crystals",
               fish = "kyr_fishing:fish_raw";

// Any fish now and then, besides what each of them carries.
List<MobDrop> with_rare_fish(List<MobDrop> drops) {
  for (const Name rare :
      {fish, Name("kyr_fishing:salmon_raw"), Name("kyr_fishing:clownfish_raw"), Name("kyr_fishing:pufferfish_raw")})
    drops.add({.name = rare, .chance = 160, .looting = Looting::rare, .looting_factor = 0.0025});
  return drops;
}

}  // namespace

void load_guardians() {
  MobDef def{
      .description = S("Guardian"),
      .type = "monster",
      .spawn_class = "hostile",
      .spawn_in_group = 4,
      .spawn_in_group_min = 2,
      .mesh = "mobs_yrm_guardian.b3d",
      .textures = {{"mobs_yrm_guardian.png"}},
      .visual_size = {3, 3, 3},
      .collisionbox = {-0.425, 0.25, -0.425, 0.425, 1.1, 0.425},
      .animation = {{{"stand", 0, 20, 25}, {"walk", 0, 20, 25}, {"run", 0, 20, 50}}},
      .sounds =
          {
              .random = {"mobs_yrm_guardian_random"},
              .damage = {"mobs_yrm_guardian_hurt", 0.3},
              .death = {"mobs_yrm_guardian_death"},
              .flop = {"mobs_yrm_squid_flop"},
              .distance = usual_hearing,
          },
      .hp_min = 30,
      .hp_max = 30,
      .damage = 6,
      .xp_min = 10,
      .xp_max = 10,
      .breath_max = -1,
      .drops = with_rare_fish(
          {{shard, 1, 0, 32, Looting::common}, {fish, 4, 1, 1, Looting::common}, {crystals, 4, 1, 2, Looting::common}}),
      .walk_velocity = 2,
      .run_velocity = 4,
      .jump = false,
      .fly = true,
      .fly_in = {water, river_water},
      .pathfinding = 1,
      .view_range = 16,
      .attack_type = "dogfight",
      .reach = 3,
  };
  kyr_mobs::register_mob(guardian, def);
  kyr_mobs::register_egg(guardian, S("Guardian"), "#5a8272", "#f17d31");

  def.description = S("Elder Guardian");
  def.spawn_in_group_min = 1;
  def.textures = {{"mobs_yrm_guardian_elder.png"}};
  def.visual_size = {7, 7, 7};
  def.collisionbox = {-0.99875, 0.5, -0.99875, 0.99875, 2.4975, 0.99875};
  def.sounds.base_pitch = 0.6;
  def.hp_min = def.hp_max = 80;
  def.damage = 8;
  def.drops = with_rare_fish({{shard, 1, 1, 64, Looting::common}, {"kyr_sponges:sponge_wet"},
      {fish, 4, 1, 1, Looting::common}, {crystals, 1, 1, 10, Looting::common}});
  def.drops.add({.name = "kyr_armor:tide", .chance = 2});  // nothing else hands out the first one
  def.dealt_effect = {.name = "fatigue", .level = 3, .dur = 30};
  kyr_mobs::register_mob(elder, def);
  kyr_mobs::register_egg(elder, S("Elder Guardian"), "#ceccba", "#747693");
  for (const Name mob : {guardian, elder}) kyr_mobs::non_spawn_specific(mob, "overworld", 0, 15);
}

}  // namespace tarnwick::mobs_yrm
