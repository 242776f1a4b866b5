/*
 * Hangs pictures on walls. Placing the item measures the free wall from the pointed node to the
 * right and upwards, chooses the largest picture size that fits and a random motive, and hands
 * them to a new entity as serialized text. On waking, the entity reads that text into its fields
 * and takes its look from them; saving writes the same fields out again. A player's punch removes
 * the picture and, outside creative mode, drops the item.
 */
#include "kyr_paintings/kyr_paintings.h"
#include "kyr_util/kyr_util.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_paintings {
namespace {

constexpr Name painting = "kyr_paintings:painting";
constexpr Field<int> _facing{"_facing"}, _motive{"_motive"}, _xsize{"_xsize"}, _ysize{"_ysize"};
constexpr Field<Pos> _pos{"_pos"};
constexpr const char* atlas = "kyr_paintings_paintings.png";
constexpr int largest = 4, pixels = 16;

struct Size {
  int x, y;
};

// A found entry may still hold no pictures: then `count` is 0 and `use_width` names a narrower
// size. Null means the table has no such size, as for 3 by 3.
const Motives* find_motives(Size size) {
  for (const Motives& motives : paintings)
    if (motives.height == size.y && motives.width == size.x) return &motives;
  return nullptr;
}

// Narrows where the table says so, otherwise takes off a row and goes back to full width. 3 by 3
// has no entry, 3 by 2 has no pictures but points to width 2, so the answer is 2 by 2.
std::optional<Size> shrink_painting(Size size) {
  if (size.x > largest || size.y > largest) return {};
  for (Size now = size; now.y >= 1;) {
    const Motives* motives = find_motives(now);
    if (motives && motives->count) return now;
    if (motives) now.x = motives->use_width;
    else now = {size.x, now.y - 1};
  }
  return {};
}

// Negative offsets slide the atlas under a window of the wanted size: corner 32,128 with size 2 by
// 2 starts "[combine:32x32:-32,-128=".
Text region(Corner corner, Size size) {
  return cat("[combine:", size.x * pixels, "x", size.y * pixels, ":", -corner.x, ",", -corner.y, "=", atlas);
}

// Right for someone who looks at the wall, while `facing` points out of it: {0, 0, 1} gives {-1,
// 0, 0}.
Pos right_of(Pos facing) { return {-facing.z, 0, facing.x}; }

// Where pictures hang already: the free places in front of the wall.
std::set<Pos> covered_by_others(Pos near) {
  constexpr double reach = 8;
  std::set<Pos> covered;
  for (const Object other : objects_near(near, reach)) {
    const Pos* corner = other.is(painting) ? other[_pos] : nullptr;
    if (!corner) continue;
    const Pos right = right_of(node_at(wall_direction(other[_facing].value_or(2))));
    for (int x = 0; x < other[_xsize].value_or(1); ++x)
      for (int y = 0; y < other[_ysize].value_or(1); ++y) covered.insert(*corner + right * x + Pos{0, y, 0});
  }
  return covered;
}

// The largest picture behind which there is wall everywhere, and nothing before it.
std::optional<Size> fitting_size(Pos under, Pos above, Pos right) {
  const std::set<Pos> covered = covered_by_others(above);
  const auto walkable = [](Pos pos) {
    // An unknown node gives no answer, which equals neither true nor false: it can't bear a
    // picture, nor count as free space before the wall.
    const ItemDef* def = find_item(get_node(pos).name);
    return def ? std::optional<bool>(def->walkable) : std::nullopt;
  };
  const auto is_free = [&](Pos by) {
    return walkable(under + by) == true && walkable(above + by) == false && !covered.contains(above + by);
  };
  std::optional<Size> best;
  // Each row may be at most as wide as those below it, so `wall` stays a full rectangle. A row
  // that is blocked at its first node ends the search.
  Size wall{largest, 0};
  while (wall.y < largest) {
    int x = 0;
    while (x < wall.x && is_free(right * x + Pos{0, wall.y, 0})) ++x;
    if (!x) break;
    wall = {x, wall.y + 1};
    const auto size = shrink_painting(wall);
    // On equal areas the later, taller one wins: 1 by 2 replaces 2 by 1.
    if (size && (!best || size->x * size->y >= best->x * best->y)) best = size;
  }
  return best;
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Pos facing = pointed.above - pointed.under, right = right_of(facing);
  if (facing.y) return stack;
  const auto size = fitting_size(pointed.under, pointed.above, right);
  if (!size) return stack;
  const Pos corner = pointed.above + right * (size->x - 1) + Pos{0, size->y - 1, 0};
  if (kyr_util::check_position_protection(pointed.above, placer) || kyr_util::check_position_protection(corner, placer))
    return stack;
  // The entity's position is the centre of the picture, 5/256 of a node before the wall's surface.
  // Width 4 moves it 1.5 nodes to the right of the pointed column, width 1 not at all.
  const Vec middle =
      Vec(pointed.above) - Vec(facing) * (0.5 - 5 / 256.0) + Vec(right) * (size->x / 2.0 - 0.5) +
      Vec{0, size->y / 2.0 - 0.5, 0};
  // These keys are the ones that `wake` reads. The size came from `shrink_painting`, so its entry
  // exists and has at least one motive; motives count from 1.
  const Value data = Value::table({{"_facing", direction_wall(Vec(facing))}, {"_pos", pointed.above},
      {"_motive", random_int(1, find_motives(*size)->count)}, {"_xsize", size->x}, {"_ysize", size->y}});
  if (add_entity(middle, painting, serialize(data)) && !is_creative(placer.name())) stack.take();
  return stack;
}

void show(Object self) {
  const auto x = self[_xsize], y = self[_ysize], motive = self[_motive];
  if (!x || !y || !motive) return log_error("[kyr_paintings] Painting loaded with missing painting values!");
  const Motives* motives = find_motives({*x, *y});
  if (!motives || *motive < 1 || *motive > motives->count)
    return log_error("[kyr_paintings] No painting found for size ", *x, ",", *y, ", motive number ", *motive, "!");
  const int facing = self[_facing].value_or(2);
  constexpr double wall = 3 / 128.0, front = 1 / 64.0;
  // Below 4 the box is thin along x, otherwise along z. Odd and even facings look opposite ways,
  // so the deeper side, towards the wall, changes places with the front.
  const double w = *x / 2.0, h = *y / 2.0, low = facing % 2 ? -front : -wall, high = facing % 2 ? wall : front;
  self.change_properties([&](Properties& p) {
    const Text wood = region({192, 0}, {1, 1});
    p.visual_size = Vec{*x - 0.0001, *y - 0.0001, 1 / 32.0};
    p.textures = {wood, wood, wood, wood, region(motives->corners[*motive - 1], {*x, *y}), wood};
    p.selection_box = facing < 4 ? Box{low, -h, -w, high, h, w} : Box{-w, -h, low, w, h, high};
  });
  const Vec way = wall_direction(facing);
  // The picture is on the cube's +z side, the fifth texture; this yaw turns that side to where the
  // wall faces.
  self.set_yaw(-std::atan2(way.x, way.z));
}

void wake(Object self, const std::string& text) {
  self.set_armor({{"immortal", 1}});
  const Value data = text.empty() ? Value() : deserialize(text);
  if (data.is_table()) {
    for (const Field<int>* field : {&_facing, &_motive, &_xsize, &_ysize}) {
      if (const Value& value = data[field->name.str()]) self.set(*field, value.whole());
      else self.fields().remove(field->name);
    }
    if (const auto pos = data["_pos"].pos()) self.set(_pos, node_at(*pos));
    return show(self);
  }
  // Motive 0 is no picture: `show` logs an error and returns, and the plain wooden cube from the
  // registration stays.
  self.set(_xsize, 1);
  self.set(_ysize, 1);
  self.set(_motive, 0);
  show(self);
}

std::string save(Object self) {
  Value data = Value::table();
  for (const Field<int>* field : {&_facing, &_motive, &_xsize, &_ysize})
    if (const auto value = self[*field]) data.set(field->name.str(), *value);
  if (const Pos* pos = self[_pos]) data.set("_pos", *pos);
  return serialize(data);
}

void take_down(Object self, Object puncher) {
  if (!puncher.is_player()) return;
  const Pos* own = self[_pos];
  // Copied before the removal below, because `own` points into the object's fields. Without a
  // stored place, the node at the entity's centre has to do.
  const Pos pos = own ? *own : node_at(self.pos());
  if (is_protected(pos, puncher.name())) return;
  self.remove();
  if (!is_creative(puncher.name())) add_item(Vec(pos), painting);
}

void load() {
  const Text wood = region({192, 0}, {1, 1});
  register_entity(painting,
      EntityDef{
          .properties =
              {
                  .hp_max = 1,
                  .collides_with_objects = false,
                  .selection_box = Box{-1 / 64.0, -0.5, -0.5, 1 / 64.0, 0.5, 0.5},
                  .visual = Visual::cube,
                  .visual_size = Vec{0.999, 0.999, 1 / 32.0},
                  .textures = {wood, wood, wood, wood, wood, wood},
              },
          .on_activate = wake,
          .on_punch =
              [](Object self, Object puncher) {
                take_down(self, puncher);
                return true;
              },
          .get_staticdata = save,
      });
  register_craftitem(painting,
      ItemDef{.description = S("Painting"), .inventory_image = "kyr_paintings_painting.png", .on_place = place});
  kyr_wip::register_wip_item(painting);
  constexpr Name s = "kyr_core:stick";
  register_shaped(painting, {{s, s, s}, {s, "group:wool", s}, {s, s, s}});
}

const Module module{"kyr_paintings", {.needs = {"kyr_util", "kyr_wip"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_paintings
