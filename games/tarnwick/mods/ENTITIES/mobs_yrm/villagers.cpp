// villagers.cpp: from dusk to dawn villagers stay by their beds, behind shut doors.
#include "engine/world/path.h"
#include "kyr_util/kyr_util.h"
#include "mobs_yrm/catalogue.h"

namespace tarnwick::mobs_yrm {
namespace {

constexpr double dusk = 0.73, dawn = 0.23;
constexpr double at_hand = 1.8, in_room = 8, in_village = 24, farthest = 64;  // nodes
constexpr Name stays = "stand";                                               // the order of who has arrived somewhere

// Its own. Whom somebody has led far away from there, or who has none, takes the nearest: in the same room, or in any
// house for who stands under the open sky.
std::optional<Vec> find_bed(Mob& villager) {
  const Vec pos = villager.object.pos();
  std::optional<Vec>& own = villager._bed;
  if (own && distance(pos, *own) < farthest && group(node_name(node_at(*own)), "bed")) return own;
  const bool is_outside = light_at(node_at(pos).above(), 0.5) == 15;
  const auto nearest = find_node_near(pos, is_outside ? in_village : in_room, {"group:bed"}, true);
  if (!nearest) return {};
  own = Vec(*nearest);
  return own;
}

constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
bool is_free(Pos pos) { return !def_at(pos).walkable && !def_at(pos.above()).walkable; }
bool is_outside(Pos pos) { return natural_light_at(pos, 0.5) == 15; }

// Those around it that can be opened and shut by hand.
std::vector<Pos> find_doors(const Mob& villager, bool open) {
  constexpr Pos room{12, 2, 12};
  const Pos at = node_at(villager.object.pos());
  std::vector<Pos> doors = find_nodes(at - room, at + room, {"group:door"});
  std::erase_if(doors, [&](Pos door) {
    return (meta(door).whole("is_open") == 1) != open || !def_at(door).on_rightclick;
  });
  return doors;
}

// Without going out.
bool leads_to(const Mob& villager, Pos place) {
  constexpr int far = 12;
  const auto is_indoors = [](Pos pos) { return is_free(pos) && !is_outside(pos); };
  const Pos feet = node_at(villager.object.pos() + Vec{0, 0.5, 0});
  return is_indoors(place) && find_path(feet, place, far, 1, 1, is_indoors);
}

// Of its own house, also round a corner. It is shut from within.
struct OpenDoor {
  Pos door, inside;
};
std::optional<OpenDoor> find_open_door(Mob& villager) {
  constexpr double near = 7;
  const Vec pos = villager.object.pos(), eyes = pos + Vec{0, 1, 0};
  for (const Pos door : find_doors(villager, true)) {
    for (const Pos side : sides)
      if (leads_to(villager, door + side)) return OpenDoor{door, door + side};
    const Pos side = std::ranges::min(sides, {}, [&](Pos side) { return distance(pos, door + side); });
    if (distance(door, eyes) < near && villager.can_see(eyes, door)) return OpenDoor{door, door + side};
  }
  return {};
}

// A few steps before the shut door of its house.
std::optional<Pos> find_way_out(const Mob& villager) {
  for (const Pos door : find_doors(villager, false))
    for (const Pos side : sides)
      for (const int away : {4, 3, 2})
        for (const int up : {0, -1, 1}) {
          const Pos place = door + Pos{side.x * away, up, side.z * away};
          const bool is_there = is_free(place) && is_outside(place) && def_at(place.below()).walkable;
          if (is_there && leads_to(villager, door - side)) return place;
        }
  return {};
}

void spend_night(Mob& villager) {
  const bool is_idle = villager.state == "stand" || villager.state == "walk";
  if (!is_idle || villager.following || villager.object.parent() || !villager.ready_to_path()) return;
  const std::optional<Vec> bed = find_bed(villager);
  if (!bed) return;
  if (distance(villager.object.pos(), *bed) > at_hand) {
    villager.gopath(*bed);
    return;
  }
  villager.stand();
  villager.order = stays;
  if (const std::optional<OpenDoor> open = find_open_door(villager))
    villager.gopath(open->inside, [door = open->door](Mob& mob) { mob.interact_with_door(false, door); });
}

// At night they don't come out for bread that they can't see: they would stand outside of their neighbour's wall.
bool is_tempted(Mob& villager) {
  constexpr Vec eyes{0, 1.5, 0};
  const Vec pos = villager.object.pos();
  const Player near = kyr_mobs::nearest_player(pos);
  return near && villager.can_see(pos + eyes, near.pos() + eyes);
}

}  // namespace

void keep_hours(Mob& villager, double seconds) {
  if (!kyr_util::check_dtime_timer(villager.object, seconds, "keep_hours", 1)) return;
  const double time = time_of_day();
  const bool is_night = time > dusk || time < dawn;
  const bool gets_up = !is_night && villager._bed && distance(villager.object.pos(), *villager._bed) <= at_hand;
  if (villager.order == stays && (gets_up || villager.following)) villager.order = {};
  villager.nofollow = is_night && !is_tempted(villager);
  if (is_night) return spend_night(villager);
  const bool is_at_home =
      villager._bed && distance(villager.object.pos(), *villager._bed) < in_room &&
      !is_outside(node_at(villager.object.pos()));
  const bool is_idle = villager.state == "stand" || villager.state == "walk";
  if (!is_at_home || !is_idle || villager.following || !villager.ready_to_path()) return;
  if (const std::optional<Pos> place = find_way_out(villager))
    villager.gopath(*place, [](Mob& mob) { mob.order = {}; });
}

}  // namespace tarnwick::mobs_yrm
