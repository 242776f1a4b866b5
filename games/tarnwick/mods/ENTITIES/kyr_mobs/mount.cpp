// mount.cpp: players ride mobs.
#include "kyr_mobs/parts.h"
#include "kyr_player/kyr_player.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double GRAVITY = -9.8, drag = 0.02, frames = 30;  // a second

// Where it goes. Riders sit on some mobs sideways.
double heading(const Mob& mob) { return mob.object.yaw() - (mob.player_rotation.y == 90 ? M_PI / 2 : 0); }

void resize(Player player, double x, double y) {
  player.change_properties([x, y](Properties& p) { p.visual_size = Vec{x, y, x}; });
}

enum class Ground : std::uint8_t { other, air, lava, liquid };
Ground node_is(Vec pos) {
  const Name node = node_ok(pos).name;
  if (node == "air") return Ground::air;
  return group(node, "lava") ? Ground::lava : group(node, "liquid") ? Ground::liquid : Ground::other;
}

// Held keys lift and lower it faster and faster; without them it comes to rest.
double steer_height(double speed, const Controls& keys, double most, double steps) {
  const double push = steps, slowed = 0.1 * steps;
  if (keys[Key::jump]) speed = std::min(speed + push, most);
  else if (speed > 0) speed = speed > slowed ? speed - slowed : 0;
  if (keys[Key::sneak]) speed = std::max(speed - push, -most);
  else if (speed < 0) speed = speed < -slowed ? speed + slowed : 0;
  return speed;
}

void burn_in_lava(Mob& mob, double seconds) {
  if (mob.lava_damage == 0 || (mob.lava_counter += seconds) <= 1) return;
  play_sound({"default_punch"}, {.object = mob.object, .distance = 5}, true);
  mob.object.punch(mob.object, 1.0, ToolCaps{.interval = 1.0, .damage = {{"fleshy", mob.lava_damage}}}, {0, 0, 0});
  if (mob.object) kyr_damage::note_wound(mob.object, "lava");
  mob.lava_counter = 0;
}

// Up to the surface, where it floats. Answers its vertical acceleration.
double swim(Mob& mob, double& rises) {
  const Vec pos = mob.object.pos();
  const Ground around = node_is(pos + Vec{0, 0.5, 0});
  constexpr double softly = -2;  // or its rider would be dipped into the lava
  if (mob.floats_on_lava && around != Ground::liquid) rises = std::max(rises, softly);
  if (around == Ground::liquid || (around == Ground::lava && mob.floats_on_lava)) {
    if (rises < 5) return rises < 0 ? 20 : 5;
    rises = 5;
  } else if (std::abs(rises) < 1) {
    mob.object.set_pos({pos.x, std::floor(pos.y) + 0.5, pos.z});
    rises = 0;
  }
  return 0;
}

// From the water it only gets onto a higher bank with a leap.
bool floats_at_bank(const Mob& mob) {
  constexpr double a_bit = 0.1;
  const Vec feet = feet_of(mob) + Vec{0, a_bit, 0}, ahead = feet + yaw_direction(heading(mob)) * a_bit;
  const Box body = body_of(mob);
  const Ground below = node_is(feet - Vec{0, 0.5, 0});
  return (below == Ground::liquid || below == Ground::lava) && has_place(feet, body) && !has_place(ahead, body) &&
         has_place(ahead + Vec{0, 1, 0}, body);
}

// Under a low ceiling its rider ducks, or they would look into the rock and see nothing.
void hold_head(Player rider, Vec raised) {
  constexpr double deeper = 6, deepest = -12;
  const auto sees = [&](Vec offset) {
    return !def_at(node_at(rider.pos() + Vec{0, rider.eye_height(), 0} + offset / 10)).walkable;
  };
  Vec held = raised;
  while (held.y > deepest && !sees(held)) held.y -= deeper;
  if (!sees(held)) held = {0, 0, 0};
  if (rider.eye_offsets().first != held) rider.set_eye_offsets({.first = held});
}

constexpr const char* rides = "kyr_mobs:rides";  // of players who left the game in the midst of a lake of lava

// Whether a way leads on from there: from a niche in the rock over the lava none does.
bool leads_on(Vec place) {
  for (const double x : {-1, 0, 1})
    for (const double z : {-1, 0, 1})
      for (const double up : {0, 1, -1})
        if ((x != 0 || z != 0) && can_stand(place + Vec{x, up, z})) return true;
  return false;
}

// Where its owner died or left the game they look for it.
void wait_for_owner(Mob& mob, Player owner) {
  if (mob.tamed && mob.owner == owner.name()) mob.tell_to_sit(true);
}

void leave_seat(Player player) {
  Mob* mob = mob_of(player.parent());
  if (!mob || mob->driver != player || player.health() <= 0) return;
  wait_for_owner(*mob, player);
  constexpr double nearby = 8;  // from an island or a cliff far above no way may lead back to the animal
  const std::optional<Vec> place = place_beside(mob->object);
  if (place && distance(*place, mob->object.pos()) < nearby && leads_on(*place)) return detach(player);
  player.meta().set(rides, 1);
  player.detach();
}

bool is_over_lava(Vec seat) {
  constexpr int deep = 8;
  for (int down = 0; down <= deep; ++down) {
    const Node node = get_node(node_at(seat).below(down));
    if (hurts(node)) return true;
    if (const ItemDef* def = find_item(node.name); def && (def->walkable || def->liquid != Liquid::none)) break;
  }
  return false;
}

// The animal wakes a moment after the player has come. When it is gone, they swim, and from lava are put on the shore.
void wait_for_mount(Player player, Vec seat, int tries) {
  constexpr int shore = 48;
  if (!player || player.parent()) return;
  player.set_pos(tries > 0 || !is_over_lava(seat) ? seat : place_to_stand(seat, shore));
  if (tries > 0) after(0, [=] { wait_for_mount(player, seat, tries - 1); });
}

void come_back(Player player) {
  constexpr int tries = 5;
  if (!player.meta().whole(rides)) return;
  player.meta().remove(rides);
  wait_for_mount(player, player.pos(), tries);
}

}  // namespace

void load_mounts() {
  on_leave.add(leave_seat);
  on_join.add(come_back);
}

void attach(Mob& mob, Player player) {
  player.detach();
  mob.object.detach();  // out of a boat, which would hold it
  mob.driver = player;
  player.attach(mob.object, {}, mob.driver_attach_at, mob.player_rotation);
  kyr_player::player_attached(player.name()) = true;
  player.set_eye_offsets({.first = mob.driver_eye_offset});
  resize(player, mob.driver_scale.x, mob.driver_scale.y);
  after(0.2, [player, seat = mob.object] {
    if (player.parent() == seat) kyr_player::player_set_animation(player, "sit_mount", frames);
  });
  player.set_look(heading(mob), player.look_pitch());
}

void detach(Player player) {
  const std::optional<Vec> place = place_beside(player.parent());
  player.detach();
  if (place) player.set_pos(*place);
}

// Grass and flowers keep nobody from getting off.
static bool is_open_between(Vec from, Vec to) {
  for (const double part : {0.25, 0.5, 0.75})
    if (def_at(node_at(from + (to - from) * part)).walkable) return false;
  return true;
}

std::optional<Vec> place_beside(Object seat) {
  if (!seat) return {};
  const Box box = seat.collision_box();
  const Vec feet = seat.pos() + Vec{0, box.y0, 0}, up{0, 0.5, 0};
  const double close = box.x1 + 0.5, aside = box.x1 - box.x0 + 0.5;  // who stands closer than that pushes it away
  for (const double away : {aside, close})
    for (const double side : {0.25, 0.75, 0.5, 0.0}) {
      const Vec place = feet + yaw_direction(seat.yaw() + side * 2 * M_PI) * away;
      if (can_stand(place) && is_open_between(feet + up, place + up)) return place;
    }
  for (const int reach : {3, 16}) {  // in the midst of a lake one swims; only from lava one wants to get far
    const Vec place = place_to_stand(feet, reach);
    const Pos at = node_at(place);
    if (distance(place, feet) <= 2 * reach && !hurts(get_node(at)) && !hurts(get_node(at.below()))) return place;
  }
  return {};
}

void Mob::drive(Name moving_anim, Name stand_anim, bool can_fly, double seconds) {
  Vec velo = object.velocity();
  const double steps = seconds / kyr_util::usual_step, slowed = drag * steps;
  double v = dot(velo, yaw_direction(heading(*this))), pull = GRAVITY;
  if (const Player rider = driver) {
    hold_head(rider, driver_eye_offset);
    const Controls keys = rider.controls();
    const double push = accel * 0.1 * run_velocity * 0.385 * steps;
    if (keys[Key::up]) {
      v += push;
    } else if (keys[Key::down]) {
      if (max_speed_reverse == 0 && v == 0) return;
      v -= push;
    }
    set_yaw(rider.look_yaw() - rotate, 2);
    if (can_fly) velo.y = steer_height(velo.y, keys, accel, steps);
    else if (velo.y == 0 && (keys[Key::jump] || (keys[Key::up] && floats_at_bank(*this)))) {
      velo.y = jump_height;
      pull += 1;
    }
  }
  if (std::abs(v) < slowed) {
    object.set_velocity({0, 0, 0});
    v = 0;
  } else v -= std::copysign(slowed, v);
  const Ground at_head = node_is(object.pos() + Vec{0, 1.5, 0});  // over its back when it stands on the bottom
  const bool is_sunk = at_head == Ground::liquid || at_head == Ground::lava;
  if (v == 0 && velo == Vec{0, 0, 0} && !is_sunk) return set_animation(stand_anim);
  set_animation(moving_anim);
  v = std::clamp(v, -max_speed_reverse, max_speed_forward);

  const Ground below = node_is(object.pos() - Vec{0, 0.5, 0});
  if (below == Ground::lava) burn_in_lava(*this, seconds);
  if (below == Ground::air && can_fly) {
    pull -= GRAVITY;
  } else if (below == Ground::liquid || below == Ground::lava || is_sunk) {
    if (terrain_type == 2 || terrain_type == 3) pull = swim(*this, velo.y);
    else v *= 0.25;
  }
  const Vec ahead = yaw_direction(heading(*this)) * v;
  object.set_velocity({ahead.x, velo.y, ahead.z});
  object.set_acceleration({0, pull, 0});
}

void fly(Mob& mob, double speed, bool shoots, Name arrow, Name moving_anim, Name stand_anim) {
  Object object = mob.object;
  const Player rider = mob.driver;
  const Controls keys = rider.controls();
  const Vec d = rider.look_dir(), before = object.velocity();
  const double ahead = keys[Key::up] ? speed : keys[Key::down] ? -speed : 0;
  object.set_velocity(ahead != 0 ? d * ahead + Vec{0, 2, 0} : Vec{0, -2, 0});
  mob.set_yaw(rider.look_yaw() - mob.rotate, 2);
  if (shoots && keys[Key::dig] && keys[Key::sneak]) {
    Object shot = add_entity(object.pos() + Vec{d.x * 2.5, 1.5 + d.y, d.z * 2.5}, arrow);
    shot.set(switch_, true);
    shot.set(Field<std::string>{"owner_id"}, kyr_util::get_entity_id(object));
    shot.set_yaw(rider.look_yaw());
    shot.set_velocity(d * 6);
  }
  mob.set_animation(before == Vec{0, 0, 0} ? stand_anim : moving_anim);
}

// However a rider gets off: by itself, by death, by leaving, or because the mob goes.
void Mob::on_detach_child(Object child) {
  if (detach_child && detach_child(*this, child)) return;
  if (driver != child) return;
  driver = {};
  if (child.health() <= 0) wait_for_owner(*this, child);
  object.change_properties([this](Properties& p) { p.step_height = stepheight; });  // or no fence would hold it
  kyr_player::stand_up(child);
}

}  // namespace tarnwick::kyr_mobs
