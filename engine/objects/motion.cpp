// Moves boxes through the world: exactly up to what they meet, however fast they are.
#include <algorithm>
#include <cmath>
#include "engine/base/per_game.h"
#include "engine/defs/harm.h"
#include "engine/objects/bodies.h"

namespace engine {
namespace {

constexpr double touch = 1e-5;        // boxes that overlap by less only touch
constexpr double shallow = 0.25;      // a box that is stuck no deeper than this is pushed out, however small it is
constexpr double lift = 0.5;          // what stands there is lifted so far: a slab has become a whole block
constexpr double longest_cut = 0.1;   // seconds
constexpr double farthest_cut = 1.5;  // nodes
constexpr double most_speed = 2000;   // nodes a second

struct Solid {
  Box box;
  bool is_object;
  std::uint64_t object;
  Pos node;
};

// What bodies need to know of a node, so that most of the map is read without its definitions.
enum class Shape : std::uint8_t { none, full, other, reaching };  // reaching: its boxes leave the node

struct Surroundings {
  std::vector<std::pair<const ItemDef*, Shape>> shapes;  // by content id; a forced alias may give it another definition
  std::vector<Solid> solids;                             // around the box that moves now
};
PerGame<Surroundings> surroundings;

bool leaves_node(const Boxes& boxes) {
  if (boxes.kind == Boxes::connected) return true;
  for (const List<Box>& list : {boxes.fixed, boxes.top, boxes.bottom, boxes.side})
    for (const Box& b : list)
      if (std::min({b.x0, b.y0, b.z0}) < -0.5 - touch || std::max({b.x1, b.y1, b.z1}) > 0.5 + touch) return true;
  return false;
}
Shape shape_of(const ItemDef& def) {
  if (def.name == "ignore") return Shape::full;
  // Nobody walks on a node of that group, but its floor catches whatever falls into it, however fast.
  if (!def.walkable && !def.groups["catches_falling"]) return Shape::none;
  const Boxes& boxes = def.collision_box.kind == Boxes::regular ? def.node_box : def.collision_box;
  return boxes.kind == Boxes::regular ? Shape::full : leaves_node(boxes) ? Shape::reaching : Shape::other;
}
Shape shape_of(std::uint16_t id) {
  if (id >= surroundings->shapes.size()) surroundings->shapes.resize(id + 64u);
  auto& [known, shape] = surroundings->shapes[id];
  if (const ItemDef& def = item_of_id(id); known != &def) {
    known = &def;
    shape = shape_of(def);
  }
  return shape;
}

Box moved(const Box& b, Vec by) {
  return {b.x0 + by.x, b.y0 + by.y, b.z0 + by.z, b.x1 + by.x, b.y1 + by.y, b.z1 + by.z};
}
Box swept(const Box& b, Vec by) {
  return {b.x0 + std::min(by.x, 0.0), b.y0 + std::min(by.y, 0.0), b.z0 + std::min(by.z, 0.0),
      b.x1 + std::max(by.x, 0.0), b.y1 + std::max(by.y, 0.0), b.z1 + std::max(by.z, 0.0)};
}
bool overlap(const Box& a, const Box& b) {
  return a.x0 < b.x1 - touch && a.x1 > b.x0 + touch && a.y0 < b.y1 - touch && a.y1 > b.y0 + touch &&
         a.z0 < b.z1 - touch && a.z1 > b.z0 + touch;
}

// The nodes that a box may meet on its way. Those beside it count where their boxes reach over.
void add_nodes(const Box& way, bool clears_fences) {
  const Pos low = node_at({way.x0 - touch, way.y0 - touch, way.z0 - touch});
  const Pos high = node_at({way.x1 + touch, way.y1 + touch, way.z1 + touch});
  const Block* block = nullptr;
  Pos block_at{};
  for (int z = low.z - 1; z <= high.z + 1; ++z)
    for (int y = low.y - 1; y <= high.y + 1; ++y)
      for (int x = low.x - 1; x <= high.x + 1; ++x) {
        const Pos pos{x, y, z};
        if (const Pos at = block_of(pos); !block || at != block_at) {
          block = find_block(at);
          block_at = at;
        }
        const bool beside = x < low.x || y < low.y || z < low.z || x > high.x || y > high.y || z > high.z;
        const Shape shape = block ? shape_of(block->ids[cell_of(pos)]) : Shape::full;
        if (shape == Shape::none || (beside && shape != Shape::reaching)) continue;
        if (shape == Shape::full) {
          surroundings->solids.push_back({moved({-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}, pos), false, 0, pos});
          continue;
        }
        for (Box box : node_boxes(pos)) {
          if (clears_fences) box.y1 = std::min(box.y1, 0.5);
          surroundings->solids.push_back({moved(box, pos), false, 0, pos});
        }
      }
}

void add_objects(const Box& way, Object self) {
  for (const Body* other : solid_bodies({way.x0, way.y0, way.z0}, {way.x1, way.y1, way.z1}, self))
    surroundings->solids.push_back({moved(other->object.collision_box(), other->pos), true, other->object.id(), {}});
}

struct Axis {
  char name;
  double Vec::*at;
  double Box::*low;
  double Box::*high;
};
constexpr Axis axes[] = {
    {'y', &Vec::y, &Box::y0, &Box::y1}, {'x', &Vec::x, &Box::x0, &Box::x1}, {'z', &Vec::z, &Box::z0, &Box::z1}};

// One straight piece of a way.
class Move {
 public:
  Move(const Box& shape, Vec& pos, Vec way, double step_height, Object self, bool with_objects, bool has_weight)
      : shape_(shape),
        pos_(pos),
        way_(way),
        step_height_(step_height),
        self_(self),
        with_objects_(with_objects),
        has_weight_(has_weight) {
    look_around();
    if (!is_stuck()) return;
    look_around(looks);
    leave_shallow_overlap();
    look_around();
  }

  // Goes on to the next obstacle; nothing when the way is free to its end.
  const Solid* advance(const Axis*& blocked) {
    while (true) {
      double when = 1;
      const Solid* first = nullptr;
      for (const Solid& solid : surroundings->solids)
        for (const Axis& axis : axes)
          if (const double t = goes_deeper(solid, axis) ? 0 : meets(solid.box, axis);
              t < when || (t == when && (!first || (blocked == &axis && faces_middle(solid.box, axis))))) {
            when = t;
            first = &solid;
            blocked = &axis;
          }
      pos_ += way_ * when, way_ *= 1 - when;
      if (!first) return nullptr;
      if (blocked->name != 'y' && (climb(*first) || glance_off(*blocked))) continue;
      const double d = way_.*blocked->at;
      if (!goes_deeper(*first, *blocked))
        pos_.*blocked->at =
            d > 0 ? first->box.*blocked->low - shape_.*blocked->high : first->box.*blocked->high - shape_.*blocked->low;
      if (blocked->name == 'y' && d < 0) grounded_ = true;
      way_.*blocked->at = 0;
      return first;
    }
  }

  // The solid that it stands on.
  const Solid* support() const {
    const Box feet = box();
    for (const Solid& solid : surroundings->solids)
      if (std::abs(feet.y0 - solid.box.y1) <= touch && overlap(moved(feet, {0, -2 * touch - touch, 0}), solid.box))
        return &solid;
    return nullptr;
  }

 private:
  static constexpr double ground = 0.01;
  static constexpr double looks = lift + shallow;  // for where it is pushed
  static constexpr double highest_in_air = 0.6;
  Box box() const { return moved(shape_, pos_); }
  bool leaps() const { return self_ && !self_.is_player(); }

  void look_around(double farther = 0) {
    surroundings->solids.clear();
    Box around = swept(box(), way_);
    around = {around.x0 - farther, around.y0 - farther, around.z0 - farther, around.x1 + farther, around.y1 + farther,
        around.z1 + farther};
    around.y0 -= ground;
    around.y1 += step_height_ + ground;
    add_nodes(around, leaps() && self_.properties().clears_fences);
    if (with_objects_) add_objects(around, self_);
  }

  // The share of the way after which it touches another box on this axis; more than 1 when it doesn't.
  double meets(const Box& other, const Axis& axis) const {
    const double d = way_.*axis.at;
    if (d == 0) return 2;
    const Box b = box();
    const double gap = d > 0 ? other.*axis.low - b.*axis.high : b.*axis.low - other.*axis.high;
    if (gap < -touch || gap >= std::abs(d)) return 2;
    const double t = std::max(gap, 0.0) / std::abs(d);
    const Box there = moved(b, way_ * t);
    for (const Axis& side : axes)
      if (&side != &axis &&
          (there.*side.low >= other.*side.high - touch || there.*side.high <= other.*side.low + touch))
        return 2;
    return t;
  }

  // Of several that it meets at once, it lands on the one below its middle.
  bool faces_middle(const Box& other, const Axis& axis) const {
    for (const Axis& side : axes) {
      const double middle = pos_.*side.at + (shape_.*side.low + shape_.*side.high) / 2;
      if (&side != &axis && (middle < other.*side.low || middle > other.*side.high)) return false;
    }
    return true;
  }

  bool is_stuck() const {
    return std::ranges::any_of(surroundings->solids, [this](const Solid& solid) {
      return !solid.is_object && overlap(box(), solid.box);
    });
  }

  // Whether it is nowhere stuck there where it isn't stuck already.
  bool is_free(const Box& where, bool with_objects = true) const {
    for (const Solid& solid : surroundings->solids)
      if ((with_objects || !solid.is_object) && overlap(where, solid.box) && !overlap(box(), solid.box)) return false;
    return true;
  }

  // It is higher than its node.
  static bool is_fence(const Solid& solid) { return !solid.is_object && solid.box.y1 > solid.node.y + 0.5 + touch; }

  // Snow, a plate or a slab on its post gives a foothold below its top.
  static bool lies_on_fence(const Solid& solid) {
    if (solid.is_object || solid.box.y1 > solid.node.y + 0.5 - touch) return false;
    return std::ranges::any_of(node_boxes(solid.node.below()), [](const Box& box) { return box.y1 > 0.5 + touch; });
  }

  // Up a step that is low enough, from the ground, and onto what lies on it. Creatures also take one in their jump,
  // which leads up a whole node by that, but never over a fence, however high they swim before it.
  bool climb(const Solid& step) {
    const bool stands = grounded_ || support();
    const double highest = stands ? step_height_ : leaps() ? std::min(step_height_, highest_in_air) : 0;
    const Vec ahead = normalize({way_.x, 0, way_.z}) * ground;
    if (!overlap(moved(box(), ahead), step.box)) return false;  // it only grazes its corner, which may be a cliff's
    double rise = step.box.y1 - box().y0;
    if (highest <= 0 || rise <= 0 || (!stands && (is_fence(step) || lies_on_fence(step)))) return false;
    const Box there = moved(box(), ahead + Vec{0, rise, 0});
    for (const Solid& solid : surroundings->solids)
      if (overlap(there, solid.box) && !overlap(box(), solid.box)) rise = std::max(rise, solid.box.y1 - box().y0);
    if (rise > highest + touch) return false;
    if (!is_free(moved(box(), Vec{0, rise, 0})) || !is_free(moved(box(), ahead + Vec{0, rise, 0}))) return false;
    pos_.y += rise;
    look_around();
    return true;
  }

  // Past a corner into an opening beside it, which may be no wider than itself.
  bool glance_off(const Axis& blocked) {
    const Axis& side = blocked.name == 'x' ? axes[2] : axes[1];
    const bool is_head_on = std::abs(course_.*blocked.at) > std::abs(course_.*side.at);
    if (!is_head_on || !self_ || !self_[glances_off]) return false;
    std::vector<Solid> met;  // its way leads on among them if there is no opening
    met.swap(surroundings->solids);
    look_around(lift);
    Vec ahead{0, 0, 0};
    ahead.*blocked.at = std::copysign(ground, way_.*blocked.at);
    std::optional<double> aside;
    for (const Solid& solid : surroundings->solids) {
      if (!overlap(moved(box(), ahead), solid.box)) continue;
      for (const double off : {solid.box.*side.low - box().*side.high, solid.box.*side.high - box().*side.low}) {
        Vec out{0, 0, 0};
        out.*side.at = off;
        const bool is_near = std::abs(off) < lift && std::abs(off) < std::abs(aside.value_or(lift));
        if (is_near && is_free(moved(box(), out)) && is_free(moved(box(), out + ahead))) aside = off;
      }
    }
    if (!aside) {
      met.swap(surroundings->solids);
      return false;
    }
    pos_.*side.at += *aside;
    return true;
  }

  // How far it would have to go on this axis to leave another box that it is stuck in: below 0 is back.
  double way_out(const Box& other, const Axis& axis) const {
    const double up = other.*axis.high - box().*axis.low, down = box().*axis.high - other.*axis.low;
    return up < down ? up : -down;
  }
  // As long as its middle is outside, it is beside a node and not in it.
  double half(const Axis& axis) const { return std::max(shallow, (shape_.*axis.high - shape_.*axis.low) / 2); }
  // Whether that leads deeper into a node beside it, and not through one in which it is buried.
  bool leads_deeper(const Solid& solid, const Axis& axis, double way) const {
    if (solid.is_object || way == 0 || !overlap(box(), solid.box)) return false;
    const double out = way_out(solid.box, axis);
    return out * way < 0 && std::abs(out) < half(axis) && std::ranges::all_of(axes, [&](const Axis& other) {
      return std::abs(way_out(solid.box, other)) >= std::min(std::abs(out), shallow);
    });
  }
  bool goes_deeper(const Solid& solid, const Axis& axis) const { return leads_deeper(solid, axis, way_.*axis.at); }

  // A gate or a door that is shut around it has no inside, so nobody stays in it.
  static double half_of_panel(const Box& solid, const Axis& axis) {
    const Axis& side = axis.name == 'x' ? axes[2] : axes[1];
    const double thick = solid.*axis.high - solid.*axis.low, broad = solid.*side.high - solid.*side.low;
    return thick < shallow + touch && broad > shallow + touch ? thick / 2 + touch : 0;
  }
  // How far it is pushed out of a node at once.
  double farthest_out(const Box& solid, const Axis& axis, double way) const {
    if (axis.name != 'y') return std::min(half(axis), lift) + half_of_panel(solid, axis);
    return way > 0 && has_weight_ ? lift + touch : shallow;
  }
  // Things come into being a little inside a floor or wall, or grow there. Up is tried first. Who stands behind them
  // doesn't hold them there, or they would go through the wall.
  void leave_shallow_overlap() {
    const Vec start = pos_;
    for (const Solid& solid : surroundings->solids)
      for (const Axis& axis : axes) {
        if (solid.is_object || !overlap(box(), solid.box)) break;
        const double way = way_out(solid.box, axis);
        Vec out{0, 0, 0};
        out.*axis.at = way;
        const bool deeper = std::ranges::any_of(surroundings->solids, [&](const Solid& other) {
          return leads_deeper(other, axis, way);
        });
        const bool looked_there = std::abs(pos_.*axis.at + way - start.*axis.at) < looks + touch;
        if (std::abs(way) < farthest_out(solid.box, axis, way) && looked_there && !deeper &&
            is_free(moved(box(), out), false))
          pos_ += out;
      }
  }

  const Box shape_;
  Vec& pos_;
  Vec way_;
  const Vec course_ = way_;
  const double step_height_;
  const Object self_;
  const bool with_objects_, has_weight_;
  bool grounded_ = false;
};

// Nothing goes faster, so that a slip in a rule can't hold up the game.
Vec slowed(Vec v) {
  const double speed = length(v);
  return speed > most_speed ? v * (most_speed / speed) : v;
}

void note(Moved& moved, const Solid& solid, char axis, Vec before, Vec after) {
  for (const Collision& known : moved.collisions)
    if (known.axis == axis && known.object_id == solid.object && (solid.is_object || known.node == solid.node)) return;
  moved.collisions.push_back({solid.is_object, solid.object, solid.node, axis, before, after});
  moved.collides = true;
}

// A cobweb holds up all that passes through it. In liquids creatures and things have their own rules, players in both.
double kept_in(Vec pos, double seconds) {
  const ItemDef& def = def_at(node_at(pos));
  const bool slows = def.liquid_movement && def.liquid == Liquid::none && thickness(def) > 1;
  return slows ? std::exp(-liquid_grip * thickness(def) * seconds) : 1;
}

double bounce(const Solid& solid, double speed) {
  return speed < least_bounce || solid.is_object ? 0 : speed * group(node_name(solid.node), "bouncy") / 100;
}

}  // namespace

Motion move_box(const Box& box, Vec pos, Vec velocity, Vec acceleration, double seconds, double step_height,
    Object self, bool with_objects) {
  if (!is_finite(velocity) || !is_finite(acceleration) || !std::isfinite(step_height)) return {pos, {0, 0, 0}, {}};
  Motion motion{pos, slowed(velocity), {}};
  Vec& v = motion.velocity;
  const double fastest = std::min(length(v) + length(acceleration) * seconds, most_speed);
  const double wanted_cuts = std::max(seconds / longest_cut - 1e-6, fastest * seconds / farthest_cut);
  const int cuts = static_cast<int>(std::ceil(std::clamp(wanted_cuts, 1.0, 100'000.0)));
  const double time = seconds / cuts;
  const bool is_entity = self && !self.is_player();
  for (int i = 0; i < cuts; ++i) {
    if (is_entity && v != Vec{0, 0, 0}) v *= kept_in(motion.pos, time);
    const Vec before = v;
    v = slowed(v + acceleration * time);
    Move move(box, motion.pos, (before + v) / 2 * time, step_height, self, with_objects, acceleration.y < 0);
    const Axis* blocked = nullptr;
    while (const Solid* solid = move.advance(blocked)) {
      const Vec old = v;
      v.*blocked->at = is_entity && blocked->name == 'y' && old.y < 0 ? bounce(*solid, -old.y) : 0;
      note(motion.moved, *solid, blocked->name, old, v);
    }
    const Solid* under = v.y == 0 ? move.support() : nullptr;  // what still falls doesn't stand
    motion.moved.touches_ground = under;
    motion.moved.standing_on_object = under && under->is_object;
    if (before == Vec{0, 0, 0} && v == before) break;  // it rests: the other cuts are like this one
  }
  return motion;
}

}  // namespace engine
