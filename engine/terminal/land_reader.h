// The land as who looks for a way reads it, hundreds of thousands of times.
#pragma once
#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>
#include <optional>
#include <unordered_map>
#include "engine/terminal/way.h"
#include "engine/world/map.h"

namespace engine {

// What matters here of a definition, which is so large that a few of them would fill the fast memory.
struct NodeKind {
  bool is_read : 1, is_unknown : 1, walkable : 1, is_cube : 1, is_swum_in : 1, climbable : 1, is_leaves : 1,
      may_be_door : 1, may_go_off : 1, may_hurt : 1, is_portal : 1, lets_pass : 1;
  static constexpr NodeKind air() { return {.is_read = true}; }
  static constexpr NodeKind rock() { return {.is_read = true, .walkable = true, .is_cube = true}; }
  friend constexpr bool operator==(NodeKind, NodeKind) = default;
};

// Nodes at places that lie close together: each of the blocks that they are in is looked up once. It ends with the
// step, after which blocks may be gone.
class LandReader {
 public:
  // Who reads a lot makes out first, of each block, where there is air or rock, or what is like them for who walks:
  // that is an eighth of the memory, and one look tells of sixteen nodes above each other.
  explicit LandReader(bool reads_a_lot = false);
  void forget() {  // after new land was made
    for (Seen& seen : near_) seen = {};
    all_.clear();
  }

  [[gnu::always_inline]] NodeKind kind_at(Pos pos) {
    const Pos at = block_of(pos);
    const Seen& seen = place_for(at);
    if (seen.at != at && !find(at)) return kind_of(ignore_id);
    if (seen.columns) {
      const Column& column = seen.columns[column_of(pos)];
      if (column.air >> (pos.y & 15) & 1) return NodeKind::air();
      if (column.rock >> (pos.y & 15) & 1) return NodeKind::rock();
    }
    return kind_of(seen.block->ids[cell_of(pos)]);
  }
  const ItemDef& def_at(Pos pos) { return item_of_id(id_at(pos)); }

  // As the function of that name, which isn't inline.
  [[gnu::always_inline]] static Pos node_at(Vec v) { return {nearest(v.x), nearest(v.y), nearest(v.z)}; }
  Pos cell_of_feet(Vec feet) {
    const Pos cell = node_at(feet + Vec{0, 0.1, 0});
    const bool is_near_top = feet.y + 0.15 >= cell.y + 0.5;
    return is_near_top && kind_at(cell).walkable ? cell.above() : cell;  // mud is a little lower than its node
  }
  bool is_under_water(Vec feet);  // also the head

  // Most land holds nothing that hurts near a place: then nobody looks at each of its nodes.
  bool is_calm(Pos cell) {
    constexpr int around = 2;
    const Pos reach{around, around, around}, low = block_of(cell - reach), high = block_of(cell + reach.above());
    for (int x = low.x; x <= high.x; ++x)
      for (int y = low.y; y <= high.y; ++y)
        for (int z = low.z; z <= high.z; ++z)
          if (const Seen* seen = looked_at({x, y, z}); seen && seen->may_hurt) return false;
    return true;
  }
  // Nor something to climb.
  bool holds_ladder(Pos low, Pos high) {
    for (Pos at = block_of(low); at.y <= block_of(high).y; at = at.above())
      if (const Seen* seen = looked_at(at); seen && seen->holds_ladder) return true;
    return false;
  }

  // What is in the way of a body there, as far as one look tells.
  enum class InWay { nothing, rock, unsure };
  InWay look_for_room(const Box& body) {
    const Pos low = node_at({body.x0, body.y0 - 1, body.z0}), high = node_at({body.x1, body.y1, body.z1});
    const int count = high.y - low.y + 1;
    if (!reads_a_lot_ || count > Block::side) return InWay::unsure;
    std::uint32_t all = 0, touched = 0;  // a bit for each height
    for (int i = 0; i < count; ++i) {
      all |= 1u << i;
      if (low.y + i + 0.5 > body.y0 + touch && low.y + i - 0.5 < body.y1 - touch) touched |= 1u << i;
    }
    InWay in_way = InWay::nothing;
    for (int x = low.x; x <= high.x; ++x)
      for (int z = low.z; z <= high.z; ++z) {
        const int up = low.y & 15;
        const Column first = column_at({x, low.y, z});
        std::uint32_t air = first.air >> up, rock = first.rock >> up;
        if (up + count > Block::side) {
          const Column second = column_at({x, high.y, z});
          air |= std::uint32_t{second.air} << (Block::side - up);
          rock |= std::uint32_t{second.rock} << (Block::side - up);
        }
        const bool is_beside =
            body.x0 >= x + 0.5 - touch || body.x1 <= x - 0.5 + touch || body.z0 >= z + 0.5 - touch ||
            body.z1 <= z - 0.5 + touch;
        if ((rock & touched) && !is_beside) return InWay::rock;
        if (((air | rock) & all) != all) in_way = InWay::unsure;
      }
    return in_way;
  }

  // Whether a node keeps a body from there, of those that `stops`. Fences reach up into the node above.
  template <class F> bool is_stopped(const Box& body, F stops) {
    const Pos low = node_at({body.x0, body.y0 - 1, body.z0}), high = node_at({body.x1, body.y1, body.z1});
    for (int y = low.y; y <= high.y; ++y)
      for (int x = low.x; x <= high.x; ++x)
        for (int z = low.z; z <= high.z; ++z) {
          const Pos pos{x, y, z};
          const NodeKind kind = kind_at(pos);
          if (!kind.walkable && !kind.is_unknown) continue;
          if (kind.is_unknown || kind.is_cube) {
            if (overlap(body, cube, pos) && (kind.is_unknown || stops(pos))) return true;
            continue;
          }
          const auto is_touched = [&](const Box& box) { return overlap(body, box, pos); };
          if (std::ranges::any_of(node_boxes(pos), is_touched) && stops(pos)) return true;
        }
    return false;
  }

  std::optional<Ground> ground_under(Vec feet, double deep) {
    const double lowest = feet.y - deep;
    const int x = round(feet.x), z = round(feet.z);
    for (int y = nearest(feet.y + 0.1); y + 0.5 >= lowest - touch; --y) {
      if (reads_a_lot_) {  // down through the air at once
        const std::uint32_t others = ~column_at({x, y, z}).air & ((2u << (y & 15)) - 1);
        y = (y & ~15) + (others ? static_cast<int>(std::bit_width(others)) - 1 : 0);
        if (!others || y + 0.5 < lowest - touch) continue;
      }
      const Pos pos{x, y, z};
      const NodeKind kind = kind_at(pos);
      if (kind.is_unknown) return {};
      if (kind.is_cube && y + 0.5 <= feet.y + touch) {
        const Pos above{nearest(feet.x), y + 1, nearest(feet.z)};
        return Ground{y + 0.5, kind_at(above).is_swum_in};
      }
      if (const auto top = kind.walkable ? top_in(pos, feet.y) : std::nullopt; top && *top >= lowest - touch)
        return Ground{*top, kind_at(cell_of_feet({feet.x, *top, feet.z})).is_swum_in};  // as on a sunken chest
      if (kind.is_swum_in || kind.climbable) return Ground{std::min(y - 0.5, feet.y), true};
    }
    return {};
  }
  // The highest thing in that node on which a foot finds hold, not above `highest`.
  std::optional<double> top_in(Pos pos, double highest) {
    constexpr double foot = 0.28;
    const NodeKind kind = kind_at(pos);
    if (kind.is_cube) return pos.y + 0.5 <= highest + touch ? std::optional(pos.y + 0.5) : std::nullopt;
    std::optional<double> top;
    if (!kind.walkable) return top;
    for (const Box& box : node_boxes(pos)) {
      const double height = pos.y + box.y1;
      if (box.x0 < foot && box.x1 > -foot && box.z0 < foot && box.z1 > -foot && height <= highest + touch)
        top = std::max(top.value_or(height), height);
    }
    return top;
  }

 private:
  static constexpr double touch = 0.01;
  static constexpr Box cube{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5};

  [[gnu::always_inline]] static int nearest(double v) {
    v = std::clamp(v + 0.5, -2e9, 2e9);
    const int whole = static_cast<int>(v);
    return v < whole ? whole - 1 : whole;
  }
  static int round(double v) {
    const int whole = static_cast<int>(v);
    return whole == v ? whole : static_cast<int>(std::round(v));
  }
  [[gnu::always_inline]] static bool overlap(const Box& a, const Box& b, Pos at) {
    return a.x0 < b.x1 + at.x - touch && a.x1 > b.x0 + at.x + touch && a.y0 < b.y1 + at.y - touch &&
           a.y1 > b.y0 + at.y + touch && a.z0 < b.z1 + at.z - touch && a.z1 > b.z0 + at.z + touch;
  }

  struct Column {
    std::uint16_t air, rock;  // a bit for each height; neither: something else
  };
  static int column_of(Pos pos) { return (pos.x & 15) | (pos.z & 15) << 4; }
  struct Seen {
    Pos at{std::numeric_limits<int>::max(), 0, 0};
    bool is_looked_at = false, may_hurt = false, holds_ladder = false;
    const Block* block = nullptr;
    const Column* columns = nullptr;
  };
  [[gnu::always_inline]] Seen& place_for(Pos at) { return near_[(at.x & 1) | (at.y & 1) << 1 | (at.z & 1) << 2]; }
  [[gnu::always_inline]] Column column_at(Pos pos) {
    const Pos at = block_of(pos);
    const Seen& seen = place_for(at);
    return seen.at == at || find(at) ? seen.columns[column_of(pos)] : Column{};
  }
  [[gnu::always_inline]] std::uint16_t id_at(Pos pos) {
    const Pos at = block_of(pos);
    const Seen& seen = place_for(at);
    return seen.at == at || find(at) ? seen.block->ids[cell_of(pos)] : ignore_id;
  }
  [[gnu::always_inline]] NodeKind kind_of(std::uint16_t id) {
    const NodeKind kind = kinds_[id];
    return kind.is_read ? kind : read_kind(id);
  }
  bool find(Pos at);  // false where no land is loaded: it may come later
  const Seen* looked_at(Pos at) {
    Seen& seen = place_for(at);
    if (seen.at != at && !find(at)) return nullptr;
    if (!seen.is_looked_at) look_at(seen);
    return &seen;
  }
  void look_at(Seen& seen);
  const Seen& read(const Block& block);
  NodeKind read_kind(std::uint16_t id);

  NodeKind* const kinds_;
  const bool reads_a_lot_;
  Seen near_[8];  // around a corner
  struct Whole {
    Seen seen;
    Column columns[Block::side * Block::side];
  };
  std::unordered_map<Pos, Whole> all_;
};

}  // namespace engine
