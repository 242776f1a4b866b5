#include "engine/terminal/way.h"
#include <algorithm>
#include <cmath>
#include <memory>
#include <queue>
#include <unordered_set>
#include "engine/base/clock.h"
#include "engine/base/interrupt.h"
#include "engine/client/effects.h"
#include "engine/defs/harm.h"
#include "engine/objects/bodies.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/footprints.h"
#include "engine/terminal/land_reader.h"
#include "engine/terminal/places.h"
#include "engine/world/map.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr double highest_step = 1.2;  // what a jump leads onto, such as a block with a little snow on it
constexpr double touch = 0.01;
constexpr double thin_layer = 0.2;  // a rail or a carpet, at most
constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

Box moved(const Box& box, Vec by) {
  return {box.x0 + by.x, box.y0 + by.y, box.z0 + by.z, box.x1 + by.x, box.y1 + by.y, box.z1 + by.z};
}
bool overlap(const Box& a, const Box& b) {
  return a.x0 < b.x1 - touch && a.x1 > b.x0 + touch && a.y0 < b.y1 - touch && a.y1 > b.y0 + touch &&
         a.z0 < b.z1 - touch && a.z1 > b.z0 + touch;
}
Box node_box(Pos pos) { return moved({-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}, pos); }

bool is_unknown(const ItemDef& def) { return def.name == "ignore"; }

template <class F> bool any_node_in(const Box& box, F f) {
  const Pos low = node_at({box.x0, box.y0, box.z0}), high = node_at({box.x1, box.y1, box.z1});
  for (int y = low.y; y <= high.y; ++y)
    for (int x = low.x; x <= high.x; ++x)
      for (int z = low.z; z <= high.z; ++z)
        if (f(Pos{x, y, z})) return true;
  return false;
}

Pos cell_of_feet(Vec feet) { return LandReader().cell_of_feet(feet); }

}  // namespace

bool is_web(const ItemDef& def) { return def.liquid_movement && def.liquid == Liquid::none && thickness(def) > 1; }

bool is_under_water(Vec feet) { return LandReader().is_under_water(feet); }

// Onto which whoever swims beside it wants, and not under it.
static bool is_below_quay(Vec place, double highest) {
  Pos pos = cell_of_feet(place);
  const int top = pos.y + static_cast<int>(highest);
  while (pos.y < top && (is_swum_in(def_at(pos)) || def_at(pos).walkable)) pos = pos.above();
  return pos.y < top && def_at(pos.below()).walkable;
}

// Who stands beside the water, or beside a hole in the ice, or leans out over it.
static bool is_at_bank(Vec feet) {
  constexpr int farthest = 3, deepest = 3;
  const auto is_wet = [&](Pos floor) {
    for (int deep = 0; deep < deepest && !def_at(floor).walkable; ++deep, floor = floor.below())
      if (is_swum_in(def_at(floor))) return true;
    return false;
  };
  const Pos ground = node_at(feet - Vec{0, 0.1, 0});
  if (is_wet(ground)) return true;
  for (const int x : {-1, 0, 1})
    for (const int z : {-1, 0, 1})
      for (int away = 1; away <= farthest; ++away) {
        const Pos floor = ground + Pos{x * away, 0, z * away};
        if (def_at(floor.above()).walkable) break;  // a wall
        if (is_wet(floor)) return true;
      }
  return false;
}

bool has_water_beside(Vec feet) {
  constexpr int farthest = 5;  // across a small room
  return std::ranges::any_of(sides, [&](Pos side) {
    for (int away = 1; away <= farthest; ++away) {
      const Vec beside = feet + Vec(side) * away;
      if (is_under_water(beside)) return true;
      const ItemDef& def = def_at(cell_of_feet(beside));
      if (def.walkable && !is_door(def)) return false;
    }
    return false;
  });
}

bool stays_below(Player player, Vec goal) {
  constexpr double near = 8, of_one_breath = 4;  // nodes
  constexpr Pos about[] = {
      {0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};  // above the bottom, too
  const Pos head = node_at(player.eye_pos());
  const ItemDef& around_head = def_at(head);
  const bool breathes =
      !is_swum_in(around_head) && has_water_over(head);  // in a door, say, until they have full breath
  const double most = player.properties().breath_max, air = (breathes ? most : player.breath()) - most / 2;
  const bool has_air = air > 0;
  const bool dives =
      player.holds(Key::sneak) &&
      (is_swum_in(def_at(node_at(player.pos()))) || swims(player) || is_at_bank(player.pos()) ||
          has_water_beside(player.pos()));
  if (player.parent() || !(is_swum_in(around_head) || breathes || dives) || around_head.damage_per_second > 0 ||
      !has_air)
    return false;
  const Vec start = player.pos();
  Vec place{goal.x, goal.y == any_height ? start.y : goal.y, goal.z};
  const double highest = place.y + near;
  const auto is_taken = [&] {  // by a wreck, or what lies buried; in a door they have air
    const ItemDef& there = def_at(cell_of_feet(place));
    return there.walkable && !there.climbable && !is_door(there);
  };
  while (place.y < highest && is_taken()) place.y += 1;
  if (goal.y == any_height && !player.holds(Key::sneak) && is_below_quay(place, near)) return false;
  const bool ends_in_air = goal.y != any_height && has_air_at(player, place);
  const double left = ends_in_air ? (breathes ? most : player.breath()) - 1 : air;
  const double farthest = goal.y == any_height ? near : std::max(near, left * of_one_breath);
  if (!player.holds(Key::sneak) && distance(start, place) > farthest) return false;
  const Pos cell = cell_of_feet(place);
  const bool is_at_ceiling = is_swum_in(def_at(cell)) && def_at(cell.above()).walkable;  // to which things float up
  constexpr int high_room = 4;  // of glass, say, on the bottom of the sea
  Pos mouth = cell;             // of a shaft in the ground there
  while (def_at(mouth).climbable) mouth = mouth.above();
  bool has_water_above = is_swum_in(def_at(mouth)) && mouth != cell;
  for (int up = 1; up <= high_room && goal.y != any_height; ++up)
    has_water_above |= is_swum_in(def_at(mouth.above(up)));
  return is_at_ceiling || has_water_above || std::ranges::any_of(about, [&](Pos side) {
    return is_under_water(place + Vec(side));
  });
}

// Down to a wreck or a rung, and not into the dry room behind their door.
static bool dives_to(Player player, Vec goal) {
  const bool is_wet = is_swum_in(def_at(node_at(player.pos()))) || is_at_bank(player.pos());
  const bool goes_into_water = goal.y < any_height && (def_at(cell_of_feet(goal)).climbable || is_under_water(goal));
  return player.holds(Key::sneak) && is_wet && goes_into_water;
}

bool is_ceiling(Pos pos) { return def_at(pos).walkable && def_at(pos).draw != Draw::allfaces; }
bool has_roof(Vec feet) {
  constexpr int highest = 30;
  const Pos head = node_at(feet + Vec{0, 1.6, 0});
  for (int up = 1; up <= highest; ++up)
    if (is_ceiling(head.above(up))) return true;
  return false;
}

bool sees_daylight(Pos head) {
  constexpr double noon = 0.5;
  return natural_light_at(head, noon).value_or(0) > 0;
}

bool is_portal(Pos pos) { return is_portal(def_at(pos)); }

std::optional<Pos> thing_before_door(Pos door) {
  constexpr double room_below_lintel = 0.2;
  const ItemDef& def = def_at(door);
  const bool is_high = !def_at(door.above()).buildable_to && def_at(door.above(2)).walkable;
  if (!is_door(def) || def.groups["trapdoor"] || !is_high) return {};
  const auto is_thick = [](const Box& box) { return box.y1 + 0.5 > room_below_lintel; };
  for (const Pos side : sides) {
    const Pos pos = door + side;
    const bool is_low = def_at(pos).walkable && !def_at(pos.above()).walkable,
               is_in_wall = def_at(door - side).walkable;
    if (is_low && !is_in_wall && std::ranges::any_of(node_boxes(pos), is_thick)) return pos;
  }
  return {};
}

namespace {

template <class F> bool is_stopped(Player player, Vec feet, F stops) {
  return LandReader().is_stopped(moved(player.collision_box(), feet), stops);
}

// Of some doors the upper half belongs to the lower one.
std::optional<Pos> door_at(Pos pos) {
  if (!def_at(pos).pointable) pos = pos.below();
  return is_door(def_at(pos)) ? std::optional(pos) : std::nullopt;
}
std::optional<Pos> door_for_hand_at(Pos pos) {  // iron ones need a switch
  const auto door = door_at(pos);
  return door && is_clicked(*door) ? door : std::nullopt;
}
bool shuts_doorway(Pos pos) {
  return std::ranges::any_of(sides, [&](Pos side) { return thing_before_door(pos + side) == pos; });
}
// Gravel or sand may have come down into a tunnel, and snow into a doorway, over a fence one may have jumped, and a
// chest or furnace stands wherever one had room for it.
std::optional<Pos> rubble_at(Pos pos) {
  const ItemDef& def = def_at(pos);
  const bool is_furniture = is_clicked(pos) && !door_at(pos), is_layer = def.walkable && def.groups["attached_node"];
  return def.groups["falling_node"] || def.groups["fence"] || is_furniture || is_layer || shuts_doorway(pos)
             ? std::optional(pos)
             : std::nullopt;
}
std::optional<Pos> door_or_rubble_at(Pos pos) {
  const auto door = door_at(pos);
  return door ? door : rubble_at(pos);
}
std::optional<Pos> leaves_at(Pos pos) { return def_at(pos).draw == Draw::allfaces ? std::optional(pos) : std::nullopt; }
std::optional<Pos> wall_at(Pos pos) { return def_at(pos).walkable ? std::optional(pos) : std::nullopt; }
using Barrier = std::optional<Pos> (*)(Pos);

}  // namespace

bool leaves_gap(Pos door) {
  constexpr double thin = 0.5;
  if (!is_door(def_at(door))) return false;
  const std::vector<Box> boxes = node_boxes(door);
  if (boxes.empty()) return false;
  const double wide_x = boxes.front().x1 - boxes.front().x0, wide_z = boxes.front().z1 - boxes.front().z0;
  const bool shuts_x = wide_x < thin, shuts_z = wide_z < thin;
  const auto walls = [&](Pos side) { return int{def_at(door + side).walkable} + int{def_at(door - side).walkable}; };
  const int along_x = walls({1, 0, 0}), along_z = walls({0, 0, 1});
  return (shuts_x && !shuts_z && along_x == 2 && along_z == 0) || (shuts_z && !shuts_x && along_z == 2 && along_x == 0);
}

namespace {

// A plate that opens a door is there to be stepped on, though it may lie some steps before it.
bool is_trap(Pos pos) {
  constexpr int far = 4;
  if (!def_at(pos).fields[goes_off_within]) return false;
  for (int x = -far; x <= far; ++x)
    for (int z = -far; z <= far; ++z)
      for (int y = -1; y <= 1; ++y)
        if (is_door(def_at(pos + Pos{x, y, z}))) return false;
  return true;
}
// Of those traps that `counts`, whether one steps onto it there.
template <class F> bool is_on_trap(Vec feet, F counts) {
  const Pos cell = cell_of_feet(feet);
  for (const int x : {-1, 0, 1})
    for (const int z : {-1, 0, 1}) {
      const Pos pos = cell + Pos{x, 0, z};
      const auto within = def_at(pos).fields[goes_off_within];
      const bool is_near = within && std::max(std::abs(pos.x - feet.x), std::abs(pos.z - feet.z)) < *within;
      if (is_near && is_trap(pos) && counts(pos)) return true;
    }
  return false;
}

}  // namespace

bool is_beside_trap(Vec feet) {
  const Pos cell = cell_of_feet(feet);
  for (const int x : {-1, 0, 1})
    for (const int z : {-1, 0, 1})
      if (const Pos pos = cell + Pos{x, 0, z}; is_trap(pos) || is_portal(pos) || is_portal(pos.below())) return true;
  return false;
}

bool has_room(const Box& body) {
  return !LandReader().is_stopped(body, [](Pos) { return true; });
}
bool has_room(Player player, Vec feet) {
  return !is_stopped(player, feet, [](Pos) { return true; });
}

std::optional<Pos> node_before(Player player, Vec feet) {
  std::optional<Pos> lowest;
  is_stopped(player, feet, [&](Pos pos) {
    if (!lowest || pos.y < lowest->y) lowest = pos;
    return false;
  });
  return lowest;
}

static bool is_leap(LandReader& land, Vec from, Vec to) {
  const Vec off = to - from, beside{to.x, from.y, from.z}, other{from.x, from.y, to.z};
  const bool is_level = std::abs(off.y) < touch;
  if (std::abs(off.x) > touch && std::abs(off.z) > touch)
    return std::hypot(off.x, off.z) < 1.5 &&
           !(is_level && land.ground_under(beside, touch) && land.ground_under(other, touch));
  return is_level && std::abs(length(off) - 2) < touch && !land.ground_under((from + to) / 2, highest_step);
}
bool is_leap(Vec from, Vec to) {
  LandReader land;
  return is_leap(land, from, to);
}

namespace {

// Players, creatures and boats around somebody, who would run into them.
std::vector<Box> boxes_of_others(Player player, bool also_players = true) {
  constexpr double near = 40, margin = 0.1;
  std::vector<Box> boxes;
  for (const Object other : objects_near(player.pos(), near)) {
    const Properties& looks = other.properties();
    if (other == player || other.parent() || !looks.physical || !looks.collides_with_objects) continue;
    if (other.is_player() && !also_players) continue;
    const Box box = other.collision_box();
    boxes.push_back(
        moved({box.x0 - margin, box.y0, box.z0 - margin, box.x1 + margin, box.y1, box.z1 + margin}, other.pos()));
  }
  return boxes;
}

bool rides(Player player) { return player.parent() && is_creature(player.parent()); }
std::optional<Box> box_of_mount(Player player) {
  return rides(player) ? std::optional(player.parent().collision_box()) : std::nullopt;
}
std::optional<Name> liquid_of_mount(Player player) {
  const Name* liquid = rides(player) ? player.parent()[floats_on] : nullptr;
  return liquid ? std::optional(*liquid) : std::nullopt;
}

std::optional<Pos> harmful_node_at(LandReader& land, const Box& body, Vec feet);
std::optional<Pos> harmful_node_at(Player player, Vec feet) {
  LandReader land;
  return harmful_node_at(land, player.collision_box(), feet);
}

// Also by its frame, which may stand a step above the floor.
bool leads_into_portal(Vec goal) {
  constexpr int highest = 2;  // from soul sand, which is a little lower than a block
  Pos pos = node_at(goal);
  for (int up = 0; up < highest && def_at(pos).walkable; ++up) pos = pos.above();
  return is_portal(pos);
}

}  // namespace

bool is_dry_room_in_sea(Player player, Vec feet) {
  constexpr int high = 5;
  const Pos cell = cell_of_feet(feet);
  if (!has_air_at(player, feet) || is_swum_in(def_at(cell))) return false;
  for (int up = 1; up <= high; ++up)
    if (is_swum_in(def_at(cell.above(up)))) return true;
  return false;
}

namespace {

// For who stays out, caves are shut, or lead through to the daylight. Others don't leave them.
enum class Caves : std::uint8_t { open, passed, shut, not_left };

class Search {
 public:
  // As if there were no such barriers.
  Search(Player player, Vec goal, Barrier removed = nullptr, Caves caves = Caves::open, const std::set<Pos>& shut = {})
      : player_(player),
        shut_(shut),
        goal_(goal),
        start_(rides(player) ? player.parent().pos() : player.pos()),
        removed_(removed),
        caves_(caves),
        stays_below_(stays_below(player, goal)),
        is_diving_(dives_to(player, goal)),
        stays_dry_(is_dry_room_in_sea(player, player.pos()) && is_dry_room_in_sea(player, at_height(goal))),
        goes_into_portal_(leads_into_portal(at_height(goal))) {}

  // Among so many places, and on as long as it comes nearer; wide open land has more.
  Way find(const std::function<bool(Vec feet)>& will_do, std::size_t most) {
    constexpr std::size_t lately = 1000;
    const Vec begin = start();
    Pos nearest = cell_of_feet(begin);
    std::size_t known_at_nearest = 0;
    double least = will_rest(begin) ? badness(begin, 0) : std::numeric_limits<double>::max();
    while (known_.size() < std::max(most, known_at_nearest + lately)) {
      const auto cell = take_next();
      if (!cell) break;
      const Known at = known_at(*cell);
      if (!at.wading && !is_in_passage(at.feet) && will_do(at.feet)) return {way_to(*cell), true};
      if (const double bad = badness(at.feet, at.cost);
          bad < least && !at.wading && will_rest(at.feet) && !hangs_over_abyss(at.feet)) {
        least = bad;
        nearest = *cell;
        known_at_nearest = known_.size();
      }
      go_on(*cell, at);
    }
    return {way_to(nearest), false};
  }

  // To where the known land ends, too, when the way may be shorter there than all others.
  Way find_over_land(const std::function<bool(Vec feet)>& will_do, std::size_t most, bool looks_on_all_sides = false) {
    const int most_explored = looks_on_all_sides ? 48 : 12;  // chunks
    int explored = 0;
    constexpr double rough = 1.3;  // so much longer than the straight way is one through land that nobody knows yet
    go_far().hurry();
    start();
    std::optional<Pos> end;
    double least = std::numeric_limits<double>::infinity();
    while (known_.size() < most && least_left() < least) {
      const auto cell = take_next();
      if (!cell) break;
      const Known at = known_at(*cell);
      if (!at.wading && !is_in_passage(at.feet) && will_do(at.feet)) return {way_to(*cell), true};
      for (const Pos side : sides)
        if (explored < most_explored && is_unknown(def_at(*cell + side))) {
          explored += force_node(*cell + side).name != "ignore";
          land_.forget();
        }
      const double whole = at.cost + rough * estimate(at.feet);
      if (whole < least && !at.wading && will_rest(at.feet) && is_at_end_of_known(*cell) &&
          !hangs_over_abyss(at.feet)) {
        least = whole;
        end = *cell;
      }
      go_on(*cell, at);
    }
    if (!end) return {};
    return {.places = way_to(*end), .beyond = rough * estimate(known_at(*end).feet) / haste_};
  }

  // Whether it has looked for this before, or knows all places to which one comes, also on the way to that goal.
  bool has_looked_for(Player player, Vec goal, Caves caves, const std::set<Pos>& shut) const {
    constexpr double about = 8;
    const auto height = [&](Vec place) { return place.y == any_height ? start_.y : place.y; };
    const bool is_same_goal =
        (goal.y == any_height) == (goal_.y == any_height) &&
        std::hypot(goal.x - goal_.x, height(goal) - height(goal_), goal.z - goal_.z) < about;
    const bool has_seen_enough = has_seen_all() && (goes_far_ || goal.y == any_height);
    return (has_seen_enough || is_same_goal) && caves == caves_ && shut == shut_ && player == player_ &&
           stays_below(player, goal) == stays_below_ && leads_into_portal(at_height(goal)) == goes_into_portal_;
  }
  // Among the places that are known already, but for those in pits.
  Way find_again(Vec goal, const std::function<bool(Vec feet)>& will_do, const std::set<Pos>& pits) {
    goal_ = goal;
    own_end_.reset();
    std::vector<std::pair<double, Pos>> all;
    all.reserve(known_.size());
    known_.each([&](const Known& at) {
      if (!at.wading && !is_in_passage(at.feet) && !pits.contains(at.cell))
        all.emplace_back(at.cost + estimate(at.feet), at.cell);
    });
    std::ranges::stable_sort(all, {}, [](const auto& place) { return place.first; });
    Pos nearest = begin_;
    double least =
        will_rest(known_at(begin_).feet) ? badness(known_at(begin_).feet, 0) : std::numeric_limits<double>::max();
    for (const auto& [length, cell] : all) {
      const Known& at = known_at(cell);
      if (will_do(at.feet)) return {way_to(cell), true};
      const double bad = badness(at.feet, at.cost);
      if (bad >= least || !will_rest(at.feet) || hangs_over_abyss(at.feet)) continue;
      least = bad;
      nearest = cell;
    }
    return {way_to(nearest), false};
  }

  // Whether the player comes back from there to where they are, among so many places.
  bool comes_back(Vec feet, std::size_t most) {
    return leads_on(
        feet, most, [&] { return known_.contains(own_cell()); }, [](Vec) {});
  }
  bool comes_into_daylight(Vec feet, std::size_t most) {
    bool is_out = false;
    return leads_on(
        feet, most, [&] { return is_out; }, [&](Vec next) { is_out = sees_daylight(next); });
  }

  bool comes_to(Vec feet, std::size_t most, const std::function<bool(Vec feet)>& will_do) {
    bool is_there = false;
    return leads_on(
        feet, most, [&] { return is_there; }, [&](Vec next) { is_there = will_do(next); });
  }

  // As who follows stairs: rather up or down than near, through all the land that there is.
  Search& follow_height() {
    constexpr double height_first = 3;
    steepness_ = height_first;
    goes_far_ = true;
    return *this;
  }
  Search& go_far() {
    goes_far_ = true;
    return *this;
  }
  // One that is a little longer will do, also round a door.
  Search& hurry() {
    haste_ = 1.2;
    clearing_ = 40;
    return *this;
  }
  void take_time() { haste_ = 1, steepness_ = 0; }
  // As if there were steps wherever so many are missing.
  Search& mend_steps(int missing) {
    missing_ = mended_ = missing;
    return *this;
  }
  // Who looks back from under a waterfall comes to its top, as if one sank there; not so who doesn't sink.
  Search& sink(bool does) {
    sinks_ = does;
    return *this;
  }
  // Down no ledge: only where one comes up again.
  Search& stay_on_steps(bool does) {
    stays_on_steps_ = does;
    return *this;
  }
  // No way leads through more than so many places where something was removed.
  Search& clear_few(int most) {
    most_cleared_ = most;
    return *this;
  }
  // As if the rider had left their animal there.
  Search& get_off() {
    mount_.reset();
    floats_on_.reset();
    return *this;
  }
  // From the end of the way: nobody goes far for that, nor digs up or down when they can dig ahead.
  Search& dig_on() {
    digs_on_ = true;
    return *this;
  }
  // As if friends stepped aside.
  Search& pass_friends() {
    others_ = boxes_of_others(player_, false);
    return *this;
  }
  // As if one walked through lava and fire, where there is no way round them.
  Search& pass_harm() {
    passes_harm_ = true;
    return *this;
  }
  // What is too high a step on the way to a place that was found, and isn't gone round.
  std::optional<HighStep> first_high_step(Vec place) {
    const std::vector<Vec> steps = steps_to(cell_of_feet(place));
    for (std::size_t i = 1; i < steps.size(); ++i) {
      const Pos cell = cell_of_feet(steps[i]);
      const Known &to = known_at(cell), &from = known_at(to.before);
      // One floats up any water, but not onto steps down which it runs.
      const bool is_firm = !to.is_held || def_at(cell).climbable || (!from.is_held && is_wet_step(to.feet));
      const bool is_over_hole = !to.is_held && !ground_under(to.feet, 0.5);
      const double highest = highest_step + touch + (from.is_held && !to.is_held ? out_of_water : 0);
      const bool is_too_high = is_firm && to.feet.y > from.feet.y + highest;
      if (!(is_over_hole || is_too_high) || is_gone_round(steps, i)) continue;
      Pos node = def_at(cell).climbable ? cell : node_at(to.feet - Vec{0, 0.1, 0});
      if (!is_over_hole && !def_at(node).walkable && !def_at(node).climbable) node = node.below();  // a fence is higher
      return HighStep{.before = from.feet, .node = node, .way = {way_to(to.before), true}};
    }
    return {};
  }
  void start_from(Vec feet) {
    reach({.feet = feet, .before = cell_of_feet(feet), .is_held = ground_under(feet, 1).value_or(Ground()).is_held});
  }
  // Looks for the way on which one would come from there, with its steps turned round.
  void start_back_from(Vec feet) {
    constexpr int ledge = 2;  // down which one steps, and not up
    missing_ = ledge;
    is_backwards_ = true;
    start_from(feet);
  }
  // From where the player stands, or the floor under the snow there when that is to be removed.
  Vec start() {
    auto [begin, is_held] = begin_of_way();
    const Pos layer = node_at(begin + Vec{0, 0.1, 0});
    const double floor = layer.y - 0.5;
    if (removed_ == rubble_at && !is_held && floor < begin.y - touch && removed_(layer)) begin.y = floor;
    begin_ = cell_of_feet(begin);
    reach({.feet = begin, .before = begin_, .is_held = is_held});
    return begin;
  }
  // As one of two that come towards each other, this one from there.
  void meet_from(Vec own_end) {
    own_end_ = own_end;
    goes_far_ = true;
  }
  // Also the one that begins at the bottom, where the other begins at the top of the water.
  void dive_like(const Search& other) { stays_below_ = other.stays_below_; }
  // One place further; false when there is none left.
  bool go_on() {
    const auto cell = take_next();
    if (!cell) return false;
    go_on(*cell, Known(known_at(*cell)));
    last_ = *cell;
    return true;
  }
  bool has_seen_all() const { return open_.empty(); }
  bool digs() const { return removed_ == wall_at; }
  // With that of the other search: how long a way is at least that leads where neither has been.
  double least_left() const { return open_.empty() ? std::numeric_limits<double>::infinity() : open_.top().estimate; }
  Pos last() const { return last_; }
  std::size_t size() const { return known_.size(); }
  std::optional<double> cost_to(Pos cell) const {
    const Known* known = known_.find(cell);
    return known ? std::optional(known->cost) : std::nullopt;
  }
  std::vector<Vec> steps_to(Pos cell) {
    std::vector<Vec> all;
    for (const Known* at = &known_at(cell);; at = &known_at(at->before)) {
      all.push_back(at->feet);
      if (at->before == at->cell) break;
    }
    std::ranges::reverse(all);
    return all;
  }

  // Before the first closed door on a way that was found.
  void end_before_barrier(Way& way) {
    const auto barred = first_barrier(way.places.back());
    if (!barred) return;
    const double length = length_of(way, start_);
    way.places = way_to(cell_of_feet(barred->plate().value_or(barred->last_rest())));
    way.door = barred->node;
    way.beyond = length - length_of(way, start_);
  }

  // Looks for a way only beside these places.
  void keep_near(const std::vector<Vec>& places) {
    for (const Vec& place : places)
      for (const int x : {-1, 0, 1})
        for (const int y : {-1, 0, 1})
          for (const int z : {-1, 0, 1}) near_.insert(room_of(cell_of_feet(place)) + Pos{x, y, z});
  }

  // Only through these rooms and in daylight; when there are none, everywhere.
  Search& keep_in(const std::unordered_set<Pos>& rooms) {
    rooms_ = rooms;
    return *this;
  }

  // All places to which one comes from there, when they are few and the player isn't at one of them.
  std::set<Pos> pit_around(Vec feet) {
    constexpr std::size_t few = 400;
    if (comes_back(feet, few) || known_.size() > few) return {};
    std::set<Pos> pit;
    known_.each([&](const Known& known) { pit.insert(known.cell); });
    return pit;
  }

  std::optional<Fall> least_fall_off_tree() {
    constexpr std::size_t most = 4000;
    std::optional<Fall> least;
    start();
    while (const auto cell = take_next()) {
      const Known at = known_at(*cell);
      const ItemDef& below = def_at(node_at(at.feet - Vec{0, touch, 0}));
      const bool is_on_tree = below.draw == Draw::allfaces || below.groups["tree"];
      if (at.is_held || !is_on_tree || known_.size() > most) return {};
      const auto deep = is_on_crown(at.feet) ? fall_through_leaves(at.feet) : std::nullopt;
      if (deep && (!least || *deep < least->deep)) least = Fall{at.feet, *deep};
      go_on(*cell, at);
    }
    return least;
  }

  struct Barred {
    Pos node;
    std::vector<Vec> steps;  // up to it
    // On which one stands there: some doors lie at the far side of their node.
    std::optional<Vec> plate() const {
      const auto is_plate = [](Vec feet) {
        return engine::def_at(engine::cell_of_feet(feet)).groups["pressure_plate"] > 0;
      };
      const auto last = steps.rbegin(), end = last + std::min<std::ptrdiff_t>(2, std::ssize(steps));
      const auto found = std::find_if(last, end, is_plate);
      return found == end ? std::nullopt : std::optional(*found);
    }
    Vec last_rest() const {
      return steps.size() > 1 && is_in_doorway(steps.back()) ? steps[steps.size() - 2] : steps.back();
    }
  };
  int count_barred(Vec place) {
    const std::vector<Vec> steps = steps_to(cell_of_feet(place));
    int count = 0;
    for (std::size_t i = 1; i < steps.size(); ++i) count += is_barred(steps[i - 1], steps[i]);
    return count;
  }
  // On the way to a place that was found.
  std::optional<Barred> first_barrier(Vec place) {
    const std::vector<Vec> steps = steps_to(cell_of_feet(place));
    std::optional<Pos> barrier;
    const auto is_kept_from = [&](Vec feet) {
      return is_stopped(feet, [&](Pos pos) {
        barrier = removed_(pos);
        return barrier.has_value();
      });
    };
    const auto is_kept_below = [&](Vec from, double height) {  // as by a hatch over the last rung
      for (double y = from.y + 1; y < height + 1 - touch; y += 1)
        if (is_kept_from({from.x, std::min(y, height), from.z})) return true;
      return false;
    };
    for (std::size_t i = 1; i < steps.size(); ++i)
      if (is_kept_below(steps[i - 1], steps[i].y) || is_kept_from(threshold(steps[i - 1], steps[i])) ||
          is_kept_from(steps[i]))
        return Barred{*barrier, {steps.begin(), steps.begin() + static_cast<std::ptrdiff_t>(i)}};
    return {};
  }

  // Whether one comes past that step without it, and not far round.
  bool is_gone_round(const std::vector<Vec>& steps, std::size_t step) {
    constexpr std::size_t places = 12'000, little = 60;
    const Vec before = steps[step - 1];
    while (step + 1 < steps.size() && !ground_under(steps[step], 0.5)) ++step;
    const Vec end = steps[step];
    Search round(player_, end);
    const bool leads_there = round.follow_height().comes_to(before, places, [&](Vec feet) {
      return distance(feet, end) < touch;
    });
    return leads_there && round.steps_to(cell_of_feet(end)).size() < steps.size() + little;
  }

 private:
  // As the functions outside, but quicker.
  const ItemDef& def_at(Pos pos) const { return land_.def_at(pos); }
  Pos cell_of_feet(Vec feet) const { return land_.cell_of_feet(feet); }
  bool is_under_water(Vec feet) const { return land_.is_under_water(feet); }
  template <class F> bool is_stopped(Vec feet, F stops) const { return land_.is_stopped(moved(body_, feet), stops); }
  bool fits(Vec feet) const {  // between all nodes, also those that are removed
    const Box body = moved(body_, feet);
    const LandReader::InWay in_way = land_.look_for_room(body);
    if (in_way != LandReader::InWay::unsure) return in_way == LandReader::InWay::nothing;
    return !land_.is_stopped(body, [](Pos) { return true; });
  }

  static constexpr double mending = 12;      // a block, where a step is too high
  static constexpr int few_missing = 6;      // in a shaft all heights would take long
  static constexpr double out_of_water = 1;  // so much higher one climbs from there

  // Not at the end of the world, behind which nothing follows.
  bool is_at_end_of_known(Pos cell) const {
    return std::ranges::any_of(sides, [&](Pos side) {
      return is_unknown(def_at(cell + side)) && in_limits(cell + side);
    });
  }

  struct alignas(64) Known {  // one line of the fast memory
    Vec feet;
    Pos before;
    bool is_held : 1 = false;
    int in_dark : 16 = 0;      // steps since the last daylight
    int wading : 6 = 0;        // steps below a waterfall, without air
    int sunken : 8 = 0;        // nodes down it, or up, since the last air
    bool is_left : 1 = false;  // it was gone on from there
    double cost = 0;
    int cleared = 0;  // places on the way there from which something was removed
    Pos cell{};
  };
  static_assert(sizeof(Known) == 64);
  struct Open {
    double estimate;
    Pos cell;
    bool operator<(const Open& other) const { return estimate > other.estimate; }
  };

  // Each place once: who hurries, or follows the height, may find a shorter way to it later, and doesn't look again.
  std::optional<Pos> take_next() {
    if (interrupted) refuse("you stop");
    while (!open_.empty()) {
      const Pos cell = open_.top().cell;
      open_.pop();
      Known& at = known_at(cell);
      if (at.is_left) continue;
      at.is_left = true;
      return cell;
    }
    return {};
  }

  struct Begin {
    Vec feet;
    bool is_held;
  };
  // Who leans out over an edge stands on the node beside, and goes back onto it first.
  template <class Ends, class Look> bool leads_on(Vec feet, std::size_t most, Ends ends, Look look) {
    start_from(feet);
    while (known_.size() <= most && !ends()) {
      const auto cell = take_next();
      if (!cell) break;
      const Known at = known_at(*cell);
      look(at.feet);
      go_on(*cell, at);
    }
    return ends();
  }

  Begin begin_of_way() {
    const Vec middle{std::round(start_.x), start_.y, std::round(start_.z)};
    const auto ground = ground_under(start_, deepest_step);
    if (def_at(node_at(start_)).climbable) {
      constexpr double aside = 0.1;  // there a hatch would hold them up
      leans_out_ = std::hypot(start_.x - middle.x, start_.z - middle.z) > aside;
      const Vec rung{middle.x, cell_of_feet(start_).y - 0.5, middle.z};  // between two, the floor below is in the way
      return {has_room(rung) ? rung : middle, true};
    }
    const bool is_held = ground && ground->is_held;  // also who is falling into a lake
    double height = !ground ? start_.y : is_held ? ground->height : std::max(ground->height, start_.y - 0.5);
    // Who swims may be a little lower, and would then find no room above the ground on which the water falls.
    const double in_cell = cell_of_feet({middle.x, height, middle.z}).y - 0.5;
    if (is_held && height < in_cell && has_room({middle.x, in_cell, middle.z})) height = in_cell;
    const Begin usual{{middle.x, height, middle.z}, is_held};
    const bool is_on_ground = rides(player_) || course_of(player_).on_ground;
    const bool is_beside_stem = !mount_ && !fits(usual.feet) && fits(start_);
    if (!is_on_ground || (ground && ground->height > start_.y - 0.5 && !is_beside_stem)) return usual;
    const Box body = moved(box_of_mount(player_).value_or(player_.collision_box()), start_);
    for (const double x : {middle.x, std::round(body.x0), std::round(body.x1)})
      for (const double z : {middle.z, std::round(body.z0), std::round(body.z1)}) {
        const double deep = is_beside_stem ? deepest_step : touch;
        const auto edge = ground_under({x, start_.y + highest_step, z}, highest_step + deep);  // or on a stair
        const auto room = [&](Vec feet) { return is_beside_stem ? fits(feet) : has_room(feet); };
        if (!edge || (edge->is_held && !is_beside_stem) || !room({x, edge->height, z})) continue;
        if (!harm_at(player_, {x, edge->height, z}).empty()) continue;  // magma, say
        if (ground && is_taken({x, edge->height, z})) continue;         // beside a friend on a bed, say, one steps down
        leans_out_ = true;
        return {{x, edge->height, z}, edge->is_held};
      }
    return usual;
  }

  bool has_room(Vec feet) const {
    const Box body = moved(body_, feet);
    const LandReader::InWay in_way = land_.look_for_room(body);
    if (in_way == LandReader::InWay::nothing) return true;
    if (in_way == LandReader::InWay::rock && (!removed_ || removed_ == door_at) && around_body_.empty()) return false;
    return !land_.is_stopped(body, [&](Pos pos) { return !is_removed(pos) && !std::ranges::count(around_body_, pos); });
  }
  bool is_removed(Pos pos) const {
    if (removed_ == door_at && !land_.kind_at(pos).may_be_door) return false;
    return removed_ && removed_(pos);
  }
  bool comes_up(Vec feet) const { return !stays_below_ && is_under_water(feet) && has_room(feet + Vec{0, 1, 0}); }
  // As in a sunken ship: who has come up there dives again to find the way out.
  bool is_below_ceiling(Vec feet) const {
    while (comes_up(feet)) feet.y += 1;
    return is_under_water(feet);
  }
  // Up a waterfall, or through lava, in which everything takes longer.
  bool has_breath_for(Vec top, double high) const {
    constexpr double seconds = 18, speed = 2;
    return high * thickness(def_at(cell_of_feet(top))) <= seconds * speed;
  }
  // Of who comes up from under water, that at the top.
  Pos own_cell() const {
    Vec feet = start_;
    while (comes_up(feet)) feet.y += 1;
    return cell_of_feet(feet);
  }
  // On lava a strider has its feet at the top, and goes there as on ground.
  Vec afloat(Vec feet) const {
    const Pos cell = node_at(feet + Vec{0, 0.1, 0});
    const bool floats = floats_on_ && def_at(cell).groups[*floats_on_];
    return floats ? Vec{feet.x, cell.y + 0.5, feet.z} : feet;
  }
  std::optional<Ground> ground_under(Vec feet, double deep) const {
    const auto ground = land_.ground_under(feet, deep);
    if (!ground || !ground->is_held) return ground;
    const double top = afloat({feet.x, ground->height, feet.z}).y;
    return top > ground->height ? Ground{top, false} : ground;
  }
  // Who has built into their own feet steps out.
  std::vector<Pos> nodes_around_body() const {
    std::vector<Pos> nodes;
    is_stopped(start_, [&](Pos pos) {
      nodes.push_back(pos);
      return false;
    });
    return nodes;
  }
  // Between two nodes there may stand a rail.
  static Vec threshold(Vec from, Vec to) { return {(from.x + to.x) / 2, std::max(from.y, to.y), (from.z + to.z) / 2}; }
  // Such as that of a hopper in the floor, over which one steps or jumps.
  static Vec over_rim(Vec between) { return {between.x, std::ceil(between.y - 0.5 - touch) + 0.5, between.z}; }
  // A trapdoor over a ladder is climbed through once it is open.
  bool is_climbed(Pos pos) const {
    const ItemDef& def = def_at(pos);
    return def.climbable || (removed_ == door_at && def.groups["trapdoor"] && def_at(pos.below()).climbable);
  }

  Vec at_height(Vec goal) const { return {goal.x, goal.y == any_height ? start_.y : goal.y, goal.z}; }
  // Nobody makes a long way round for a little, nor climbs a tree for it.
  double badness(Vec feet, double cost) const {
    constexpr double high_up = 12;
    const Vec left = goal_ - feet;
    const double each_step = digs_on_ ? 0.25 : 0.05, each_height = digs_on_ ? 3 : 1;
    return std::hypot(left.x, goal_.y == any_height ? 0 : each_height * left.y, left.z) + each_step * cost +
           (is_on_crown(feet) ? high_up : 0);
  }
  // Its leaves may wither, and then nothing leads down.
  bool is_on_crown(Vec feet) const {
    const auto is_leaves = [&](Pos pos) { return land_.kind_at(pos).is_leaves; };
    Pos pos = node_at(feet - Vec{0, touch, 0});
    if (!is_leaves(pos)) return false;
    for (const int lowest = pos.y - static_cast<int>(deepest_step); pos.y > lowest; pos = pos.below())
      if (const ItemDef& def = def_at(pos); def.walkable && !is_leaves(pos) && !def.groups["tree"]) return false;
    return true;
  }

  // The deepest of those from one layer to the next, and to the ground.
  std::optional<double> fall_through_leaves(Vec feet) const {
    constexpr double farthest = 60;
    double deepest = 0;
    while (def_at(node_at(feet - Vec{0, touch, 0})).draw == Draw::allfaces) {
      const auto ground = ground_under(feet - Vec{0, 1, 0}, farthest);
      if (!ground || !harm_at(player_, {feet.x, ground->height, feet.z}).empty()) return {};
      if (!ground->is_held) deepest = std::max(deepest, feet.y - ground->height);
      feet.y = ground->height;
    }
    if (def_at(node_at(feet - Vec{0, touch, 0})).groups["tree"]) return {};  // its trunk
    return deepest;
  }

  bool is_harmful(Vec feet) {
    const Pos cell = cell_of_feet(feet);
    if (land_.is_calm(cell)) return false;
    Harm& near = *harmful_.add({room_of(cell)}).first;
    const std::uint64_t place = std::uint64_t{1} << ((cell.x & 3) | (cell.y & 3) << 2 | (cell.z & 3) << 4);
    if (!(near.seen & place) && harmful_node_at(land_, body_, afloat(feet))) near.harmful |= place;
    near.seen |= place;
    return near.harmful & place;
  }

  bool sees_daylight(Vec feet) const { return engine::sees_daylight(cell_of_feet(feet).above()); }

  // Where the leaf would touch them.
  static bool is_in_doorway(Vec feet) {
    const ItemDef& def = engine::def_at(engine::cell_of_feet(feet));
    return is_door(def) && !def.groups["trapdoor"];
  }

  bool will_rest(Vec feet) const {
    const Pos cell = cell_of_feet(feet);
    const bool lacks_air =
        is_under_water(feet) || (land_.kind_at(cell).climbable && land_.kind_at(cell.above()).is_swum_in);
    if ((!stays_below_ && lacks_air) || is_in_doorway(feet) || is_in_passage(feet)) return false;
    return caves_ == Caves::open || (caves_ == Caves::not_left) != sees_daylight(feet);
  }

  // In vines, which lead nowhere there. Down their own ladder they may want to lay its next piece.
  bool hangs_over_abyss(Vec feet) const {
    Pos end = cell_of_feet(feet);
    if (!def_at(end).climbable || !def_at(end).buildable_to) return false;
    while (def_at(end.below()).climbable) end = end.below();
    if (def_at(end.below()).walkable) return false;
    const Vec below = Vec(end) - Vec{0, 1, 0};
    const auto ground = ground_under(below, deepest_step);
    return !ground || !harm_at(player_, {below.x, ground->height, below.z}).empty();
  }

  // Into portals go only those who want to: they come out far away. Through some one gets in time.
  bool is_avoided(Vec feet) const {
    const NodeKind there = land_.kind_at(cell_of_feet(feet));
    return there.is_portal && !goes_into_portal_ && !(there.lets_pass && has_time_to_pass_);
  }
  bool is_in_passage(Vec feet) const {
    return !goes_into_portal_ && has_time_to_pass_ && land_.kind_at(cell_of_feet(feet)).lets_pass;
  }

  // A mount is wider than its rider, and gets stuck at trunks that they would pass.
  bool is_tight(Vec feet) const {
    if (!mount_) return false;
    Box body = moved(*mount_, feet);
    body.y0 = feet.y + 2 * touch;
    return land_.is_stopped(body, [](Pos) { return true; });
  }

  // As long as it is, it stands before or behind a step at the height of its top, where a branch may be in its way.
  bool bumps_at_step(Vec low, Vec high) const {
    if (low.y > high.y) std::swap(low, high);
    if (!mount_ || high.y < low.y + 0.5) return false;
    const double behind = mount_->x1 - 0.5;
    return is_tight({low.x - (high.x - low.x) * behind, high.y, low.z - (high.z - low.z) * behind});
  }

  // They may step aside, so one goes there when no other way is as short.
  bool is_taken(Vec feet) const {
    const Box body = moved(body_, feet);
    return std::ranges::any_of(others_, [&](const Box& other) { return overlap(body, other); });
  }

  // How much too near to what hisses, which may blow up before one is past it.
  double nearness_to_fuses(Vec feet) const {
    constexpr double wide_berth = 4;
    double most = 0;
    for (const Vec fuse : fuses_) most = std::max(most, wide_berth - distance(fuse, feet));
    return most;
  }

  void load_around(Pos cell) {
    constexpr int aside = 3, below = 5;
    const Pos low = block_of(cell - Pos{aside, below, aside}),
              high = block_of(cell + Pos{aside, aside + std::min(missing_, few_missing), aside});
    for (int x = low.x; x <= high.x; ++x)
      for (int y = low.y; y <= high.y; ++y)
        for (int z = low.z; z <= high.z; ++z)
          if (!find_block({x, y, z}) && loaded_.insert({x, y, z}).second) load_block({x, y, z});
  }

  // Also between, where a step is high.
  bool has_room_up_to(Vec feet, double height) const {
    for (double y = height; y > feet.y + touch; y -= 1)
      if (!has_room({feet.x, y, feet.z})) return false;
    return true;
  }

  // Firm ground over which water runs, as down one's own stairs, with air above it.
  bool is_wet_step(Vec feet) const {
    const Pos cell = cell_of_feet(feet);
    const bool is_firm = land_.top_in(cell.below(), feet.y).value_or(feet.y - 1) > feet.y - touch;
    return is_firm && is_swum_in(def_at(cell)) && (!is_under_water(feet) || has_room(feet + Vec{0, 1, 0}));
  }

  // From the top of the water under a low ceiling, behind which it runs on down, or through a piece of a tunnel that is
  // full of it.
  bool duck(const Known& at, Pos cell, Pos side) {
    constexpr double ducking = 4;
    constexpr int longest_dive = 8;
    const auto has_air = [&](Vec feet) { return has_room(feet) && !is_under_water(feet); };
    const auto leads_into_air = [&](Vec feet) {
      for (int i = 0; i < longest_dive && has_room(feet); ++i, feet = feet + Vec(side))
        if (has_air(feet)) return true;
      return false;
    };
    Known low = at;
    for (const int deep : {1, 2}) {  // out of a ceiling it falls from higher up
      low.feet.y = std::max(low.feet.y - 1, cell.below(deep).y - 0.5);
      const Vec beside = low.feet + Vec(side);
      if (!is_swum_in(def_at(cell.below(deep))) || !has_room(low.feet)) return false;
      const auto ground = has_room(beside) ? ground_under(beside, deepest_step) : std::nullopt;
      if (!ground || ground->height < at.feet.y - deepest_step) continue;
      const Vec there{beside.x, ground->height, beside.z};
      return (leads_into_air(there) || has_air(there + Vec(side.below())) || dives_out(at.feet, there)) &&
             step(low, cell, beside, *ground, ducking);
    }
    return false;
  }
  // From the end of a ladder below a door that holds air in the water, say.
  void swim_off(const Known& at, Pos cell, Pos side) {
    const Vec top{at.feet.x, cell.y + 0.5, at.feet.z}, out = top + Vec(side);
    if (has_room(top)) step(at, cell, out, {out.y, true});
  }

  // Of the pocket under the roof of a flooded tunnel in which they float, to other air, also round corners.
  bool dives_out(Vec pocket, Vec feet) const {
    constexpr double here = 2, beside = 3;
    constexpr std::size_t most = 2000;
    constexpr int farthest = 32;  // steps, for which their breath lasts
    if (distance(pocket, start_) > here) return false;
    std::vector<Vec> places{feet};
    std::unordered_set<Pos> known{cell_of_feet(feet)};
    for (int away = 0; away < farthest && !places.empty() && known.size() < most; ++away)
      for (const Vec from : std::exchange(places, {}))
        for (const Pos by : {sides[0], sides[1], sides[2], sides[3], Pos{0, 1, 0}, Pos{0, -1, 0}}) {
          const Vec place = from + Vec(by);
          if (!known.insert(cell_of_feet(place)).second || !has_room(place)) continue;
          if (is_under_water(place)) places.push_back(place);
          else if (std::hypot(place.x - pocket.x, place.z - pocket.z) > beside) return true;
        }
    return false;
  }

  // On level ground most of what lies around was reached before, by a way that is no longer.
  bool is_known_beside(const Known& at, Pos cell, Vec beside) const {
    const Known* known = known_.find(cell);
    if (!known || at.is_held || known->is_held || known->feet != beside) return false;
    return known->cost <= at.cost + 1 && has_room(threshold(at.feet, beside));
  }

  void go_on(Pos cell, const Known& at) {
    if (goes_far_) load_around(cell);
    const double deepest = is_backwards_ ? std::max(deepest_step, highest_step + mended_) : deepest_step;
    // A swimmer climbs ashore from the top of the water, and others over the edge of the floor from a ladder.
    const NodeKind here = land_.kind_at(cell), above = land_.kind_at(cell.above());
    const bool is_on_last_rung = here.climbable && !above.climbable;
    const bool is_at_surface = at.is_held && (here.is_swum_in ? !above.is_swum_in : is_on_last_rung);
    const int most_missing = most_missing_above(at.feet);
    const auto may_hold = [&](Pos node) {
      return land_.kind_at(node).walkable || land_.kind_at(node.above()).climbable;
    };
    int room_above = few_missing;  // so far up is known to be free
    bool leads_on[std::size(sides)]{};
    for (std::size_t i = 0; i < std::size(sides); ++i) {
      const Pos side = sides[i];
      const Vec beside = at.feet + Vec(side);
      leads_on[i] = is_known_beside(at, cell + side, beside);
      if (leads_on[i] && missing_ == 0) continue;  // a high step may lie above it
      if (!leads_on[i] && has_room(beside))
        if (const auto ground = ground_under(beside, deepest))
          leads_on[i] = step(at, cell, beside, *ground) && ground->height > at.feet.y - touch;
      if (at.is_held && !at.sunken && !mount_ && !has_room(beside)) leads_on[i] = duck(at, cell, side);
      if (is_on_last_rung && !mount_ && land_.kind_at(cell.above() + side).is_swum_in) swim_off(at, cell, side);
      if (!leads_on[i]) leap(at, cell, side);
      if (mended_ > 0) bridge(at, cell, side);
      const double lift = is_at_surface ? cell.y + 0.5 - at.feet.y : 0;
      bool is_up = false;
      double last = at.feet.y;                                  // one floor above the other, as at a ledge over a niche
      const int few = std::min(most_missing, few_missing - 1);  // mostly nothing rises there, which one look tells
      const int begin = few > 0 && !rises(beside, lift + highest_step + few) ? few + 1 : 0;
      for (int missing = begin; missing <= most_missing && !(is_up && removed_ == wall_at);
           ++missing) {  // rather one digs
        if (goes_far_ && i == 0 && missing > 0 && missing % few_missing == 0) load_around(cell.above(missing));
        if (missing > room_above && !has_room(at.feet + Vec{0, 1.0 * missing, 0})) break;
        room_above = std::max(room_above, missing);
        if (missing > few_missing && !may_hold(cell + side + Pos{0, missing, 0})) continue;
        const double highest = lift + highest_step + missing;
        auto higher = ground_under(beside + Vec{0, highest, 0}, highest);
        if (higher && higher->is_held && is_web(def_at(cell_of_feet({beside.x, higher->height, beside.z}))))
          higher = ground_under(beside + Vec{0, thin_layer, 0}, thin_layer);  // the rail below it, say
        const bool is_rung =
            higher && !has_room(beside) && def_at(cell_of_feet({beside.x, higher->height, beside.z})).climbable;
        // Under a low ceiling one gets only onto its first rung.
        while (is_rung && higher->height > at.feet.y + 1 + touch && !has_room({at.feet.x, higher->height, at.feet.z}) &&
               def_at(cell_of_feet({beside.x, higher->height - 1, beside.z})).climbable)
          higher->height -= 1;
        const bool has_hold =
            higher && (!higher->is_held || is_rung || is_wet_step({beside.x, higher->height, beside.z}));
        if (!has_hold || higher->height <= last + touch) continue;
        last = higher->height;
        if (!has_room_up_to(at.feet, last)) break;
        is_up |= step(at, cell, beside, *higher, price_of(missing));
      }
      leads_on[i] |= is_up;
    }
    // From its far end a corner looks different.
    for (const std::size_t i : {0, 1})
      for (const std::size_t j : {2, 3})
        if (is_backwards_ || (!leads_on[i] && !leads_on[j])) jump_past_corner(at, cell, sides[i], sides[j]);
    const bool stands_on_trapdoor = removed_ == door_at && (is_climbed(cell) || is_climbed(cell.below()));
    const bool is_under_ladder = above.climbable;              // and jumps onto it
    if (!at.is_held && !is_under_ladder) climb_gap(at, cell);  // it may hang too high
    if (!at.is_held && !stands_on_trapdoor && !is_under_ladder) return;
    for (const int up : {1, -1}) {
      const Vec there = at.feet + Vec{0, up, 0};
      const bool swims_up = is_backwards_ && !sinks_ ? up < 0 : up > 0;
      const auto may_swim = [&] {
        const bool is_in_web = is_web(def_at(cell)) && is_web(def_at(cell.above(up)));
        return swims_up || stays_below_ || is_in_web || is_below_ceiling(is_backwards_ ? there : at.feet);
      };
      const bool is_held = is_climbed(cell.above(up)) || (land_.kind_at(cell.above(up)).is_swum_in && may_swim());
      if (is_held && has_room(there)) step(at, cell, there, {there.y, true});
      if (up > 0 && !is_held && here.climbable) climb_gap(at, cell);
      // A ladder may end above the ground.
      if (up < 0 && !is_held && here.climbable && has_room(there))
        if (const auto ground = ground_under(there, deepest_step)) step(at, cell, there, *ground);
    }
    if (at.is_held) sink(at, cell);
  }

  // Whether there may be something to stand on beside them that is higher than their feet, up to so far above them.
  bool rises(Vec beside, double highest) const {
    if (const auto top = ground_under(beside + Vec{0, highest, 0}, highest)) return top->height > beside.y + touch;
    const Pos low = node_at(beside), high = node_at(beside + Vec{0, highest + 0.1, 0});
    for (Pos pos = low.below(); pos.y <= high.y; pos = pos.above())
      if (is_unknown(def_at(pos))) return true;
    return false;
  }

  // Down a waterfall, with air enough for it. Through still water one comes up again.
  void sink(const Known& at, Pos cell) {
    constexpr double sinking = 3, deepest = 36;
    const int way = is_backwards_ ? 1 : -1;
    const ItemDef &lower = def_at(is_backwards_ ? cell : cell.below()), &next = def_at(cell.above(way));
    const Vec there = at.feet + Vec{0, 1.0 * way, 0};
    if (mount_ || lower.liquid != Liquid::flowing || !is_swum_in(lower) || !is_swum_in(next) || !has_room(there))
      return;
    const double air = player_.breath() / player_.properties().breath_max;
    if (at.sunken >= std::max(deepest * air, std::min(deepest, below_top_)) || is_harmful(there) || is_avoided(there))
      return;
    const bool is_at_top = !is_under_water(there);
    reach({.feet = there,
        .before = cell,
        .is_held = true,
        .in_dark = at.in_dark + 1,
        .wading = is_at_top ? 0 : std::max<int>(at.wading, 1),
        .sunken = is_at_top ? 0 : at.sunken + 1,
        .cost = at.cost + 1 + sinking,
        .cleared = at.cleared});
  }

  // Who is in the midst of a waterfall sinks rather than that they swim up farther.
  double nodes_below_top() const {
    int up = 0;
    while (is_under_water(start_ + Vec{0, 1.0 * up, 0})) ++up;
    return up;
  }

  // Nobody builds far above both ends of their way.
  int most_missing_above(Vec feet) const {
    constexpr double rim = 16;
    const double up = std::max(start_.y, at_height(goal_).y) + rim - feet.y;
    return std::min(missing_, std::max(few_missing, static_cast<int>(up)));
  }

  bool leans_on_wall(Pos node) const {
    return std::ranges::any_of(sides, [&](Pos side) {
      return def_at(node + side).walkable;
    }) || def_at(node.below()).walkable;
  }
  // Where one builds a pillar, its height hardly matters.
  static double price_of(double missing) {
    constexpr double ledge = 8;
    return mending * std::min(missing, ledge) + std::max(0.0, missing - ledge);
  }
  // As if there were a floor over a narrow hole.
  void bridge(const Known& at, Pos cell, Pos side) {
    constexpr int widest = 3;
    constexpr double bridging = 30, stair_building = 1.5 * mending;  // rather one steps down a ledge
    if (at.is_held) return;
    const Pos stair = is_backwards_ ? side.below() : side.above();
    const std::pair<Pos, Pos> floors[] = {{side, side}, {stair, stair}, {side.below(), side}};
    for (const auto& [first, next] : floors) {
      if (!is_backwards_ && first == side.below()) continue;
      const Vec floor = at.feet + Vec(first);
      Vec over = floor;
      int wide = 0;
      while (wide <= widest && has_room(over) && !ground_under(over, highest_step)) {
        if (next == stair && !leans_on_wall(node_at(over - Vec{0, 0.1, 0}))) wide = widest;
        over = over + Vec(next);
        ++wide;
      }
      if (wide == 0 || wide > widest) continue;
      const auto beyond = ground_under(over + Vec{0, highest_step, 0}, 2 * highest_step);
      if (beyond && !beyond->is_held)
        step(at, cell, floor, {floor.y, false}, next == stair ? stair_building : bridging);
    }
  }

  // As if no ladder were missing.
  void climb_gap(const Known& at, Pos cell) {
    const int most = most_missing_above(at.feet);
    if (most == 0 || !land_.holds_ladder(cell, cell.above(most + 1))) return;
    for (int missing = 1; missing <= most && has_room(at.feet + Vec{0, missing + 1.0, 0}); ++missing) {
      const Vec there = at.feet + Vec{0, missing + 1.0, 0};
      if (is_climbed(cell.above(missing + 1))) return void(step(at, cell, there, {there.y, true}, price_of(missing)));
    }
  }

  // Over a hole one wide, such as ore leaves in the floor of a tunnel. One that could kill is gone round, unless a
  // ladder hangs behind it, or they come from one.
  void leap(const Known& at, Pos cell, Pos side) {
    constexpr double leaping = 4, deepest = 10;
    const Vec over = at.feet + Vec(side) * 2;
    const bool climbs_off = at.is_held && def_at(cell).climbable;
    if ((at.is_held && !climbs_off) || mount_ || !is_leap(land_, at.feet, over) || !has_room(at.feet + Vec(side)))
      return;
    if (shut_.contains(cell_of_feet(at.feet + Vec(side)))) return;  // they have tried it
    const auto bottom = ground_under(at.feet + Vec(side), deepest), ground = ground_under(over, touch);
    const bool climbs_on = ground && ground->is_held && def_at(cell_of_feet(over)).climbable;
    if (!ground || (ground->is_held && !climbs_on) || (climbs_on && climbs_off)) return;
    const bool climbs = climbs_on || climbs_off, is_deep = !bottom || bottom->height < at.feet.y - deepest_step;
    if (climbs ? !is_deep : !bottom) return;
    if (!passes_harm_ && bottom && is_harmful({over.x - side.x, bottom->height, over.z - side.z})) return;
    step(at, cell, over, *ground, leaping);
  }

  // On a steep slope: past what is too high on one side, over what is too low on the other.
  void jump_past_corner(const Known& at, Pos cell, Pos side, Pos other) {
    constexpr double jumping = 4, at_edge = 20, deepest = 10;
    if (at.is_held || mount_) return;
    const Vec over = at.feet + Vec(side) + Vec(other);
    const auto ground = ground_under(over + Vec{0, highest_step, 0}, 2 * highest_step);
    if (!ground || ground->is_held) return;
    const double high = std::max(at.feet.y, ground->height);
    if (!has_room({at.feet.x, high, at.feet.z}) || !has_room({over.x, high, over.z})) return;
    const auto above_side = [&](Pos to) { return Vec{at.feet.x + to.x, high, at.feet.z + to.z}; };
    for (const Pos past : {side, other}) {  // half of the body comes over each
      const Vec above = above_side(past);
      const auto bottom = has_room(above) ? ground_under(above, deepest) : std::nullopt;
      if (bottom && is_harmful({above.x, bottom->height, above.z})) return;
    }
    for (const Pos low : {side, other}) {
      const Vec above = above_side(low);
      if (!has_room(above)) continue;
      const auto bottom = ground_under(above, deepest);
      const double end = is_backwards_ ? at.feet.y : ground->height;
      const bool leads_there = bottom && bottom->height > end - highest_step;
      if (!bottom || leads_there) return;
      const auto is_edge = [&](Pos beyond) {  // over which one may run on
        const Vec next{over.x + beyond.x, ground->height, over.z + beyond.z};
        const auto low = has_room(next) ? ground_under(next, highest_step) : ground;
        return !low;
      };
      step(at, cell, over, *ground, jumping + (is_edge(side) || is_edge(other) ? at_edge : 0));
      return;
    }
  }

  int count_nodes_at(Vec feet) const {
    int count = 0;
    is_stopped(feet, [&](Pos) {
      ++count;
      return false;
    });
    return count;
  }
  // By what was removed, and wasn't yet in the place before.
  bool is_barred(Vec from, Vec to) const {
    if (!removed_) return false;
    const auto is_kept_from = [&](Vec feet) { return !fits(feet); };
    return is_kept_from(to) || (is_kept_from(threshold(from, to)) && !is_kept_from(from));
  }

  // False when there is no way.
  bool step(const Known& from, Pos cell, Vec beside, const Ground& ground, double more = 0) {
    constexpr double along_danger = 4, effort = 0.5, swimming = 1, no_way_back = 20, over_crowns = 4, in_caves = 3,
                     past_others = 8, through_portal = 16, past_fuse = 4, squeezing = 8, bumping = 40, without_air = 4,
                     in_harm = 50, onto_trap = 10, out_of_sea = 4, wading = 1;
    constexpr int deepest_room = 12;  // steps from the daylight to the far end of a house
    constexpr int longest_wading = 4;
    Vec feet{beside.x, ground.height, beside.z};
    const bool is_past_corner = feet.x != from.feet.x && feet.z != from.feet.z;
    if (!has_room(feet) || shut_.contains(cell_of_feet(feet))) return false;
    const Vec between = threshold(from.feet, feet);
    if (!is_past_corner && !has_room(between) && !has_room(over_rim(between))) return false;
    // Whoever swims comes up, but a tunnel may lead on below the water that falls into it.
    if (ground.is_held && comes_up(feet) && from.wading < longest_wading && !is_harmful(feet) && !is_avoided(feet))
      reach({.feet = feet,
          .before = cell,
          .is_held = true,
          .in_dark = from.in_dark + 1,
          .wading = from.wading + 1,
          .sunken = from.sunken,
          .cost = from.cost + 1 + swimming + without_air + wading,
          .cleared = from.cleared});
    if (is_backwards_ && ground.is_held && comes_up(feet)) return false;  // nobody sinks to there
    while (ground.is_held && comes_up(feet)) feet.y += 1;
    more += (feet.y - ground.height) * (swimming + without_air);  // rather one climbs the ladder beside it
    const bool has_begun_there = is_under_water(from.feet) && !from.wading && !from.sunken;  // and has to come up
    const double swum = from.sunken + feet.y - ground.height;
    if (!has_begun_there && !has_breath_for(feet, swum)) return false;
    if (!passes_harm_ && is_harmful(feet) && !is_harmful(from.feet)) return false;
    if (is_avoided(feet) && !is_avoided(from.feet)) return false;
    const double up = feet.y - from.feet.y;
    if (stays_on_steps_ && (is_backwards_ ? up : -up) > highest_step && !ground.is_held && !from.is_held) return false;
    // Nobody would lay a floor over a hole in order to fall or jump onto it.
    const bool is_on_bridge = is_backwards_ && mended_ > 0 && !from.is_held && !ground_under(from.feet, 0.5);
    const bool is_jump = std::abs(feet.x - from.feet.x) + std::abs(feet.z - from.feet.z) > 1 + touch;
    if (is_on_bridge && (is_jump || up > touch || up < -highest_step)) return false;
    const double missing = is_backwards_ ? -up - highest_step - touch - (ground.is_held ? out_of_water : 0) : 0;
    if (is_backwards_ && missing > mended_) return false;
    if (missing > 0) more += price_of(std::ceil(missing));
    const Pos there = cell_of_feet(feet);
    const Known* known = known_.find(there);
    if (known && known->cost <= from.cost + 1 + more) return true;
    const bool clears = is_barred(from.feet, feet);
    const int cleared = from.cleared + int{clears};
    if (cleared > most_cleared_) return false;
    const bool is_in_dark = (is_in_daylight_ || caves_ == Caves::not_left) && !sees_daylight(feet);
    const bool is_risky = !land_.is_calm(there) && std::ranges::any_of(sides, [&](Pos side) {
      for (const Pos near : {side, side + side})  // lava may still run
        if (is_harmful(feet + Vec(near)) || is_harmful(feet + Vec(near.below()))) return true;
      return false;
    });
    const bool lacks_air = ground.is_held && (!stays_below_ || stays_dry_) && is_under_water(feet),
               is_kept_from_diving = !ground.is_held && stays_below_ && is_diving_;
    const double cost =
        1 + more + (is_risky ? along_danger : 0) + effort * std::abs(up) + (ground.is_held ? swimming : 0) +
        (lacks_air ? without_air : 0) + (is_kept_from_diving ? out_of_sea : 0) +
        ((is_backwards_ ? up : -up) > highest_step ? no_way_back : 0) +
        (land_.kind_at(LandReader::node_at(feet - Vec{0, touch, 0})).is_leaves ? over_crowns : 0) +
        (is_in_daylight_ && is_in_dark ? in_caves : 0) + (is_taken(feet) ? past_others : 0) +
        (is_in_passage(feet) ? through_portal : 0) + past_fuse * nearness_to_fuses(feet) +
        (is_tight(feet) ? squeezing : 0) + (bumps_at_step(from.feet, feet) ? bumping : 0) +
        (is_harmful(feet) ? in_harm : 0) + (land_.kind_at(there).may_go_off && is_trap(there) ? onto_trap : 0) +
        (clears ? clearing_ + count_nodes_at(feet) : 0);
    const int in_dark = is_in_daylight_ && is_in_dark ? from.in_dark + 1 : 0;
    if (caves_ == Caves::shut && in_dark > deepest_room) return false;
    if (caves_ == Caves::not_left && !is_in_dark) return false;
    const bool stays_under = !has_begun_there && !stays_below_ && is_under_water(feet);  // below a low ceiling
    const int sunken = stays_under ? static_cast<int>(std::lround(swum)) : 0;
    reach({.feet = feet,
        .before = cell,
        .is_held = ground.is_held,
        .in_dark = in_dark,
        .sunken = sunken,
        .cost = from.cost + cost,
        .cleared = cleared});
    return true;
  }

  // Also one that is kept out.
  Known& known_at(Pos cell) {
    Known* known = known_.find(cell);
    return known ? *known : *known_.add({.feet = Vec(cell) - Vec{0, 0.5, 0}, .before = cell, .cell = cell}).first;
  }
  void reach(const Known& found) {
    Known place = found;
    const Pos cell = place.cell = cell_of_feet(place.feet);
    if (!near_.empty() && !near_.contains(room_of(cell))) return;
    if (!rooms_.empty() && !rooms_.contains(room_of(cell)) && !sees_daylight(place.feet)) return;
    const auto [known, is_new] = known_.add(place);
    if (!is_new) {
      if (known->cost <= place.cost || known->is_left) return;
      *known = place;
    }
    open_.push({place.cost + estimate(place.feet), cell});
  }
  double estimate(Vec feet) const {
    const auto far = [&](Vec end) {
      const Vec left = end - feet;
      return std::abs(left.x) + std::abs(left.z) + (steepness_ > 0 ? steepness_ * std::abs(left.y) : 0);
    };
    return haste_ * (own_end_ ? (far(goal_) - far(*own_end_)) / 2 : far(goal_));
  }

  // Onto one between them, where the way leads round it.
  bool cuts_over_trap(Vec from, Vec to) const {
    constexpr int pieces_each_node = 8;
    const int pieces = static_cast<int>(std::ceil(pieces_each_node * distance(from, to)));
    const auto lies_between = [&](Pos trap) { return trap != cell_of_feet(from) && trap != cell_of_feet(to); };
    for (int i = 0; i <= pieces; ++i)
      if (is_on_trap(from + (to - from) * (1.0 * i / std::max(pieces, 1)), lies_between)) return true;
    return false;
  }

  // From one end of a level stretch straight to the other, where there is ground all the way, or still water.
  bool is_open(Vec from, Vec to) {
    constexpr double every = 0.25, margin = 0.35;
    if (from.y != to.y) return false;
    const auto begins_on = ground_under(from, 0.1);
    const bool swims = begins_on && begins_on->is_held;
    const double far = distance(from, to);
    const double nearest = std::max(nearness_to_fuses(from), nearness_to_fuses(to));
    for (double passed = 0; passed < far; passed += every) {
      const Vec at = from + (to - from) * (passed / far);
      const bool is_reached = !fuses_.empty() && shut_.contains(cell_of_feet(at));  // by what burns
      if (nearness_to_fuses(at) > nearest + touch || is_reached) return false;
      if (!has_room(at) || !harm_at(player_, at).empty() || is_taken(at) || is_tight(at)) return false;
      for (const Vec corner :
          {Vec{margin, 0, margin}, Vec{-margin, 0, margin}, Vec{margin, 0, -margin}, Vec{-margin, 0, -margin}}) {
        const Vec middle = node_at(at + corner + Vec{0, 0.1, 0});
        const auto ground = ground_under({middle.x, at.y, middle.z}, 0.1);
        if (!ground || ground->is_held != swims || !has_room({middle.x, at.y, middle.z})) return false;
        if (swims && def_at(cell_of_feet({middle.x, at.y, middle.z})).liquid != Liquid::source) return false;
        if (is_avoided({middle.x, at.y, middle.z})) return false;
      }
    }
    return !cuts_over_trap(from, to);
  }

  // On the last rung of a ladder that ends in the air: a little lower one would let go of it.
  bool hangs_over_edge(Vec feet) const {
    const Pos rung = cell_of_feet(feet);
    return def_at(rung).climbable && !def_at(rung.below()).climbable && fits(Vec(rung) - Vec{0, 1.5, 0});
  }

  bool is_harmless(Vec from, Vec to) const {
    constexpr int pieces = 8;
    for (int i = 1; i <= pieces; ++i)
      if (!harm_at(player_, from + (to - from) * (1.0 * i / pieces)).empty()) return false;
    return true;
  }
  // Who leans over an edge beside what hurts doesn't go back onto it at a slant.
  std::optional<Vec> corner_before(Vec begin) const {
    if (!harm_at(player_, start_).empty() || is_harmless(start_, begin)) return {};
    for (const Vec corner : {Vec{start_.x, begin.y, begin.z}, Vec{begin.x, begin.y, start_.z}})
      if (is_harmless(start_, corner) && is_harmless(corner, begin)) return corner;
    return {};
  }

  // Without a rest on the way down.
  bool sinks_to(Vec from, Vec to) const {
    return from.x == to.x && from.z == to.z && to.y < from.y && is_under_water(to);
  }

  std::vector<Vec> way_to(Pos cell) {
    const std::vector<Vec> all = steps_to(cell);
    std::vector<Vec> way;
    if (const auto corner = leans_out_ ? corner_before(all.front()) : std::nullopt) way.push_back(*corner);
    if (leans_out_ || (all.size() > 1 && is_leap(land_, all[0], all[1]))) way.push_back(all.front());
    for (std::size_t i = 0; i + 1 < all.size();) {
      std::size_t next = i + 1;
      while (next + 1 < all.size() && (is_open(all[i], all[next + 1]) || sinks_to(all[i], all[next + 1]))) ++next;
      way.push_back(all[next]);
      i = next;
    }
    if (way.empty()) way.push_back(all.front());
    if (way.front() != all.front() && cuts_over_trap(start_, way.front())) way.insert(way.begin(), all.front());
    for (std::size_t i = 0; i < way.size(); ++i) {
      if (!hangs_over_edge(way[i])) continue;
      const bool is_last = i + 1 == way.size(), is_leapt_onto = i > 0 && is_leap(land_, way[i - 1], way[i]);
      const bool leaps = !is_last && (is_leapt_onto || is_leap(land_, way[i], way[i + 1]));
      if (!leaps) way[i].y += 0.3;  // the ends of a leap are level
    }
    return way;
  }

  const Player player_;
  const Box body_ = player_.collision_box();
  mutable LandReader land_{true};
  const std::set<Pos> shut_;
  Vec goal_;
  const Vec start_;
  const Barrier removed_;
  const Caves caves_;
  bool stays_below_;
  const bool is_diving_;
  const bool stays_dry_;  // where a dry way leads from room to room
  const bool goes_into_portal_,
      has_time_to_pass_ = !rides(player_) && !is_creative(player_.name()), is_in_daylight_ = sees_daylight(start_);
  const double below_top_ = nodes_below_top();
  bool leans_out_ = false;
  double steepness_ = 0, haste_ = 1, clearing_ = 6;
  int missing_ = 0, mended_ = 0, most_cleared_ = std::numeric_limits<int>::max();
  bool passes_harm_ = false, digs_on_ = false, stays_on_steps_ = false, sinks_ = true;
  bool is_backwards_ = false;   // each step is one that leads from there to here
  std::optional<Vec> own_end_;  // of two searches that meet
  Pos begin_{}, last_{};
  bool goes_far_ = false;                          // also where the land hasn't woken
  std::unordered_set<Pos> near_, rooms_, loaded_;  // the first two: empty for everywhere
  Places<Known> known_;
  struct Harm {
    Pos cell;                             // a room
    std::uint64_t seen = 0, harmful = 0;  // a bit for each place in it
  };
  Places<Harm> harmful_;
  std::priority_queue<Open> open_;
  std::vector<Box> others_ = boxes_of_others(player_);
  const std::vector<Vec> fuses_ = burning_fuses(player_);
  const std::vector<Pos> around_body_ = nodes_around_body();
  std::optional<Box> mount_ = box_of_mount(player_);
  std::optional<Name> floats_on_ = liquid_of_mount(player_);
};

}  // namespace

namespace {
std::optional<Pos> harmful_node_at(LandReader& land, const Box& standing, Vec feet) {
  constexpr double near = 0.05, farthest = 1, under_feet = 0.6;
  const Box body = moved(standing, feet);
  Box touched = body;
  touched.x0 -= near;
  touched.z0 -= near;
  touched.x1 += near;
  touched.z1 += near;
  const Box around{
      feet.x - farthest, feet.y - under_feet, feet.z - farthest, feet.x + farthest, body.y1, feet.z + farthest};
  std::optional<Pos> harm;
  any_node_in(around, [&](Pos pos) {
    if (!land.kind_at(pos).may_hurt) return false;
    const ItemDef& def = land.def_at(pos);
    const auto within = def.fields[hurts_within];
    const double away = std::max(std::abs(pos.x - feet.x), std::abs(pos.z - feet.z));
    const bool is_overhead = def.on_walk_over && pos.y > feet.y;  // what burns the feet
    const bool hurts =
        (def.damage_per_second > 0 && overlap(touched, node_box(pos))) || (within && away < *within && !is_overhead);
    if (hurts) harm = pos;
    return hurts;
  });
  return harm;
}
}  // namespace
std::string harm_at(Player player, Vec feet) {
  const auto harm = harmful_node_at(player, feet);
  return harm ? called(node_name(*harm)) : "";
}

std::optional<Ground> ground_under(Vec feet, double deep) { return LandReader().ground_under(feet, deep); }

// Where one can stand at that place, or beside what stands there.
static std::vector<Vec> stands_at(Player player, Vec place) {
  std::vector<Vec> stands;
  for (const double x : {0, 1, -1})
    for (const double z : {0, 1, -1}) {
      const Vec above{std::round(place.x) + x, place.y + highest_step, std::round(place.z) + z};
      const auto ground = ground_under(above, 2 * highest_step);
      const Vec feet{above.x, ground ? ground->height : above.y, above.z};
      if (ground && has_room(player, feet) && harm_at(player, feet).empty()) stands.push_back(feet);
    }
  return stands;
}

bool leads_into_daylight(Player player, Vec place) {
  constexpr std::size_t many = 60'000;
  const std::vector<Vec> stands = stands_at(player, place);
  return !stands.empty() && Search(player, place).comes_into_daylight(stands.front(), many);
}

bool is_in_rock(Player player, Vec place) {
  load_land(node_at(place), 2);
  return stands_at(player, place).empty();
}

Vec nearest_in_mine(Player player, Vec goal) {
  constexpr std::size_t places = 60'000;
  const Way way = Search(player, goal, nullptr, Caves::not_left).dig_on().find([](Vec) { return false; }, places);
  return is_pit(player, way.places.back()) ? player.pos() : way.places.back();
}

std::optional<HarmInTunnel> harm_in_tunnel(Player player, Vec place) {
  constexpr std::size_t few = 2000;
  constexpr std::ptrdiff_t out_of_its_way = 1;  // steps
  load_land(node_at(place), 16);
  std::optional<HarmInTunnel> found;
  Search back(player, place);
  back.pass_harm().comes_to(place, few, [&](Vec feet) {
    const std::vector<Vec> steps = back.steps_to(cell_of_feet(feet));
    const auto hurts = [&](Vec step) { return harmful_node_at(player, step).has_value(); };
    const auto last = std::find_if(steps.rbegin(), steps.rend(), hurts);
    if (last != steps.rend() && last - steps.rbegin() > out_of_its_way)
      found = HarmInTunnel{*harmful_node_at(player, *last), feet};
    return found.has_value();
  });
  return found;
}

std::optional<Vec> edge_above(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  constexpr double close = 24;
  constexpr std::size_t few = 3000;
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Vec edge = find_way(player, goal, will_do).places.back();
  if (distance(edge, goal) > close || edge.y - goal.y < deepest_step) return {};
  for (const Pos side : sides) {
    const Vec beside{std::round(edge.x) + side.x, edge.y, std::round(edge.z) + side.z};
    const auto foot = has_room(player, beside) ? ground_under(beside, close) : std::nullopt;
    if (!foot || edge.y - foot->height < deepest_step) continue;
    if (Search(player, goal).comes_to({beside.x, foot->height, beside.z}, few, will_do)) return edge;
  }
  return {};
}

constexpr double deep = 30;  // there one rather follows stairs than looks around

// How two look for each other.
struct Means {
  std::size_t most = 100'000;  // places
  Barrier removed = nullptr;
  int missing = 0;                                           // blocks before a step
  double dearest = std::numeric_limits<double>::infinity();  // such a way costs less
  bool comes_back = false, sinks = true;
  enum { everywhere, at_goal, at_start } cleared = everywhere;  // where `removed` counts
  int most_cleared = std::numeric_limits<int>::max();           // places
  bool operator==(const Means&) const = default;
};

struct Thinking::Searches {
  struct Meeting {
    Vec end;
    Means means;
    std::set<Pos> shut;
    bool operator==(const Meeting&) const = default;
  };
  Vec feet;
  Micros time;
  std::vector<std::unique_ptr<Search>> in_vain;
  std::vector<Meeting> meetings_in_vain;
};
static Thinking::Searches* searches = nullptr;

Thinking::Thinking() : searches_(std::make_unique<Searches>()), before_(std::exchange(searches, searches_.get())) {}
Thinking::~Thinking() { searches = before_; }

// From where the player stands now.
static Thinking::Searches* searches_here(Player player) {
  if (searches && (searches->feet != player.pos() || searches->time != step_time()))
    *searches = {player.pos(), step_time(), {}, {}};
  return searches;
}
static void remember(Player player, std::unique_ptr<Search> search) {
  if (searches_here(player)) searches->in_vain.push_back(std::move(search));
}
static Search* find_earlier(Player player, Vec goal, Caves caves, const std::set<Pos>& shut) {
  if (!searches_here(player)) return nullptr;
  for (const auto& search : searches->in_vain)
    if (search->has_looked_for(player, goal, caves, shut)) return search.get();
  return nullptr;
}

struct Meeting {
  std::unique_ptr<Search> search;  // which has found that way
  Way way;
};
// Where two meet on the best way that leads from one to the other; nothing when there is none among so many places.
static std::optional<Pos> come_together(
    Search& here, Search& there, std::size_t most, double shortest = std::numeric_limits<double>::infinity()) {
  // Who digs gets only through thin walls, and the other may still come to where these are.
  constexpr std::size_t most_dug = 40'000, most_behind_walls = 40'000;
  const auto is_done = [](const Search& search) {
    return search.has_seen_all() || (search.digs() && search.size() > most_dug);
  };
  std::optional<Pos> met;
  while (here.size() + there.size() < most) {
    const bool is_here = is_done(there) || (!is_done(here) && here.size() < there.size());
    Search &own = is_here ? here : there, &other = is_here ? there : here;
    if (is_done(other) && !own.digs() && (!other.digs() || own.size() > most_behind_walls)) break;
    const double least = own.least_left() + (is_done(other) ? 0 : other.least_left());
    if (is_done(own) || least >= shortest || !own.go_on()) break;
    const auto behind = here.cost_to(own.last()), ahead = there.cost_to(own.last());
    if (!behind || !ahead || *behind + *ahead >= shortest) continue;
    shortest = *behind + *ahead;
    met = own.last();
  }
  return met;
}
static std::unordered_set<Pos> known_way(Player player, Vec end) {
  constexpr double in_sight = 40;
  return distance(player.pos(), end) > in_sight ? trodden_between(player.pos(), end) : std::unordered_set<Pos>();
}
// Also what lies right beside them, such as the hole over which one came down, or where the floor has been dug away.
static std::unordered_set<Pos> with_neighbours(const std::unordered_set<Pos>& rooms) {
  std::unordered_set<Pos> all;
  for (const Pos room : rooms)
    for (const int x : {-1, 0, 1})
      for (const int y : {-1, 0, 1})
        for (const int z : {-1, 0, 1}) all.insert(room + Pos{x, y, z});
  return all;
}
static double least_steps(Vec from, Vec to) {
  return std::max(std::abs(to.x - from.x) + std::abs(to.z - from.z), std::abs(to.y - from.y));
}
// From open land one finds no mine by looking everywhere, but the mine has few ways that lead out of it. In a house
// with many storeys, too, what is seen from both ends is far less than all that lies around one of them.
static std::optional<Meeting> meet(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do,
    const std::set<Pos>& shut, const Means& means) {
  constexpr std::size_t beside = 60'000, each_step = 200;  // where walls are gone, all of them are looked at
  constexpr double so_many_times = 2, little = 20;
  constexpr int overhead = 3;
  if (goal.y == any_height) return {};
  load_land(node_at(goal), 2);
  std::vector<Vec> stands;
  // Of what hangs higher up, or reaches up there, on the floor below.
  for (int down = 0; down <= overhead && stands.empty(); ++down) {
    stands = stands_at(player, goal - Vec{0, 1.0 * down, 0});
    std::erase_if(stands, [&](Vec feet) { return !will_do(feet); });
  }
  // On this side of what stands there.
  const auto end = std::ranges::min_element(stands, {}, [&](Vec feet) { return distance(feet, player.pos()); });
  if (end == stands.end()) return {};
  const Thinking::Searches::Meeting vain{*end, means, shut};
  if (searches_here(player) && std::ranges::count(searches->meetings_in_vain, vain)) return {};
  const Barrier near = means.cleared == Means::at_goal ? nullptr : means.removed,
                far = means.cleared == Means::at_start ? nullptr : means.removed;
  const auto prepare = [&](Search& search) {
    if (std::abs(end->y - player.pos().y) > deep) search.follow_height();
    if (means.most > Means().most || means.removed == wall_at) search.go_far().hurry();
    search.mend_steps(means.missing).stay_on_steps(means.comes_back).sink(means.sinks).clear_few(means.most_cleared);
  };
  struct Pair {
    std::unique_ptr<Search> here, there;
    std::optional<Pos> met;
    double cost() const { return *here->cost_to(*met) + *there->cost_to(*met); }
    std::size_t steps() const { return here->steps_to(*met).size() + there->steps_to(*met).size(); }
  };
  const auto look = [&](const std::unordered_set<Pos>& rooms, std::size_t most, double dearest) {
    Pair both{std::make_unique<Search>(player, *end, near, Caves::open, shut),
        std::make_unique<Search>(player, player.pos(), far, Caves::open, shut), {}};
    prepare(both.here->keep_in(rooms));
    prepare(both.there->keep_in(rooms));
    both.here->meet_from(player.pos());
    both.here->start();
    both.there->meet_from(*end);
    both.there->dive_like(*both.here);
    both.there->start_back_from(*end);
    both.met = come_together(*both.here, *both.there, most, dearest);
    return both;
  };
  // Where they have been before they find their way at once, and take it but for a far shorter one.
  const std::unordered_set<Pos> known = known_way(player, *end);
  Pair both = known.empty() ? Pair() : look(known, means.most, means.dearest);
  const bool is_new = !known.empty() && !both.met;
  const bool mends = means.missing > 0 && means.removed != wall_at;  // nobody builds beside their own way
  if (mends && is_new) both = look(with_neighbours(known), std::min(means.most, Means().most), means.dearest);
  const bool looks_elsewhere =
      both.met ? both.steps() > little + so_many_times * least_steps(player.pos(), *end) : !mends || known.empty();
  if (looks_elsewhere) {
    const std::size_t most = known.empty() ? means.most : std::min(means.most, Means().most);
    Pair others = look({}, most, both.met ? both.cost() : means.dearest);
    if (others.met || !both.met) both = std::move(others);
  }
  if (!both.met && !means.removed && both.here->has_seen_all()) remember(player, std::move(both.here));
  if (!both.met && searches) searches->meetings_in_vain.push_back(vain);
  if (!both.met) return {};
  auto along = std::make_unique<Search>(player, goal, means.removed, Caves::open, shut);
  prepare(*along);
  const std::vector<Vec> begin = both.here->steps_to(*both.met), rest = both.there->steps_to(*both.met);
  along->keep_near(begin);
  along->keep_near(rest);
  if (means.removed == wall_at) along->take_time();  // what is named there gets dug away
  Way way = along->find(will_do, beside + each_step * (begin.size() + rest.size()));
  if (!way.arrives && means.sinks) {
    Means strict = means;
    strict.sinks = false;
    return meet(player, goal, will_do, shut, strict);
  }
  if (!way.arrives && means.most > Means().most) {
    along = std::make_unique<Search>(player, goal, means.removed, Caves::open, shut);
    prepare(*along);
    way = along->find(will_do, means.removed == wall_at ? std::min(means.most / 2, beside / 3) : means.most / 2);
  }
  way.is_new = is_new;
  return way.arrives ? std::optional(Meeting{std::move(along), std::move(way)}) : std::nullopt;
}

// Nobody thinks for long about a place that lies close by, but one deep below may be reached from afar.
static Means whole_way(Player player, Vec goal) {
  constexpr double most = 500'000, least = 50'000, each_node = 2000;
  const double far = distance(player.pos(), goal) + std::abs(goal.y - player.pos().y);
  const double places = std::min(most, least + each_node * far);
  return {.most = static_cast<std::size_t>(places), .removed = door_at};
}

std::optional<Way> find_whole_way(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, const std::set<Pos>& shut) {
  constexpr double farther = 1.5;
  auto found = meet(player, goal, will_do, shut, whole_way(player, goal));
  if (!found) return {};
  const double length = length_of(found->way, player.pos());
  const double cost = found->search->cost_to(cell_of_feet(found->way.places.back())).value_or(length);
  found->search->end_before_barrier(found->way);
  if (!found->way.door) return found->way;
  // Nobody stops at a closed door when another way is open, such as through their mine.
  Means open = whole_way(player, goal);
  open.removed = nullptr;
  open.dearest = farther * cost;
  const auto other = meet(player, goal, will_do, shut, open);
  return other && length_of(other->way, player.pos()) < farther * length ? other->way : found->way;
}

// No only when that is sure.
static bool leads_back(Player player, Vec from) {
  const std::vector<Vec> stands = stands_at(player, player.pos());
  if (stands.empty()) return true;
  const Vec here = stands.front();  // they may lean out over an edge
  Search ahead(player, here, door_at), behind(player, from, door_at);
  for (Search* search : {&ahead, &behind}) {
    if (std::abs(from.y - here.y) > deep) search->follow_height();
    search->go_far().hurry();
  }
  ahead.meet_from(from);
  ahead.start_from(from);
  behind.meet_from(here);
  behind.start_back_from(here);
  return come_together(ahead, behind, whole_way(player, from).most) || !(ahead.has_seen_all() || behind.has_seen_all());
}
// Such as a pillar that they have built to reach some ore: nobody wants back up there, but out of a hole below it.
static bool stands_on_perch(Player player) {
  constexpr std::size_t few = 4;
  Search around(player, player.pos(), door_at);
  around.go_far().stay_on_steps(true).start();
  while (around.size() <= few && around.go_on()) continue;
  return around.size() <= few;
}
bool leads_down_for_good(Player player, const Way& way) {
  const auto is_ledge = [](Vec from, Vec to) { return from.y - to.y > highest_step + touch; };
  const bool has_ledge =
      is_ledge(player.pos(), way.places.front()) ||
      std::ranges::adjacent_find(way.places, is_ledge) != way.places.end();
  if (!has_ledge || leads_back(player, way.places.back())) return false;
  return !stands_on_perch(player) || room_around(player, way.places.back()) < std::numeric_limits<std::size_t>::max();
}

Way find_way_over_land(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, const std::set<Pos>& shut,
    bool looks_on_all_sides) {
  constexpr std::size_t many = 400'000;
  return Search(player, goal, nullptr, Caves::shut, shut).find_over_land(will_do, many, looks_on_all_sides);
}

bool leads_on_foot(Player rider, Vec goal, const std::function<bool(Vec feet)>& will_do, bool is_known) {
  constexpr std::size_t many = 400'000;
  constexpr double little = 8;
  Search on_foot(rider, goal, nullptr, Caves::shut);
  on_foot.get_off();
  if (is_known) return on_foot.find(will_do, many).arrives;
  const Way way = on_foot.find_over_land(will_do, many);
  return way.arrives || (!way.places.empty() && distance(way.places.back(), rider.parent().pos()) > little);
}

static Way find_any_way(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, bool stays_out,
    const std::set<Pos>& barred, const std::set<Pos>& pits = {}) {
  constexpr std::size_t few = 12'000, many = 60'000;
  constexpr int far = 112;
  constexpr double near_goal = 8;
  const Caves caves = stays_out ? Caves::shut : Caves::open;
  if (Search* earlier = find_earlier(player, goal, caves, barred)) return earlier->find_again(goal, will_do, pits);
  std::set<Pos> shut = barred;
  shut.insert(pits.begin(), pits.end());
  const Way way = Search(player, goal, nullptr, caves, shut).find(will_do, few);
  if (way.arrives) return way;
  const Vec left = goal - way.places.back();
  const bool is_near = std::hypot(left.x, goal.y == any_height ? 0 : left.y, left.z) < near_goal;
  if (!is_near) load_land(node_at(player.pos()), far);
  if (const auto met = stays_out ? std::nullopt : meet(player, goal, will_do, shut, {})) return met->way;
  if (is_near) return way;
  if (Search* earlier = find_earlier(player, goal, caves, shut)) return earlier->find_again(goal, will_do, pits);
  // Before a cliff one looks for the long way round.
  auto search = std::make_unique<Search>(player, goal, nullptr, caves, shut);
  if (goal.y != any_height && std::abs(goal.y - player.pos().y) > deep) search->follow_height();
  const Way round = search->find(will_do, many);
  if (!round.arrives && !stays_out) remember(player, std::move(search));
  if (round.arrives || !stays_out) return round;
  const Way through = Search(player, goal, nullptr, Caves::passed, shut).find(will_do, many);
  return through.arrives ? through : round;
}

static std::set<Pos> pit_around(Player player, Vec feet, bool stays_out) {
  return Search(player, feet, nullptr, stays_out ? Caves::shut : Caves::open).pit_around(feet);
}
bool is_kept_from_all(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, const std::set<Pos>& shut) {
  constexpr std::size_t few = 12'000;
  Search search(player, goal, door_at, Caves::open, shut);
  return !search.go_far().find(will_do, few).arrives && search.has_seen_all();
}
std::size_t room_around(Player player, Vec feet) {
  const std::set<Pos> room = Search(player, feet, door_at).pit_around(feet);
  return room.empty() ? std::numeric_limits<std::size_t>::max() : room.size();
}

bool is_pit(Player player, Vec feet, bool stays_out) { return !pit_around(player, feet, stays_out).empty(); }

std::string step_without_return(Player player, double yaw, bool only_into_pits) {
  constexpr std::size_t near = 2000;
  const Vec feet = player.pos(), way = yaw_direction(yaw);
  const auto at = [&](int steps) {
    const Vec ahead = feet + way * steps;
    return Vec{std::round(ahead.x), feet.y, std::round(ahead.z)};
  };
  const auto ground_at = [&](Vec place) {
    return has_room(player, place) ? ground_under(place, deepest_step) : std::nullopt;
  };
  Vec beside = at(1);
  // Down a slope one may still stand on the edge of the step behind.
  const auto own = ground_under(feet, highest_step);
  auto ground = ground_at(beside);
  const bool is_gap = !ground && has_room(player, beside);  // whoever runs there lands beyond it
  if (is_gap) ground = ground_at(beside = at(2));
  if (!own || !ground || ground->is_held || own->height - ground->height <= highest_step) return "";
  const Vec below{beside.x, ground->height, beside.z};
  const bool leads_back =
      only_into_pits
          ? Search(player, below, door_at).pit_around(below).empty()
          : Search(player, {feet.x, own->height, feet.z}).comes_back(below, near);
  // Onto a lower floor they may want, and away from hunters, but on a lone pillar they would be stuck.
  constexpr std::size_t pillar = 9;
  if (leads_back || (is_gap && is_hunted(player))) return "";
  if (is_gap && room_around(player, below) <= pillar) return deep_drop;
  const long deep = std::lround(own->height - ground->height);
  const std::string down = is_gap ? cat("a gap before a floor ", deep, " lower") : cat("a step ", deep, " deep");
  return cat(down, no_way_back, "; walk ", is_gap ? 2 : 1, " takes it all the same");
}

Way find_way(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, bool stays_out, const std::set<Pos>& shut) {
  constexpr int most_pits = 3;
  constexpr std::size_t near = 12'000;
  std::set<Pos> avoided = shut, pits;
  Way way = find_any_way(player, goal, will_do, stays_out, shut);
  for (int i = 0; i < most_pits; ++i) {
    const Vec end = way.places.back();
    const std::set<Pos> pit = pit_around(player, end, stays_out);
    if (pit.empty()) break;
    avoided.insert(pit.begin(), pit.end());
    pits.insert(pit.begin(), pit.end());
    if (way.arrives) {  // it may be reached from outside, too
      const Way other =
          Search(player, goal, nullptr, stays_out ? Caves::shut : Caves::open, avoided).find(will_do, near);
      const int floor = cell_of_feet(end).y;  // the pond in a field leads nowhere
      const auto leads_up = [&](Pos cell) {
        return (is_swum_in(def_at(cell)) && cell.y >= floor) || def_at(cell).climbable;
      };
      const double top = std::max(player.pos().y, std::ranges::max(way.places, {}, &Vec::y).y);
      const bool gets_out = !player.parent() && Search(player, end, door_for_hand_at).pit_around(end).empty();
      way.ends_in_pit = end.y < top - highest_step && std::ranges::none_of(pit, leads_up) && !gets_out;
      return other.arrives ? other : way;
    }
    way = find_any_way(player, goal, will_do, stays_out, shut, pits);
  }
  return way;
}

Way way_out_of_harm(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  constexpr std::size_t near = 2000;
  return Search(player, goal).find(will_do, near);
}

bool has_air_at(Player player, Vec feet) {
  return !is_swum_in(engine::def_at(node_at(feet + player.eye_pos() - player.pos())));
}

std::optional<Way> way_through_friend(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest) {
  constexpr double near = 40;
  constexpr std::size_t places = 12'000;
  const auto is_near = [&](Player other) { return other != player && distance(other.pos(), player.pos()) < near; };
  if (std::ranges::none_of(players(), is_near)) return {};
  Way way = Search(player, goal).pass_friends().find(will_do, places);
  return way.arrives && length_of(way, player.pos()) < longest ? std::optional(std::move(way)) : std::nullopt;
}

static bool leads_nearer(Player player, Vec goal, const Way& way) {
  constexpr double considerable = 2;
  const auto left = [&](Vec feet) {
    return std::hypot(goal.x - feet.x, goal.y == any_height ? 0 : goal.y - feet.y, goal.z - feet.z);
  };
  return way.arrives || left(way.places.back()) <= left(player.pos()) - considerable;
}
static bool is_shut_in(Player player, Vec goal) {
  constexpr std::size_t few = 2000;
  Search around(player, goal, door_at);
  around.go_far().start();
  while (around.size() < few && around.go_on()) continue;
  return around.has_seen_all();
}

static std::optional<Pos> barrier_before(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, Barrier removed) {
  constexpr std::size_t places = 12'000;
  Search search(player, goal, removed);
  const Way way = search.find(will_do, places);
  if (!way.arrives && (removed == rubble_at || removed == door_or_rubble_at)) return {};  // nobody digs for nothing
  if (!leads_nearer(player, goal, way)) return {};
  const auto barred = search.first_barrier(way.places.back());
  // Nor for what one can walk round.
  if (barred && removed == rubble_at && Search(player, goal).find(will_do, places).arrives) return {};
  return barred ? std::optional(barred->node) : std::nullopt;
}
std::optional<Pos> door_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  const auto door = barrier_before(player, goal, will_do, door_at);
  if (door || !is_shut_in(player, player.pos())) return door;
  const auto barrier = barrier_before(player, goal, will_do, door_or_rubble_at);  // behind it may lie snow
  return barrier && is_door(def_at(*barrier)) ? barrier : std::nullopt;
}
std::optional<DoorOnWay> door_on_way(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest) {
  constexpr std::size_t places = 40'000;
  Search search(player, goal, door_at);
  if (goal.y != any_height && std::abs(goal.y - player.pos().y) > deep) search.follow_height();
  const Way way = search.find(will_do, places);
  const double length = length_of(way, player.pos());
  if (!way.arrives || length >= longest) return {};
  const auto barred = search.first_barrier(way.places.back());
  if (!barred) return {};
  return DoorOnWay{barred->node, barred->plate(), length};
}
std::optional<Fall> least_fall_off_tree(Player player) {
  return player.parent() ? std::nullopt : Search(player, player.pos()).least_fall_off_tree();
}
std::optional<Pos> rubble_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  return barrier_before(player, goal, will_do, rubble_at);
}
std::optional<Pos> leaves_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  return barrier_before(player, goal, will_do, leaves_at);
}

std::optional<Pos> wall_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  return barrier_before(player, goal, will_do, wall_at);
}

std::optional<Pos> block_at_head(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  const Pos feet = node_at(player.pos() + Vec{0, 0.1, 0});
  const auto wall = player.parent() ? std::nullopt : wall_before(player, goal, will_do);
  const bool is_at_head =
      wall && wall->y > feet.y && std::max(std::abs(wall->x - feet.x), std::abs(wall->z - feet.z)) <= 1;
  return is_at_head ? wall : std::nullopt;
}

// Nobody looks for a way into what is closed all round.
static bool is_closed(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, int missing) {
  constexpr std::size_t few = 2000;
  const auto leads_out = [&](Vec feet) {
    Search back(player, player.pos(), door_at);
    back.go_far().mend_steps(missing).start_back_from(feet);
    while (back.size() < few && !back.cost_to(cell_of_feet(player.pos())) && back.go_on()) continue;
    return !back.has_seen_all();
  };
  const std::vector<Vec> stands = stands_at(player, goal);
  return std::ranges::none_of(stands, [&](Vec feet) { return will_do(feet) && leads_out(feet); });
}

std::optional<Plug> plug_before(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, bool comes_back) {
  constexpr int few = 10, few_from_outside = 5;
  Means digging{.most = 40'000, .removed = wall_at, .missing = 4, .comes_back = comes_back, .most_cleared = few};
  constexpr double arm = 4;
  // What shuts in one end is found from there.
  if (is_closed(player, goal, will_do, 0)) {
    digging.cleared = Means::at_goal;
    digging.most_cleared = few_from_outside;
  } else if (is_shut_in(player, goal)) {
    digging.cleared = Means::at_start;
  }
  if (digging.cleared != Means::everywhere) digging.most = whole_way(player, goal).most;
  const auto met = meet(player, goal, will_do, {}, digging);
  if (!met) return {};
  const Vec end = met->way.places.back();
  const auto barred = met->search->first_barrier(end);
  const int nodes = met->search->count_barred(end);
  if (!barred || nodes > few) return {};
  const Vec before = barred->steps.back();
  auto step = met->search->first_high_step(end);
  const bool is_first = step && std::ranges::count(barred->steps, step->before) > 0;
  if (!is_first || (step->before == before && barred->node.y < before.y + arm)) step.reset();
  return Plug{barred->node, before, step, length_of(met->way, player.pos()), nodes};
}

std::optional<Plug> rubble_in_tunnel(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest) {
  constexpr std::size_t places = 60'000;
  constexpr int few = 4;
  const std::unordered_set<Pos> known = known_way(player, goal);
  if (known.empty()) return {};
  for (const int missing : {0, 20, 1000}) {
    if (missing > 0 && longest < any_height) break;
    Search search(player, goal, door_or_rubble_at);
    const Way way = search.keep_in(known).follow_height().mend_steps(missing).clear_few(few).find(will_do, places);
    if (!way.arrives || length_of(way, player.pos()) > longest) continue;
    const Vec end = way.places.back();
    const auto barred = search.first_barrier(end);
    if (!barred || is_door(def_at(barred->node)) || sees_daylight(barred->node.above())) return {};
    const auto step = missing > 0 ? search.first_high_step(end) : std::nullopt;
    if (step && std::ranges::count(barred->steps, step->before)) return {};
    return Plug{barred->node, barred->steps.back(), {}, length_of(way, player.pos()), search.count_barred(end)};
  }
  return {};
}

std::optional<Pos> harm_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  constexpr std::size_t places = 12'000;
  Search search(player, goal);
  const Way way = search.pass_harm().find(will_do, places);
  if (!leads_nearer(player, goal, way)) {  // what lies there may be shut in besides
    const Vec here = player.pos(), next = here + normalize({goal.x - here.x, 0, goal.z - here.z});
    const auto ground = has_room(player, next) ? ground_under(next, deepest_step) : std::nullopt;
    return ground ? harmful_node_at(player, {next.x, ground->height, next.z}) : std::nullopt;
  }
  if (way.arrives && Search(player, goal).find(will_do, places).arrives) return {};  // one walks round it
  constexpr double deepest = 10;
  Vec before = player.pos();
  for (const Vec& feet : search.steps_to(cell_of_feet(way.places.back()))) {
    if (const auto harm = harmful_node_at(player, feet)) return harm;
    const Vec hole = (std::exchange(before, feet) + feet) / 2;  // over which one would leap
    const auto bottom = ground_under(hole, deepest);
    if (!bottom || bottom->height > feet.y - 0.5) continue;
    if (const auto harm = harmful_node_at(player, {hole.x, bottom->height, hole.z})) return harm;
  }
  return {};
}

double length_of(const Way& way, Vec from) {
  double all = 0;
  for (const Vec& place : way.places) all += distance(std::exchange(from, place), place);
  return all;
}

std::optional<HighStep> high_step_before(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest, int highest) {
  constexpr double so_much_shorter = 0.5, most = 60'000, least = 15'000, each_node = 1000;
  const auto places = static_cast<std::size_t>(std::min(most, least + each_node * distance(player.pos(), goal)));
  const bool is_only_way = longest == any_height;
  std::optional<HighStep> found;
  Means means = whole_way(player, goal);
  means.missing = 8;
  if (const auto met = meet(player, goal, will_do, {}, means)) {
    const Vec end = met->way.places.back();
    auto step = met->search->first_high_step(end);
    if (step) step->length = length_of(met->way, player.pos());
    const auto barred = met->search->first_barrier(end);  // a door that is closed comes first
    if (!step && !barred && is_only_way)
      return HighStep{.before = end, .length = length_of(met->way, player.pos()), .way = met->way, .is_free = true};
    const bool is_behind_door = step && barred && !std::ranges::count(barred->steps, step->before);
    if (is_behind_door || (step && step->length >= longest)) return {};
    constexpr double very_long = 200;  // through strange caves, perhaps beside their own shaft
    if (!step || !is_only_way || step->length < very_long) return step;
    found = step;
    longest = so_much_shorter * step->length;
  }
  if (!is_only_way) return {};  // down a ledge one may have jumped, but no shaft is the shorter way
  const std::unordered_set<Pos> known = with_neighbours(known_way(player, goal));
  std::size_t left = places;  // both share them, or one would think twice as long
  for (const int missing : {20, 1000}) {
    if (missing > highest || (found && missing < highest) || is_closed(player, goal, will_do, missing)) continue;
    Search search(player, goal, door_at);
    const Way way = search.keep_in(known).follow_height().mend_steps(missing).find(will_do, left);
    left = std::max(static_cast<std::size_t>(least), left - std::min(left, search.size()));
    const double far = length_of(way, player.pos());
    auto step = way.arrives && far < longest ? search.first_high_step(way.places.back()) : std::nullopt;
    const auto barred = step ? search.first_barrier(way.places.back()) : std::nullopt;
    const bool is_behind_door = barred && !std::ranges::count(barred->steps, step->before);
    if (!step || is_behind_door) continue;
    step->length = far;
    return step;
  }
  return found;
}

std::optional<HighStep> hole_before(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest) {
  Means means = whole_way(player, goal);
  means.missing = 1;  // over no wall
  means.comes_back = true;
  const auto met = meet(player, goal, will_do, {}, means);
  if (!met || length_of(met->way, player.pos()) > longest) return {};
  const Vec end = met->way.places.back();
  const auto step = met->search->first_high_step(end);
  const bool is_hole = step && step->node.y < step->before.y && !def_at(step->node).walkable;
  return is_hole && !met->search->first_barrier(end) ? step : std::nullopt;
}

}  // namespace engine
