// villagers.cpp: at night and in the rain villagers stay by their beds, behind shut doors. Else they stroll near by.
#include "engine/defs/harm.h"
#include "engine/world/path.h"
#include "kyr_util/kyr_util.h"
#include "kyr_weather/kyr_weather.h"
#include "mobs_yrm/catalogue.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr double dusk = 0.73, dawn = 0.3;  // by then the last zombies have burnt
constexpr double at_hand = 1.8, in_room = 8, near_home = 16, in_village = 24, farthest = 64;  // nodes
constexpr Name stays = "stand";  // the order of who has arrived somewhere
constexpr int bottom_half = 1;   // in the group "bed"

// Under the sky or a tree.
bool is_outside(Pos pos) {
  constexpr int highest = 40;
  for (int y = 0; y < highest; ++y) {
    if (natural_light_at(pos.above(y), 0.5) == 15) return true;
    const ItemDef& node = def_at(pos.above(y));
    if (node.walkable && !node.groups["leaves"] && !node.groups["snow_cover"]) return false;
  }
  return false;
}

constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
bool is_free(Pos pos) { return !def_at(pos).walkable && !def_at(pos.above()).walkable; }

// The lower halves of those around it that can be opened by hand.
std::vector<Pos> find_doors(const Mob& villager) {
  constexpr Pos room{12, 2, 12};
  const Pos at = node_at(villager.object.pos());
  std::vector<Pos> doors = find_nodes(at - room, at + room, {"group:door"});
  std::erase_if(doors, [&](Pos door) { return group(node_name(door.below()), "door") || !def_at(door).on_rightclick; });
  return doors;
}

// Without going out.
bool leads_to(const Mob& villager, Pos place) {
  constexpr int far = 12;
  const auto is_indoors = [](Pos pos) { return is_free(pos) && !is_outside(pos); };
  const Pos feet = node_at(villager.object.pos() + Vec{0, 0.5, 0});
  return is_indoors(place) && find_path(feet, place, far, 1, 1, is_indoors);
}

std::vector<Pos> find_beds(Vec around, double reach) {
  const Vec side{reach, reach, reach};
  std::vector<Pos> beds = find_nodes(node_at(around - side), node_at(around + side), {"group:bed"});
  std::erase_if(beds, [](Pos half) { return group(node_name(half), "bed") != bottom_half; });
  std::ranges::sort(beds, {}, [around](Pos bed) { return distance(around, bed); });
  return beds;
}

std::set<Pos> beds_of_others(const Mob& villager) {
  std::set<Pos> taken;
  for (const Object other : objects_near(villager.object.pos(), farthest))
    if (const Mob* mob = kyr_mobs::mob_of(other); mob && mob != &villager && mob->_bed)
      taken.insert(node_at(*mob->_bed));
  return taken;
}

// Who shares a bed takes a free one, if there is one to which it gets without going out.
void spread_out(Mob& villager) {
  const Vec pos = villager.object.pos();
  const std::set<Pos> taken = beds_of_others(villager);
  if (!villager._bed || !taken.contains(node_at(*villager._bed))) return;
  for (const Pos bed : find_beds(pos, in_room)) {
    const auto leads_there = [&](Pos side) { return leads_to(villager, bed + side); };
    if (taken.contains(bed) || std::ranges::none_of(sides, leads_there)) continue;
    villager._bed = Vec(bed);
    return;
  }
}

// Its own. Whom somebody has led far away from there, or who has none, takes the nearest: in the same room, or in any
// house for who stands outside, where a free one comes first.
std::optional<Vec> find_bed(Mob& villager) {
  const Vec pos = villager.object.pos();
  std::optional<Vec>& own = villager._bed;
  if (own && distance(pos, *own) < farthest && group(node_name(node_at(*own)), "bed")) return own;
  const bool is_out = is_outside(node_at(pos).above());
  const std::vector<Pos> beds = find_beds(pos, is_out ? in_village : in_room);
  if (beds.empty()) return {};
  const std::set<Pos> taken = is_out ? beds_of_others(villager) : std::set<Pos>();
  const auto free = std::ranges::find_if(beds, [&](Pos bed) { return !taken.contains(bed); });
  own = Vec(free == beds.end() ? beds.front() : *free);
  spread_out(villager);
  return own;
}

// Of its own house, also round a corner. It is shut from within.
struct OpenDoor {
  Pos door, inside;
};
std::optional<OpenDoor> find_open_door(Mob& villager) {
  constexpr double near = 7;
  const Vec pos = villager.object.pos(), eyes = pos + Vec{0, 1, 0};
  for (const Pos door : find_doors(villager)) {
    if (meta(door).whole("is_open") != 1) continue;
    for (const Pos side : sides)
      if (leads_to(villager, door + side)) return OpenDoor{door, door + side};
    const Pos side = std::ranges::min(sides, {}, [&](Pos side) { return distance(pos, door + side); });
    if (distance(door, eyes) < near && villager.can_see(eyes, door)) return OpenDoor{door, door + side};
  }
  return {};
}

bool is_beside_thorns(Pos pos) {
  const auto pricks = [&](Pos side) { return def_at(pos + side).fields[hurts_within].has_value(); };
  return pricks({}) || std::ranges::any_of(sides, pricks);
}

// A few steps before the door of its house, from where it comes in again.
std::optional<Pos> find_way_out(const Mob& villager) {
  constexpr int far = 8;
  for (const Pos door : find_doors(villager))
    for (const Pos side : sides) {
      if (!leads_to(villager, door - side)) continue;
      const Pos aside{side.z, 0, side.x}, doorstep = door + side;
      for (const int away : {4, 3, 2, 5, 6, 7})  // a porch may be deep
        for (const int beside : {0, 1, -1, 2, -2})
          for (const int up : {0, -1, 1, -2, -3}) {
            const Pos place = door + Pos{side.x * away + aside.x * beside, up, side.z * away + aside.z * beside};
            const bool is_there = is_free(place) && is_outside(place) && def_at(place.below()).walkable;
            if (is_there && !is_beside_thorns(place) && find_path(place, doorstep, far, 1, 1, is_free)) return place;
          }
    }
  return {};
}

// Nobody waits for their turn to look for a way: the last ones would still be out when the monsters come.
void spend_night(Mob& villager) {
  const bool is_idle = villager.state == "stand" || villager.state == "walk";
  if (!is_idle || villager.following || villager.object.parent() || !villager.ready_to_path(true)) return;
  const std::optional<Vec> bed = find_bed(villager);
  if (!bed) return;
  if (distance(villager.object.pos(), *bed) > at_hand) {
    villager.gopath(*bed, spread_out, true);
    return;
  }
  villager.stand();
  villager.order = stays;
  if (const std::optional<OpenDoor> open = find_open_door(villager))
    villager.gopath(
        open->inside, [door = open->door](Mob& mob) { mob.interact_with_door(false, door); }, true);
}

// In the rain zombies don't burn by day either.
bool stays_in(const Mob& villager) {
  const double time = time_of_day();
  return time > dusk || time < dawn || (kyr_weather::rain::raining() && kyr_weather::has_rain(villager.object.pos()));
}

// At night they don't come out for bread that they can't see: they would stand outside of their neighbour's wall.
bool is_tempted(Mob& villager) {
  constexpr Vec eyes{0, 1.5, 0};
  const Vec pos = villager.object.pos();
  const Player near = kyr_mobs::nearest_player(pos);
  return near && villager.can_see(pos + eyes, near.pos() + eyes);
}

// Whom somebody calls out of his house.
void open_door_before(Mob& villager) {
  constexpr double a_step = 0.8;
  const Vec pos = villager.object.pos() + Vec{0, 0.5, 0};
  for (const double ahead : {0.0, a_step})
    if (const Pos door = node_at(pos + yaw_direction(villager.object.yaw()) * ahead); group(node_name(door), "door"))
      return villager.interact_with_door(true, door);
}

// Two nodes at once, or over a fence. Over a narrow step its swing would carry it on.
bool leads_down(const Mob& villager, Vec way) {
  if (way == Vec{0, 0, 0}) return false;
  const Vec feet = villager.object.pos() + Vec{0, 0.5, 0};
  int level = node_at(feet).y;
  for (const double ahead : {0.6, 1.4}) {
    Pos next = node_at(feet + normalize(way) * ahead);
    next.y = level;
    if (def_at(next).walkable) return false;
    const ItemDef& ground = def_at(next.below());
    if (ground.groups["fence"] || ground.groups["wall"]) return true;
    if (ground.walkable) continue;
    if (!def_at(next.below(2)).walkable) return true;
    --level;
  }
  return false;
}

}  // namespace

bool has_free_bed(const Mob& villager) {
  const Vec pos = villager.object.pos();
  const std::vector<Object> near = objects_near(pos, in_village);
  const auto people = std::ranges::count_if(near, [&](Object other) { return other.is(villager.name); });
  return people < std::ssize(find_beds(pos, in_village));
}

void watch_steps(Mob& villager) {
  const bool strolls = villager.state == "walk" || villager.state == "stand";
  const Vec v = villager.object.velocity();
  const bool swims = group(node_name(node_at(villager.object.pos() + Vec{0, 0.5, 0})), "water");
  if (!strolls || villager.following || v.y != 0 || swims) return;
  if (!leads_down(villager, {v.x, 0, v.z}) && !leads_down(villager, villager.acc)) return;
  villager.acc = {0, 0, 0};
  villager.object.set_velocity({0, 0, 0});
  if (villager.state == "stand") return;
  villager.stand();
  villager.turn_by(random_real(-M_PI, M_PI), 8);
}

void keep_hours(Mob& villager, double seconds) {
  if (!kyr_util::check_dtime_timer(villager.object, seconds, "keep_hours", 1)) return;
  if (villager.following) open_door_before(villager);
  const bool is_night = stays_in(villager);
  const bool gets_up = !is_night && villager._bed && distance(villager.object.pos(), *villager._bed) <= at_hand;
  if (villager.order == stays && (gets_up || villager.following)) villager.order = {};
  villager.nofollow = is_night && !is_tempted(villager);
  if (is_night) return spend_night(villager);
  const bool is_idle = villager.state == "stand" || villager.state == "walk";
  if (!villager._bed || !is_idle || villager.following || !villager.ready_to_path(true)) return;
  const double away = distance(villager.object.pos(), *villager._bed);
  if (away > near_home && away < farthest) {
    villager.gopath(*villager._bed);
  } else if (away < in_room && !is_outside(node_at(villager.object.pos())) &&
             kyr_util::check_dtime_timer(villager.object, 1, "goes_out", 8)) {
    if (const std::optional<Pos> place = find_way_out(villager))  // in a big village the turn of some would never come
      villager.gopath(
          *place, [](Mob& mob) { mob.order = {}; }, true);
  }
}

}  // namespace tarnwick::mobs_yrm
