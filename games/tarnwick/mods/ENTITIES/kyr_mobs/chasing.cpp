// chasing.cpp: how mobs get to whom they fight or follow: straight, round corners and through narrow openings.
#include "engine/world/path.h"
#include "kyr_mobs/chasing.h"
#include "kyr_mobs/reach.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double trusts_way_for = 10, until_next_search = 2;  // seconds
constexpr int search_distance = 16, usual_max_drop = 12, highest_jump = 4;

bool is_over_ground(const Mob& mob, Vec from, Vec to) {
  constexpr double stride = 0.5;
  const double far = distance(from, to);
  for (double at = stride; at < far && mob.fear_height != 0; at += stride) {
    const Vec place = from + (to - from) * (at / far);
    if (!ground_below(place - Vec{0, 0.1, 0}, mob.fear_height - 0.1)) return false;
  }
  return true;
}

Vec floor_of(Pos pos) { return Vec(pos) - Vec{0, 0.5, 0}; }

// Air from the feet to the head, and no fence below: most places are like that.
bool is_bare(const Box& body, Pos pos) {
  for (int y = 0; y < body.y1; ++y)
    if (node_name(pos.above(y)) != "air") return false;
  const ItemDef& ground = def_at(pos.below());
  return ground.collision_box.kind == Boxes::regular && ground.node_box.kind == Boxes::regular;
}

// Where it has room in this node: a broad one stands half a node aside, if there is a wall on the other side.
std::optional<Vec> stand_in(const Box& body, Pos pos) {
  constexpr double aside = 0.5;
  if (body.x1 <= aside) {
    const Vec feet = floor_of(pos);
    return is_bare(body, pos) || has_place(feet, body) ? std::optional(feet) : std::nullopt;
  }
  for (const double x : {0.0, aside, -aside})
    for (const double z : {0.0, aside, -aside})
      if (const Vec feet = floor_of(pos) + Vec{x, 0, z}; has_place(feet, body)) return feet;
  return {};
}
Vec point_of(const Mob& mob, Pos pos) { return stand_in(body_of(mob), pos).value_or(floor_of(pos)); }

Pos place_on_ground(Vec feet) {
  Pos pos = place_of(feet);
  if (const std::optional<Pos> ground = ground_below(pos, 4)) pos.y = ground->y + 1;
  return pos;
}

std::optional<std::vector<Pos>> find_way(Mob& mob, Vec to, const Box& body) {
  const int max_drop = mob.fear_height != 0 ? static_cast<int>(mob.fear_height) : usual_max_drop;
  int max_jump = mob.stepheight > 0.5 ? 1 : 0;
  if (mob.jump && mob.jump_height >= 4)
    max_jump = std::min(static_cast<int>(std::ceil(mob.jump_height * 0.25)), highest_jump);
  const auto has_room = [&](Pos pos) {
    return !is_hazard(mob, node_name(pos)) && !is_hazard(mob, node_name(pos.below())) && stand_in(body, pos);
  };
  return find_path(place_on_ground(mob.object.pos()), place_of(to), search_distance, max_jump, max_drop, has_room);
}

// With both feet on the ground: who cuts the corner before a bridge shies at its edge, or falls.
bool cuts_corner(const Mob& mob, Vec to) {
  constexpr double foot = 0.25;
  const Vec from = feet_of(mob), way = to - from, aside = normalize(Vec{way.z, 0, -way.x}) * foot;
  return runs_straight(mob, to) &&
         (mob.fly || (is_over_ground(mob, from + aside, to + aside) && is_over_ground(mob, from - aside, to - aside)));
}

void leave_out_passed(Mob& mob) {
  const double near = std::max(0.3, mob.collisionbox.x1 - 0.2);
  const Vec feet = feet_of(mob);
  std::vector<Pos>& way = mob.path.way;
  const auto is_passed = [&] {
    const Vec left = point_of(mob, way.front()) - feet;
    return std::hypot(left.x, left.z) < near || (way.size() > 1 && cuts_corner(mob, point_of(mob, way[1])));
  };
  while (!way.empty() && is_passed()) way.erase(way.begin());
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

bool runs_straight(const Mob& mob, Vec to) {
  const Vec from = feet_of(mob);
  if (mob.fly) return line_of_sight(from + Vec{0, 0.5, 0}, to + Vec{0, 1.5, 0});
  return leads_to(from, to, body_of(mob)) && is_over_ground(mob, from, to);
}

bool is_free_land(Vec pos) { return !is_protected(node_at(pos), ""); }

// Nobody's pet runs through a fire or lava at its foe.
static Vec past_harm(Mob& pet, Vec foe) {
  const Vec feet = feet_of(pet), way = foe - feet;
  const Vec bites_from = foe - normalize(way) * std::min(length(way), pet.reach);
  return way_round_harm(pet, bites_from).value_or(foe);
}

Vec next_on_way(Mob& mob) {
  constexpr double there = 0.95;
  const Vec target = mob.attack.pos();
  if (!mob.path.following) return mob.tamed ? past_harm(mob, target) : target;
  leave_out_passed(mob);
  const bool is_straight = runs_straight(mob, target);
  if (!is_straight && !mob.path.way.empty()) return point_of(mob, mob.path.way.front());
  mob.path.following = is_straight && faces(mob, target - feet_of(mob)) < there;
  return target;
}

// It goes round a wall, but not all around a pasture.
Vec next_to_leader(Mob& mob) {
  constexpr double longest_detour = 8;                 // nodes
  constexpr double since_last_step = 0.2, slim = 0.3;  // seconds; as it makes itself in a door
  const Vec leader = mob.following.pos();
  Chase& path = mob.path;
  path.stuck_timer += since_last_step;
  if (path.stuck_timer > until_next_search || (!path.way.empty() && distance(path.way.back(), place_of(leader)) > 2)) {
    Box body = body_of(mob);
    if (body.x1 <= 0.5) body = {-slim, body.y0, -slim, slim, body.y1, slim};
    path = {.way = find_way(mob, leader, body).value_or(std::vector<Pos>())};
    if (static_cast<double>(path.way.size()) > 2 * distance(mob.object.pos(), leader) + longest_detour)
      path.way.clear();
  }
  leave_out_passed(mob);
  return path.way.empty() ? leader : point_of(mob, path.way.front());
}

// Who leans on the other side of a fence is so near that its body wouldn't fit between them.
bool runs_up_to(Mob& mob, Vec foe) {
  if (!runs_straight(mob, foe)) return false;
  const Vec way = mob.object.pos() - foe;
  const double broad = mob.collisionbox.x1 - mob.collisionbox.x0, far = length(way);
  return mob.fly || can_strike(mob, far > broad ? foe + way * (broad / far) : mob.object.pos(), foe);
}

bool can_get_to(Mob& mob, Vec place) {
  return runs_up_to(mob, place) || (mob.pathfinding != 0 && find_way(mob, place, body_of(mob)));
}

// The nearer the point and the faster the mob, the more quickly it turns: a slow turn leads around the point for ever.
// Pets are quick, or whom their owner has shot would be past them and bite.
void turn_towards(Mob& mob, Vec way) {
  constexpr double usual = 10, quick = 2;
  const double delay = 5 * std::hypot(way.x, way.z) / std::max(mob.speed(), 0.1);
  mob.turn_in_direction(way.x, way.z, std::clamp(delay, 1.0, mob.path.following || mob.tamed ? quick : usual));
}

// On its way it turns at a corner before it runs on, and slows down before it is there, or it would miss the door.
double speed_towards(Mob& mob, Vec way) {
  constexpr double stopping = 0.5, slowest = 0.1;  // seconds; a share of its speed
  constexpr double near = 5, slow = 0.3;           // two who run at each other would circle for ever
  const double ahead = faces(mob, way), far = std::hypot(way.x, way.z);
  if (!mob.path.following) return mob.run_velocity * (far < near && !mob.fly ? std::max(slow, ahead) : 1);
  return std::min(mob.run_velocity, std::hypot(way.x, way.z) / stopping) * std::max(slowest, ahead * ahead * ahead);
}

// An edge behind the next point of its way is no danger: on a narrow bridge a broad one couldn't turn to the middle.
bool shies(Mob& mob, Vec way) {
  constexpr double there = 0.9;
  const bool stops_before =
      mob.path.following && !mob.path.way.empty() && faces(mob, way) > there &&
      std::hypot(way.x, way.z) < length(front_reach(mob));
  return !stops_before && !mob.is_at_cliff_or_danger().empty();
}

void Mob::smart_mobs(Vec pos, double seconds) {
  const Vec target = attack.pos();
  path.stuck_timer += seconds;
  const Pos goal = place_of(target);
  const bool leads_there = path.following && !path.way.empty() && distance(path.way.back(), goal) < 2;
  const bool comes_on = speed() > 0.1;  // and doesn't wait at an edge beside its way
  if (path.stuck_timer < (leads_there && comes_on ? trusts_way_for : looks_for_way_every)) return;
  path.stuck_timer = 0;
  if (runs_straight(*this, target)) return;

  pos = place_on_ground(pos);
  const std::optional<std::vector<Pos>> way = find_way(*this, target, body_of(*this));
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
