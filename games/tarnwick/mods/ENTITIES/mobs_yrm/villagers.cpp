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

// Of its own house, which it sees or to which it gets without going out, and which it can shut by hand.
std::optional<Pos> find_open_door(Mob& villager) {
  constexpr Pos room{12, 2, 12};
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos feet = node_at(villager.object.pos() + Vec{0, 0.5, 0});
  constexpr double near = 7;
  const Vec eyes = villager.object.pos() + Vec{0, 1, 0};
  const auto is_indoors = [](Pos pos) {
    return !def_at(pos).walkable && !def_at(pos.above()).walkable && natural_light_at(pos, 0.5) != 15;
  };
  const auto leads_to = [&](Pos place) { return is_indoors(place) && find_path(feet, place, 12, 1, 1, is_indoors); };
  for (const Pos door : find_nodes(feet - room, feet + room, {"group:door"})) {
    if (meta(door).whole("is_open") != 1 || !def_at(door).on_rightclick) continue;
    const bool is_seen = distance(door, feet) < near && villager.can_see(eyes, door);
    if (is_seen || std::ranges::any_of(sides, [&](Pos side) { return leads_to(door + side); })) return door;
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
  if (const std::optional<Pos> door = find_open_door(villager))
    villager.gopath(*door, [door](Mob& mob) { mob.interact_with_door(false, *door); });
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
  if (is_night) spend_night(villager);
}

}  // namespace tarnwick::mobs_yrm
