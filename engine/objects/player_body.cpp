// The body of a player: how the keys move it, and what the world does to it.
#include <algorithm>
#include <cmath>
#include "engine/base/clock.h"
#include "engine/base/settings.h"
#include "engine/objects/bodies.h"

namespace engine {
namespace {

constexpr double longest_player_cut = 0.1;  // seconds
constexpr double tread = 0.45;              // no piece of a way leads over a whole stair
constexpr double ground_grip = 40;          // how fast the ground, and the air, change a velocity, a second
constexpr double air_grip = 15;
constexpr double air_drag = 8;   // what the air takes from who holds no key, less from who falls slowly, as with wings
constexpr double sinking = 0.5;  // nodes a second
constexpr double safe_fall = 5;
constexpr Micros second = 1'000'000;
constexpr Micros node_damage_every = second, breath_out_every = 2 * second, breath_in_every = second / 2;

double movement(const char* key) { return settings().number(key, 0); }

// What holds the body up other than the ground.
struct Medium {
  bool liquid, climbable;
  double slowness;
};
Medium medium_of(const ItemDef& feet) { return {is_swum_in(feet), feet.climbable, thickness(feet)}; }

// What the feet are in. Soul sand and farmland are lower than their places, which the feet on them still touch.
Pos feet_at(Vec pos) {
  const Pos at = node_at(pos);
  const ItemDef& def = def_at(at);
  if (!def.walkable || def.climbable) return at;
  const auto is_under_feet = [&](const Box& box) { return at.y + box.y1 <= pos.y + 0.01; };  // and not a stem beside
  return std::ranges::all_of(node_boxes(at), is_under_feet) ? node_at(pos + Vec{0, 0.2, 0}) : at;
}
const ItemDef& def_under(const Body& body) { return def_at(node_at(body.pos - Vec{0, 0.05, 0})); }

// Where the keys want to go, at most 1 long.
Vec wish_of(Controls keys, double yaw) {
  const Vec ahead = yaw_direction(yaw), right{ahead.z, 0, -ahead.x};
  return normalize(ahead * (keys[Key::up] - keys[Key::down]) + right * (keys[Key::right] - keys[Key::left]));
}

void approach(Vec& v, Vec wanted, double most) {
  const Vec difference{wanted.x - v.x, 0, wanted.z - v.z};
  const double far = length(difference);
  v += far <= most ? difference : difference * (most / far);
}

// In the air, keys steer. The air slows who flies faster than any leap goes, as after an explosion.
void steer_in_air(Vec& v, Vec wish, double speed, double most, double drag) {
  constexpr double leap = 1.5;  // also one that turns in the air
  const double missing = speed - dot(Vec{v.x, 0, v.z}, wish);
  if (missing > 0) v += wish * std::min(missing, most);
  const Vec flat{v.x, 0, v.z};
  if (const double pace = length(flat); pace > leap * speed) approach(v, flat * (leap * speed / pace), drag);
}

// The ground changes a velocity while the player moves, so that small pushes still do something.
struct Drive {
  Vec velocity, acceleration, horizontal;  // the horizontal part is what is wanted in the end
};

Drive in_medium(const Body& body, Controls keys, const Medium& medium, double seconds) {
  const double swim = movement("movement_speed_swim"), climb = medium.liquid ? swim : movement("movement_speed_climb");
  const double rise = keys[Key::jump] - keys[Key::sneak], sink = medium.liquid && rise == 0 ? sinking : 0;
  const Vec ahead =
      wish_of(keys, body.rotation.y) * body.player->physics.speed *
      (medium.liquid ? swim : movement("movement_speed_walk"));
  const Vec wanted = (ahead + Vec{0, rise * climb - sink, 0}) / medium.slowness;
  const double grip = liquid_grip * medium.slowness;
  const Vec v = medium.liquid ? body.velocity + (wanted - body.velocity) * (1 - std::exp(-grip * seconds)) : wanted;
  return {v, {0, 0, 0}, v};
}

Drive on_foot(const Body& body, Controls keys, const Medium& medium, double seconds) {
  const Physics& physics = body.player->physics;
  const ItemDef &ground = def_under(body), &feet = def_at(feet_at(body.pos));
  const double pace = movement(keys[Key::sneak] ? "movement_speed_crouch" : "movement_speed_walk");
  const double speed = pace * physics.speed / medium.slowness;
  const Vec before = body.velocity, wish = wish_of(keys, body.rotation.y) * (speed < 0 ? -1 : 1);
  const bool stands = body.player->on_ground && before.y <= 0;

  Vec v = before;
  const double drag = air_drag * std::max(physics.gravity, 0.0) * seconds;
  const double grip = ground_grip / (1 + 2 * std::max(ground.groups["slippery"], 0));
  if (stands) approach(v, wish * std::abs(speed), grip * seconds);
  else if (wish != Vec{0, 0, 0}) steer_in_air(v, wish, std::abs(speed), air_grip * seconds, drag);
  else approach(v, {0, 0, 0}, drag);
  const Vec change = (v - before) / seconds;
  const bool wants_up = keys[Key::jump] || (body.player->at_step && wish != Vec{0, 0, 0});
  const bool jumps =
      stands && wants_up && physics.jump > 0 && !ground.groups["disable_jump"] && !feet.groups["disable_jump"];
  return {
      .velocity = {before.x, jumps ? movement("movement_speed_jump") * physics.jump : before.y, before.z},
      .acceleration = {change.x, -movement("movement_gravity") * physics.gravity, change.z},
      .horizontal = v,
  };
}

// With x or z = 0 it doesn't go that way.
Motion try_move(const Body& body, const Drive& with, double seconds, double x = 1, double z = 1) {
  const Vec v{with.velocity.x * x, with.velocity.y, with.velocity.z * z};
  const Vec a{with.acceleration.x * x, with.acceleration.y, with.acceleration.z * z};
  const Properties& p = body.properties;
  Motion motion = move_box(
      body.object.collision_box(), body.pos, v, a, seconds, p.step_height, body.object, p.collides_with_objects);
  if (motion.velocity.x != 0) motion.velocity.x = with.horizontal.x;
  if (motion.velocity.z != 0) motion.velocity.z = with.horizontal.z;
  return motion;
}

// Who walks goes down what is as low as a step that one climbs, and doesn't fly off it.
void go_down_step(const Body& body, Motion& motion) {
  const Properties& p = body.properties;
  const Vec down{0, -p.step_height / longest_player_cut, 0};
  Motion step = move_box(body.object.collision_box(), motion.pos, down, {0, 0, 0}, longest_player_cut, 0, body.object,
      p.collides_with_objects);
  if (!step.moved.touches_ground) return;
  for (Collision& hit : step.moved.collisions) {
    hit.old_velocity.y = motion.velocity.y;
    motion.moved.collisions.push_back(hit);
  }
  motion.pos = step.pos;
  motion.velocity.y = 0;
  motion.moved.touches_ground = true;
  motion.moved.standing_on_object = step.moved.standing_on_object;
}

// Who sneaks, and who comes to rest after it.
bool is_careful(const Body& body, Controls keys) {
  return keys[Key::sneak] || (body.player->is_careful && wish_of(keys, 0) == Vec{0, 0, 0});
}

// They don't step off an edge.
Motion keep_on_edge(const Body& body, const Motion& over, const Drive& with, double seconds) {
  for (const auto& [x, z] : {std::pair(1, 0), std::pair(0, 1), std::pair(0, 0)})
    if (Motion along = try_move(body, with, seconds, x, z); along.moved.touches_ground) return along;
  return over;
}

const Collision* landing(const Moved& moved) {
  for (const Collision& hit : moved.collisions)
    if (hit.axis == 'y' && hit.old_velocity.y < 0) return &hit;
  return nullptr;
}

// Rules may look at how the player falls, or take him elsewhere.
void fall_damage(Player player, double height, Pos where, const Node& on) {
  const double damage = std::floor(height - safe_fall) * (1 + group(on, "fall_damage_add_percent") / 100.0);
  if (damage <= 0) return;
  HealthReason reason{.type = "fall", .node = on.name, .node_pos = where};
  hurt(player, damage, reason);
}

// Who fell slowly, as with wings, lands as softly as after a short fall.
double fallen(double height, double speed) {
  const double gravity = movement("movement_gravity");
  return std::min(height, speed * (speed + gravity * longest_player_cut) / (2 * gravity));
}

void land(Body& body, const Collision& hit) {
  const Node on = hit.with_object ? Node{} : get_node(hit.node);
  const double speed = -hit.old_velocity.y,
               height = fallen(std::exchange(body.player->fall_top, body.pos.y) - body.pos.y, speed);
  const Vec where = body.pos;
  body.velocity.y = hit.old_velocity.y;
  fall_damage(body.object, height, hit.node, on);
  const int bounce = speed >= least_bounce && !body.player->controls[Key::sneak] ? group(on, "bouncy") : 0;
  body.velocity.y += speed * (1 + bounce / 100.0);
  body.player->on_ground = body.player->on_ground && bounce <= 0 && body.pos == where;
}

bool is_free(const Body& body, Vec from, Vec way) {
  const Box box = body.object.collision_box();
  return move_box(box, from, way, {0, 0, 0}, 1, 0, body.object, false).moved.collisions.empty();
}

// Whether something stands in the way that is no higher than a jump, or as a low ceiling leaves room for.
bool is_at_step(const Body& body, Vec pos, const Moved& moved, const Drive& with, double seconds) {
  constexpr Vec jump{0, 1.25, 0};  // also onto a bank with a little snow on it
  const bool stopped = std::ranges::any_of(moved.collisions, [](const Collision& hit) { return hit.axis != 'y'; });
  if (!stopped) return false;
  const Vec top = move_box(body.object.collision_box(), pos, jump, {0, 0, 0}, 1, 0, body.object, false).pos;
  const Vec ahead{with.horizontal.x * seconds, 0, with.horizontal.z * seconds};
  return is_free(body, top, ahead);
}

// From the surface of the water one climbs onto a bank that is no higher than a jump.
bool climbs_ashore(const Body& body, Controls keys, const Motion& motion, const Drive& with, double seconds) {
  const Pos feet = feet_at(body.pos);
  const bool is_at_surface = is_swum_in(def_at(feet)) && !is_swum_in(def_at(feet.above()));
  return keys[Key::jump] && is_at_surface && is_at_step(body, body.pos, motion.moved, with, seconds);
}

// From the last rung of a ladder one pulls oneself over the edge of the floor, when that is one node higher.
bool pulls_up(const Body& body, Controls keys) {
  constexpr double clear = 0.01;
  const Pos feet = feet_at(body.pos);
  const bool is_above_ladder = !def_at(feet).climbable && def_at(feet.below()).climbable && !is_swum_in(def_at(feet));
  if (!keys[Key::jump] || !keys[Key::up] || !is_above_ladder) return false;
  const Vec up{0, feet.y + 0.5 + clear - body.pos.y, 0}, ahead = wish_of(keys, body.rotation.y) * clear;
  return !is_free(body, body.pos, ahead) && is_free(body, body.pos, up) && is_free(body, body.pos + up, ahead);
}

// Where the keys lead from here in one cut. Nobody has moved yet, and no rule has heard of it.
Course next_course(const Body& body, Controls keys, double seconds) {
  const PlayerPart& part = *body.player;
  Medium medium = medium_of(def_at(feet_at(body.pos)));
  medium.climbable = medium.climbable || pulls_up(body, keys);
  const bool held = medium.liquid || medium.climbable;
  const Drive with = held ? in_medium(body, keys, medium, seconds) : on_foot(body, keys, medium, seconds);
  Motion motion = try_move(body, with, seconds);
  const bool walks = part.on_ground && !held && with.velocity.y <= 0 && with.acceleration.y < 0;
  if (walks && !motion.moved.touches_ground) go_down_step(body, motion);
  const bool sneaks = is_careful(body, keys) && walks;
  if (sneaks && !motion.moved.touches_ground) motion = keep_on_edge(body, motion, with, seconds);

  // Sand that falls around the feet of somebody who jumps holds them up, and they can jump out of it.
  const bool is_held_up = motion.pos == body.pos && landing(motion.moved);
  Course next{
      motion.pos, motion.velocity, part.fall_top, motion.moved.touches_ground || is_held_up, false, motion.moved};
  if (climbs_ashore(body, keys, motion, with, seconds))
    next.velocity.y = movement("movement_speed_jump") * part.physics.jump;
  next.at_step =
      next.on_ground && !held && settings().flag("autojump", false) &&
      is_at_step(body, next.pos, next.moved, with, seconds);
  const Medium now = medium_of(def_at(feet_at(next.pos)));
  if (now.liquid || now.climbable) next.fall_top = next.pos.y;
  next.fall_top = std::max(next.fall_top, next.pos.y);
  next.is_careful = is_careful(body, keys) && next.velocity != Vec{0, 0, 0};
  return next;
}

void move_player(Body& body, double seconds) {
  PlayerPart& part = *body.player;
  if (body.held.parent || !is_loaded(node_at(body.pos))) return let_fall(body);
  const Controls keys = body.health > 0 ? part.controls : Controls();
  const Vec before = body.pos;
  const Course next = next_course(body, keys, seconds);
  part.is_careful = next.is_careful;
  body.velocity = next.velocity;
  if (next.pos != before) place_body(body, next.pos);
  part.on_ground = next.on_ground;
  part.at_step = next.at_step;
  if (part.on_ground) walk(body, before);
  part.fall_top = next.fall_top;
  if (const Collision* hit = landing(next.moved)) land(body, *hit);
}

// A clock that runs down; true each time when it reaches its end.
bool runs_out(Micros& left, Micros& passed, Micros every) {
  if (left <= 0) left = every;
  const Micros step = std::min(left, passed);
  left -= step;
  passed -= step;
  return left == 0;
}

void node_damage(Body& body, Micros passed) {
  while (passed > 0 && !body.gone && body.health > 0) {
    if (!runs_out(body.player->next_node_damage, passed, node_damage_every)) continue;
    // On a slab the next node begins at the belly.
    const Pos around[] = {
        feet_at(body.pos), node_at(body.pos + Vec{0, 0.9, 0}), node_at(Player(body.object).eye_pos())};
    const Pos worst = *std::ranges::max_element(around, {}, [](Pos pos) { return int(def_at(pos).damage_per_second); });
    HealthReason reason{.type = "node_damage", .node = node_name(worst), .node_pos = worst};
    if (const int damage = def_at(worst).damage_per_second; damage > 0) hurt(body.object, damage, reason);
  }
}

void breathe(Body& body, Micros passed) {
  const Player player(body.object);
  double& breath = body.player->breath;
  while (passed > 0 && !body.gone && body.health > 0) {
    const Pos eye = node_at(player.eye_pos());
    const int drowning = def_at(eye).drowning, most = body.properties.breath_max;
    Micros& left = body.player->next_breath;
    if (drowning <= 0 && breath >= most) {
      left = 0;
      return;
    }
    if (drowning <= 0) left = std::min(left, breath_in_every);
    if (!runs_out(left, passed, drowning > 0 ? breath_out_every : breath_in_every)) continue;
    if (drowning <= 0) {
      breath = std::min<double>(breath + 1, most);
    } else if (breath > 0) {
      breath = std::max(breath - 1, 0.0);
    } else {
      HealthReason reason{.type = "drown", .node = node_name(eye), .node_pos = eye};
      hurt(player, drowning, reason);
    }
  }
}

// The pieces of a step. Whoever runs looks at the ground on each stair, and who jumps high finds the low doorway that
// they fly past.
int cuts_of(const Body& body, double seconds) {
  constexpr double below_lintel = 0.1;
  const PlayerPart& part = *body.player;
  const double pace = movement("movement_speed_walk") * std::abs(part.physics.speed);
  const double speed = std::max(pace, std::hypot(body.velocity.x, body.velocity.z));
  const double rise = part.physics.jump > 1 && !part.on_ground ? std::abs(body.velocity.y) : 0;
  const double wanted =
      std::max({seconds / longest_player_cut, speed * seconds / tread, rise * seconds / below_lintel});
  return static_cast<int>(std::ceil(std::clamp(wanted - 1e-6, 1.0, 10'000.0)));
}

void take_course(Body& body, const Course& course) {
  body.pos = course.pos;
  body.velocity = course.velocity;
  body.player->fall_top = course.fall_top;
  body.player->on_ground = course.on_ground;
  body.player->at_step = course.at_step;
  body.player->is_careful = course.is_careful;
}

}  // namespace

double thickness(const ItemDef& node) {
  const int resistance = node.move_resistance.value_or(node.viscosity);
  return 1 + 0.25 * std::max(resistance - 1, 0);
}

bool is_swum_in(const ItemDef& node) { return node.liquid != Liquid::none || node.liquid_movement; }
bool swims(Player player) { return is_swum_in(def_at(node_at(player.pos() - Vec{0, 0.3, 0}))); }

Course course_of(Player player) {
  const Body* body = find_body(player.id());
  if (!body) return {};
  const PlayerPart& part = *body->player;
  return {body->pos, body->velocity, part.fall_top, part.on_ground, part.at_step, body->moved, part.is_careful};
}

int times_carried(Player player) {
  const Body* body = find_body(player.id());
  return body ? body->player->times_carried : 0;
}

// The body itself tries the way, and is back before anybody looks.
Course foresee(Player player, const Course& from, Controls keys, double yaw, double seconds) {
  Body* body = find_body(player.id());
  if (!body || !is_loaded(node_at(from.pos))) return from;
  const Course now = course_of(player);
  const double look = std::exchange(body->rotation.y, yaw);
  take_course(*body, from);
  Course next;
  std::vector<Collision> met;
  const int cuts = cuts_of(*body, seconds);
  for (int i = 0; i < cuts; ++i) {
    next = next_course(*body, keys, seconds / cuts);
    if (landing(next.moved)) next.fall_top = next.pos.y;
    met.insert(met.end(), next.moved.collisions.begin(), next.moved.collisions.end());
    take_course(*body, next);
  }
  next.moved.collisions = met;
  take_course(*body, now);
  body->rotation.y = look;
  return next;
}

void step_players(double seconds) {
  free_gone_bodies();
  for (const Player player : players()) {
    Body* body = find_body(player.id());
    const int cuts = body ? cuts_of(*body, seconds) : 0;
    for (int i = 0; body && !body->gone && i < cuts; ++i) move_player(*body, seconds / cuts);
    if (body) node_damage(*body, to_micros(seconds));
    if (body) breathe(*body, to_micros(seconds));
  }
}

void let_fall(Body& body) {
  if (body.player) {
    body.player->fall_top = body.pos.y;
    body.player->on_ground = false;
  }
}

void prepare_players() {
  on_respawn.add([](Player player) {
    const bool is_fixed = settings().pos("static_spawnpoint").has_value();
    if (is_fixed) teleport(player, spawn_point());
    return is_fixed;
  });
}

}  // namespace engine
