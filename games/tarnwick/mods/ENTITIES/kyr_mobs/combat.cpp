// combat.cpp: how mobs fight: with their hands, by shooting, or by blowing themselves up. And what a blast does.
#include "kyr_burning/kyr_burning.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_mobs/chasing.h"
#include "kyr_mobs/companions.h"
#include "kyr_mobs/flying.h"
#include "kyr_mobs/reach.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_shields/kyr_shields.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double blinks_every = 0.2, gives_up_after = 15;  // seconds
constexpr int shoots_percent = 60, turns_while_strafing = 40;
constexpr double hears_blast = 32;
constexpr const char *smoke = "kyr_particles_smoke.png", *bright = "^[brighten";

ToolCaps fist(double damage) { return {.interval = 1.0, .damage = {{"fleshy", damage}}}; }

constexpr Field<double> held_up{"kyr_mobs:held_up"};  // seconds; below 0: a flyer is on its way round

constexpr Field<double> foe_had{"kyr_mobs:foe_had"};            // health, at the last shot
constexpr Field<double> without_blow{"kyr_mobs:without_blow"};  // seconds, or without a shot

// What it knows of whom it fights, in one step.
struct Fight {
  Vec pos, target;
  double dist;
  bool sees;
  double seconds;
  bool is_kept_off = false;  // near enough, but something keeps its blows away
};

void run(Mob& mob, double speed) {
  mob.set_speed(speed);
  mob.set_animation(mob.has_animation("run") ? Name("run") : Name("walk"));
}

void set_fuse(Mob& mob, bool burns) {
  mob.v_start = burns;
  mob.timer = mob.blinktimer = 0;
}

void blink(Mob& mob) {
  mob.blinktimer = 0;
  mob.blinkstatus = !mob.blinkstatus;
  if (mob.blinkstatus) mob.add_texture_mod(bright);
  else mob.remove_texture_mod(bright);
}

void blow_up(Mob& mob, Vec pos) {
  if (rules().griefing && is_free_land(pos)) {
    kyr_explosions::explode(
        kyr_util::get_object_center(mob.object), mob.explosion_strength, {.drop_chance = 1.0}, mob.object);
  } else {
    play_sound(mob.sounds.explode, {.pos = pos, .gain = 1.0, .distance = mob.sounds.distance}, true);
    const double radius = mob.explosion_damage_radius;
    entity_physics(pos, radius != 0 ? radius : mob.explosion_radius * 2);
    effect(pos, 32, smoke, {.radius = mob.explosion_radius, .gravity = 1});
  }
  kyr_burning::extinguish(mob.object);
  kyr_util::remove_entity(mob.object);
}

// True: it is gone.
bool explode(Mob& mob, const Fight& fight) {
  if (fight.sees) mob.turn_in_direction(fight.target.x - fight.pos.x, fight.target.z - fight.pos.z, 1);
  const double safe = mob.explosiontimer_reset_radius;
  if (!mob.v_start && fight.dist <= mob.reach && fight.sees) {
    set_fuse(mob, true);
    mob.mob_sound(&MobSounds::fuse);
  } else if (mob.allow_fuse_reset && mob.v_start && ((safe > 0 && fight.dist >= safe) || !fight.sees)) {
    set_fuse(mob, false);
    mob.blinkstatus = false;
    mob.remove_texture_mod(bright);
  }
  const bool stays = !fight.sees || (mob.v_start && (mob.stop_to_explode || fight.dist < mob.reach));
  run(mob, stays ? 0 : mob.run_velocity);
  if (!mob.v_start) return false;
  mob.timer += fight.seconds;
  mob.blinktimer += fight.seconds;
  mob.set_animation("fuse");
  if (mob.blinktimer > blinks_every) blink(mob);
  if (mob.timer <= mob.explosion_timer) return false;
  blow_up(mob, fight.pos);
  return true;
}

// A swimmer rises no higher than to the surface.
void fly_level(Mob& mob, const Fight& fight) {
  const double own = std::floor(fight.pos.y), other = std::floor(fight.target.y + 1);
  const bool is_under_roof =
      own < other && !is_among(node_ok(fight.pos + Vec{0, mob.collisionbox.y1, 0}, "air").name, mob.fly_in);
  if (own == other || is_under_roof) return fly_on_level(mob);
  const double speed = mob.flight_check() ? mob.walk_velocity : 0.01;
  rise(mob, own < other ? speed : -speed);
}

// Half a node between two slabs is too low for an arm.
bool lets_arm_through(Vec place) {
  constexpr double arm = 0.6;
  const Pos at = node_at(place);
  if (!is_solid(at)) return true;
  double floor = place.y - 1, ceiling = place.y + 1;
  for (const Pos pos : {at.below(), at, at.above()})
    for (const Box& box : hides(pos) ? node_boxes(pos) : std::vector<Box>()) {
      const Vec in = place - Vec(pos);
      if (in.x < box.x0 || in.x > box.x1 || in.z < box.z0 || in.z > box.z1) continue;
      if (in.y < (box.y0 + box.y1) / 2) ceiling = std::min(ceiling, pos.y + box.y0);
      else floor = std::max(floor, pos.y + box.y1);
    }
  return ceiling - floor >= arm;
}

bool reaches(Mob& mob, Vec from, Vec to) {
  constexpr double step = 0.2;
  if (!mob.can_see(from, to)) return false;
  const double far = distance(from, to);
  for (double at = step; at < far; at += step)
    if (!lets_arm_through(from + (to - from) * (at / far))) return false;
  return true;
}

void strike(Mob& mob, const Fight& fight, Vec point) {
  mob.timer = 0;
  if (mob.custom_attack) return mob.custom_attack(mob, point);
  mob.set_animation(mob.double_melee_attack && one_in(2) ? Name("punch2") : Name("punch"));
  if (!can_strike(mob, fight.pos, point)) return;
  mob.mob_sound(&MobSounds::attack);
  if (const Object seat = mob.attack.parent()) {
    mob.object.set(strikes_seat, Ridden{seat, mob.attack});
    mob.attack = seat;
  }
  Object target = mob.attack;
  const DealtEffect& dealt = mob.dealt_effect;
  const bool gets_effect = !dealt.name.empty() && !kyr_shields::stops(target, mob.object);
  target.punch(mob.object, 1.0, fist(mob.damage), direction(fight.pos, fight.target));
  if (gets_effect) kyr_potions::give_effect_by_level(dealt.name, target, dealt.level, dealt.dur);
}

// The side on which a flyer gets past what it has run into; nothing when that is broad.
std::optional<Vec> open_side(const Mob& mob, Vec ahead) {
  constexpr double beyond = 8;
  const Box& body = mob.collisionbox;
  const Vec middle = mob.object.pos() + Vec{0, (body.y0 + body.y1) / 2, 0}, side{ahead.z, 0, -ahead.x};
  for (const double far : {2.0, 4.0, 7.0})
    for (const Vec aside : {side, side * -1})
      if (const Vec place = middle + aside * (far + body.x1);
          is_open(middle, place) && is_open(place, place + ahead * beyond))
        return aside;
  return {};
}

// True while it flies round a pillar or a tree. Others look for a way on the ground.
bool flies_round(Mob& mob, const Fight& fight, Vec way) {
  constexpr double patience = 0.5, detour = 1.5, slow = 0.5;  // seconds, and a share of its speed
  if (!mob.fly || fight.dist <= mob.reach) return false;
  double& held = mob.object.get(held_up);
  if (held >= 0) held = mob.speed() < slow * mob.run_velocity ? held + fight.seconds : 0;
  if (held > patience) {
    const std::optional<Vec> aside = open_side(mob, normalize(Vec{way.x, 0, way.z}));
    held = aside ? -detour : 0;
    if (aside) mob.turn_in_direction(aside->x, aside->z, 1);
  }
  if (held >= 0) return false;
  held = std::min(0.0, held + fight.seconds);
  return true;
}

// A mount that has no enemy of its own goes where its rider wants to.
void ride_at(Mob& rider, Vec target, double speed) {
  Mob* mount = mob_of(rider.object.parent());
  if (mount && mount->state != "attack") mount->go_to_pos(target, speed);
}

// True: it no longer fights whom it can neither beat nor shoot.
bool gives_up(Mob& mob, const Fight& fight) {
  const bool is_at_hand = fight.dist <= mob.reach && !fight.is_kept_off;
  double& waits = mob.object.get(without_blow);
  waits = is_at_hand ? 0 : waits + fight.seconds;
  if (waits <= gives_up_after) return false;
  waits = 0;
  return leave_alone(mob);
}

void close_in(Mob& mob, const Fight& fight) {
  const bool is_there = fight.dist <= mob.reach && !fight.is_kept_off;
  if (mob.fly && fight.dist > mob.reach) fly_level(mob, fight);
  const Vec point = mob.attack_type == "dogfight" && !is_there ? next_on_way(mob) : fight.target,
            way = point - fight.pos;
  if (!flies_round(mob, fight, way)) turn_towards(mob, way);
  ride_at(mob, point, fight.dist > mob.reach ? mob.run_velocity : 0);
  if (is_there) {
    mob.path.following = false;
    mob.path.stuck_timer = 0;
    mob.set_speed(0);
  } else {
    if (mob.pathfinding) mob.smart_mobs(fight.pos, fight.seconds);
    if (!shies(mob, way)) run(mob, speed_towards(mob, way));
    else {
      mob.set_speed(0);
      mob.set_animation("stand");
    }
  }
  if (fight.dist <= mob.reach && mob.timer > mob.attack_frequency) strike(mob, fight, fight.target);
}

// Around its target, and away from one that comes too near.
void strafe(Mob& mob, const Fight& fight, double far) {
  double& side = mob.strafe_direction;
  if (side == 0) side = M_PI / 2;
  if (one_in(turns_while_strafing)) side = -side;
  const Vec way = fight.target - fight.pos;
  mob.acc = yaw_direction(yaw_of(way) + side) * 0.8;
  if (mob.shooter_avoid_enemy && far < mob.avoid_distance)
    mob.acc -= normalize(Vec{way.x, 0, way.z}) * (0.3 * (mob.avoid_distance - far) / mob.avoid_distance);
  if (!leads_into_danger(mob, normalize(mob.acc) * (mob.collisionbox.x1 + 0.5))) return;
  side = -side;
  mob.acc = {0, 0, 0};
}

// Whose arrows all stick in the branch before their foe gives up in the end. Players may ward them off.
void note_shot(Mob& mob) {
  const Mob* foe = mob_of(mob.attack);
  const double health = foe ? foe->health : 0, had = std::exchange(mob.object.get(foe_had), health);
  if (!foe || health != had) mob.object.set(without_blow, 0);
}

void shoot(Mob& mob, const Fight& fight, const Aim& aim) {
  mob.timer = 0;
  note_shot(mob);
  mob.set_animation("shoot");
  mob.mob_sound(&MobSounds::shoot_attack);
  if (!find_entity_def(mob.arrow)) return;
  const Vec way = direction(aim.from, aim.at);
  if (mob.shoot_arrow) return mob.shoot_arrow(mob, aim.from, way);
  mob.firing = true;
  mob.later(1, [](Mob& mob) { mob.firing = false; });
  Object arrow = wex_projectile::create(mob.arrow, {.pos = aim.from, .owner = mob.object});
  if (!arrow) return;
  arrow.set(switch_, true);
  arrow.set(_shooter, mob.object);
  arrow.set(_source_object, mob.object);
  arrow.set(_saved_shooter_pos, fight.pos);
  if (arrow[homing]) arrow.set(_target, mob.attack);
  arrow.set_velocity(way * arrow[velocity].value_or(1));
}

void keep_distance(Mob& mob, const Fight& fight) {
  fly_on_level(mob);
  const Vec way = fight.target - fight.pos - Vec{0, 1, 0};
  mob.turn_in_direction(way.x, way.z, 10);
  if (mob.strafes) strafe(mob, fight, length(way));
  else {
    mob.set_speed(0);
    mob.set_animation("stand");
  }
  const bool is_ready =
      mob.shoot_interval != 0 && mob.timer > mob.shoot_interval && random_int(1, 100) <= shoots_percent;
  if (!is_ready) return;
  if (const std::optional<Aim> aim = take_aim(mob)) shoot(mob, fight, *aim);
}

}  // namespace

// Sand or snow around somebody's legs is no cover. A fence, a shut door or a pane on which one of them leans is.
bool can_strike(Mob& mob, Vec own, Vec other) {
  const auto open_part = [](Vec feet) {
    const Vec legs = feet + Vec{0, 0.5, 0};
    const Groups& groups = def_at(node_at(legs)).groups;
    const bool parts = groups["fence"] || groups["fence_gate"] || groups["wall"] || groups["door"] || groups["pane"];
    return hides(node_at(legs)) && !parts ? legs + Vec{0, 1, 0} : legs;
  };
  const Vec from = open_part(other), to = open_part(own);
  if (reaches(mob, from, to)) return true;
  const double high = std::max(from.y, to.y);  // past the edge of the slab or bed on which one of them stands
  return std::abs(from.y - to.y) < 1 && reaches(mob, {from.x, high, from.z}, {to.x, high, to.z});
}

void fly_on_level(Mob& mob) {
  if (!mob.object[changes_height]) return;
  mob.object.set(changes_height, false);
  const Vec v = mob.object.velocity();
  mob.object.set_velocity({v.x, 0, v.z});
}

bool Mob::do_states_attack(double seconds) {
  if ((timer += seconds) > 100) timer = 1;
  const std::optional<Vec> pos = object.find_pos();
  const std::optional<bool> sees = pos ? watch_target(*this) : std::nullopt;
  if (!sees) return false;
  stay_awake(returns_within);
  if (Mob* foe = mob_of(attack)) foe->stay_awake(returns_within);  // and may flee or fight
  const Vec target = attack.pos();
  Fight fight{*pos, target, distance(*pos, target), *sees, seconds};
  fight.is_kept_off = !fly && !custom_attack && fight.dist <= reach && !can_strike(*this, *pos, target);

  const bool is_both = attack_type == "dogshoot";
  if ((is_both || attack_type == "dogfight" || attack_type == "shoot") && gives_up(*this, fight)) return false;
  // At the foot of their wall it would stand where it neither hits nor sees them.
  constexpr double too_high = 1.5;
  const bool stays_off = is_both && !fly && std::abs(target.y - pos->y) > too_high && take_aim(*this);
  const bool is_too_far =  // perhaps an archer who has hurt it
      !object_in_range(attack) || fight.dist > object[shoots_within].value_or(fight.dist);
  if (attack_type == "explode") {
    if (explode(*this, fight)) return true;
  } else if (const int phase = is_both ? dogswitch(seconds) : 0;
             attack_type == "dogfight" || (is_too_far && (is_both || attack_type == "shoot")) ||
             (is_both && !stays_off &&
                 ((phase == 2 && (fight.dist >= avoid_distance || !shooter_avoid_enemy)) || fight.dist <= reach))) {
    close_in(*this, fight);
  } else if (is_both || attack_type == "shoot") {
    if (is_both) dogswitch(seconds);  // far from its target its phases pass twice as fast
    keep_distance(*this, fight);
  } else if (attack_type == "custom" && attack_state) {
    attack_state(*this, seconds);
  }
  if (on_attack) on_attack(*this, seconds);
  if (tamed) keep_footing(*this);  // it runs fast, and would slide on into what it has stopped before
  return false;
}

int Mob::dogswitch(double seconds) {
  if (!dogshoot_switch) return 0;
  dogshoot_count += seconds;
  if (dogshoot_count > (dogshoot_switch == 1 ? dogshoot_count_max : dogshoot_count2_max)) {
    dogshoot_count = 0;
    dogshoot_switch = 3 - dogshoot_switch;
  }
  return dogshoot_switch;
}

void entity_physics(Vec pos, double radius) {
  const double reach = radius * 2;
  for (Object object : objects_near(pos, reach)) {
    const double damage = std::floor(4 / std::max(1.0, distance(pos, object.pos())) * reach);
    object.punch(object, 1.0, fist(damage), direction(pos, object.pos()));
    if (object) kyr_damage::note_wound(object, "explosion");
  }
}

void safe_boom(Object entity, Vec pos, double strength) {
  const Mob* mob = mob_of(entity);
  const bool has_own = mob && !mob->sounds.explode.name.empty();
  play_sound(has_own ? mob->sounds.explode : Sound{"tnt_explode"},
      {.pos = pos, .gain = 1.0, .distance = mob ? mob->sounds.distance : hears_blast}, true);
  entity_physics(pos, strength);
  effect(pos, 32, smoke, {.min_size = strength * 3, .max_size = strength * 5, .radius = strength, .gravity = 1});
}

void boom(Object entity, Vec pos, double strength, bool fire) {
  if (rules().griefing && is_free_land(pos))
    kyr_explosions::explode(pos, strength, {.drop_chance = 1.0, .fire = fire}, entity);
  else safe_boom(entity, pos, strength);
  kyr_util::remove_entity(entity);
}

}  // namespace tarnwick::kyr_mobs
