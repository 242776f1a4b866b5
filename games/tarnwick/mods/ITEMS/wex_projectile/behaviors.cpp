// behaviors.cpp: what kinds of projectiles have in common.
#include <algorithm>
#include "kyr_burning/kyr_burning.h"
#include "kyr_shields/kyr_shields.h"
#include "kyr_util/kyr_util.h"
#include "wex_projectile/parts.h"

namespace tarnwick::wex_projectile {
namespace {

constexpr Field<bool> _allow_punch{"_allow_punch"};
constexpr Field<Vec> _last_velocity{"_last_velocity"};
constexpr double stuck_life = 60, recheck = 1, in_player_life = 150;

bool can_be_hit(Object object) { return object[is_mob] || object[_hittable_by_projectile]; }

void end(Object self) {
  kyr_burning::extinguish(self);
  kyr_util::remove_entity(self);
}

void pick_up(Object self, Player player) {
  if (self[_collectable] && !is_creative(player.name())) {
    const std::string* text = self[_itemstring];
    const Name* name = self[_arrow_item];
    const ItemStack item = text && !text->empty() ? ItemStack::read(*text) : name ? ItemStack(*name) : ItemStack();
    if (!item.empty() && item.known() && player.inventory().has_room("main", item)) {
      player.inventory().add("main", item);
      self.set(_picked_up, true);
    }
  }
  play_sound({"item_drop_pickup"}, {.pos = self.pos(), .distance = 16}, true);
  end(self);
}

void rest(Object self, double seconds) {
  double &life = self.get(_stucktimer), &check = self.get(_stuckrechecktimer);
  if ((life += seconds) > stuck_life) return end(self);
  if ((check += seconds) > recheck) {
    check = 0;
    const Pos* in = self[_stuckin];
    const ItemDef* node = in ? find_item(get_node(*in).name) : nullptr;
    if (node && !node->walkable) return replace_with_item_drop(self, self.pos());
  }
  if (self[_in_player]) return;
  for (const Object object : objects_near(self.pos(), 1))
    if (object.is_player()) return pick_up(self, object);
}

// What lies in front of it: below or above when it doesn't fall any more, else to where it looks.
Pos ahead(Object self, Vec pos, Vec velocity) {
  if (std::abs(velocity.y) < 0.00001) return node_at(pos) + Pos{0, self[_last_pos]->y < pos.y ? 1 : -1, 0};
  const Vec look = yaw_direction(self.rotation().y + M_PI / 2);
  const bool along_x = std::abs(look.x) > std::abs(look.z);
  return node_at(pos) + (along_x ? Pos{look.x > 0 ? 1 : -1, 0, 0} : Pos{0, 0, look.z > 0 ? 1 : -1});
}

bool was_stopped(Object self) {
  const Vec now = self.velocity();
  const Vec* last = self[_last_velocity];
  Vec change = last ? now - *last : Vec{0, 0, 0};
  if (const double speed = length(now); speed > 1) change = change / speed;
  self.set(_last_velocity, now);
  return std::abs(change.x) > 0.1 || std::abs(change.z) > 0.1 || std::abs(change.y) > 0.2;
}

void call_node(Object self, Vec pos, const Node& node) {
  const ItemDef& def = item_def(node);
  if (const NodeHit* hit = def.fields[of_node]) hit->on_collide(self, pos, node, def);
}

// False: it bounced off something soft.
bool stick(Object self, Vec pos) {
  const Pos in = ahead(self, pos, self.velocity());
  const Node node = get_node(in);
  const ItemDef* def = find_item(node.name);
  if (!def || !def->walkable || node.name == "ignore") {
    self.fields().remove(_stuckin.name);
    if (self[_deflection_cooloff].value_or(0) <= 0) {
      self.set_velocity(self.velocity() * 0.6667);
      self.set(_deflection_cooloff, 1);
    }
    return false;
  }
  self.set(_stuckin, in);
  self.set(_stuck, true);
  self.set(_stucktimer, 0), self.set(_stuckrechecktimer, 0);
  self.set_velocity({0, 0, 0});
  self.set_acceleration({0, 0, 0});
  call_node(self, Vec(in), node);
  return true;
}

// Whether it stays in the player. A shield sends it back.
bool stick_in(Object self, Player player) {
  if (self[_in_player] || self[_blocked]) return false;
  after(in_player_life, [self] { if (self) kyr_util::remove_entity(self); });
  if (kyr_shields::is_blocking(player)) {
    self.set(_blocked, true);
    self.set_velocity(self.velocity() * -0.25);
    return false;
  }
  self.set(_in_player, true);
  const bool front = random_int(1, 2) == 1;
  int y = random_int(0, 10), x = random_int(-4, 4);
  Name bone = "Body";
  if (y > 6 && x > -2 && x < 2) bone = "Head", y -= 6;
  else if (x > 2) bone = "Arm_Right", y -= 3, x -= 2;
  else if (x < -2) bone = "Arm_Left", y -= 3, x += 2;
  const double turn = random_int(-30, 30), tilt = random_int(-30, 30);
  self.attach(player, bone, {x, y, front ? 3 : -3}, {0, (front ? -90 : 90) + turn, tilt});
  return true;
}

void show_critical(Object self) {
  const Vec pos = self.pos() + self.velocity() * 0.1, half{0.5, 0.5, 0.5}, slow{0.1, 0.1, 0.1};
  add_spawner({.pos = {pos - half, pos + half}, .velocity = {-slow, slow}, .life = {1, 2}, .size = 1.5, .amount = 15, .seconds = 0.1,
               .texture = "kyr_particles_crit.png^[colorize:#bc7a57:127"});
}

}  // namespace

Impact impact(Name sound, double gain, double distance) {
  return [=](Vec pos) { play_sound({sound, gain}, {.pos = pos, .distance = distance}, true); };
}

bool burns(Object self, double seconds) {
  kyr_burning::tick(self, seconds);
  const std::optional<Vec> pos = self.find_pos();
  if (!pos) return true;
  if (const int heat = group(get_node(node_at(*pos)), "set_on_fire")) kyr_burning::set_on_fire(self, heat);
  return false;
}

bool has_owner_grace_distance(Object self, double) {
  if (self[_allow_punch]) return false;
  const Vec* start = self[_startpos];
  const bool clear = !self[_owner] || !start || distance(self.pos(), *start) > kind_of(self).grace_distance;
  self.set(_allow_punch, clear), self.set(too_near, !clear);
  return false;
}

bool has_tracer(Object self, double) {
  const Projectile& kind = kind_of(self);
  if (kind.hide_tracer(self)) return false;
  const Vec slow{0.1, 0.1, 0.1};
  add_spawner({.velocity = {-slow, slow}, .life = 0.5, .size = 2, .amount = 20, .seconds = 0.2, .texture = kind.tracer_texture.str(), .glow = 1, .attached = self});
  return false;
}

bool sticks(Object self, double seconds) {
  if (!self[_stuck]) return false;
  rest(self, seconds);
  return true;
}

bool collides_with_solids(Object self, double) {
  if (!self[_last_pos]) return false;
  const Projectile& kind = kind_of(self);
  const Vec pos = self.pos();
  const Node node = get_node(node_at(pos));
  if (!matches(node.name, kind.collides_with)) {
    const ItemDef* def = find_item(node.name);
    if (self.properties().physical ? !was_stopped(self) : def && !def->walkable) return false;
  }
  if (kind.sticks_in_nodes && !stick(self, pos)) return false;
  kind.on_collide_with_solid(self, pos, node);
  if (self) call_node(self, pos, node);  // what is gone by now has seen to the node itself
  kind.on_solid_collision(pos, {});
  if (self && !kind.survive_collision) kyr_util::remove_entity(self);
  return true;
}

bool collides_with_entities(Object self, double) {
  for (const Object object : objects_near(self.pos(), 1.5))
    if (!(object == self) && !object.is(self.entity_name()) && (object.is_player() || can_be_hit(object))) return hit_entity(self, object);
  return false;
}

bool raycast_collides_with_entities(Object self, double) {
  const std::optional<Vec> pos = self.find_pos();
  if (!pos) return false;
  const bool players_too = settings().flag("enable_pvp", true);
  Object nearest;
  double least = 0;
  for (const Hit& hit : cast_ray(*pos, *pos + self.velocity() * 0.1)) {
    const Object object = hit.what.target();
    if (!object || object == self || (object.is_player() ? !players_too : !can_be_hit(object))) continue;
    const double far = distance(*pos, object.pos());
    if (!nearest || far < least) nearest = object, least = far;
  }
  return nearest && hit_entity(self, nearest);
}

bool hit_entity(Object self, Object target) {
  const Projectile& kind = kind_of(self);
  if (self[_in_player] || self[too_near] || (kind.allow_punching && !kind.allow_punching(self, target))) return false;
  const Vec pos = self.pos(), way = normalize(self.velocity());
  const EntityDef* def = target.def();
  const Projectile* its = def ? def->fields[_wex_projectile] : nullptr;
  if (its && its->can_punch && !its->can_punch(target, self)) return false;
  bool survives = kind.survive_collision;
  if (target.is_player() && kind.damages_players && kind.sticks_in_players) survives |= stick_in(self, target);
  if (target.is_player() ? kind.damages_players : can_be_hit(target)) {
    const List<DamageGroup> damage = kind.damage ? List<DamageGroup>{{"fleshy", kind.damage(self)}} : kind.damage_groups;
    target.punch(self, 1.0, ToolCaps{.interval = 1.0, .damage = damage}, way);
    if (!self || self[kyr_util::_removed]) return true;
    if (self[_is_critical]) show_critical(self);
    if (target && !target[kyr_util::_removed] && kyr_burning::is_burning(self)) kyr_burning::set_on_fire(target, 5);
  }
  kind.on_collide_with_entity(self, pos, target);
  if (its && its->on_collide) its->on_collide(target, self);
  kind.on_entity_collision(pos, target);
  if (self && !survives) kyr_util::remove_entity(self);
  return true;
}

}  // namespace tarnwick::wex_projectile
