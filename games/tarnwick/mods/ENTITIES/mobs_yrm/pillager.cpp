// pillager.cpp: raiders with crossbows, which have to be drawn again after each shot.
#include "kyr_bows/kyr_bows.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name pillager = "mobs_yrm:pillager";
constexpr const char *loaded = "kyr_bows_crossbow_3.png^[resize:16x16",
                     *empty = "kyr_bows_crossbow_0.png^[resize:16x16";
// Counted from 0, so this is the second entry of .textures in load_pillager, after the skin. If
// that list is reordered, shoot would swap the wrong picture.
constexpr std::size_t crossbow = 1;  // of its textures
// Both delays run from the moment of the shot, not one after the other: the bow looks drawn again
// at 1, and the reload animation ends at 2.
constexpr double bolt_power = 68, draws_after = 1, ready_after = 2;

void hear(const Mob& mob, Name sound) { play_sound({sound}, {.object = mob.object, .distance = usual_hearing}, true); }

// The framework believes that it still stands or walks, and so leaves the reloading alone.
void play_reload(Mob& mob) {
  // Kept because it is put back below once the reload has started. With any name but run, walk or
  // stand no reload is played, though the delayed step still runs.
  const Name before = mob._current_animation;
  if (before == "run" || before == "walk") mob.set_animation("reload_run");
  else if (before == "stand") mob.set_animation("reload_stand");
  mob._current_animation = before;
  mob.later(ready_after, [before](Mob& mob) {
    // If it began to stand, walk or run differently in the meantime, the reload has already been
    // replaced, and setting the old animation would undo the newer one.
    if (mob._current_animation != before) return;
    // No animation in load_pillager bears this name. It merely differs from the one to be set,
    // which would otherwise count as already playing.
    mob._current_animation = "stand_reload";
    mob.set_animation(before);
  });
}

// The arrow leaves at once; only the look of the bow, its sound and the animation follow later
// through mob.later. The framework calls this by way of .shoot_arrow.
void shoot(Mob& mob, Vec from, Vec direction) {
  hear(mob, "kyr_bows_crossbow_shoot");
  show_texture(mob, crossbow, empty);
  mob.later(draws_after, [](Mob& mob) {
    hear(mob, "kyr_bows_crossbow_drawback_1");
    show_texture(mob, crossbow, loaded);
  });
  play_reload(mob);
  // Rolls of 2 and 3 are lifted to 4, so 4 comes up more often than 5, 6, 7 or 8.
  const int damage = std::max(4, random_int(2, 8));
  // The direction is corrected for the fall of an arrow of bolt_power, so .power must be the same
  // number or the aim no longer fits the flight.
  kyr_bows::shoot_arrow_crossbow({
      .arrow_item = "kyr_bows:arrow",
      .pos = from,
      .dir = kyr_mobs::against_fall(mob, from, direction, bolt_power),
      .shooter = mob.object,
      .power = bolt_power,
      .damage = static_cast<double>(damage),
  });
  // The next grunt is chosen anew after each shot, but a creature whose random sound has no name
  // stays silent.
  if (Sound& grunt = mob.sounds.random; !grunt.name.empty()) grunt = {cat("mobs_yrm_pillager_grunt", random_int(1, 2))};
  // Replaces the registered interval of 3, which therefore holds only until the first shot.
  mob.shoot_interval = random_int(3, 4);
}

}  // namespace

void load_pillager() {
  kyr_mobs::register_mob(pillager,
      {
          .description = S("Pillager"),
          .type = "monster",
          .spawn_class = "hostile",
          .can_despawn = false,
          .mesh = "mobs_yrm_pillager.b3d",
          .textures = {{"mobs_yrm_pillager.png", loaded}},
          .visual_size = {2.75, 2.75, 2.75},
          .collisionbox = {-0.3, -0.01, -0.3, 0.3, 1.98, 0.3},
          .makes_footstep_sound = true,
          .animation = {{{"stand", 101, 109, 6}, {"walk", 111, 150, 30}, {"run", 111, 150, 50},
              {"reload_stand", 61, 100, 20}, {"reload_run", 151, 190, 20}, {"die", 191, 192, 15, true}}},
          .sounds =
              {
                  .random = {"mobs_yrm_pillager_grunt2"},
                  .damage = {"mobs_yrm_pillager_ow1"},
                  .death = {"mobs_yrm_pillager_ow2"},
                  .distance = usual_hearing,
              },
          .hp_min = 24,
          .hp_max = 24,
          .damage = 2,
          .xp_min = 6,
          .xp_max = 6,
          .breath_max = -1,
          .drops = {{"kyr_bows:arrow", 1, 0, 2, Looting::common},
              {"kyr_bows:crossbow", 100 / 8.5, 1, 1, Looting::rare}},
          .walk_velocity = 1.2,
          .run_velocity = 4,
          .fear_height = 4,
          .pathfinding = 1,
          .view_range = 16,
          .attack_type = "dogshoot",
          .reach = 2,
          .arrow = "kyr_bows:arrow_entity",
          .shoot_interval = 3,
          .shoot_offset = 1.5,
          .shoot_arrow = shoot,
          .dogshoot_switch = 1,
          .dogshoot_count_max = 4,
          .dogshoot_count2_max = 1,
          .attack_npcs = true,
          .group_attack = true,
      });
  kyr_mobs::register_egg(pillager, S("Pillager"), "#532f36", "#959b9b");
  kyr_mobs::non_spawn_specific(pillager, "overworld", 0, 7);
}

}  // namespace tarnwick::mobs_yrm
