// Rays and lines of sight.
#include "engine/objects/sight.h"
#include <algorithm>
#include <limits>
#include "engine/base/per_game.h"
#include "engine/defs/id_set.h"
#include "engine/objects/bodies.h"
#include "engine/world/map.h"

namespace engine {
namespace {

// Calls f(node position) for every node on a line, in order, until it answers false.
template <class F> void walk_line(Vec from, Vec to, F f) {
  if (!is_finite(from) || !is_finite(to)) return;
  const Vec way = to - from;
  Pos at = node_at(from);
  const Pos end = node_at(to);
  const double starts[3] = {from.x, from.y, from.z}, ways[3] = {way.x, way.y, way.z};
  int* const here[3] = {&at.x, &at.y, &at.z};
  const int left[3] = {end.x - at.x, end.y - at.y, end.z - at.z};
  // As shares of the way: the next border between nodes on each axis, and how far they lie apart.
  double next[3], apart[3];
  int steps[3];
  for (int i = 0; i < 3; ++i) {
    steps[i] = std::abs(left[i]);
    apart[i] = 1 / std::abs(ways[i]);
    next[i] = steps[i] ? (*here[i] + (left[i] > 0 ? 0.5 : -0.5) - starts[i]) / ways[i] : 2;
  }
  while (f(at)) {
    int axis = -1;
    for (int i = 0; i < 3; ++i)
      if (steps[i] && (axis < 0 || next[i] < next[axis])) axis = i;
    if (axis < 0) return;
    *here[axis] += left[axis] > 0 ? 1 : -1;
    next[axis] += apart[axis];
    --steps[axis];
  }
}

// Where a line enters a box, as a share of its way. Touching it isn't enough; of two boxes side by side the one further
// along the axis owns the border between them, as with nodes.
struct Entry {
  double share;
  Vec normal;
};
std::optional<Entry> enter(const Box& box, Vec from, Vec to) {
  const double low[3] = {box.x0, box.y0, box.z0}, high[3] = {box.x1, box.y1, box.z1};
  const double start[3] = {from.x, from.y, from.z}, way[3] = {to.x - from.x, to.y - from.y, to.z - from.z};
  double in = -std::numeric_limits<double>::infinity(), out = -in;
  int face = -1;
  for (int i = 0; i < 3; ++i) {
    if (way[i] == 0) {
      if (start[i] < low[i] || start[i] >= high[i]) return {};
      continue;
    }
    const double a = (low[i] - start[i]) / way[i], b = (high[i] - start[i]) / way[i];
    if (std::min(a, b) > in) {
      in = std::min(a, b);
      face = i;
    }
    out = std::min(out, std::max(a, b));
  }
  if (in >= out || out <= 0 || in >= 1) return {};
  if (in < 0 || face < 0) return Entry{0, {0, 0, 0}};
  const double toward = way[face] > 0 ? -1 : 1;
  return Entry{in, {face == 0 ? toward : 0, face == 1 ? toward : 0, face == 2 ? toward : 0}};
}

bool reaches_out(const List<Box>& boxes) {
  constexpr double edge = 0.5 + 1e-6;
  return std::any_of(boxes.begin(), boxes.end(), [](const Box& b) {
    return b.x0 < -edge || b.y0 < -edge || b.z0 < -edge || b.x1 > edge || b.y1 > edge || b.z1 > edge;
  });
}

// Nodes that can be aimed at beside their own place: beds, plants on a rooted block.
struct WideNodes {
  IdSet wide;
  WideNodes() {
    for (const ItemDef* def : all_items())
      for (const Boxes* boxes : {&def->selection_box, &def->node_box})
        if (reaches_out(boxes->fixed) || reaches_out(boxes->top) || reaches_out(boxes->bottom) ||
            reaches_out(boxes->side) || reaches_out(boxes->alone))
          wide.add(def->id);
  }
};
PerGame<WideNodes> wide_nodes;

bool is_pointable(const ItemDef& def, bool liquids) { return def.pointable || (liquids && def.liquid != Liquid::none); }

struct Ray {
  static constexpr double hair = 1e-6;
  Vec from, to;
  bool liquids;
  const ItemDef* item;  // aimed with; none for a plain ray
  std::vector<std::pair<double, Hit>> hits{};
  std::vector<Box> boxes{};

  bool meets(const ItemDef& def) const { return item ? can_aim_at(def, *item) : is_pointable(def, liquids); }

  // Its boxes may be taken for a little wider.
  std::optional<Entry> enter_node(const Block& block, int cell, double wider = 0) {
    if (!meets(item_of_id(block.ids[cell]))) return {};
    boxes.clear();
    add_node_boxes(boxes, block, cell, BoxKind::selection);
    std::optional<Entry> first;
    for (const Box& b : boxes) {
      const Box box{b.x0 - wider, b.y0 - wider, b.z0 - wider, b.x1 + wider, b.y1 + wider, b.z1 + wider};
      if (const std::optional<Entry> entry = enter(box, from, to); entry && (!first || entry->share < first->share))
        first = entry;
    }
    return first;
  }

  void meet(Pos pos, const Entry& entry) {
    // A plank hides the seagrass whose box fills the plank's place, too.
    const Vec met = from + (to - from) * entry.share;
    const bool is_beside = entry.share > 0 && node_at(met - entry.normal * hair) != pos;
    hits.push_back(
        {entry.share + (is_beside ? hair : 0), {pointed_node(pos, pos + node_at(entry.normal)), met, entry.normal}});
  }

  void look_at(const Block& block, int cell) {
    if (const std::optional<Entry> entry = enter_node(block, cell)) meet(pos_in(block.at, cell), *entry);
  }

  // Where two blocks touch by an edge there is no gap, though a line along the edge enters neither of them.
  void look_at_edge(Pos one, Pos other) {
    const Block *block = find_block(block_of(one)), *beside = find_block(block_of(other));
    if (!block || !beside || enter_node(*block, cell_of(one))) return;
    const std::optional<Entry> entry = enter_node(*block, cell_of(one), hair);
    if (entry && enter_node(*beside, cell_of(other), hair)) meet(one, *entry);
  }

  void look_for_nodes() {
    const IdSet& wide = wide_nodes->wide;
    const Pos start = node_at(from);
    Pos before = start + Pos{8, 8, 8}, last_but_one = start;
    walk_line(from, to, [&](Pos pos) {
      for (int z = -1; z <= 1; ++z)
        for (int y = -1; y <= 1; ++y)
          for (int x = -1; x <= 1; ++x) {
            const Pos next = pos + Pos{x, y, z}, d = next - before;
            // Those around the line only matter when they reach out, and each is looked at once.
            const bool on_line = next == pos, seen = std::abs(d.x) <= 1 && std::abs(d.y) <= 1 && std::abs(d.z) <= 1;
            if (seen && !on_line) continue;
            const Block* block = find_block(block_of(next));
            if (block && (wide[block->ids[cell_of(next)]] ? !seen : on_line)) look_at(*block, cell_of(next));
          }
      const bool turns = pos != start && before != start && pos - before != before - last_but_one;
      if (turns) look_at_edge(before, last_but_one + pos - before);
      last_but_one = before;
      before = pos;
      return true;
    });
  }

  void look_for_objects() {
    constexpr double widest = 10;  // half of the largest creature
    const Vec room{widest, widest, widest};
    const Vec low{std::min(from.x, to.x), std::min(from.y, to.y), std::min(from.z, to.z)},
        high{std::max(from.x, to.x), std::max(from.y, to.y), std::max(from.z, to.z)};
    std::vector<std::pair<Object, Entry>> met;
    for (const Body* body : bodies_in(low - room, high + room)) {
      const Properties& p = body->properties;
      if (!p.pointable) continue;
      const Vec at = body->pos;
      const Box b = body->object.selection_box();
      const std::optional<Entry> entry =
          enter({b.x0 + at.x, b.y0 + at.y, b.z0 + at.z, b.x1 + at.x, b.y1 + at.y, b.z1 + at.z}, from, to);
      if (entry) met.push_back({body->object, *entry});
    }
    std::ranges::sort(met, {}, [](const auto& hit) { return hit.first.id(); });
    for (const auto& [object, entry] : met)
      hits.push_back({entry.share, {pointed_object(object), from + (to - from) * entry.share, entry.normal}});
  }

  std::vector<Hit> cast(bool objects) {
    if (!is_finite(from) || !is_finite(to)) return {};
    look_for_nodes();
    if (objects) look_for_objects();
    std::stable_sort(hits.begin(), hits.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<Hit> sorted;
    for (const auto& [share, hit] : hits) sorted.push_back(hit);
    return sorted;
  }
};

}  // namespace

bool can_aim_at(const ItemDef& node, const ItemDef& item) {
  if (item.makes_pointable.size() && matches(node.name, item.makes_pointable)) return true;
  if (item.blocks_pointing.size() && matches(node.name, item.blocks_pointing)) return false;
  return is_pointable(node, item.liquids_pointable);
}

std::vector<Hit> cast_ray(Vec from, Vec to, bool objects, bool liquids) {
  return Ray{from, to, liquids, nullptr}.cast(objects);
}
std::vector<Hit> cast_ray(Vec from, Vec to, bool objects, const ItemDef& item) {
  return Ray{from, to, item.liquids_pointable, &item}.cast(objects);
}

bool line_of_sight(Vec from, Vec to, Pos* blocked_by) {
  bool free = true;
  walk_line(from, to, [&](Pos pos) {
    free = id_at(pos) == air_id;
    if (!free && blocked_by) *blocked_by = pos;
    return free;
  });
  return free;
}

}  // namespace engine
