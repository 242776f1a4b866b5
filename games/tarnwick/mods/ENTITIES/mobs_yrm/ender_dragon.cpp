// ender_dragon.cpp: the boss of the End. It guards the exit portal and lives on the crystals around it.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_bossbars/kyr_bossbars.h"
#include "kyr_end/kyr_end.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_portals/kyr_portals.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_wip/kyr_wip.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name dragon = "mobs_yrm:enderdragon", fireball = "mobs_yrm:dragon_fireball";
constexpr double looks_for_crystals_every = 1, checks_place_every = 15, heals_every = 1;  // seconds
constexpr double healed_at_once = 2, crystal_radius = 80;
constexpr Vec portal_to_center{0, 11, 0}, portal_to_egg{0, 5, 0};
constexpr double farthest_from_center = 50, sees_it_die = 64;
constexpr int experience_of_first = 11500;  // besides that of all dragons

constexpr Field<Vec> _last_good_pos{"_last_good_pos"};
constexpr Field<double> _pos_timer{"_pos_timer"}, _beam_timer{"_beam_timer"}, _heal_timer{"_heal_timer"};

// Once in so many seconds, and in its first step.
bool is_time(Object self, const Field<double>& timer, double every, double seconds) {
  const std::optional<double> passed = self[timer];
  const bool is_over = !passed || *passed > every;
  self.set(timer, (is_over ? 0 : *passed) + seconds);
  return is_over;
}

// Old worlds hold it as a text.
std::optional<Vec> portal_of(Mob& mob) {
  const Value stored = mob.field(_portal_pos.name);
  if (stored.text().empty()) return stored.pos();
  const std::optional<Vec> pos = read_pos(stored.text());
  if (pos) mob.object.set(_portal_pos, *pos);
  return pos;
}

void stay_near_portal(Mob& mob) {
  const std::optional<Vec> portal = portal_of(mob);
  if (!portal) return;
  const Vec center = *portal + portal_to_center;
  const Vec* good = mob.object[_last_good_pos];
  if (distance(mob.object.pos(), center) > farthest_from_center) mob.object.set_pos(good ? *good : center);
  else mob.object.set(_last_good_pos, mob.object.pos());
}

Object beam_of(Object object) {
  const Object* beam = object[kyr_end::beam];
  return beam && *beam ? *beam : Object();
}

void look_for_crystal(Object self) {
  Object own = beam_of(self);
  for (const Object crystal : objects_near(self.pos(), crystal_radius)) {
    if (!crystal.is("kyr_end:crystal")) continue;
    if (const Object beam = beam_of(crystal)) {
      if (beam == own) return;
      continue;
    }
    own.remove();
    if (const Object beam = add_entity(self.pos(), "kyr_end:crystal_beam"))
      kyr_end::init_crystal_beam(beam, self, crystal);
    return;
  }
}

void guard(Mob& mob, double seconds) {
  const Object self = mob.object;
  if (is_time(self, _pos_timer, checks_place_every, seconds)) stay_near_portal(mob);
  if (is_time(self, _beam_timer, looks_for_crystals_every, seconds)) look_for_crystal(self);
  if (beam_of(self)) {
    double& timer = self.get(_heal_timer);
    if ((timer += seconds) > heals_every) {
      mob.health = std::min(mob.health + healed_at_once, mob.hp_max);
      timer -= heals_every;
    }
  }
  kyr_bossbars::update_boss(self, "Ender Dragon", "light_purple");
}

void open_portal(Vec portal) {
  kyr_portals::spawn_gateway_portal();
  const auto& structures = kyr_structures::registered_structures();
  const auto open = structures.find("end_exit_portal_open");
  if (open == structures.end()) return;
  Random random(static_cast<std::int64_t>(world_seed()));
  kyr_structures::place_structure(node_at(portal), open->second, random, kyr_structures::summoned);
}

void end(Mob& mob, Vec pos) {
  if (const std::optional<Vec> portal = portal_of(mob)) {
    open_portal(*portal);
    if (mob.object[_initial]) {
      kyr_experience::throw_xp(pos, experience_of_first);
      const Pos egg = node_at(*portal + portal_to_egg);
      make_room(egg);
      set_node(egg, {"kyr_end:dragon_egg"});
    }
  }
  for (const Player player : players())
    if (distance(player.pos(), pos) <= sees_it_die) kyr_achievements::unlock(player.name(), "kyr:freeTheEnd");
}

}  // namespace

void load_ender_dragon() {
  kyr_mobs::register_mob(dragon,
      {
          .description = S("Ender Dragon"),
          .type = "monster",
          .spawn_class = "hostile",
          .can_despawn = false,
          .is_boss = true,
          .mesh = "mobs_yrm_dragon.b3d",
          .textures = {{"mobs_yrm_dragon.png"}},
          .visual_size = {3, 3, 3},
          .collisionbox = {-2, 3, -2, 2, 5, 2},
          .animation = {{{"stand", 0, 20, 8}, {"walk", 0, 20}, {"run", 0, 20}}},
          .sounds =
              {
                  .attack = {"mobs_yrm_ender_dragon_attack"},
                  .shoot_attack = {"mobs_yrm_ender_dragon_shoot"},
                  .distance = 60,
              },
          .hp_min = 200,
          .hp_max = 200,
          .damage = 10,
          .xp_min = 500,
          .xp_max = 500,
          .lava_damage = 0,
          .fire_damage = 0,
          .fire_resistant = true,
          .knock_back = false,
          .on_die = end,
          .walk_velocity = 6,
          .run_velocity = 6,
          .jump_height = 14,
          .fly = true,
          .walk_chance = 100,
          .pathfinding = 1,
          .view_range = 64,
          .attack_type = "dogshoot",
          .arrow = fireball,
          .shoot_interval = 0.5,
          .shoot_offset = -1,
          .dogshoot_switch = 1,
          .dogshoot_count_max = 5,
          .dogshoot_count2_max = 5,
          .attack_animals = true,
          .ignores_nametag = true,
          .do_custom = guard,
      });
  kyr_mobs::register_arrow(fireball,
      {
          .visual_size = {1.25, 1.25, 1.25},
          .textures = {"mobs_yrm_dragon_fireball.png"},
          .velocity = 6,
          .hit_player = [](Object, Player) {},
          .hit_mob =
              [](Object, Object mob) {
                play_sound({"tnt_explode"}, {.pos = mob.pos(), .gain = 1.5, .distance = 128}, true);
              },
          .hit_node = [](Object self, Vec pos) { kyr_mobs::boom(self, pos, 2); },
          ._is_fireball = true,
          .damage = {{"fleshy", 12}},
          .fields = {description(S("Dragon Fireball"))},
      });
  kyr_mobs::register_egg(dragon, S("Ender Dragon"), "#252525", "#b313c9", false, true);
  kyr_wip::register_wip_item(dragon);
  kyr_mobs::non_spawn_specific(dragon, "overworld", 0, 15);
}

}  // namespace tarnwick::mobs_yrm
