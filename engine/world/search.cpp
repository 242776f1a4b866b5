// Looking for nodes in a box and around a point. The content sets of the blocks say where it is worth looking.
#include <algorithm>
#include "engine/defs/id_set.h"
#include "engine/world/map.h"

namespace engine {
namespace {

// The contents must name every id in the block: one that is absent makes the search skip its
// nodes. One too many only costs a scan.
bool may_hold_any(const Block& block, const IdSet& wanted) {
  return std::any_of(block.contents.begin(), block.contents.end(), [&](std::uint16_t id) { return wanted[id]; });
}

// The part of a block that lies in a box.
struct Range {
  Pos low, high;
  // Takes the inner of the two bounds on each axis. Block 1 covers x 16 to 31; with a box from 3
  // to 20 that leaves 16 to 20. If they don't meet, low passes high and empty() tells.
  Range(Pos block, Pos box_low, Pos box_high)
      : low(high_corner(block * Block::side, box_low)),
        high(low_corner(block * Block::side + Pos{15, 15, 15}, box_high)) {}
  bool empty() const { return low.x > high.x || low.y > high.y || low.z > high.z; }
};

// Counts both corners. The first factor is widened so that the whole product is: a box of 2501
// blocks a side holds over 15 billion.
long long volume(Pos low, Pos high) {
  return static_cast<long long>(high.x - low.x + 1) * (high.y - low.y + 1) * (high.z - low.z + 1);
}

// A block in which something may be found; without one the place isn't loaded and counts as full of "ignore".
struct Candidate {
  // Position in blocks, not in nodes.
  Pos at;
  Block* block;
};

// Lists the blocks worth scanning by z, then y, then x, which each_match() needs for its grouping.
std::vector<Candidate> candidates(Pos low, Pos high, const IdSet& wanted) {
  const Pos first = block_of(low), last = block_of(high);
  std::vector<Candidate> found;
  const auto look = [&](Pos at, Block* block) {
    if (block ? may_hold_any(*block, wanted) : wanted[ignore_id]) found.push_back({at, block});
  };
  // Going through the loaded blocks is shorter when the box spans more blocks than that. It can't
  // serve a search for "ignore", which has to visit the places that have no block.
  if (!wanted[ignore_id] && volume(first, last) > static_cast<long long>(loaded_blocks().size())) {
    for (Block* block : loaded_blocks())
      if (!Range(block->at, low, high).empty()) look(block->at, block);
    // Brings the loaded blocks into the order that the loops below give by themselves.
    std::sort(found.begin(), found.end(), [](const Candidate& a, const Candidate& b) {
      return a.at.z != b.at.z ? a.at.z < b.at.z : a.at.y != b.at.y ? a.at.y < b.at.y : a.at.x < b.at.x;
    });
    return found;
  }
  for (int z = first.z; z <= last.z; ++z)
    for (int y = first.y; y <= last.y; ++y)
      for (int x = first.x; x <= last.x; ++x) look({x, y, z}, find_block({x, y, z}));
  return found;
}

// Calls found(position, id) for every match in a box, by z, then y, then x.
template <class F> void each_match(Pos corner, Pos other_corner, const Filters& filters, F found) {
  const Pos low = low_corner(corner, other_corner), high = high_corner(corner, other_corner);
  const IdSet& wanted = ids_of(filters);
  const std::vector<Candidate> all = candidates(low, high, wanted);
  // Blocks with the same z form a layer, and those with the same y within it a row. Each line of
  // nodes runs through all blocks of its row before y goes up, so the order holds across block
  // borders: (17,2,3) comes before (3,3,3).
  for (auto layer = all.begin(), layer_end = layer; layer != all.end(); layer = layer_end) {
    while (layer_end != all.end() && layer_end->at.z == layer->at.z) ++layer_end;
    for (int z = Range(layer->at, low, high).low.z; z <= Range(layer->at, low, high).high.z; ++z)
      for (auto row = layer, row_end = layer; row != layer_end; row = row_end) {
        while (row_end != layer_end && row_end->at.y == row->at.y) ++row_end;
        for (int y = Range(row->at, low, high).low.y; y <= Range(row->at, low, high).high.y; ++y)
          for (auto part = row; part != row_end; ++part) {
            const Range range(part->at, low, high);
            if (!part->block) {
              for (int x = range.low.x; x <= range.high.x; ++x) found(Pos{x, y, z}, ignore_id);
              continue;
            }
            // Neighbours along x lie next to each other in ids, so the pointer just steps along
            // with x.
            const std::uint16_t* id = part->block->ids + cell_of({range.low.x, y, z});
            for (int x = range.low.x; x <= range.high.x; ++x, ++id)
              if (wanted[*id]) found(Pos{x, y, z}, *id);
          }
      }
  }
}

// The nearest match so far: by shells of the cube, then by true distance, then by z, y and x.
class Nearest {
 public:
  Nearest(Vec middle, Pos low, Pos high, const IdSet& wanted)
      : middle_(middle), centre_(node_at(middle)), low_(low), high_(high), wanted_(wanted) {}

  // The shell is the largest distance on one axis from the centre node, while the true distance
  // runs from the exact middle. Seen from (0,0,0), (-2,2,2) in shell 2 beats (3,0,0) in shell 3,
  // although its squared distance is 12 against 9.
  void look_at(Pos pos) {
    const Pos d = pos - centre_;
    const int shell = std::max({std::abs(d.x), std::abs(d.y), std::abs(d.z)});
    const Vec v = Vec(pos) - middle_;
    const double distance = dot(v, v);
    if (shell > shell_ || (shell == shell_ && distance > distance_)) return;
    // On a full tie the lower z, y, x wins, so the result doesn't depend on the order in which
    // blocks are visited.
    if (shell == shell_ && distance == distance_ &&
        !(pos.z != found_.z     ? pos.z < found_.z
            : pos.y != found_.y ? pos.y < found_.y
                                : pos.x < found_.x))
      return;
    shell_ = shell;
    distance_ = distance;
    found_ = pos;
  }
  void look_through(Pos at, Block* block) {
    // Each match shrinks the cube that later blocks are cut to. The shell of the best match stays
    // inside it, because a node there may still be closer or win a tie.
    const Pos reach{shell_, shell_, shell_};
    const Range range(at, high_corner(low_, centre_ - reach), low_corner(high_, centre_ + reach));
    if (range.empty() || (block ? !may_hold_any(*block, wanted_) : !wanted_[ignore_id])) return;
    for (int z = range.low.z; z <= range.high.z; ++z)
      for (int y = range.low.y; y <= range.high.y; ++y)
        for (int x = range.low.x; x <= range.high.x; ++x)
          if (wanted_[block ? block->ids[cell_of({x, y, z})] : ignore_id] && Pos{x, y, z} != centre_)
            look_at({x, y, z});
  }
  int shell() const { return shell_; }
  std::optional<Pos> found() const { return shell_ == far ? std::optional<Pos>() : found_; }

 private:
  // Means nothing found yet. It is larger than any reach in use, and still small enough to add to
  // a coordinate without overflow.
  static constexpr int far = 1 << 20;
  const Vec middle_;
  const Pos centre_, low_, high_;
  // Only a reference: the set must outlive the search.
  const IdSet& wanted_;
  int shell_ = far;
  double distance_ = 0;
  Pos found_{};
};

}  // namespace

std::vector<Pos> find_nodes(Pos corner, Pos other_corner, const Filters& filters) {
  std::vector<Pos> found;
  each_match(corner, other_corner, filters, [&](Pos pos, std::uint16_t) { found.push_back(pos); });
  return found;
}

std::vector<Pos> find_nodes_under_air(Pos corner, Pos other_corner, const Filters& filters) {
  std::vector<Pos> found;
  each_match(corner, other_corner, filters, [&](Pos pos, std::uint16_t) {
    // The node above may lie outside the box or in another block, so it is looked up in the map.
    if (id_at(pos.above()) == air_id) found.push_back(pos);
  });
  return found;
}

// Groups stand in the order of their first match, and a name without matches gets none.
std::vector<std::pair<Name, std::vector<Pos>>> find_nodes_by_name(
    Pos corner, Pos other_corner, const Filters& filters) {
  std::vector<std::pair<Name, std::vector<Pos>>> found;
  each_match(corner, other_corner, filters, [&](Pos pos, std::uint16_t id) {
    const Name name = item_of_id(id).name;
    auto group = std::find_if(found.begin(), found.end(), [&](const auto& g) { return g.first == name; });
    // insert() may move the groups, so the iterator is taken anew from its result.
    if (group == found.end()) group = found.insert(group, {name, {}});
    group->second.push_back(pos);
  });
  return found;
}

int count_nodes(Pos corner, Pos other_corner, const Filters& filters) {
  int count = 0;
  each_match(corner, other_corner, filters, [&](Pos, std::uint16_t) { ++count; });
  return count;
}

// The radius bounds a cube and not a ball: with radius 2 around (0,0,0) the node (-2,2,2) counts.
std::optional<Pos> find_node_near(Vec middle, double radius, const Filters& filters, bool with_middle) {
  constexpr double rounding = 1e-6, widest = 65535;  // positions that went through text; beyond the world
  // Written as a negation so that a NaN radius is turned away along with negative ones.
  if (!is_finite(middle) || !(radius >= 0)) return {};
  const Pos centre = node_at(middle);
  const IdSet& wanted = ids_of(filters);
  // Comes before the box is worked out: the node whose cube holds the point counts even if its
  // centre lies further away than the radius.
  if (with_middle && wanted[id_at(centre)]) return centre;

  // The cap keeps a radius such as 1e9 within int. The small addition saves nodes right on the
  // edge: from 5.0000004 with radius 2, x 3 is still inside.
  const double reach = std::min(radius, widest) + rounding;
  const Pos low{static_cast<int>(std::ceil(middle.x - reach)), static_cast<int>(std::ceil(middle.y - reach)),
      static_cast<int>(std::ceil(middle.z - reach))};
  const Pos high{static_cast<int>(std::floor(middle.x + reach)), static_cast<int>(std::floor(middle.y + reach)),
      static_cast<int>(std::floor(middle.z + reach))};
  Nearest nearest(middle, low, high, wanted);
  const Pos first = block_of(low), last = block_of(high), home = block_of(centre);
  // Loaded blocks come in no useful order, so this way can't stop early, but Nearest gives the
  // same result either way.
  if (!wanted[ignore_id] && volume(first, last) > 8 * static_cast<long long>(loaded_blocks().size())) {
    for (Block* block : loaded_blocks()) nearest.look_through(block->at, block);
    return nearest.found();
  }
  // Shells of blocks, until the next one is further away than what was found.
  const Pos before = home - first, behind = last - home;
  const int shells = std::max({before.x, before.y, before.z, behind.x, behind.y, behind.z});
  // A node in block shell n is at least (n - 1) * 16 + 1 away from the centre. With a match at 5,
  // shell 1 is still searched as 5 > 0, but shell 2 is not as 5 is below 16.
  for (int shell = 0; shell <= shells && nearest.shell() > (shell - 1) * Block::side; ++shell)
    for (int z = std::max(home.z - shell, first.z); z <= std::min(home.z + shell, last.z); ++z)
      for (int y = std::max(home.y - shell, first.y); y <= std::min(home.y + shell, last.y); ++y) {
        const bool face = std::abs(z - home.z) == shell || std::abs(y - home.y) == shell;
        // A row on a face of the cube is walked in full. Elsewhere only its two ends belong to the
        // shell, so for shell 2 x jumps from -2 to +2. Clipping x by a test keeps that step
        // intact.
        for (int x = home.x - shell; x <= home.x + shell; x += face || shell == 0 ? 1 : 2 * shell)
          if (x >= first.x && x <= last.x) nearest.look_through({x, y, z}, find_block({x, y, z}));
      }
  return nearest.found();
}

}  // namespace engine
