// The boxes of nodes as they stand: turned with their byte, joined to their neighbours, as high as their level.
#include <algorithm>
#include "engine/defs/id_set.h"
#include "engine/world/map.h"

namespace engine {
namespace {

constexpr Box full_cube{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5};
constexpr double plate = 1.0 / 16;  // how thick a wall-mounted node is that has no boxes of its own
constexpr int unturned = 0;
constexpr Pos tops[6] = {{0, 1, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0, 0}, {0, -1, 0}};  // of facing bytes

// The way in which a box given for facing 0 is turned. Wall-mounted nodes are given as they stand on the floor.
int facing_of(ByteKind kind, int byte) {
  constexpr int walls[8] = {20, 0, 17, 15, 8, 6, 21, 1};  // on a wall their front points up
  switch (kind) {
    case ByteKind::facing:
    case ByteKind::color_facing: return (byte & 31) < 24 ? byte & 31 : unturned;
    case ByteKind::four_direction:
    case ByteKind::color_four_direction: return byte & 3;
    case ByteKind::wall_mounted:
    case ByteKind::color_wall_mounted: return walls[byte & 7];
    default: return unturned;
  }
}

struct Turned {
  Vec x, y, z;  // where the axes point
  explicit Turned(int facing) : y(tops[facing / 4]), z(facing_direction(facing)) { x = cross(y, z); }
  Vec operator()(Vec v) const { return x * v.x + y * v.y + z * v.z; }
  Box operator()(const Box& b) const {
    const Vec p = (*this)(Vec{b.x0, b.y0, b.z0}), q = (*this)(Vec{b.x1, b.y1, b.z1});
    return {std::min(p.x, q.x), std::min(p.y, q.y), std::min(p.z, q.z), std::max(p.x, q.x), std::max(p.y, q.y),
        std::max(p.z, q.z)};
  }
};

void add_turned(std::vector<Box>& to, const List<Box>& boxes, int facing) {
  if (facing == unturned) to.insert(to.end(), boxes.begin(), boxes.end());
  else
    for (const Box& box : boxes) to.push_back(Turned(facing)(box));
}

// At a wall, the side boxes are given for the wall at -x.
void add_mounted(std::vector<Box>& to, const Boxes& boxes, int byte) {
  constexpr int walls[8] = {0, 0, 2, 0, 1, 3, 1, 1};
  const int wall = byte & 7;
  const bool above = wall == 0 || wall == 6, below = wall == 1 || wall == 7;
  const List<Box>& given = above ? boxes.top : below ? boxes.bottom : boxes.side;
  const Box usual =
      above   ? Box{-0.5, 0.5 - plate, -0.5, 0.5, 0.5, 0.5}
      : below ? Box{-0.5, -0.5, -0.5, 0.5, -0.5 + plate, 0.5}
              : Box{-0.5, -0.5, -0.5, -0.5 + plate, 0.5, 0.5};
  if (given.size()) add_turned(to, given, walls[wall]);
  else to.push_back(Turned(walls[wall])(usual));
}

constexpr Pos sides[6] = {{0, 1, 0}, {0, -1, 0}, {0, 0, -1}, {-1, 0, 0}, {0, 0, 1}, {1, 0, 0}};
constexpr Name side_names[6] = {"top", "bottom", "front", "left", "back", "right"};

// Whether a neighbour lets others join it at the side that it turns to them.
bool joins_at(const ItemDef& neighbour, int byte, Pos toward) {
  if (!neighbour.connect_sides.size()) return true;
  const Turned turned(facing_of(neighbour.byte_kind, byte));
  for (int i = 0; i < 6; ++i)
    if (turned(Vec(sides[i])) == Vec(toward))
      return std::find(neighbour.connect_sides.begin(), neighbour.connect_sides.end(), side_names[i]) !=
             neighbour.connect_sides.end();
  return false;
}

void add_connected(std::vector<Box>& to, const Boxes& boxes, const ItemDef& def, Pos pos) {
  to.insert(to.end(), boxes.fixed.begin(), boxes.fixed.end());
  const IdSet* partners = def.connects_to.size() ? &ids_of(def.connects_to) : nullptr;
  bool alone = true;
  for (int i = 0; partners && i < 6; ++i) {
    const Pos next = pos + sides[i];
    const Block* block = find_block(block_of(next));
    if (!block || !(*partners)[block->ids[cell_of(next)]]) continue;
    if (!joins_at(item_of_id(block->ids[cell_of(next)]), block->bytes[cell_of(next)], -sides[i])) continue;
    alone = false;
    to.insert(to.end(), boxes.sides[i].begin(), boxes.sides[i].end());
  }
  if (alone) to.insert(to.end(), boxes.alone.begin(), boxes.alone.end());
}

// Meshes look about like what one bumps into. They, and what lies flat on the ground or at a wall, are else as large as
// what can be pointed at.
const Boxes& look_of(const ItemDef& def) {
  if (def.draw == Draw::mesh && def.walkable && def.collision_box.kind != Boxes::regular) return def.collision_box;
  return def.selection_box;
}

// Nodes drawn as boxes are what they look like unless they say otherwise.
const Boxes& boxes_of(const ItemDef& def, BoxKind kind) {
  const bool has_own_look = def.draw != Draw::mesh && def.draw != Draw::signlike && def.draw != Draw::raillike;
  if (kind == BoxKind::node && !has_own_look) return look_of(def);
  const Boxes& solid = kind == BoxKind::collision ? def.collision_box : def.node_box;
  const Boxes& own = kind == BoxKind::selection ? def.selection_box : solid;
  return own.kind == Boxes::regular && def.draw == Draw::boxes ? def.node_box : own;
}

void add_boxes(std::vector<Box>& to, const Block& block, int cell, BoxKind kind) {
  const ItemDef& def = item_of_id(block.ids[cell]);
  const int byte = block.bytes[cell];
  const Boxes& boxes = boxes_of(def, kind);
  switch (boxes.kind) {
    case Boxes::regular: return to.push_back(full_cube);
    case Boxes::fixed_: return add_turned(to, boxes.fixed, facing_of(def.byte_kind, byte));
    case Boxes::wall_mounted: return add_mounted(to, boxes, byte);
    case Boxes::connected: return add_connected(to, boxes, def, pos_in(block.at, cell));
    case Boxes::level:
      for (Box box : boxes.fixed) {
        box.y1 = -0.5 + level_of(def, byte) / 64.0;
        to.push_back(box);
      }
  }
}

}  // namespace

void add_node_boxes(std::vector<Box>& to, const Block& block, int cell, BoxKind kind) {
  const std::size_t first = to.size();
  add_boxes(to, block, cell, kind);
  const Vec at = pos_in(block.at, cell);
  for (std::size_t i = first; i < to.size(); ++i) {
    Box& box = to[i];
    box = {box.x0 + at.x, box.y0 + at.y, box.z0 + at.z, box.x1 + at.x, box.y1 + at.y, box.z1 + at.z};
  }
}

std::vector<Box> node_boxes(Pos pos, BoxKind kind) {
  std::vector<Box> boxes;
  if (const Block* block = find_block(block_of(pos))) add_boxes(boxes, *block, cell_of(pos), kind);
  return boxes;
}

}  // namespace engine
