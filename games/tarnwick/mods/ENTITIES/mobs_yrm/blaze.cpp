// blaze.cpp: a hovering fire of the underworld, and the fireballs that it and dispensers shoot.
#include "kyr_burning/kyr_burning.h"
#include "kyr_fire/kyr_fire.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_minecarts/kyr_minecarts.h"
#include "kyr_mobs/reach.h"
#include "kyr_target/kyr_target.h"
#include "mobs_yrm/parts.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::mobs_yrm {
namespace {

// load_blaze registers the mob, its spawn rule, its projectile and its egg, and hands the
// functions above it over as callbacks. The mob and the projectile are tied together only by the
// fireball name, which must be the same in the arrow field and in register_arrow. While a blaze
// lives, its custom step burns a target that it touches and gives off smoke. A fireball ends in
// one of four ways: players and mobs catch fire, a TNT minecart is set off, and a node may get a
// fire in front of it.
constexpr Name blaze = "mobs_yrm:blaze", fireball = "mobs_yrm:blaze_fireball";
constexpr double burns_for = 5, touches_at = 1.2;
constexpr int brightest_spawn = 11;
constexpr const char* smoke_colors[] = {"#2c2c2c", "#424242", "#0f0f0f"};

// Touch and fireball both go through here, so burns_for sets the burning time for either.
void set_on_fire(Object target) { kyr_burning::set_on_fire(target, burns_for); }

void burn_and_smoke(Mob& mob) {
  const Vec pos = mob.object.pos();
  // The target has a position only while it can be found, so that is tested before the distance is
  // taken. Being closer than touches_at is not enough: can_strike must also agree. The fire is
  // renewed on each call for as long as the contact lasts.
  if (const std::optional<Vec> target = mob.attack.find_pos();
      mob.state == "attack" && target && distance(pos, *target) < touches_at && kyr_mobs::can_strike(mob, pos, *target))
    set_on_fire(mob.attack);
  // The first factor spreads evenly over -0.35 to 0.35 and the second shrinks it, so the smoke
  // gathers near the middle of the body. Draws of 1 and 0.5 give 0.35 * 0.5 = 0.175. The lambda
  // draws anew on each call, which keeps x and z independent.
  const auto sideways = [] { return (0.7 * random_real() - 0.35) * random_real(); };
  // Each call gives one puff in each colour, starting 0.7 to 1.2 above the feet. The 255 at the
  // end of colorize replaces the texture's own colour completely.
  for (const char* color : smoke_colors)
    add_particle({
        .pos = pos + Vec{sideways(), 0.7 + 0.5 * random_real(), sideways()},
        .velocity = Vec{0, 1, 0},
        .life = random_real(),
        .size = random_int(1, 4),
        .collides = true,
        .texture = cat("kyr_particles_smoke_anim.png^[colorize:", color, ":255"),
        .animation = Tile("", 8, 8, 2.05),
    });
}

void light_cart(Object, Object hit) {
  if (!hit.is("kyr_minecarts:tnt_minecart")) return;
  // The field holds a callable only if the cart's definition gave it one, so the pointer is tested
  // before the call.
  if (const auto* light = hit[kyr_minecarts::on_activate_by_rail]) (*light)(hit, 2);
}

// In the last free place on its way.
void light_fire(Object self, Vec pos, const Node& node) {
  // If the projectile recorded no node, the one at its present position counts as hit, and the
  // step back below then always applies.
  const Pos hit = wex_projectile::node_hit(self).value_or(node_at(pos));
  if (self[_shot_from_dispenser] && node.name == "kyr_target:target_off") kyr_target::hit(hit, 0.4);
  // The position may already lie inside the node that was hit. One unit back against the flight
  // then gives the place before it: inside a node at x = 10 while flying towards +x, the fire goes
  // to x = 9. If the position is still outside, its own node is taken.
  const Pos before = node_at(pos) == hit ? node_at(pos - normalize(self.velocity())) : node_at(pos);
  const ItemDef& def = def_at(before);
  // Fire replaces air, or a node that is both buildable_to and flammable. Anything else stays as
  // it is and no fire appears.
  if (def.name == "air" || (def.buildable_to && group(def.name, "flammable") >= 1)) set_node(before, {kyr_fire::fire});
}

}  // namespace

void load_blaze() {
  const kyr_vars::Vars& heights = kyr_vars::vars();
  // The spawn check looks at artificial light alone, so 11 still passes and 12 does not, whatever
  // the other level is. Standing and walking share one animation, and running plays the same
  // frames at twice the speed, 50 against 25.
  kyr_mobs::register_mob(blaze,
      {
          .description = S("Blaze"),
          .type = "monster",
          .spawn_class = "hostile",
          .spawn_check = [](Vec, int, int artificial) { return artificial <= brightest_spawn; },
          .spawn_in_group = 3,
          .spawn_in_group_min = 2,
          .mesh = "mobs_yrm_blaze.b3d",
          .textures = {{"mobs_yrm_blaze.png"}},
          .visual_size = {3, 3, 3},
          .collisionbox = {-0.3, -0.01, -0.3, 0.3, 1.79, 0.3},
          .rotate = 180,
          .glow = 14,
          .head_swivel = "head.control",
          .head_yaw_offset = 180,
          .head_pitch_multiplier = -1,
          .head_eye_height = 1.4,
          .head_bone_position = Vec{0, 3.9, 0},
          .curiosity = 10,
          .animation = {{{"stand", 0, 100, 25}, {"walk", 0, 100, 25}, {"run", 0, 100, 50}}},
          .sounds =
              {
                  .random = {"mobs_yrm_blaze_breath"},
                  .damage = {"mobs_yrm_blaze_hurt"},
                  .death = {"mobs_yrm_blaze_died"},
                  .distance = usual_hearing,
              },
          .hp_min = 20,
          .hp_max = 20,
          .damage = 6,
          .armor = {{"fleshy", 100}, {"snowball_vulnerable", 100}, {"water_vulnerable", 100}},
          .xp_min = 10,
          .xp_max = 10,
          .water_damage = 2,
          .lava_damage = 0,
          .fire_damage = 0,
          .fall_damage = false,
          .fall_speed = -2.25,
          .fire_resistant = true,
          .drops = {{"kyr_mobitems:blaze_rod", 1, 0, 1, Looting::common}},
          .walk_velocity = 0.8,
          .run_velocity = 1.6,
          .jump_height = 4,
          .fly = true,
          .pathfinding = 1,
          .view_range = 16,
          .attack_type = "dogshoot",
          .reach = 2,
          .arrow = fireball,
          .shoot_interval = 3.5,
          .shoot_offset = 1,
          .do_custom = burn_and_smoke,
      });
  kyr_mobs::spawn_setup({
      .name = blaze,
      .dimension = "nether",
      .biomes = List<Name>{"Nether"},
      .chance = 1000,
      .aoc = 3,
      .min_height = heights.mg_nether_min,
      .max_height = heights.mg_nether_max,
  });
  // The 5 fleshy damage of a hit is separate from the burning that the two hit callbacks add.
  kyr_mobs::register_arrow(fireball,
      {
          .visual_size = {0.3, 0.3, 0.3},
          .textures = {"kyr_fire_fire_charge.png"},
          .velocity = 15,
          .hit_player = [](Object, Player player) { set_on_fire(player); },
          .hit_mob = [](Object, Object mob) { set_on_fire(mob); },
          .hit_object = light_cart,
          .hit_node = light_fire,
          ._is_fireball = true,
          .damage = {{"fleshy", 5}},
          .fields = {description(S("Fireball"))},
      });
  kyr_mobs::non_spawn_specific(blaze, "overworld", 0, 11);
  kyr_mobs::register_egg(blaze, S("Blaze"), "#f6b201", "#fff87e");
}

}  // namespace tarnwick::mobs_yrm
