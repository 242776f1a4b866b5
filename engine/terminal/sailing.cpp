#include "engine/terminal/sailing.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <queue>
#include <set>
#include <unordered_map>
#include "engine/defs/harm.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// Roots that stand in it bar the way.
bool is_water(Pos pos) { return def_at(pos).liquid != Liquid::none && !def_at(pos).walkable; }

// On which boats glide, too.
bool is_ice(Pos pos) { return def_at(pos).groups["ice"] && def_at(pos).walkable; }

// It lies in the water of that node, if in any.
Pos surface_under(Vec boat) {
  const Pos inside = node_at(boat);
  return is_water(inside) ? inside : inside.below();
}

// There it falls over an edge, and no boat comes back up.
bool is_fall(Pos surface) {
  constexpr int least = 2;
  for (int i = 0; i <= least; ++i)
    if (def_at(surface.below(i)).liquid != Liquid::flowing) return false;
  return true;
}

// To be looked at next, the most promising first.
struct Open {
  double estimate;
  Pos pos;
  bool operator<(const Open& other) const { return estimate > other.estimate; }
};

class Chart {
 public:
  Chart(Object boat, Pos start, Vec goal) : rises_(boat[rises_in_water]), start_(start), goal_(goal) {
    constexpr double room = 1.7;  // for a boat that passes by
    for (const Object other : objects_near(boat.pos(), farthest)) {
      if (other == boat || !is_obstacle(other) || std::abs(other.pos().y - boat.pos().y) > 1) continue;
      const Box box = other.collision_box();
      const Pos low = node_at(other.pos() + Vec{box.x0 - room, 0, box.z0 - room});
      const Pos high = node_at(other.pos() + Vec{box.x1 + room, 0, box.z1 + room});
      for (int x = low.x; x <= high.x; ++x)
        for (int z = low.z; z <= high.z; ++z) beside_others_.insert({x, start.y, z});
    }
  }

  std::vector<Pos> way() {
    constexpr double near_bank = 8, through_gap = 30;  // where a boat would scrape along, and where it hardly gets in
    constexpr double past_others = 40;
    constexpr double there = 1;
    reach(start_, {0, start_});
    Pos best = start_;
    while (!open_.empty()) {
      const Pos pos = open_.top().pos;
      open_.pop();
      if (!done_.insert(pos).second) continue;
      const Known here = known_[pos];
      // Nobody gets in among roots only to come nearer.
      if (away(pos) < away(best) && (!here.is_in_gap || away(pos) < there)) best = pos;
      if (away(best) < there) break;
      for (const int x : {-1, 0, 1})
        for (const int z : {-1, 0, 1}) {
          const Pos next = surface_beside(pos, {x, 0, z});
          if (done_.contains(next) || !floats(next)) continue;
          if (x && z && !(floats(pos + Pos{x, 0, 0}) && floats(pos + Pos{0, 0, z}))) continue;
          const bool is_gap = !(x && z) && !is_wide(pos, next, {z, 0, x});
          const double effort =
              is_beside_others(next) ? past_others
              : has_room(next)       ? 1
              : is_gap               ? through_gap
                                     : near_bank;
          reach(next, {here.cost + std::hypot(x, z) * effort, pos, here.is_in_gap || (is_gap && !starts_in_gap_)});
        }
    }
    std::vector<Pos> way;
    for (Pos pos = best; pos != start_; pos = known_[pos].before) way.push_back(pos);
    std::ranges::reverse(way);
    return way;
  }

  bool leads_there() {
    if (is_open(Vec(start_), goal_)) return true;
    const std::vector<Pos> way = this->way();
    return !way.empty() && is_there(way.back());
  }
  bool is_there(Pos pos) const { return pos.x == node_at(goal_).x && pos.z == node_at(goal_).z; }

  // Whether no bank lies between them.
  bool is_open(Vec from, Vec to) {
    const int steps = static_cast<int>(2 * distance(from, to)) + 1;
    for (int i = 0; i <= steps; ++i)
      if (!has_room(node_at(from + (to - from) * (1.0 * i / steps)))) return false;
    return true;
  }

  // A boat is as wide as a node: where there is room for two, it keeps off the corners of the banks.
  Vec off_bank(Pos pos) const {
    Vec off{0, 0, 0};
    double squares = 0;
    for (const int x : {-1, 1})
      for (const int z : {-1, 1})
        if (floats(pos + Pos{x, 0, 0}) && floats(pos + Pos{0, 0, z}) && floats(pos + Pos{x, 0, z})) {
          off += Vec{0.5 * x, 0, 0.5 * z};
          ++squares;
        }
    return squares > 0 ? Vec(pos) + off * (1 / squares) : Vec(pos);
  }

 private:
  struct Known {
    double cost;
    Pos before;
    bool is_in_gap = false;
  };

  void reach(Pos pos, const Known& how) {
    const auto known = known_.find(pos);
    if (known != known_.end() && known->second.cost <= how.cost) return;
    known_[pos] = how;
    open_.push({how.cost + away(pos), pos});
  }
  double away(Pos pos) const { return std::hypot(pos.x - goal_.x, pos.z - goal_.z); }
  bool is_beside_others(Pos pos) const { return beside_others_.contains({pos.x, start_.y, pos.z}); }
  // Out of a lake the water runs down into a canal. Only a boat that rises in it comes back up.
  Pos surface_beside(Pos pos, Pos way) const {
    const Pos level = pos + way;
    if (floats(level) || (way.x && way.z)) return level;
    if (!is_water(level)) return level.below();
    return rises_ ? level.above() : level;
  }
  bool floats(Pos pos) const {
    const bool is_near = std::max(std::abs(pos.x - start_.x), std::abs(pos.z - start_.z)) <= farthest;
    if (is_near && starts_on_ice_) return is_ice(pos) && !def_at(pos.above()).walkable;
    return is_near && is_water(pos) && (starts_below_ || !(is_water(pos.above()) || is_fall(pos))) &&
           !def_at(pos.above()).walkable;
  }
  // A boat has to be exactly in the middle between two roots that are one node apart.
  bool is_wide(Pos pos, Pos next, Pos side) const {
    return (floats(pos + side) && floats(next + side)) || (floats(pos - side) && floats(next - side));
  }
  // A boat is wider than a node.
  bool has_room(Pos pos) {
    const auto known = rooms_.find(pos);
    if (known != rooms_.end()) return known->second;
    bool has_room = !is_beside_others(pos);
    for (const int x : {-1, 0, 1})
      for (const int z : {-1, 0, 1}) has_room = has_room && floats(pos + Pos{x, 0, z}) && !is_water(pos + Pos{x, 1, z});
    return rooms_[pos] = has_room;
  }

  static constexpr int farthest = 64;  // nodes to each side
  const bool rises_;
  const Pos start_;
  const bool starts_on_ice_ = is_ice(start_);           // out of a hole in it no boat would come up again
  const bool starts_below_ = is_water(start_.above());  // else it keeps out of waterfalls, where it would sink
  const Vec goal_;
  const bool starts_in_gap_ = !is_wide(start_, start_, {1, 0, 0}) || !is_wide(start_, start_, {0, 0, 1});
  std::set<Pos> beside_others_;
  std::map<Pos, Known> known_;
  std::map<Pos, bool> rooms_;
  std::set<Pos> done_;
  std::priority_queue<Open> open_;
};

// The sea as one sees it on a map, where each square is some nodes wide.
class SeaMap {
 public:
  SeaMap(Pos start, Vec goal) : start_(start), from_(square_at(start)), to_(square_at(goal)) {}

  // The squares from there to the goal, or to where one lands best when it lies ashore. None into unknown waters.
  std::vector<Pos> way() {
    constexpr std::size_t many = 400'000;
    constexpr double sailing = 0.2;  // as hard as the same way on foot
    reach(from_, {0, from_});
    Pos end = from_;
    double least = away(from_);
    const bool is_ashore = !is_open(to_);
    const auto may_be_better = [&] { return !is_ashore || sailing * open_.top().estimate < least; };
    while (is_known(to_) && !open_.empty() && known_.size() < many && may_be_better()) {
      const Pos square = open_.top().pos;
      open_.pop();
      const Known here = known_[square];
      if (square == to_ || away(square) + sailing * here.cost < least) {
        end = square;
        least = away(square) + sailing * here.cost;
      }
      if (square == to_) break;
      for (const int x : {-1, 0, 1})
        for (const int z : {-1, 0, 1}) {
          const Pos next = square + Pos{x, 0, z}, first = square + Pos{x, 0, 0}, other = square + Pos{0, 0, z};
          if (next == square) continue;
          if (!(leads(square, first) && leads(first, next) && leads(square, other) && leads(other, next))) continue;
          reach(next, {here.cost + std::hypot(x, z), square});
        }
    }
    std::vector<Pos> way;
    for (Pos square = end; square != from_; square = known_[square].before) way.push_back(square);
    std::ranges::reverse(way);
    return way;
  }
  Vec middle_of(Pos square) const {
    constexpr double middle = (side - 1) / 2.0;
    return {square.x * side + middle, start_.y * 1.0, square.z * side + middle};
  }

 private:
  static constexpr int side = 2, farthest = 500;  // nodes; squares
  struct Known {
    double cost;
    Pos before;
  };

  static Pos square_at(Vec place) {
    return {static_cast<int>(std::floor(place.x / side)), 0, static_cast<int>(std::floor(place.z / side))};
  }
  void reach(Pos square, const Known& how) {
    const auto [known, is_new] = known_.try_emplace(square, how);
    if (!is_new && known->second.cost <= how.cost) return;
    known->second = how;
    open_.push({how.cost + away(square), square});
  }
  double away(Pos square) const { return std::hypot(square.x - to_.x, square.z - to_.z); }
  bool is_known(Pos square) const { return load_block(block_of({square.x * side, start_.y, square.z * side})); }
  using Water = std::array<std::array<bool, side>, side>;  // by x and z
  const Water& water_in(Pos square) {
    const auto [known, is_new] = squares_.try_emplace(square);
    const bool is_far = std::max(std::abs(square.x - from_.x), std::abs(square.z - from_.z)) > farthest;
    for (int x = 0; is_new && !is_far && x < side; ++x)
      for (int z = 0; z < side; ++z) known->second[x][z] = is_sea({square.x * side + x, start_.y, square.z * side + z});
    return known->second;
  }
  // A narrow river covers half of a square. A bank may run across one from corner to corner.
  bool is_open(Pos square) {
    const Water& water = water_in(square);
    return (water[0][0] && water[1][1])
               ? water[0][1] || water[1][0]
               : (water[0][0] || water[1][1]) && (water[0][1] || water[1][0]);
  }
  // Squares side by side: a bank may run between them.
  bool leads(Pos from, Pos to) {
    if (from == to) return true;
    if (!is_open(from) || !is_open(to)) return false;
    const Pos way = to - from;
    const Water &here = water_in(from), &there = water_in(to);
    for (int i = 0; i < side; ++i) {
      const int near = way.x + way.z > 0 ? 1 : 0, far = 1 - near;
      if (way.x ? here[near][i] && there[far][i] : here[i][near] && there[i][far]) return true;
    }
    return false;
  }
  static bool is_sea(Pos pos) {
    return load_block(block_of(pos)) && is_water(pos) && !is_water(pos.above()) && !def_at(pos.above()).walkable;
  }

  const Pos start_, from_, to_;
  std::unordered_map<Pos, Known> known_;
  std::unordered_map<Pos, Water> squares_;
  std::priority_queue<Open> open_;
};

}  // namespace

std::optional<Vec> next_at_sea(Object boat, Vec goal) {
  constexpr double near = 60;
  constexpr std::size_t stage = 24;  // squares
  const Pos start = surface_under(boat.pos());
  if (!is_water(start)) return {};
  const Vec end{goal.x, static_cast<double>(start.y), goal.z};
  const bool is_near = std::hypot(end.x - start.x, end.z - start.z) < near;
  // Round a long cape it is far to a place close by.
  if (is_near && (!is_water(node_at(end)) || Chart(boat, start, end).leads_there())) return {};
  SeaMap map(start, goal);
  const std::vector<Pos> way = map.way();
  return way.size() > stage ? std::optional(map.middle_of(way[stage])) : std::nullopt;
}

bool is_obstacle(Object thing) {
  const Properties& looks = thing.properties();
  return !thing.parent() && !is_creature(thing) && looks.physical && looks.collides_with_objects;
}

bool is_afloat(Vec boat) { return is_water(surface_under(boat)); }
bool is_below_water(Object boat, Vec there) {
  const double head = boat[rises_in_water] ? 1.65 : 0.65;
  return is_water(node_at(there + Vec{0, head, 0}));
}
bool is_over_fall(Vec boat) { return is_fall(surface_under(boat)); }
bool is_in_canal(Vec boat) {
  const Pos pos = surface_under(boat);
  for (const int x : {-1, 1})
    for (const int z : {-1, 1})
      if (is_water(pos + Pos{x, 0, 0}) && is_water(pos + Pos{0, 0, z}) && is_water(pos + Pos{x, 0, z})) return false;
  return is_water(pos);
}

bool is_open_water(Object boat, Vec goal) {
  const Pos start = surface_under(boat.pos());
  return is_water(start) &&
         Chart(boat, start, goal).is_open(Vec(start), {goal.x, static_cast<double>(start.y), goal.z});
}

std::vector<Vec> way_over_water(Object boat, Vec goal) {
  const Pos start = surface_under(boat.pos());
  if (!is_water(start) && !is_ice(start)) return {goal};
  const Vec end{goal.x, static_cast<double>(start.y), goal.z};
  Chart chart(boat, start, end);
  if (chart.is_open(Vec(start), end)) return {goal};
  const std::vector<Pos> way = chart.way();
  const bool arrives = !way.empty() && chart.is_there(way.back());
  if (is_ice(start) && !arrives) return {goal};  // on the ice it may glide on ashore
  // Straight on as far as the water is open: boats turn slowly.
  std::vector<Vec> places;
  Vec from(start);
  for (std::size_t i = 0; i < way.size(); ++i) {
    if (i + 1 < way.size() && chart.is_open(from, Vec(way[i + 1]))) continue;
    from = Vec(way[i]);
    places.push_back(chart.off_bank(way[i]));
  }
  if (places.empty()) return {boat.pos()};  // straight on it might come under a waterfall
  if (arrives) places.back() = goal;
  return places;
}

}  // namespace engine
