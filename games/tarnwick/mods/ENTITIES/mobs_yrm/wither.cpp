// wither.cpp: the boss that players build of soul sand and skulls.
#include "kyr_bossbars/kyr_bossbars.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_mobs/flying.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_worlds/kyr_worlds.h"
#include "mobs_yrm/parts.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr Name wither = "mobs_yrm:wither", skull = "mobs_yrm:wither_skull";
// Used twice: as the distance for the hunt, and as the one beyond which standing still counts as
// being held up.
constexpr double shoots_from = 10;  // nodes

// Adds one for the dimension at each call and takes nothing back, so the numbers grow until
// somebody sets them to zero. In a dimension other than these three it isn't counted but still
// gets its bar.
void count_and_show(Mob& mob) {
  const Name dimension = kyr_worlds::pos_to_dimension(mob.object.pos());
  WitherCounts& counts = wither_counts();
  if (dimension == "overworld") ++counts.wither_count_overworld;
  else if (dimension == "nether") ++counts.wither_count_nether;
  else if (dimension == "end") ++counts.wither_count_end;
  kyr_bossbars::update_boss(mob.object, "Wither", "dark_purple");
}

constexpr Field<double> _hidden_for{"_hidden_for"};  // seconds without a sight of whom it fights, or without a way
// The place from which its progress is measured. It moves along only when the wither has come a
// node farther.
constexpr Field<Vec> _held_at{"_held_at"};

// It sees them from afar between two trees, say, and a branch is in its way.
bool is_held_up(Mob& mob) {
  constexpr double a_step = 1;
  const Vec pos = mob.object.pos();
  const std::optional<Vec> target = mob.attack.find_pos();
  const Vec* held_at = mob.object[_held_at];
  // Less than a node from the mark it is held up if its target is more than 10 nodes away. Nearer
  // than that it may well hover on the spot, since it can shoot from there.
  if (held_at && distance(pos, *held_at) < a_step) return target && distance(pos, *target) > shoots_from;
  mob.object.set(_held_at, pos);
  return false;
}

// Neither walls, a roof nor branches keep it from them, and its own blasts don't hurt it.
void break_out(Mob& mob, double seconds) {
  constexpr double patience = 4, strength = 5;
  double& waits = mob.object.get(_hidden_for);
  const bool is_held = is_held_up(mob);
  // Time adds up while the target is out of sight or the way is barred, and one step with neither
  // sets it back to 0. With steps of half a second the eighth reaches 4 and the blast follows.
  waits = mob.target_time_lost == 0 && !is_held ? 0 : waits + seconds;
  const Vec middle = kyr_util::get_object_center(mob.object);
  // Where it may not blast, the time is kept. It breaks out as soon as it comes to a place where
  // it may.
  if (waits < patience || !settings().flag("mobs_griefing", true) || is_protected(node_at(middle), "")) return;
  waits = 0;
  // With full health during the blast even a nearly beaten wither survives it, and afterwards it
  // has what it had before. This needs the damage to be dealt within the call to explode.
  const double health = std::exchange(mob.health, mob.hp_max);
  kyr_explosions::explode(middle, strength, {.drop_chance = 1.0}, mob.object);
  mob.health = health;
}

// Withering of level 2 for 10 seconds, for players and mobs alike, on top of the skull's own
// damage.
void wither_away(Object, Object target) { kyr_potions::give_effect_by_level("withering", target, 2, 10); }

}  // namespace

void load_wither() {
  kyr_mobs::register_mob(wither,
      {
          .description = S("Wither"),
          .type = "monster",
          .spawn_class = "hostile",
          .can_despawn = false,
          .is_boss = true,
          .mesh = "mobs_yrm_wither.b3d",
          .textures = {{"mobs_yrm_wither.png"}},
          .visual_size = {4, 4, 4},
          .collisionbox = {-0.9, 0.4, -0.9, 0.9, 2.45, 0.9},
          .animation = {{{"stand", 0, 20, 12}, {"walk", 0, 20, 12}, {"run", 0, 20, 12}}},
          .sounds =
              {
                  .random = {"mobs_yrm_wither_spawn"},
                  .damage = {"mobs_yrm_wither_hurt"},
                  .death = {"mobs_yrm_wither_death"},
                  .distance = 60,
              },
          .hp_min = 300,
          .hp_max = 300,
          .damage = 4,
          .armor = {{"undead", 80}, {"fleshy", 80}},
          .xp_min = 50,
          .xp_max = 50,
          .breath_max = -1,
          .lava_damage = 0,
          .fire_damage = 0,
          .suffocation = false,
          .fire_resistant = true,
          .harmed_by_heal = true,
          .knock_back = false,
          .drops = {{"kyr_mobitems:nether_star"}},
          .walk_velocity = 3,
          .run_velocity = 6,
          .jump_height = 10,
          .fly = true,
          .walk_chance = 100,
          .view_range = 50,
          .attack_type = "dogshoot",
          .reach = 5,
          .arrow = skull,
          .shoot_interval = 1,
          .shoot_offset = -0.5,
          .on_attack =
              [](Mob& mob, double seconds) {
                break_out(mob, seconds);
                // Comes after break_out, so a blast has already opened the way when the flight is
                // steered.
                kyr_mobs::hunt_by_air(mob, shoots_from);
              },
          .attack_animals = true,
          .attack_npcs = true,
          .do_custom = count_and_show,
      });
  kyr_mobs::register_arrow(skull,
      {
          .visual_size = {0.75, 0.75, 0.75},
          .textures = {"mobs_yrm_wither_projectile.png"},
          .velocity = 7,
          .hit_player = wither_away,
          .hit_mob = wither_away,
          .hit_node = [](Object self, Vec pos) { kyr_mobs::boom(self, pos, 1); },
          .damage = {{"fleshy", 8}},
          .fields = {kyr_damage::_kyr_type("wither_skull"), description(S("Wither Skull"))},
      });
  kyr_mobs::register_egg(wither, S("Wither"), "#141414", "#47555e", false, true);
  kyr_mobs::non_spawn_specific(wither, "overworld", 0, 15);
}

}  // namespace tarnwick::mobs_yrm
