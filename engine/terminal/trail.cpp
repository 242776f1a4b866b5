#include "engine/terminal/trail.h"
#include <algorithm>
#include <cmath>
#include <queue>
#include <unordered_map>
#include "engine/client/effects.h"
#include "engine/defs/harm.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/terminal/called.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr double hair = 0.01;
constexpr double highest_jump = 1.3;  // what a jump leads onto, such as a block with a little snow on it
constexpr Pos next_rows[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
constexpr Pos all_around[] = {
    {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 1}, {-1, 0, 1}, {1, 0, -1}, {-1, 0, -1}};

Pos cell_at(Vec feet) { return node_at(feet + Vec{0, 0.1, 0}); }

// The land as the animal meets it.
class Land {
 public:
  explicit Land(Player rider, bool avoids_portals = false)
      : rider_(rider), mount_(rider.parent()), box_(mount_.collision_box()), avoids_portals_(avoids_portals) {
    const Name* liquid = mount_[floats_on];
    if (liquid) floats_on_ = *liquid;
  }

  Vec start() const { return mount_.pos() + Vec{0, box_.y0, 0}; }
  // A wide one goes between two rows of nodes, since it has room nowhere else in a narrow place.
  double off_middle() const { return is_wide() ? 0.5 : 0; }

  // What it stands on or swims in, with its feet not above `highest`. Shallow water doesn't lift it, nor does a thin
  // stream beside it.
  std::optional<Ground> ground_under(Vec feet, double highest, double deep, double less_wide = 0) const {
    const double side = less_wide + hair;
    const Vec least{feet.x + box_.x0 + side, 0, feet.z + box_.z0 + side},
        most{feet.x + box_.x1 - side, 0, feet.z + box_.z1 - side};
    const Pos low = node_at(least), high = node_at(most);
    const auto is_under = [&](Pos node, const Box& box) {  // a ladder on the wall beside it isn't
      return node.x + box.x0 < most.x && node.x + box.x1 > least.x && node.z + box.z0 < most.z &&
             node.z + box.z1 > least.z;
    };
    std::optional<Ground> ground;
    for (int y = node_at({0, highest + 0.5, 0}).y; !ground && y + 0.5 >= highest - deep - hair; --y) {
      bool is_lifted = y + 0.5 <= highest + hair;
      for (int x = low.x; x <= high.x; ++x)
        for (int z = low.z; z <= high.z; ++z) {
          const Pos pos{x, y, z};
          const ItemDef& def = def_at(pos);
          if (def.name == "ignore") return {};
          is_lifted = is_lifted && is_swum_in(def) && (is_floated_on(def) || is_swum_in(def_at(pos.below())));
          if (!def.walkable) continue;
          for (const Box& box : node_boxes(pos)) {
            const double top = y + box.y1;
            if (top <= highest + hair && is_under(pos, box) && (!ground || top >= ground->height))
              ground = Ground{top, false};
          }
        }
      if (is_lifted) ground = Ground{y + 0.5, true};
    }
    return ground;
  }

  // What it gets up from there. Out of water in which it stands it leaps higher.
  double highest_leap(Vec feet) const {
    constexpr double out_of_water = 2.05;
    const bool is_dry = any_node_under(feet, [](Vec middle) {
      const ItemDef& def = def_at(cell_at(middle));
      return !is_swum_in(def) || def.liquid != Liquid::source || def.damage_per_second > 0;
    });
    return is_dry ? highest_jump : out_of_water;
  }

  // Out of deep water it floats on over shallows, in which it would stand.
  bool floats_on_at(Vec feet) const {
    return any_node_under(feet, [](Vec middle) { return is_swum_in(def_at(node_at(middle - Vec{0, 0.1, 0}))); });
  }

  // Between the nodes, when it comes from there or stands there.
  bool has_room(Vec from, Vec to, double margin = 0) const {
    const double side = margin - hair;
    const Box body{std::min(from.x, to.x) + box_.x0 - side, std::max(from.y, to.y) + hair,
        std::min(from.z, to.z) + box_.z0 - side, std::max(from.x, to.x) + box_.x1 + side,
        std::max(from.y, to.y) + box_.y1 - box_.y0, std::max(from.z, to.z) + box_.z1 + side};
    return engine::has_room(body);
  }

  bool is_harmful(Vec feet) {
    return any_node_under(feet, [&](Vec middle) {
      const auto [known, is_new] = harmful_.try_emplace(cell_at(middle), false);
      if (is_new) known->second = !harm(middle).empty() || (avoids_portals_ && is_portal(cell_at(middle)));
      return known->second;
    });
  }

  // Its rider sits half a node behind its middle, wherever that is when it turns, and it doesn't keep quite straight.
  bool is_beside_harm(Vec feet) {
    constexpr double seat = 0.6;
    return std::ranges::any_of(next_rows, [&](Pos side) { return is_harmful(feet + seat * Vec(side)); });
  }

  // The nodes over which it stands, by their middles at the height of its feet.
  template <class F> bool any_node_under(Vec feet, F f) const {
    if (!is_wide()) return f(Vec{std::round(feet.x), feet.y, std::round(feet.z)});
    for (const double x : {-0.5, 0.5})
      for (const double z : {-0.5, 0.5})
        if (f(Vec{std::round(feet.x + x), feet.y, std::round(feet.z + z)})) return true;
    return false;
  }

  // Whether there is a rock where its rider has their head.
  bool is_low(Vec feet) const {
    constexpr double head = 1.4;
    const double up = rider_.pos().y - start().y + head;
    return any_node_under(feet, [&](Vec middle) {
      const ItemDef& above = def_at(node_at(middle + Vec{0, up, 0}));
      return above.walkable && above.draw == Draw::cube;
    });
  }

  // Whether its rider would have their head in a roof or in leaves, and see nothing below.
  bool hides_rider(Vec feet) const {
    const Vec seat{0, rider_.pos().y - start().y, 0}, eye{0, rider_.eye_pos().y - start().y, 0};
    return any_node_under(feet, [&](Vec middle) {
      const bool goes_through = is_portal(node_at(middle + Vec{0, 0.1, 0}));  // below the frame, and on at once
      return !goes_through && roof_at_head(middle + seat, middle + eye);
    });
  }

  // Up there its way soon ends, and it may be long back down.
  bool is_on_leaves(Vec feet) const {
    return any_node_under(feet, [](Vec middle) {
      return def_at(node_at(middle - Vec{0, 0.1, 0})).draw == Draw::allfaces;
    });
  }

  bool is_on_fence(Vec feet) const {
    return any_node_under(feet, [](Vec middle) {
      const ItemDef& below = def_at(node_at(middle - Vec{0, 0.6, 0}));  // it is higher than its node
      return below.groups["fence"] || below.groups["fence_gate"];
    });
  }

  // At one of those nodes.
  std::string harm(Vec feet) const {
    const ItemDef& below = def_at(node_at(feet - Vec{0, 0.1, 0}));
    if (!is_floated_on(below) && is_swum_in(below) && below.damage_per_second > 0) return called(below.name);
    return harm_at(rider_, feet);
  }

 private:
  bool is_wide() const { return box_.x1 - box_.x0 > 1; }
  bool is_floated_on(const ItemDef& liquid) const { return floats_on_ && liquid.groups[*floats_on_]; }

  const Player rider_;
  const Object mount_;
  const Box box_;
  const bool avoids_portals_;
  std::optional<Name> floats_on_;
  std::unordered_map<Pos, bool> harmful_;
};

// Whether it comes there by itself, as long as it is led straight.
bool is_straight(Land& land, Vec from, Vec to) {
  constexpr double every = 0.25, margin = 0.12, less_wide = 0.3;
  const Vec way{to.x - from.x, 0, to.z - from.z};
  const int steps = static_cast<int>(std::ceil(length(way) / every));
  Vec feet = from;
  for (int i = 1; i <= steps; ++i) {
    Vec next = from + way * (1.0 * i / steps);
    const auto ground = land.ground_under(next, feet.y + 1, 1 + highest_jump, less_wide);
    const auto step = land.ground_under(next, feet.y + 1, 1 + highest_jump);
    if (!ground || !step) return false;
    next.y = step->height;
    const Vec afloat = next + Vec{0, 1, 0};  // as it may come over shallows
    if (land.floats_on_at(afloat) && !land.has_room(afloat, afloat)) return false;
    if (!land.has_room(feet, next, next.y > feet.y + hair ? 0 : margin) || land.is_harmful(next) ||
        land.is_beside_harm(next))
      return false;
    feet = next;
  }
  return std::abs(feet.y - to.y) < 0.1;
}

class TrailSearch {
 public:
  TrailSearch(Player rider, Vec goal, bool stays_out, const std::vector<Vec>& shut, double deepest, int longest_low = 2)
      : land_(rider, goal.y == any_height || !is_portal(node_at(goal))),
        goal_(goal),
        stays_out_(stays_out),
        shut_(shut),
        deepest_(deepest),
        longest_low_(longest_low),
        fuses_(burning_fuses(rider)) {}

  Way find(const std::function<bool(Vec feet)>& will_do, std::size_t most) {
    const Vec begin = begin_of_way();
    const Vec afloat{begin.x, land_.start().y, begin.z};  // above shallows in which it could stand, too
    const bool floats = afloat.y > begin.y + hair && land_.floats_on_at(afloat);
    reach({begin, cell_at(begin), 0, 0, floats ? std::optional(afloat.y) : std::nullopt});
    Pos nearest = cell_at(begin);
    double least = badness(begin, 0);
    constexpr std::size_t a_few = 200;
    std::optional<Pos> under_roof;  // as long as no other place will do
    while (!open_.empty() && known_.size() < most) {
      const Open next = open_.top();
      open_.pop();
      const Known at = known_[next.cell];
      if (next.cost > at.cost) continue;
      if (land_.any_node_under(at.feet, will_do)) {
        if (!land_.hides_rider(at.feet)) return {way_to(next.cell), true};
        if (!under_roof) most = std::min(most, known_.size() + a_few);
        if (!under_roof) under_roof = next.cell;
      }
      if (const double bad = badness(at.feet, at.cost); bad < least && (!stays_out_ || is_in_daylight(at.feet))) {
        least = bad;
        nearest = next.cell;
      }
      for (const Pos side : next_rows) step(next.cell, at, at.feet + Vec(side));
    }
    if (under_roof) return {way_to(before_roof(*under_roof)), true};
    return {way_to(nearest), false};
  }

  // Whether only few places can be reached from there, and not the one where the animal is.
  bool is_pit(Vec feet) {
    constexpr std::size_t few = 400;
    const Pos here = cell_at(begin_of_way());
    reach({feet, cell_at(feet), 0});
    while (!open_.empty() && known_.size() < few) {
      const Open next = open_.top();
      open_.pop();
      const Known at = known_[next.cell];
      for (const Pos side : next_rows) step(next.cell, at, at.feet + Vec(side));
    }
    return known_.size() < few && !known_.contains(here);
  }

 private:
  struct Known {
    Vec feet;
    Pos before;
    double cost;
    int low = 0;                   // steps with the rider's head in a rock
    std::optional<double> afloat;  // the height at which it still swims
  };
  struct Open {
    double estimate, cost;
    Pos cell;
    bool operator<(const Open& other) const { return estimate > other.estimate; }
  };

  // The last step before it. Farther under a roof the place itself has to do.
  Pos before_roof(Pos end) const {
    const Pos before = known_.at(end).before;
    return land_.hides_rider(known_.at(before).feet) ? end : before;
  }

  // From wherever it stands into the next row in which it has room.
  Vec begin_of_way() {
    const Vec start = land_.start();
    const double off = land_.off_middle();
    std::optional<Vec> nearest;
    for (const double x : {-1, 0, 1})
      for (const double z : {-1, 0, 1}) {
        Vec place{std::round(start.x - off) + off + x, start.y, std::round(start.z - off) + off + z};
        const auto ground = land_.ground_under(place, start.y + highest_jump, deepest_step + highest_jump);
        if (!ground) continue;
        place.y = ground->height;
        const auto away = [&](Vec there) {
          constexpr double through_fire = 10;
          const bool is_harmful =
              land_.is_harmful(there) || land_.is_harmful({(start.x + there.x) / 2, there.y, (start.z + there.z) / 2});
          return std::hypot(there.x - start.x, there.z - start.z) + (is_harmful ? through_fire : 0);
        };
        const auto corner = land_.has_room(start, place) ? std::optional(start) : corner_before(start, place);
        if (!corner || (nearest && away(place) >= away(*nearest))) continue;
        nearest = place;
        corner_ = corner;
      }
    return nearest.value_or(Vec{std::round(start.x - off) + off, start.y, std::round(start.z - off) + off});
  }

  // Out of a gap between two posts it goes straight, and then aside.
  std::optional<Vec> corner_before(Vec start, Vec place) const {
    for (const Vec corner : {Vec{start.x, place.y, place.z}, Vec{place.x, place.y, start.z}})
      if (land_.has_room(start, corner) && land_.has_room(corner, place)) return corner;
    return {};
  }

  // Nobody makes a long way round for a little.
  double badness(Vec feet, double cost) const {
    constexpr double high_up = 12, steep = 3;
    const Vec left = goal_ - feet;
    // Who is in a cave, and wants to a place on the land, isn't led farther down.
    const bool is_on_map = goal_.y == any_height;
    const double down = is_on_map && !is_in_daylight(feet) ? steep * std::max(0.0, land_.start().y - feet.y) : 0;
    return std::hypot(left.x, is_on_map ? 0 : left.y, left.z) + down + 0.05 * cost +
           (land_.is_on_leaves(feet) || land_.is_on_fence(feet) ? high_up : 0);
  }
  static bool is_in_daylight(Vec feet) { return sees_daylight(cell_at(feet).above()); }

  void step(Pos cell, const Known& from, Vec beside) {
    constexpr double effort = 0.5, swimming = 1, no_way_back = 20, in_caves = 3, along_danger = 12, along_wall = 1,
                     in_rock = 10, beside_fuse = 3, over_crowns = 12;
    constexpr double beside_wall = 0.6;
    const double highest = land_.highest_leap(from.feet);
    const auto ground = land_.ground_under(beside, from.feet.y + highest, highest + deepest_);
    if (!ground) return;
    const Vec feet{beside.x, ground->height, beside.z};
    const double up = feet.y - from.feet.y;
    const double least = from.cost + 1 + effort * std::abs(up);
    if (const auto known = known_.find(cell_at(feet)); known != known_.end() && known->second.cost <= least) return;
    const bool is_shut = std::ranges::any_of(shut_, [&](Vec place) {
      return std::hypot(place.x - feet.x, place.z - feet.z) < 1 && std::abs(place.y - feet.y) < 2;  // also up a step
    });
    if (is_shut || !land_.has_room(from.feet, feet)) return;
    std::optional<double> afloat = ground->is_held ? feet.y : from.afloat.value_or(from.feet.y);  // or from a bank
    if (afloat && (*afloat < feet.y || !land_.floats_on_at({feet.x, *afloat, feet.z}))) afloat.reset();
    if (afloat && !land_.has_room({feet.x, *afloat, feet.z}, {feet.x, *afloat, feet.z})) return;
    if (land_.is_harmful(feet) && !land_.is_harmful(from.feet)) return;
    const bool is_risky = std::ranges::any_of(all_around, [&](Pos side) { return land_.is_harmful(feet + Vec(side)); });
    const int low = land_.is_low(feet) ? from.low + 1 : 0;
    if (low > longest_low_) return;
    const Vec over_steps = feet + Vec{0, 1 + 2 * hair, 0};
    const double cost =
        least + (ground->is_held ? swimming : 0) + (up < -highest_jump ? no_way_back : 0) +
        (stays_out_ && !is_in_daylight(feet) ? in_caves : 0) + (is_risky ? along_danger : 0) + (low ? in_rock : 0) +
        (land_.is_on_leaves(feet) ? over_crowns : 0) +
        (land_.has_room(over_steps, over_steps, beside_wall) ? 0 : along_wall) + beside_fuse * nearness_to_fuses(feet);
    reach({feet, cell, cost, low, afloat});
  }

  // Those that hiss follow whoever comes by.
  double nearness_to_fuses(Vec feet) const {
    constexpr double wide_berth = 5;
    double most = 0;
    for (const Vec fuse : fuses_) most = std::max(most, wide_berth - distance(fuse, feet));
    return most;
  }

  void reach(const Known& place) {
    const Pos cell = cell_at(place.feet);
    const auto [known, is_new] = known_.try_emplace(cell, place);
    if (!is_new && known->second.cost <= place.cost) return;
    known->second = place;
    const Vec left = goal_ - place.feet;
    open_.push({place.cost + std::abs(left.x) + std::abs(left.z), place.cost, cell});
  }

  std::vector<Vec> way_to(Pos cell) {
    std::vector<Vec> all;
    for (Pos at = cell;; at = known_[at].before) {
      all.push_back(known_[at].feet);
      if (known_[at].before == at) break;
    }
    std::ranges::reverse(all);
    // Straight on from where it stands, or it would turn aside first.
    if (all.size() > 1 && is_straight(land_, land_.start(), all[1])) all.front() = land_.start();
    else if (corner_ && *corner_ != land_.start()) all.insert(all.begin(), *corner_);
    std::vector<Vec> way{all.front()};
    for (std::size_t i = 0; i + 1 < all.size();) {
      std::size_t next = i + 1;
      while (next + 1 < all.size() && is_straight(land_, all[i], all[next + 1])) ++next;
      way.push_back(all[next]);
      i = next;
    }
    return way;
  }

  Land land_;
  const Vec goal_;
  const bool stays_out_;
  const std::vector<Vec>& shut_;
  const double deepest_;
  const int longest_low_;  // so many steps with the rider's head in a rock
  const std::vector<Vec> fuses_;
  std::optional<Vec> corner_;  // on the way to the first place; where it stands when there is none
  std::unordered_map<Pos, Known> known_;
  std::priority_queue<Open> open_;
};

}  // namespace

std::optional<Pos> roof_at_head(Vec seat, Vec eye) {
  constexpr double shoulders = 0.8;
  const double low = seat.y + shoulders;
  for (Pos node = node_at({eye.x, low, eye.z}); node.y - 0.5 < eye.y; node = node.above()) {
    const auto holds_head = [&](const Box& box) { return node.y + box.y0 < eye.y && node.y + box.y1 > low; };
    if (def_at(node).walkable && std::ranges::any_of(node_boxes(node), holds_head)) return node;
  }
  return {};
}

std::string danger_on_mount(Player rider, Vec feet) {
  const Land land(rider);
  const auto ground = land.ground_under(feet, feet.y + highest_jump, highest_jump + deepest_step);
  if (!ground) return deep_drop;
  std::string harm;
  land.any_node_under({feet.x, ground->height, feet.z}, [&](Vec middle) {
    harm = land.harm(middle);
    return !harm.empty();
  });
  return harm;
}

bool is_low_for_rider(Player rider, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  constexpr std::size_t few = 12'000;
  constexpr int however_long = 1000;
  const std::vector<Vec> shut;
  return TrailSearch(rider, goal, false, shut, highest_jump, however_long).find(will_do, few).arrives;
}

Way find_trail(Player rider, Vec goal, const std::function<bool(Vec feet)>& will_do, bool stays_out,
    const std::vector<Vec>& shut) {
  constexpr std::size_t few = 12'000, many = 200'000;  // all the land around, also where it is steep
  constexpr int far = 112;
  constexpr double almost_there = 3, so_many_times = 2, little = 20;
  const Vec start = rider.parent().pos();
  const auto find = [&](double deepest, std::size_t most) {
    return TrailSearch(rider, goal, stays_out, shut, deepest).find(will_do, most);
  };
  // Nobody rides so far for want of a way back, as along a river to where its bank is low.
  const auto is_detour = [&](const Way& way) {
    return way.arrives && length_of(way, start) > so_many_times * distance(start, way.places.back()) + little;
  };
  const Way near = find(highest_jump, few);
  const Vec left = goal - near.places.back();
  const auto leads_on = [&](const Way& way) {
    return way.arrives && !TrailSearch(rider, goal, stays_out, shut, deepest_step).is_pit(way.places.back());
  };
  if (near.arrives && !is_detour(near)) return near;
  if (!near.arrives && std::hypot(left.x, left.z) < almost_there) {
    const Way down = find(deepest_step, few);
    return leads_on(down) ? down : near;
  }
  load_land(node_at(rider.pos()), far);
  const Way back_and_forth = near.arrives ? near : find(highest_jump, many);
  if (back_and_forth.arrives && !is_detour(back_and_forth)) return back_and_forth;
  const Way down = find(deepest_step, many);
  const bool is_shorter =
      !back_and_forth.arrives || so_many_times * length_of(down, start) < length_of(back_and_forth, start);
  return is_shorter && leads_on(down) ? down : back_and_forth;
}

}  // namespace engine
