// ways.cpp: which way the rails lead.
#include "carts/carts.h"

namespace brenmoor::carts {
namespace {

struct CartLimits {
  Limits limits;
};
PerGame<CartLimits> cart_limits;

}  // namespace

// A change made through this reference counts from the next call of pathfinder, which reads the
// same limits.
Limits& limits() { return cart_limits->limits; }

// The land around may be asleep: then the node is read from the store.
bool is_rail(Pos pos, std::optional<int> rail_type) {
  const Node node = load_node(pos);
  // Without a rail_type any node of the group rail will do; with one, the connect_to_raillike
  // rating must be equal too.
  return group(node, "rail") != 0 && (!rail_type || group(node, "connect_to_raillike") == *rail_type);
}

int get_sign(double number) { return number > 0 ? 1 : number < 0 ? -1 : 0; }

// Keeps just the stronger horizontal axis, and z when both are equal: {3, -2, -3} becomes {0, -1,
// -1}.
Pos velocity_to_dir(Vec v) {
  if (std::abs(v.x) > std::abs(v.z)) return {get_sign(v.x), get_sign(v.y), 0};
  return {0, get_sign(v.y), get_sign(v.z)};
}

// Looks level, then one up, then one down, and returns the first step that meets a rail. The y of
// dir is ignored; the one returned is the rise that was found.
std::optional<Pos> check_front_up_down(Pos pos, Pos dir, bool check_up, std::optional<int> rail_type) {
  for (const int rise : {0, 1, -1}) {
    const Pos way{dir.x, rise, dir.z};
    if ((rise != 1 || check_up) && is_rail(pos + way, rail_type)) return way;
  }
  return {};
}

// On level track a pressed side comes first, then ahead, left, right and at last back. On a slope
// ahead comes before the keys. A last_switch of 1 bars left and 2 bars right, so a key held down
// doesn't turn the cart the same way twice running.
Way get_rail_direction(
    Vec point, Pos dir, std::optional<Controls> keys, Switch last_switch, std::optional<int> rail_type) {
  // For dir {1, 0, 0} left is {0, 0, 1} and right {0, 0, -1}.
  const Pos pos = round_away(point), left{dir.x ? 0 : -dir.z, 0, dir.x}, right = -left;
  const auto look = [&](Pos way, bool up) { return check_front_up_down(pos, way, up, rail_type); };
  bool may_left = true, may_right = true;

  const bool straight_first = keys && dir.y != 0;  // nobody switches on slopes
  if (straight_first)
    if (const auto way = look(dir, true)) return {*way};
  if (keys) {
    may_left = last_switch != 1;
    may_right = last_switch != 2;
    if ((*keys)[Key::left] && may_left) {
      if (const auto way = look(left, false)) return {*way, 1};
      // This side has just been searched in vain, so the search without keys further down skips
      // it.
      may_left = false;
    }
    if ((*keys)[Key::right] && may_right) {
      if (const auto way = look(right, false)) return {*way, 2};
      may_right = false;
    }
  }
  if (!straight_first)
    if (const auto way = look(dir, true)) return {*way};
  if (may_left)
    if (const auto way = look(left, false)) return {*way};
  if (may_right)
    if (const auto way = look(right, false)) return {*way};
  // Asks whether there is a value, not whether it is 0: pathfinder passes 0 for none and so is
  // never sent back.
  if (!last_switch)
    if (const auto way = look({-dir.x, dir.y, -dir.z}, true)) return {*way};
  return {};
}

// Walks the rails from old_pos and returns nothing if the cart stands on that path. Otherwise it
// returns where the walk ended, for the caller to put the cart there.
std::optional<Correction> pathfinder(Vec point, Pos old_pos, Pos old_dir, double distance, std::optional<Controls> keys,
    Switch last_switch, std::optional<int> rail_type) {
  const Pos pos = round_away(point);
  if (pos == old_pos) return {};
  Correction at{old_pos, old_dir};
  // One step more than the whole nodes travelled: a distance of 2.3 allows 3 steps, unless
  // path_distance_max is lower.
  const int steps = static_cast<int>(std::min<double>(cart_limits->limits.path_distance_max, std::floor(distance + 1)));
  for (int i = 0; i < steps; ++i) {
    const Way way = get_rail_direction(at.pos, at.dir, keys, last_switch.value_or(0), rail_type);
    at.dir = way.dir;
    last_switch = way.last_switch;
    // The rails end here: at.pos is the last one reached, and the direction handed back is zero.
    if (way.dir == Pos{0, 0, 0}) return at;
    at.pos += way.dir;
    if (at.pos == pos) return {};
  }
  return at;
}

}  // namespace brenmoor::carts
