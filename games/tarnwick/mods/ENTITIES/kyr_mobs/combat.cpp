// combat.cpp: how mobs fight: with their hands, by shooting, or by blowing themselves up. And what a blast does.
#include "kyr_burning/kyr_burning.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_mobs/parts.h"
#include "kyr_potions/kyr_potions.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double stuck_for = 3, stuck_on_way_for = 10;  // seconds until it looks for a way
constexpr int search_distance = 16, usual_max_drop = 12, highest_jump = 4;
constexpr std::size_t longest_way = 50;
constexpr double blinks_every = 0.2;
constexpr int shoots_percent = 60, turns_while_strafing = 40;
constexpr double hears_blast = 32;
constexpr const char *smoke = "kyr_particles_smoke.png", *bright = "^[brighten";

// Shared by all who chase somebody: a new search begins when one of them flips.
struct State {
  bool sight = false, height = false;
};
PerGame<State> shared;

bool is_free_land(Vec pos) { return !is_protected(node_at(pos), ""); }

ToolCaps fist(double damage) { return {.interval = 1.0, .damage = {{"fleshy", damage}}}; }

constexpr Field<bool> changes_height{"kyr_mobs:changes_height"};  // a flyer, to come level with its target

constexpr Field<double> held_up{"kyr_mobs:held_up"};  // seconds; below 0: a flyer is on its way round

// What it knows of whom it fights, in one step.
struct Fight {
  Vec pos, target;
  double dist;
  bool sees;
  double seconds;
  bool is_above = false;  // near enough, but on something that keeps its blows away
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
  const Vec v = mob.object.velocity();
  mob.object.set_velocity({v.x, own < other ? speed : -speed, v.z});
  mob.object.set(changes_height, true);
}

// The next point of the way that it follows; nothing when that has ended.
std::optional<Vec> next_point(Mob& mob, const Fight& fight) {
  std::vector<Pos>& way = mob.path.way;
  if (way.empty() || way.size() > longest_way || (fight.dist < mob.reach && !fight.is_above)) {
    mob.path.following = false;
    return std::nullopt;
  }
  const Vec next = way.front();
  const double near = std::max(0.6, 0.35 * mob.speed());  // a fast one would run around the point
  if (std::abs(next.x - fight.pos.x) + std::abs(next.z - fight.pos.z) < near) way.erase(way.begin());
  return next;
}

// Sand or snow around somebody's legs is no cover. A fence, a shut door or a pane on which one of them leans is.
bool can_strike(Mob& mob, Vec own, Vec other) {
  const auto open_part = [](Vec feet) {
    const Vec legs = feet + Vec{0, 0.5, 0};
    const Groups& groups = def_at(node_at(legs)).groups;
    const bool parts = groups["fence"] || groups["fence_gate"] || groups["wall"] || groups["door"] || groups["pane"];
    return hides(node_at(legs)) && !parts ? legs + Vec{0, 1, 0} : legs;
  };
  const Vec from = open_part(other), to = open_part(own);
  if (mob.can_see(from, to)) return true;
  const double high = std::max(from.y, to.y);  // past the edge of the slab or bed on which one of them stands
  return std::abs(from.y - to.y) < 1 && mob.can_see({from.x, high, from.z}, {to.x, high, to.z});
}

void strike(Mob& mob, const Fight& fight, Vec point) {
  mob.timer = 0;
  if (mob.custom_attack) return mob.custom_attack(mob, point);
  mob.set_animation(mob.double_melee_attack && one_in(2) ? Name("punch2") : Name("punch"));
  if (!can_strike(mob, fight.pos, point)) return;
  mob.mob_sound(&MobSounds::attack);
  if (const Object seat = mob.attack.parent()) mob.attack = seat;
  Object target = mob.attack;
  const double before = kyr_potions::vigor(target);
  target.punch(mob.object, 1.0, fist(mob.damage), direction(fight.pos, fight.target));
  const DealtEffect& dealt = mob.dealt_effect;
  const bool has_hurt = kyr_potions::vigor(target) < before;  // a shield may have stopped it
  if (has_hurt && !dealt.name.empty()) kyr_potions::give_effect_by_level(dealt.name, target, dealt.level, dealt.dur);
}

// The nearer the point and the faster the mob, the more quickly it turns: a slow turn leads around the point for ever.
void turn_towards(Mob& mob, Vec way) {
  const double delay = 5 * std::hypot(way.x, way.z) / std::max(mob.speed(), 0.1);
  mob.turn_in_direction(way.x, way.z, std::clamp(delay, 1.0, 10.0));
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

// False: that was all for this step.
bool close_in(Mob& mob, const Fight& fight) {
  if (mob.fly && fight.dist > mob.reach) fly_level(mob, fight);
  Vec point = fight.target;
  if (mob.attack_type == "dogfight" && mob.path.following) {
    const std::optional<Vec> next = next_point(mob, fight);
    if (!next) return false;
    point = *next;
  }
  if (!flies_round(mob, fight, point - fight.pos)) turn_towards(mob, point - fight.pos);
  ride_at(mob, point, fight.dist > mob.reach ? mob.run_velocity : 0);
  if (fight.dist > mob.reach || fight.is_above) {
    if (mob.pathfinding) mob.smart_mobs(fight.pos, fight.seconds);
    if (mob.is_at_cliff_or_danger().empty()) run(mob, mob.run_velocity);
    else {
      mob.set_speed(0);
      mob.set_animation("stand");
    }
    if (fight.dist > mob.reach) return true;
  } else {
    mob.path.following = false;
    mob.path.stuck_timer = 0;
    mob.set_speed(0);
  }
  if (mob.timer > mob.attack_frequency) strike(mob, fight, point);
  return true;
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
}

void shoot(Mob& mob, const Fight& fight, Vec from, Vec way) {
  mob.timer = 0;
  mob.set_animation("shoot");
  mob.mob_sound(&MobSounds::shoot_attack);
  if (!find_entity_def(mob.arrow)) return;
  const double far = length(way);
  way.y += mob.shoot_offset;
  if (mob.shoot_arrow) return mob.shoot_arrow(mob, from, normalize(way));
  mob.firing = true;
  mob.later(1, [](Mob& mob) { mob.firing = false; });
  Object arrow = wex_projectile::create(mob.arrow, {.pos = from, .owner = mob.object});
  if (!arrow) return;
  arrow.set(switch_, true);
  arrow.set(_shooter, mob.object);
  arrow.set(_source_object, mob.object);
  arrow.set(_saved_shooter_pos, fight.pos);
  if (arrow[homing]) arrow.set(_target, mob.attack);
  if (far > 0) arrow.set_velocity(way * (arrow[velocity].value_or(1) / far));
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
  const Vec from = fight.pos + Vec{0, (mob.collisionbox.y0 + mob.collisionbox.y1) / 2, 0};
  const bool is_ready =
      mob.shoot_interval != 0 && mob.timer > mob.shoot_interval && random_int(1, 100) <= shoots_percent;
  const Vec aims_at = fight.target + Vec{0, 1.5, 0}, top{from.x, fight.pos.y + mob.collisionbox.y1, from.z};
  // Over a wall, or along a low tunnel.
  if (is_ready && (is_open(from + Vec{0, mob.shoot_offset, 0}, aims_at) || is_open(top, aims_at)))
    shoot(mob, fight, from, way);
}

// What it breaks to get through lies there as an item.
void clear_node(Vec at) {
  const Pos pos = node_at(at);
  const Name node = node_name(pos);
  if (!find_item(node) || node == "air" || node == "ignore") return;
  for (const Name stays : {Name("level"), Name("unbreakable"), Name("liquid")})
    if (group(node, stays)) return;
  add_item(pos, ItemStack(node));
  lose_node(pos);
}

void break_through(Mob& mob, Vec pos, Pos goal) {
  if (pos.y < goal.y) {
    const ItemDef& in = item_def(mob.standing_in);
    if (is_free_land(pos) && (in.buildable_to || group(in.name, "liquid"))) set_node(node_at(pos), {fallback_node()});
    const Vec over = pos + Vec{0, std::ceil(mob.collisionbox.y1) + 1, 0};
    if (is_free_land(over)) clear_node(over);
    mob.object.set_pos(pos + Vec{0, 2, 0});
  } else {
    const Vec ahead = pos + yaw_direction(mob.object.yaw());
    for (const Vec at : {ahead, ahead + Vec{0, 1, 0}})
      if (is_free_land(at)) clear_node(at);
  }
}

void leave_way(Mob& mob) { mob.path.following = false; }

}  // namespace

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
  const Vec target = attack.pos();
  Fight fight{*pos, target, distance(*pos, target), *sees, seconds};
  fight.is_above =
      !fly && !custom_attack && fight.dist <= reach && pos->y > target.y + 0.5 && !can_strike(*this, *pos, target);

  const bool is_both = attack_type == "dogshoot";
  if (attack_type == "explode") {
    if (explode(*this, fight)) return true;
  } else if (const int phase = is_both ? dogswitch(seconds) : 0;
             attack_type == "dogfight" ||
             (is_both &&
                 ((phase == 2 && (fight.dist >= avoid_distance || !shooter_avoid_enemy)) || fight.dist <= reach))) {
    if (!close_in(*this, fight)) return false;
  } else if (is_both || attack_type == "shoot") {
    if (is_both) dogswitch(seconds);  // far from its target its phases pass twice as fast
    keep_distance(*this, fight);
  } else if (attack_type == "custom" && attack_state) {
    attack_state(*this, seconds);
  }
  if (on_attack) on_attack(*this, seconds);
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

void Mob::smart_mobs(Vec pos, double seconds) {
  const Vec moved = path.lastpos - pos, target = attack.pos();
  path.stuck_timer = std::abs(moved.x) + std::abs(moved.z) < 0.5 ? path.stuck_timer + seconds : 0;
  path.lastpos = pos;

  const bool sees = line_of_sight(pos + Vec{0, 0.5, 0}, target + Vec{0, 1.5, 0});
  bool search = !sees && shared->sight;
  if (sees && !shared->sight) later(1, leave_way);
  shared->sight = sees;
  if (path.stuck_timer > (path.following ? stuck_on_way_for : stuck_for)) {
    search = true;
    path.stuck_timer = 0;
    if (sees) later(1, leave_way);
  }
  const bool is_level = std::abs(pos.y - target.y) <= stepheight;
  if (!is_level && shared->height) search = true;
  else if (is_level && !shared->height) search = false;
  shared->height = is_level;
  if (!search) return;

  pos = place_of(pos);
  if (Pos ground{}; !line_of_sight(pos, pos - Vec{0, 4, 0}, &ground)) pos.y = ground.y + 1;
  const Pos goal = place_of(target);
  const int max_drop = fear_height != 0 ? static_cast<int>(fear_height) : usual_max_drop;
  int max_jump = stepheight > 0.5 ? 1 : 0;
  if (jump && jump_height >= 4) max_jump = std::min(static_cast<int>(std::ceil(jump_height * 0.25)), highest_jump);
  const std::optional<std::vector<Pos>> way = find_path(node_at(pos), goal, search_distance, max_jump, max_drop);
  path.way = way.value_or(std::vector<Pos>());
  path.following = way.has_value();
  if (!way) {
    if (pathfinding == 2 && rules().griefing) break_through(*this, pos, goal);
    path.stuck_timer = stuck_for - 2;
  } else if (pos.y < goal.y && !fly) {
    do_jump();
  }
}

void entity_physics(Vec pos, double radius) {
  const double reach = radius * 2;
  for (Object object : objects_near(pos, reach)) {
    const double damage = std::floor(4 / std::max(1.0, distance(pos, object.pos())) * reach);
    object.punch(object, 1.0, fist(damage), direction(pos, object.pos()));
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
