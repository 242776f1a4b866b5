#include "engine/terminal/diving.h"
#include <algorithm>
#include <cmath>
#include <utility>
#include "engine/objects/body.h"
#include "engine/server/clicks.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/land_reader.h"
#include "engine/terminal/look.h"
#include "engine/terminal/sailing.h"
#include "engine/terminal/way.h"

namespace engine {
namespace {

constexpr double step = 0.1;  // seconds
constexpr double speed = 2;   // nodes a second, up, down and ahead
constexpr double nodes_in_a_breath = 4;

Vec level(Vec v) { return {v.x, 0, v.z}; }
Box moved(const Box& box, Vec by) {
  return {box.x0 + by.x, box.y0 + by.y, box.z0 + by.z, box.x1 + by.x, box.y1 + by.y, box.z1 + by.z};
}
bool overlap(const Box& a, const Box& b) {
  return a.x0 < b.x1 && a.x1 > b.x0 && a.y0 < b.y1 && a.y1 > b.y0 && a.z0 < b.z1 && a.z1 > b.z0;
}

// With another one left for what holds them up on the way.
bool has_breath_for(Player player, double nodes, double more = 0) {
  return player.breath() >= nodes / nodes_in_a_breath + 1 + more;
}

// Such as a boat in a hole in the ice.
std::vector<Box> things_near(Player player, double far) {
  std::vector<Box> things;
  for (const Object thing : objects_near(player.pos(), far))
    if (thing != player && is_obstacle(thing)) things.push_back(moved(thing.collision_box(), thing.pos()));
  return things;
}
bool is_taken(const std::vector<Box>& things, const Box& body) {
  return std::ranges::any_of(things, [&](const Box& thing) { return overlap(body, thing); });
}

// Of a swimmer, into the air or up against a lid.
struct Rise {
  double nodes = 0;
  bool ends_in_air = false;  // and not below a lid
};
Rise rise_of(Player player) {
  constexpr double highest = 100, little_higher = 0.25;
  const std::vector<Box> things = things_near(player, highest);
  for (double up = 0; up < highest; up += little_higher) {
    const Vec feet = player.pos() + Vec{0, up, 0};
    if (!has_room(player, feet) || is_taken(things, moved(player.collision_box(), feet))) return {up, false};
    if (has_air_at(player, feet)) return {up, true};
  }
  return {highest, false};
}

// Until they drown.
double farthest_swim(Player player) {
  constexpr double nodes_for_a_health = 1;
  return player.breath() * nodes_in_a_breath + player.health() * nodes_for_a_health;
}

// Through the water on all sides, and not only over its bottom or along the ice.
class AirSearch {
 public:
  AirSearch(Player player, double farthest)
      : player_(player),
        start_(node_at(player.pos() + Vec{0, 0.1, 0})),
        far_(static_cast<int>(std::ceil(farthest))),
        wide_(2 * far_ + 1),
        known_(std::size_t(wide_) * wide_ * wide_),
        places_(static_cast<std::size_t>(farthest * node_long) + 1),
        things_(things_near(player, far_)),
        body_(player.collision_box()) {}

  std::optional<WayToAir> find() {
    known_at(start_) = {.cost = 1, .room = Room::free};
    places_[0].push_back(start_);
    for (std::size_t cost = 0; cost < places_.size(); ++cost)
      for (std::size_t i = 0; i < places_[cost].size(); ++i) {  // more come in meanwhile
        const Pos place = places_[cost][i];
        if (known_at(place).cost != cost + 1) continue;
        if (has_air(place)) return way_to(place);
        if (land_.kind_at(place).is_swum_in) go_on(place, static_cast<int>(cost));
      }
    return {};
  }

 private:
  static constexpr int node_long = 10, slanting = 14;  // of costs
  enum class Room : std::uint8_t { unknown, shut, tight, free };
  struct Known {
    std::uint16_t cost = 0;  // and 1; 0: nobody has been there
    Room room = Room::unknown;
    std::int8_t x = 0, y = 0, z = 0;  // the step that led there
  };

  static Vec feet_in(Pos place) { return Vec(place) - Vec{0, 0.5, 0}; }
  bool is_far(Pos place) const {
    const Pos off = place - start_;
    return std::max({std::abs(off.x), std::abs(off.y), std::abs(off.z)}) > far_;
  }
  Known& known_at(Pos place) {
    const Pos at = place - start_ + Pos{far_, far_, far_};
    return known_[(std::size_t(at.x) * wide_ + at.y) * wide_ + at.z];
  }

  bool fits(Vec feet) {
    const Box body = moved(body_, feet);
    if (is_taken(things_, body)) return false;
    const LandReader::InWay in_way = land_.look_for_room(body);
    if (in_way != LandReader::InWay::unsure) return in_way == LandReader::InWay::nothing;
    return !land_.is_stopped(body, [](Pos) { return true; });
  }
  Room room_at(Pos place) {
    Room& room = known_at(place).room;
    if (room != Room::unknown) return room;
    const Vec feet = feet_in(place);
    const bool is_shut = !fits(feet) || (!land_.is_calm(place) && !harm_at(player_, feet).empty());
    const bool is_tight = land_.kind_at(place).walkable || land_.kind_at(place.above()).walkable;  // an open door, say
    return room = is_shut ? Room::shut : is_tight ? Room::tight : Room::free;
  }
  // Also past the corners.
  bool leads(Pos from, Pos by) {
    const Pos to = from + by;
    if (room_at(to) == Room::shut) return false;
    if (std::abs(by.x) + std::abs(by.y) + std::abs(by.z) == 1)
      return (room_at(from) == Room::free && room_at(to) == Room::free) || fits((feet_in(from) + feet_in(to)) / 2);
    for (const int x : {0, by.x})
      for (const int y : {0, by.y})
        for (const int z : {0, by.z})
          if (room_at(from + Pos{x, y, z}) != Room::free) return false;
    return true;
  }

  void go_on(Pos from, int cost) {
    for (int x = -1; x <= 1; ++x)
      for (int y = -1; y <= 1; ++y)
        for (int z = -1; z <= 1; ++z) {
          const Pos by{x, y, z}, to = from + by;
          const std::size_t next = cost + (x && z ? slanting : node_long);
          if (next >= places_.size() || is_far(to)) continue;
          Known& known = known_at(to);
          if ((known.cost && known.cost <= next + 1) || !leads(from, by)) continue;
          known = {static_cast<std::uint16_t>(next + 1), known.room, static_cast<std::int8_t>(x),
              static_cast<std::int8_t>(y), static_cast<std::int8_t>(z)};
          places_[next].push_back(to);
        }
  }

  // Where they also stay: beside a waterfall they would fall.
  bool has_air(Pos place) {
    return !land_.kind_at(place.above()).is_swum_in && land_.ground_under(feet_in(place), deepest_step);
  }
  WayToAir way_to(Pos end) {
    WayToAir way;
    way.nodes = 1.0 * (known_at(end).cost - 1) / node_long;
    for (Pos at = end; at != start_;) {
      way.places.push_back(feet_in(at));
      const Known& known = known_at(at);
      at = at - Pos{known.x, known.y, known.z};
    }
    std::ranges::reverse(way.places);
    return way;
  }

  const Player player_;
  const Pos start_;
  const int far_, wide_;
  std::vector<Known> known_;
  std::vector<std::vector<Pos>> places_;  // by what the way there costs
  const std::vector<Box> things_;
  const Box body_;
  LandReader land_{true};
};

}  // namespace

std::optional<WayToAir> way_to_air(Player player) {
  constexpr double farthest = 60, considerable = 2;
  const Rise rise = rise_of(player);
  double most = std::min(farthest, farthest_swim(player));
  if (rise.ends_in_air) most = std::min(most, rise.nodes - considerable);
  if (most >= 1)
    if (auto way = AirSearch(player, most).find()) return way;
  if (!rise.ends_in_air) return {};
  return WayToAir{{player.pos() + Vec{0, rise.nodes, 0}}, rise.nodes, true};
}

std::optional<Collision> lid_over(Player player, Vec feet) {
  constexpr int longest = 150;  // steps
  const Vec head = player.eye_pos() - player.pos();
  Controls rising;
  rising.set(Key::jump);
  Course at = course_of(player);
  at.pos = feet;
  at.velocity = {};
  for (int i = 0; i < longest && is_swum_in(def_at(node_at(at.pos + head))); ++i) {
    const Course next = foresee(player, at, rising, player.look_yaw(), step);
    const auto is_lid = [&](const Collision& hit) {
      const double height = hit.with_object ? Object(hit.object_id).pos().y : hit.node.y;
      return hit.axis == 'y' && height > at.pos.y + 1;
    };
    const auto lid = std::ranges::find_if(next.moved.collisions, is_lid);
    if (lid != next.moved.collisions.end()) {
      Collision met = *lid;
      const Pos overhead{node_at(at.pos).x, met.node.y, node_at(at.pos).z};
      if (!met.with_object && def_at(overhead).walkable) met.node = overhead;  // and not what a shoulder touches
      return met;
    }
    at = next;
  }
  return {};
}

// Seconds.
static std::optional<double> time_to_open(Player player, const Collision& lid) {
  constexpr double blows = 5, click = 0.2;  // seconds: on a boat, and at a hatch
  constexpr int thickest = 3;
  if (lid.with_object) return blows;
  if (is_door(def_at(lid.node)) && is_clicked(lid.node)) return click;
  double seconds = 0;
  for (int layer = 0; layer < thickest; ++layer) {
    const Pos pos = lid.node.above(layer);
    if (!def_at(pos).walkable) return seconds;
    const auto needs = dig_time(player, pos);
    if (!needs) return {};
    seconds += *needs;
  }
  return def_at(lid.node.above(thickest)).walkable ? std::nullopt : std::optional(seconds);
}

std::optional<Collision> lid_to_open(Player player) {
  const auto lid = lid_over(player, player.pos());
  const auto seconds = lid ? time_to_open(player, *lid) : std::nullopt;
  if (!seconds) return {};
  const auto way = way_to_air(player);
  constexpr double much = 2;  // seconds
  const double high = lid->with_object ? Object(lid->object_id).pos().y : lid->node.y;
  const bool is_sooner = way && (high - player.eye_pos().y) / speed + *seconds + much < way->nodes / speed;
  return !way || (is_sooner && !has_breath_for(player, way->nodes, -1)) ? lid : std::nullopt;
}

bool gets_up_in_time(Player player) {
  constexpr double last_breath = 1;  // nothing holds them up any more
  return has_breath_for(player, rise_of(player).nodes, -last_breath);
}

bool must_come_up(Player player) {
  const Rise rise = rise_of(player);
  if (rise.ends_in_air && has_breath_for(player, rise.nodes)) return false;
  constexpr double round_corners = 1;  // breaths
  const auto way = way_to_air(player);
  return way && !has_breath_for(player, way->nodes, way->only_rises ? 0 : round_corners);
}

std::optional<Controls> Diver::next() {
  constexpr double passes_at = 0.3, little_higher = 0.6, exact = 0.1, level_with = 0.2;
  constexpr int patience = 10;  // steps
  const Vec feet = player_.pos();
  const auto is_at = [&](Vec place) {
    return length(level(place - feet)) < passes_at && std::abs(place.y - feet.y) < little_higher;
  };
  const Vec end = way_.places.back();
  while (passed_ + 1 < way_.places.size() && is_at(way_.places[passed_])) ++passed_;
  const bool swims = is_swum_in(def_at(node_at(feet + Vec{0, 0.1, 0})));
  if (has_air_at(player_, feet) && (swims || is_at(end))) return {};
  held_up_ = distance(std::exchange(before_, feet), feet) < 0.03 ? held_up_ + 1 : 0;
  if (player_.health() <= 0 || player_.parent() || held_up_ == patience) return {};
  const Vec to = way_.places[passed_] - feet;
  Controls keys;
  if (length(level(to)) > exact) {
    player_.set_look(yaw_of(to), 0);
    keys.set(Key::up);
  }
  if (to.y > level_with || (!swims && to.y > 0)) keys.set(Key::jump);
  if (to.y < -level_with) keys.set(Key::sneak);
  return keys;
}

std::optional<WayToAir> way_beside_lid(Player player) {
  const bool dives = player.health() > 0 && !player.parent() && def_at(node_at(player.eye_pos())).drowning > 0;
  const double most = player.properties().breath_max;
  const bool is_full = player.breath() >= most - 1;
  if (!dives || (player.breath() > most / 2 && (is_full || !must_come_up(player)))) return {};
  auto way = way_to_air(player);
  const bool rises = way && way->only_rises && !lid_over(player, player.pos());
  return rises || lid_to_open(player) ? std::nullopt : std::move(way);
}

Walk swim_to_air(Hand& hand, const std::function<bool()>& ends) {
  const Player player = hand.player();
  const auto way = way_beside_lid(player);
  if (!way) return {};
  const Vec start = player.pos();
  const double health = player.health();
  const auto is_struck = [&] { return player.health() < health && player.breath() > 0; };
  const auto is_over = [&] { return ends && ends(); };
  Diver diver(player, *way);
  while (!is_struck() && !is_over()) {
    const auto keys = diver.next();
    if (!keys) break;
    hand.keys(*keys);
    hand.wait(step);
  }
  Controls keys;
  keys.set(Key::jump, player.health() > 0 && swims(player));  // stays up
  hand.keys(keys);
  hand.turn(player.look_yaw() * degrees, player.look_pitch() * degrees);
  const bool has_arrived = has_air_at(player, player.pos());
  const char* stopped_by = player.health() < health ? "a wound" : has_arrived || is_over() ? "" : "lack of air";
  return {distance(player.pos(), start), stopped_by};
}

}  // namespace engine
