// behaviors.cpp: what kinds of projectiles have in common.
#include <algorithm>
#include <set>
#include "engine/client/seen.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_shields/kyr_shields.h"
#include "kyr_util/kyr_util.h"
#include "wex_projectile/parts.h"

namespace tarnwick::wex_projectile {
namespace {

constexpr Field<bool> _allow_punch{"_allow_punch"};
constexpr Field<bool> _sticks{"wex_projectile:sticks"};  // it is of a kind that does
// What it has struck is remembered for good, so that one that goes through a body doesn't hurt it
// again in the next step.
constexpr Field<std::set<Object>> already_hit{"wex_projectile:already_hit"};
constexpr double near = 1.5;
constexpr double collected_within = 1, tallest_player = 2;
// Seconds. The last one runs from the first try to stick in a player, whether or not a shield
// turns it away.
constexpr double stuck_life = 60, recheck = 1, in_player_life = 150;

struct State {
  bool players_fight = settings().flag("enable_pvp", true);
};
PerGame<State> state;

bool can_be_hit(Object object) { return object[is_mob] || object[_hittable_by_projectile]; }
bool is_living(Object object) { return object.is_player() || can_be_hit(object); }
// The setting matters for players alone. is_living counts them even where they may not fight.
bool is_fair_game(Object object) { return object.is_player() ? state->players_fight : can_be_hit(object); }
// An object may still be there and yet be marked as removed, so both are asked.
bool is_gone(Object self) { return !self || self[kyr_util::_removed]; }

void end(Object self) {
  kyr_burning::extinguish(self);
  kyr_util::remove_entity(self);
}

// What a player gets for it. What carries more than its name falls to the ground instead.
ItemStack loot_of(Object self) {
  // A filled _itemstring wins and is handed over with all it carries. Only what comes from
  // _arrow_item is refused for metadata or wear, and with neither of them the stack is empty.
  const std::string *text = self[_itemstring], *shot = self[_arrow_item];
  if (text && !text->empty()) return ItemStack::read(*text);
  const ItemStack item = shot ? ItemStack::read(*shot) : ItemStack();
  return item.has_meta() || item.wear ? ItemStack() : item;
}

// It stays where it is as long as they have no room for it.
void pick_up(Object self, Player player) {
  // Nothing is handed out for one that isn't collectable, or to a creative player, but it still
  // goes away with the sound.
  const ItemStack item = self[_collectable] && !is_creative(player.name()) ? loot_of(self) : ItemStack();
  if (!item.empty() && item.known()) {
    // Asked before anything is added, so that a full inventory doesn't cost the arrow. rest()
    // tries again until its time is up.
    if (!player.inventory().has_room("main", item)) return;
    player.inventory().add("main", item);
    self.set(_picked_up, true);
  }
  play_sound({"item_drop_pickup"}, {.pos = self.pos(), .distance = 16}, true);
  end(self);
}

// Most arrows stick in walls at the height of a head. Who rides bends down to the feet of their mount.
double distance_to_body(Vec point, Object who) {
  const Vec feet = who.pos();
  const Object seat = who.parent();
  const double lowest = seat ? std::min(feet.y, seat.pos().y + seat.collision_box().y0) : feet.y;
  // The height in the body nearest to the point. An arrow 1.6 above the feet of someone 1.8 tall
  // is level with them, so just the distance along the ground counts.
  const double height = std::clamp(point.y, lowest, feet.y + who.collision_box().y1);
  return distance(point, {feet.x, height, feet.z});
}

// Runs in place of flight for one that is stuck. The two timers are references into its fields, so
// adding to them here is what keeps them from step to step.
void rest(Object self, double seconds) {
  double &life = self.get(_stucktimer), &check = self.get(_stuckrechecktimer);
  life += seconds;
  check += seconds;
  if (life > stuck_life) return end(self);
  if (check > recheck) {
    check = 0;
    const Pos* in = self[_stuckin];
    const ItemDef* node = in ? find_item(get_node(*in).name) : nullptr;
    // Its node was dug away or replaced by something soft, so it falls as an item. An unknown node
    // has no definition and leaves it hanging.
    if (node && !node->walkable) return replace_with_item_drop(self, self.pos());
  }
  if (self[_in_player]) return;
  // Settled once, at the first rest, and not worked out again.
  if (self[_collectable] && !self[comes_along]) self.set(comes_along, loot_of(self));
  const auto far = [pos = self.pos()](Player player) { return distance_to_body(pos, player); };
  const std::vector<Player> all = players();
  const auto nearest = std::ranges::min_element(all, {}, far);
  // With no player in the game, nearest is the end of an empty list and mustn't be read. Only the
  // nearest is offered it: if they have no room, nobody farther away gets it.
  if (nearest != all.end() && far(*nearest) <= collected_within) pick_up(self, *nearest);
}

void call_node(Object self, Vec pos, Pos at) {
  const Node node = get_node(at);
  const ItemDef& def = item_def(node);
  if (const NodeHit* hit = def.fields[of_node]) hit->on_collide(self, pos, node, def);
}

// False: it bounced off something soft.
bool stick(Object self, Pos in) {
  const Node node = get_node(in);
  const ItemDef* def = find_item(node.name);
  // Slowed to two thirds, say from 30 to 20, but not again while the cool-off is above 0.
  // Otherwise a few steps inside one soft node would use up its speed.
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
  // From here the 60 seconds count anew. The acceleration has to go with the velocity, or it would
  // pull the arrow out of the wall again.
  self.set(_stucktimer, 0);
  self.set(_stuckrechecktimer, 0);
  self.set_velocity({0, 0, 0});
  self.set_acceleration({0, 0, 0});
  return true;
}

// A place on a player's body, from the joint of the part that it lies on.
struct Wound {
  Name part;
  int x, y;
};
// Draws from a flat figure, 9 wide and 11 high, and moves the origin to the joint. With x 1 and y
// 9 it is the head at 1, 3; with x 3 and y 8 the right arm at 1, 5; with x 2 and y 8 still the
// body.
Wound random_wound() {
  const int y = random_int(0, 10), x = random_int(-4, 4);
  if (y > 6 && x > -2 && x < 2) return {"Head", x, y - 6};
  if (x > 2) return {"Arm_Right", x - 2, y - 3};
  if (x < -2) return {"Arm_Left", x + 2, y - 3};
  return {"Body", x, y};
}

// Whether it stays in the player. A shield sends it back.
bool stick_in(Object self, Player player) {
  if (self[_in_player] || self[_blocked]) return false;
  // Started before the shield is asked, so one that was sent back goes too. By then it may have
  // vanished in another way, hence the check.
  after(in_player_life, [self] {
    if (self) kyr_util::remove_entity(self);
  });
  if (kyr_shields::is_blocking(player)) {
    self.set(_blocked, true);
    // Back the way it came at a quarter of the speed: 20 becomes -5.
    self.set_velocity(self.velocity() * -0.25);
    return false;
  }
  self.set(_in_player, true);
  const bool front = random_int(1, 2) == 1;
  const Wound wound = random_wound();
  const double turn = random_int(-30, 30), tilt = random_int(-30, 30);
  // In the chest or in the back, with the yaw turned round to match, and up to 30 askew so that
  // several don't look alike.
  self.attach(player, wound.part, {wound.x, wound.y, front ? 3 : -3}, {0, (front ? -90 : 90) + turn, tilt});
  return true;
}

void show_critical(Object self) {
  const Vec pos = self.pos() + self.velocity() * 0.1, half{0.5, 0.5, 0.5}, slow{0.1, 0.1, 0.1};
  add_spawner({
      .pos = {pos - half, pos + half},
      .velocity = {-slow, slow},
      .life = {1, 2},
      .size = 1.5,
      .amount = 15,
      .seconds = 0.1,
      .texture = "kyr_particles_crit.png^[colorize:#bc7a57:127",
  });
}

// Either side can refuse: its own kind, or the target if that is a projectile too. A missing
// callback means yes.
bool may_hit(Object self, Object target) {
  const Projectile& kind = kind_of(self);
  if (self[_in_player] || (kind.allow_punching && !kind.allow_punching(self, target))) return false;
  const EntityDef* def = target.def();
  const Projectile* its = def ? def->fields[_wex_projectile] : nullptr;
  return !its || !its->can_punch || its->can_punch(target, self);
}

// For a solid node, hit is empty. One that sticks is kept whatever its kind says, and a callback
// goes before the plain flag.
bool survives(Object self, Object hit) {
  const Projectile& kind = kind_of(self);
  return self[_sticks] || (kind.survives ? kind.survives(self, hit) : kind.survive_collision);
}

void hit_entity(Object self, Object target) {
  const Projectile& kind = kind_of(self);
  // Taken before anything happens: a shield turns the velocity round in stick_in, and the punch
  // must still push the way it flew.
  const Vec pos = self.pos(), way = normalize(self.velocity());
  const EntityDef* def = target.def();
  bool stays = false;
  if (target.is_player() && kind.damages_players && kind.sticks_in_players) stays = stick_in(self, target);
  if (target.is_player() ? kind.damages_players : can_be_hit(target)) {
    const List<DamageGroup> damage =
        kind.damage ? List<DamageGroup>{{"fleshy", kind.damage(self)}} : kind.damage_groups;
    // Set before the punch, so that whatever the punch sets off can already read it.
    self.set(was_stopped, kyr_shields::stops(target, self));
    target.punch(self, 1.0, kind.tool ? *kind.tool : ToolCaps{.interval = 1.0, .damage = damage}, way);
    // The punch may have done away with it, and then no callback hears of the hit.
    if (is_gone(self)) return;
    if (self[_is_critical]) show_critical(self);
    if (!is_gone(target) && !self[_blocked] && kyr_burning::is_burning(self)) kyr_burning::set_on_fire(target, 5);
  }
  kind.on_collide_with_entity(self, pos, target);
  if (const Projectile* its = def ? def->fields[_wex_projectile] : nullptr) its->on_collide(target, self);
  kind.on_entity_collision(pos, target);
  // The callbacks may have removed it too. One that now sits in a player is left to the timer from
  // stick_in.
  if (self && !stays && !survives(self, target)) kyr_util::remove_entity(self);
}

// Who shoots steeply down hits neither their own legs nor the horse on which they sit.
bool passes_its_owner(Object self, const Meeting& meeting) {
  constexpr double beyond_the_feet = 2;
  const std::string* owner = self[_owner];
  const Vec* start = self[_startpos];
  // Past two nodes from the start its owner and their mount are targets like others, so what falls
  // back on its thrower does hit.
  if (!owner || !start || distance(meeting.point, *start) >= beyond_the_feet) return false;
  if (*owner == kyr_util::get_entity_id(meeting.who)) return true;
  const Player player = find_player(*owner);
  // The owner is a player's name or the id of a creature, so a skeleton on a mount is treated like
  // a rider among the players.
  const Object shooter = player ? Object(player) : kyr_util::get_entity_from_uuid(*owner);
  return shooter && shooter.parent() == meeting.who;
}

// One after the other, as long as it goes through them. True: its flight ends there.
bool hit_all(Object self, const std::vector<Meeting>& met) {
  const Vec end = self.pos();
  for (const Meeting& meeting : met) {
    // Who is refused here, or passed as the owner, isn't remembered and can still be hit in a
    // later step.
    if (self.get(already_hit).contains(meeting.who) || !may_hit(self, meeting.who)) continue;
    if (passes_its_owner(self, meeting)) continue;
    self.get(already_hit).insert(meeting.who);
    // It is put where they met, so that the hit and its callbacks see that place, and goes back to
    // the end of its way if it flies on.
    self.set_pos(meeting.point);
    hit_entity(self, meeting.who);
    // Leaves it at the meeting point on purpose: one in a player is attached by now, and one that
    // was blocked starts back from there.
    if (is_gone(self) || self[_in_player] || self[_blocked]) return true;
    self.set_pos(end);
  }
  return false;
}

}  // namespace

Impact impact(Name sound, double gain, double distance) {
  return [=](Vec pos) { play_sound({sound, gain}, {.pos = pos, .distance = distance}, true); };
}

bool burns(Object self, double seconds) {
  kyr_burning::tick(self, seconds);
  // The fire may have removed it in tick, and then there is no position left to look at.
  const std::optional<Vec> pos = self.find_pos();
  if (!pos) return true;
  int heat = group(get_node(node_at(*pos)), "set_on_fire");
  const Flight& way = self.get(flight);
  // The whole way is searched, since a fast one would otherwise jump over a flame between two
  // steps. The hottest node counts.
  for (const Hit& hit : cast_ray(way.from, way.to, false, true))
    heat = std::max(heat, group(get_node(hit.what.under), "set_on_fire"));
  if (heat) kyr_burning::set_on_fire(self, heat);
  return false;
}

bool has_owner_grace_distance(Object self, double) {
  if (self[_allow_punch]) return false;
  const Vec* start = self[_startpos];
  if (start && self[_owner]) {
    Flight& way = self.get(flight);
    const double beyond = distance(way.to, *start) - kind_of(self).grace_distance;
    // The share of this step that hits nobody. With a grace of 2 and a step straight on from 1 to
    // 3, it is 1 beyond out of 2 flown, so the first half is harmless. At 1 the whole step is, and
    // the next one asks again.
    way.harmless = beyond <= 0 ? 1 : std::max(0.0, 1 - beyond / distance(way.from, way.to));
    if (beyond <= 0) return false;
  }
  // Reached at once without a start or an owner. Later steps return at the top and keep the
  // harmless share of 0 that look_back sets.
  self.set(_allow_punch, true);
  return false;
}

bool has_tracer(Object self, double) {
  const Projectile& kind = kind_of(self);
  if (kind.hide_tracer(self)) return false;
  const Vec slow{0.1, 0.1, 0.1};
  add_spawner({
      .velocity = {-slow, slow},
      .life = 0.5,
      .size = 2,
      .amount = 20,
      .seconds = 0.2,
      .texture = kind.tracer_texture.str(),
      .glow = 1,
      .attached = self,
  });
  return false;
}

bool sticks(Object self, double seconds) {
  // collides_with_solids and survives read this mark, so it has to be there before the first wall
  // is met.
  self.set(_sticks, true);
  if (!self[_stuck]) return false;
  rest(self, seconds);
  return true;
}

bool collides_with_solids(Object self, double) {
  // A copy, because the callbacks below may remove the projectile while its way is still needed.
  const Flight way = self.get(flight);
  if (!way.stop) return false;
  const Projectile& kind = kind_of(self);
  const Pos hit = *way.stop;
  // Back from where it slid to the place where it touched, and with the speed it had then, so that
  // the callbacks see the impact itself.
  self.set_pos(way.to);
  if (!kind.sticks_in_nodes && !self[_sticks]) self.set_velocity(way.velocity);
  else if (!stick(self, hit)) return false;
  kind.on_collide_with_solid(self, way.to, get_node(hit));
  // What is gone by now has seen to the node itself. A button hangs before the node that stopped it.
  if (self) call_node(self, Vec(hit), hit);
  if (const Pos in = node_at(way.to); self && in != hit) call_node(self, way.to, in);
  kind.on_solid_collision(way.to, {});
  if (self && !survives(self, {})) kyr_util::remove_entity(self);
  return true;
}

// Reaches whoever comes within 1.5 nodes of the way, unless a wall stands between.
bool collides_with_entities(Object self, double) { return hit_all(self, met_within(self, near, is_living)); }

// Takes just those whom the line of flight itself runs through.
bool raycast_collides_with_entities(Object self, double) { return hit_all(self, met_head_on(self, is_fair_game)); }

}  // namespace tarnwick::wex_projectile
