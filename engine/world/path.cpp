// Ways on foot, from node to node.
#include <algorithm>
#include <queue>
#include <unordered_map>
#include "engine/world/map.h"
#include "engine/world/path.h"

namespace engine {
namespace {

constexpr Pos ways[4] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

class Search {
 public:
  Search(Pos from, Pos to, int distance, int max_climb, int max_drop, const HasRoom& has_room, const Detour& detour)
      : low_(low_corner(from, to) - Pos{distance, distance, distance}),
        high_(high_corner(from, to) + Pos{distance, distance, distance}),
        max_climb_(max_climb),
        max_drop_(max_drop),
        has_room_(has_room),
        detour_(detour) {}

  bool blocked(Pos pos) const { return def_at(pos).walkable; }
  // So does an open door, beside its leaf.
  bool lets_through(Pos pos) { return !blocked(pos) || (has_room_ && has_room(pos)); }

  // Where one comes to stand who steps into a free node; nothing when the ground lies too deep.
  std::optional<Pos> land(Pos pos) const {
    for (int drop = 0; drop <= max_drop_; ++drop)
      if (blocked(pos.below(drop + 1))) return pos.below(drop);
    return {};
  }

  std::optional<std::vector<Pos>> way(Pos from, Pos to) {
    reach(from, from, 0, to);
    while (!open_.empty()) {
      const Open next = open_.top();
      open_.pop();
      if (next.pos == to) return way_back(from, to);
      const int cost = seen_[next.pos].cost;
      if (next.cost != cost) continue;  // a shorter way to it was found since
      for (Pos step : ways)
        if (const std::optional<Pos> stand = walk(next.pos, step))
          if (const int now = cost + 1 + std::abs(stand->y - next.pos.y); is_shorter(*stand, now) && fits(*stand, to))
            if (const int in_all = now + (detour_ ? detour_(*stand) : 0); is_shorter(*stand, in_all))
              reach(*stand, next.pos, in_all, to);
    }
    return {};
  }

 private:
  struct Seen {
    Pos before;
    int cost;
  };
  struct Open {
    int estimate, cost;
    std::uint64_t order;
    Pos pos;
    bool operator<(const Open& other) const {
      return estimate != other.estimate ? estimate > other.estimate : order < other.order;
    }
  };

  // Most nodes are reached from several sides.
  bool has_room(Pos pos) {
    const auto [answer, is_new] = rooms_.try_emplace(pos);
    if (is_new) answer->second = has_room_(pos);
    return answer->second;
  }

  // Snow and slabs are lower than their node, fences higher.
  static double top_of(Pos pos) {
    const std::vector<Box> boxes = node_boxes(pos);
    return pos.y + (boxes.empty() ? 0.5 : std::ranges::max(boxes, {}, &Box::y1).y1);
  }
  double floor_of(Pos pos) {
    const auto [floor, is_new] = floors_.try_emplace(pos);
    if (is_new) floor->second = top_of(pos.below());
    return floor->second;
  }

  // Nobody jumps much higher than they climb, and onto a fence less. A gate opens.
  bool is_too_high(Pos from, Pos to) {
    constexpr double step = 0.6, spare = 0.2;
    const double floor = floor_of(to), rise = floor - floor_of(from);
    const bool is_fence = floor > to.y - 0.5 + spare;
    return rise > std::max(step, max_climb_ + (is_fence ? step - 1 : spare)) &&
           !def_at(to.below()).groups["fence_gate"];
  }

  // One step to the side: level, down, or up when there is room to climb.
  std::optional<Pos> walk(Pos pos, Pos step) {
    const Pos next = pos + step;
    if (next.x < low_.x || next.z < low_.z || next.x > high_.x || next.z > high_.z) return {};
    std::optional<Pos> stand;
    if (lets_through(next)) {
      stand = land(next);
    } else
      for (int climb = 1; climb <= max_climb_ && next.y + climb <= high_.y && !blocked(pos.above(climb)); ++climb)
        if (!blocked(next.above(climb))) {
          stand = next.above(climb);
          break;
        }
    return stand && stand->y >= low_.y && !is_too_high(pos, *stand) ? stand : std::nullopt;
  }

  bool fits(Pos pos, Pos goal) { return !has_room_ || pos == goal || has_room(pos); }
  bool is_shorter(Pos pos, int cost) const {
    const auto seen = seen_.find(pos);
    return seen == seen_.end() || cost < seen->second.cost;
  }

  void reach(Pos pos, Pos before, int cost, Pos goal) {
    seen_[pos] = {before, cost};
    const Pos left = goal - pos;
    open_.push({cost + std::abs(left.x) + std::abs(left.y) + std::abs(left.z), cost, ++reached_, pos});
  }

  std::vector<Pos> way_back(Pos from, Pos to) {
    std::vector<Pos> way{to};
    while (way.back() != from) way.push_back(seen_[way.back()].before);
    std::reverse(way.begin(), way.end());
    return way;
  }

  const Pos low_, high_;
  const int max_climb_, max_drop_;
  const HasRoom& has_room_;
  const Detour& detour_;
  std::unordered_map<Pos, Seen> seen_;
  std::unordered_map<Pos, bool> rooms_;
  std::unordered_map<Pos, double> floors_;
  std::priority_queue<Open> open_;
  std::uint64_t reached_ = 0;
};

}  // namespace

std::optional<std::vector<Pos>> find_path(
    Pos from, Pos to, int search_distance, int max_climb, int max_drop, const HasRoom& has_room, const Detour& detour) {
  Search search(from, to, std::max(search_distance, 0), max_climb, max_drop, has_room, detour);
  if (!search.lets_through(from) || !search.lets_through(to)) return {};
  // Ends may hang in the air, as those of somebody who jumps do: the way begins and ends on the ground below.
  const std::optional<Pos> start = search.land(from), goal = search.land(to);
  if (!start || !goal) return {};
  std::optional<std::vector<Pos>> way = search.way(*start, *goal);
  if (way && *start != from) way->insert(way->begin(), from);
  if (way && *goal != to) way->push_back(to);
  return way;
}

std::optional<std::vector<Pos>> find_path(Pos from, Pos to, int search_distance, int max_climb, int max_drop) {
  return find_path(from, to, search_distance, max_climb, max_drop, {});
}

}  // namespace engine
