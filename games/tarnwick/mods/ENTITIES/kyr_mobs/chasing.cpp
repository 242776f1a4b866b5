// chasing.cpp: how mobs get to whom they fight: straight, round corners and through narrow openings.
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double trusts_way_for = 10, until_next_search = 2;  // seconds
constexpr int search_distance = 16, usual_max_drop = 12, highest_jump = 4;

// Past walls and over firm ground.
bool runs_straight(const Mob& mob, Vec to) {
  constexpr double stride = 0.5;
  const Vec from = feet_of(mob);
  if (mob.fly) return line_of_sight(from + Vec{0, 0.5, 0}, to + Vec{0, 1.5, 0});
  if (!leads_to(from, to, body_of(mob))) return false;
  const double far = distance(from, to);
  for (double at = stride; at < far && mob.fear_height != 0; at += stride) {
    const Vec place = from + (to - from) * (at / far);
    if (line_of_sight(place - Vec{0, 0.1, 0}, place - Vec{0, mob.fear_height, 0})) return false;
  }
  return true;
}

Vec floor_of(Pos pos) { return Vec(pos) - Vec{0, 0.5, 0}; }

// A broad one stands beside the middle of a node that has a wall on one side.
bool fits(const Mob& mob, Pos pos) {
  const Box body = body_of(mob);
  const double aside = std::max(0.0, body.x1 - 0.45);
  for (const double x : {0.0, aside, -aside})
    for (const double z : {0.0, aside, -aside})
      if (has_place(floor_of(pos) + Vec{x, 0, z}, body)) return true;
  return false;
}

// 1: it looks there, 0: to the side.
double faces(const Mob& mob, Vec way) {
  return dot(yaw_direction(mob.object.yaw() + mob.rotate), normalize({way.x, 0, way.z}));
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

}  // namespace

bool is_free_land(Vec pos) { return !is_protected(node_at(pos), ""); }

Vec next_on_way(Mob& mob) {
  constexpr double there = 0.95;
  const double near = std::max(0.3, mob.collisionbox.x1 - 0.2);
  const Vec target = mob.attack.pos(), feet = feet_of(mob);
  std::vector<Pos>& way = mob.path.way;
  if (!mob.path.following) return target;
  const auto is_passed = [&] {
    const Vec left = floor_of(way.front()) - feet;
    return std::hypot(left.x, left.z) < near || (way.size() > 1 && runs_straight(mob, floor_of(way[1])));
  };
  while (!way.empty() && is_passed()) way.erase(way.begin());
  const bool is_straight = runs_straight(mob, target);
  if (!is_straight && !way.empty()) return way.front();
  mob.path.following = is_straight && faces(mob, target - feet) < there;
  return target;
}

// The nearer the point and the faster the mob, the more quickly it turns: a slow turn leads around the point for ever.
void turn_towards(Mob& mob, Vec way) {
  constexpr double usual = 10, on_way = 2;
  const double delay = 5 * std::hypot(way.x, way.z) / std::max(mob.speed(), 0.1);
  mob.turn_in_direction(way.x, way.z, std::clamp(delay, 1.0, mob.path.following ? on_way : usual));
}

// On its way it turns at a corner before it runs on, and slows down before it is there, or it would miss the door.
double speed_towards(Mob& mob, Vec way) {
  constexpr double stopping = 0.5, slowest = 0.1;  // seconds; a share of its speed
  if (!mob.path.following) return mob.run_velocity;
  const double ahead = faces(mob, way);
  return std::min(mob.run_velocity, std::hypot(way.x, way.z) / stopping) * std::max(slowest, ahead * ahead * ahead);
}

void Mob::smart_mobs(Vec pos, double seconds) {
  const Vec target = attack.pos();
  path.stuck_timer += seconds;
  const Pos goal = place_of(target);
  const bool leads_there = path.following && !path.way.empty() && distance(path.way.back(), goal) < 2;
  if (path.stuck_timer < (leads_there ? trusts_way_for : looks_for_way_every)) return;
  path.stuck_timer = 0;
  if (runs_straight(*this, target)) return;

  pos = place_of(pos);
  if (Pos ground{}; !line_of_sight(pos, pos - Vec{0, 4, 0}, &ground)) pos.y = ground.y + 1;
  const int max_drop = fear_height != 0 ? static_cast<int>(fear_height) : usual_max_drop;
  int max_jump = stepheight > 0.5 ? 1 : 0;
  if (jump && jump_height >= 4) max_jump = std::min(static_cast<int>(std::ceil(jump_height * 0.25)), highest_jump);
  std::optional<std::vector<Pos>> way = find_path(node_at(pos), goal, search_distance, max_jump, max_drop);
  if (way && !std::ranges::all_of(*way, [this](Pos place) { return fits(*this, place); })) way.reset();
  path.way = way.value_or(std::vector<Pos>());
  path.following = way.has_value();
  if (!way) {
    if (pathfinding == 2 && rules().griefing) break_through(*this, pos, goal);
    path.stuck_timer = looks_for_way_every - until_next_search;
  } else if (pos.y < goal.y && !fly) {
    do_jump();
  }
}

}  // namespace tarnwick::kyr_mobs
