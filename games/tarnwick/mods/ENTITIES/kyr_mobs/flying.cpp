// flying.cpp: how those that fly and shoot come after their prey.
#include "kyr_mobs/flying.h"
#include "engine/defs/harm.h"
#include "kyr_mobs/companions.h"
#include "kyr_mobs/parts.h"
#include "kyr_mobs/reach.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double looks_ahead = 3, above = 2, highest_wall = 24;  // nodes; its feet above theirs

bool is_in_reach(const Mob& mob, Vec target) { return distance(mob.object.pos(), target) <= mob.reach; }

bool can_hit(Mob& mob, Vec target) {
  return is_in_reach(mob, target) ? can_strike(mob, mob.object.pos(), target) : take_aim(mob).has_value();
}

// Down to the ground, if that is near and dry, and onto grass or snow, out of which it would hop again.
bool sinks_to_sit(const Mob& bird) {
  constexpr double gap = 0.2;
  constexpr int deepest = 4;
  const auto is_free = [&](double depth) {
    return is_among(node_name(node_at(feet_of(bird) - Vec{0, depth, 0})), bird.fly_in);
  };
  if (bird.order != "sit" || !is_free(gap)) return false;
  double depth = 1;
  while (depth < deepest && is_free(depth)) ++depth;
  const Node ground = get_node(node_at(feet_of(bird) - Vec{0, depth, 0}));
  return !is_free(depth) && item_def(ground).liquid == Liquid::none && !hurts(ground);
}

// Also right above a fire, where it burns as well. One that sits may do so beside it.
bool is_hurt_at(Mob& bird, Vec feet) {
  constexpr double over_fire = 0.75, spikes = 0.5;  // of a cactus, beyond its node
  const Box body = body_of(bird);
  const double side = bird.order == "sit" ? 0 : std::max(body.x1, spikes);
  const Pos low = node_at(feet - Vec{side, over_fire, side}), high = node_at(feet + Vec{side, body.y1, side});
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z)
        if (const ItemDef& node = def_at({x, y, z}); bird.is_node_dangerous(node.name) || node.fields[hurts_within])
          return true;
  return false;
}

bool flies_into_harm(Mob& bird, Vec feet) {
  constexpr double stopping = 0.35;  // seconds
  const Vec v = bird.object.velocity();
  return bird.order != "sit" &&
         (is_hurt_at(bird, feet + front_reach(bird)) || is_hurt_at(bird, feet + Vec{v.x, 0, v.z} * stopping));
}

// Too high for whoever wants to feed it.
bool is_high_up(const Mob& bird) {
  constexpr int high = 3;
  for (int depth = 1; depth <= high; ++depth)
    if (!is_among(node_name(node_at(feet_of(bird) - Vec{0, 1.0 * depth, 0})), bird.fly_in)) return false;
  return true;
}

// Up and over what would hurt it. Under a roof it stays before that.
bool keeps_off_harm(Mob& bird) {
  constexpr Vec up{0, 1, 0};
  const Vec feet = feet_of(bird);
  const bool is_there = is_hurt_at(bird, feet);
  if (!is_there && !flies_into_harm(bird, feet)) return false;
  if (!is_there) {
    bird.set_speed(0);
    bird.object.set_velocity({0, bird.object.velocity().y, 0});
  }
  if (is_there || !is_hurt_at(bird, feet + up)) rise(bird, bird.run_velocity);
  else fly_on_level(bird);
  return true;
}

}  // namespace

void rise(Mob& mob, double speed) {
  const Vec v = mob.object.velocity();
  mob.object.set_velocity({v.x, speed, v.z});
  mob.object.set(changes_height, true);
}

bool leaves_water(Mob& mob) {
  const bool is_bird = mob.fly && mob.type == "animal" && is_among("air", mob.fly_in);
  const ItemDef& node = def_at(node_at(mob.object.pos()));
  if (!is_bird || (node.liquid == Liquid::none && !mob.is_node_dangerous(node.name))) return false;
  rise(mob, mob.run_velocity);
  return true;
}

// Not down into the water in which they swim. Right over them it keeps above their head, also when they jump: in a
// shaft it would push them against the wall, and be where they want to lay a block. Beside them it flies low enough for
// a door.
void hover(Mob& mob) {
  constexpr double over_feet = 0.7, over_head = 3.5, beside = 1, near = 0.3, over_water = 1;
  if (leaves_water(mob)) return;
  const Object leader = mob.following ? mob.following : leader_of(mob);
  const std::optional<Vec> place = leader.find_pos();
  const bool is_bird = mob.fly && is_among("air", mob.fly_in) && mob.flight_check();
  if (is_bird && keeps_off_harm(mob)) return;
  if (is_bird && sinks_to_sit(mob)) return rise(mob, -mob.walk_velocity);
  double up = 0;
  if (is_bird && place) {
    const Vec way = *place - mob.object.pos();
    up = way.y + (std::hypot(way.x, way.z) < beside ? over_head : over_feet);
  } else if (is_bird && mob.type == "animal" && mob.follow.size() && is_high_up(mob)) {
    up = -1;
  }
  const Vec below = feet_of(mob) - Vec{0, over_water, 0};
  const bool is_free =
      up > 0 ||
      (def_at(node_at(below)).liquid == Liquid::none && !is_hurt_at(mob, below) && !flies_into_harm(mob, below));
  if (std::abs(up) > near && is_free) rise(mob, std::copysign(mob.run_velocity, up));
  else fly_on_level(mob);
}

// Straight at them where there is room, until it can strike. Else first up to their height and then on the level, over
// what stands there, until it can shoot them.
void hunt_by_air(Mob& mob, double shoots_from) {
  const std::optional<Vec> target = mob.attack.find_pos();
  if (!target) return;
  const Vec feet = feet_of(mob), way = *target + Vec{0, above, 0} - feet, level{way.x, 0, way.z};
  const auto has_room = [&](Vec ahead) {
    return leads_to(feet, feet + normalize(ahead) * std::min(looks_ahead, length(ahead)), body_of(mob));
  };
  const bool is_near = length(way) <= shoots_from, comes_nearer = !is_in_reach(mob, *target) && has_room(way);
  if (is_near && !comes_nearer && can_hit(mob, *target)) return fly_on_level(mob);
  const bool is_beside = length(level) > 1;  // else it waits, such as on their roof
  const bool is_straight = has_room(way), rises = (is_near || !is_straight) && way.y > 0.5 && has_room({0, 1, 0}),
             gets_on = !rises && (is_straight || (is_beside && has_room(level)));
  const bool climbs = !gets_on && is_beside && way.y > -highest_wall;
  if (rises || climbs) rise(mob, mob.walk_velocity);
  else if (is_straight) rise(mob, mob.walk_velocity * normalize(way).y);
  mob.turn_in_direction(way.x, way.z, 2);
  mob.set_speed(gets_on && is_beside ? mob.run_velocity : 0);
}

}  // namespace tarnwick::kyr_mobs
