// directions.cpp: which shapes rails take from those around them, and where a cart goes on them.
#include <span>
#include "kyr_minecarts/parts.h"
#include "kyr_minecarts/rails.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_minecarts {
namespace {

// Pairs a step between nodes with the bit that stands for it in a rule's mask.
struct Neighbour {
  Pos way;
  Side side;
};
constexpr Neighbour neighbours[] = {{north, NORTH}, {south, SOUTH}, {east, EAST}, {west, WEST}};

const Rail* rail_of(const Node& node) {
  const ItemDef* def = find_item(node.name);
  return def ? def->fields[_kyr_minecarts] : nullptr;
}

std::optional<Pos> way_on(Pos pos, Pos way) {
  const Node node = load_node(pos);
  const Rail* rail = rail_of(node);
  return rail && rail->get_next_dir ? std::optional(rail->get_next_dir(way, node)) : std::nullopt;
}
// Asks the rail itself: it leads that way if a cart with this heading keeps it, climbing aside. A
// corner with ends in the south and east turns a northbound cart east, so it doesn't count for
// north.
bool is_connection(Pos pos, Pos way) {
  const auto next = way_on(pos, way);
  return next && flat(*next) == way;
}
// At its own height, or by a slope that comes up to it.
bool is_rail_end_connected(Pos pos, Pos way) {
  return way_on(pos, way) == way || way_on(pos.below(), way) == way.above();
}

// Shaping

using Rules = std::span<const Rule>;

Rules usual_rules(const Node& node) {
  const int kind = group(node, "rail");
  if (kind == RAIL_GROUPS.STANDARD) return HORIZONTAL_STANDARD_RULES;
  if (kind == RAIL_GROUPS.CURVES) return HORIZONTAL_CURVES_RULES;
  return {};
}

// Of the rules whose sides all have rails the highest score wins, and the earlier one on a tie.
// SOUTH | EAST gives the curves rules a corner with score 3 over two straights with 1; the
// standard rules have no corner, so SOUTH wins by coming first. If no rule fits, the node stays as
// it is.
void apply_connection_rules(Pos pos, const Node& node, Rules rules, int mask) {
  const Rule* best = nullptr;
  for (const Rule& rule : rules)
    if ((rule.mask & mask) == rule.mask && rule.score > (best ? best->score : 0)) best = &rule;
  if (!best) return;
  const Node shaped{cat(rail_of(node)->base_name, best->suffix), best->byte};
  if (shaped.name != node.name || shaped.byte != node.byte) swap_node(pos, shaped);
  if (best->after) best->after(*best, pos, mask);
}

// A rail that now leads toward a corner or branch may make more of it.
void reshape_branches(Pos pos, const Connecting& how) {
  // Both callers switch off convert_neighbors, and bend_straight_rail switches off bending as
  // well. That is what ends the recursion between reshaping and update_rail_connections.
  for (const auto& [way, side] : neighbours) {
    if (!is_connection(pos, way)) continue;
    const Rail* other = rail_of(get_node(pos - way));
    if (other && (other->railtype == "corner" || other->railtype == "tee")) update_rail_connections(pos - way, how);
  }
}

void bend_straight_rail(Pos pos, Pos towards) {
  const Node node = load_node(pos);
  const Rail* rail = rail_of(node);
  if (!rail || !group(node, "rail") || node.name != rail->base_name) return;
  // Byte 0 makes north the front and south the back. An end in use keeps its side in the mask, so
  // a rail joined in the south that gets a new one in the east asks for SOUTH | EAST.
  const Pos front = quarter(node.byte), back = -front;
  const bool front_connected = is_rail_end_connected(pos + front, back);
  const bool back_connected = is_rail_end_connected(pos + back, front);
  if (front_connected && back_connected) return;
  int mask = 0;
  for (const auto& [way, side] : neighbours)
    if (way == flat(towards - pos) || (front_connected && way == front) || (back_connected && way == back))
      mask |= side;
  apply_connection_rules(pos, node, usual_rules(node), mask);
  if (get_node(pos).byte != node.byte) reshape_branches(pos, {.no_bend_straights = true, .convert_neighbors = false});
}

// Its low end faces that way.
void make_sloped_if_straight(Pos pos, Pos low_end) {
  const Node node = get_node(pos);
  const Rail* rail = rail_of(node);
  if (!rail || rail->railtype != "straight") return;
  // The byte points uphill: a low end in the west gives quarter_of(east), which is 1.
  swap_node(pos, {cat(rail->base_name, "_sloped"), quarter_of(-low_end)});
}

void slope_up_to_neighbours(Pos pos) {
  for (const auto& [way, side] : neighbours) {
    const Pos high = pos + way + Pos{0, 1, 0};
    if (is_rail(high) && is_connection(high, -way)) make_sloped_if_straight(pos, -way);
  }
}

// Ways

bool is_ahead_slope(Pos pos, Pos way) {
  const Pos ahead = pos + way, below = ahead.below();
  return !is_rail(ahead) && is_rail(below) && group(load_node(below), "rail_slope");
}

Pos next_direction(Pos pos, Pos way) {
  const Node node = load_node(pos);
  const Rail* rail = rail_of(node);
  if (!rail || !rail->get_next_dir) return way;
  Pos next = rail->get_next_dir(way, node);
  // Turning back comes before the look for a slope, so that a cart sent back by a wall can also go
  // down a slope behind it.
  if (blocks_carts(pos + next)) next = -flat(next);
  if (is_ahead_slope(pos, next)) next.y -= 1;
  return next;
}

}  // namespace

// Equal parts go to the z axis, and a zero vector gives 0. West gives 3, which quarter() turns
// into west again.
int quarter_of(Pos way) {
  if (std::abs(way.x) > std::abs(way.z)) return way.x < 0 ? 3 : 1;
  return way.z < 0 ? 2 : 0;
}
Pos quarter(int number) {
  constexpr Pos all[] = {north, east, south, west};
  return all[number & 3];
}
int get_sign(double number) { return number > 0 ? 1 : number < 0 ? -1 : 0; }
Pos velocity_to_dir(Vec v) {
  if (std::abs(v.x) > std::abs(v.z)) return {get_sign(v.x), get_sign(v.y), 0};
  return {0, get_sign(v.y), get_sign(v.z)};
}

bool blocks_carts(Pos pos) {
  const Node node = load_node(pos);
  return group(node, "solid") || group(node, "stair");
}
bool stops_carts(Pos pos) {
  constexpr double carpet = -0.4;
  if (!def_at(pos).walkable || is_rail(pos)) return false;
  // A box counts if it spans the middle of the node and rises above -0.4, so low layers and posts
  // at the edge let carts pass.
  return std::ranges::any_of(node_boxes(pos), [](const Box& box) {
    return box.y1 > carpet && box.x0 < 0 && box.x1 > 0 && box.z0 < 0 && box.z1 > 0;
  });
}
bool is_rail(Pos pos, std::optional<int> railtype) {
  const Node node = load_node(pos);
  return group(node, "rail") && (!railtype || group(node, "connect_to_raillike") == *railtype);
}

int get_rail_connections(Pos pos, const Connecting& how) {
  const auto connects = [&](Pos at, Pos way) {
    if (!is_rail(at)) return false;
    const Rail* rail = rail_of(load_node(at));
    if (!how.legacy && !(rail && rail->get_next_dir)) return false;
    return how.ignore_neighbor_connections || is_connection(at, -way);
  };
  // A neighbour one node lower counts too, when it leads up to this rail. Higher ones are left to
  // slope_up_to_neighbours.
  int mask = 0;
  for (const auto& [way, side] : neighbours)
    if (connects(pos + way, way) || connects((pos + way).below(), way)) mask |= side;
  return mask;
}

void update_rail_connections(Pos pos, const Connecting& how) {
  const Node node = get_node(pos);
  const Rail* rail = rail_of(node);
  if (!rail) return;
  const Rules own(rail->connection_rules.begin(), rail->connection_rules.end());
  const Rules rules = own.empty() ? usual_rules(node) : own;
  if (rules.empty()) return;
  // Bending comes before the mask is taken: by default the mask counts neighbours that lead here,
  // and a bend can make one do so.
  if (!how.no_bend_straights)
    for (const auto& [way, side] : neighbours) bend_straight_rail(pos + way, pos);
  const int mask = get_rail_connections(pos, how);
  for (const auto& [way, side] : neighbours) make_sloped_if_straight((pos + way).below(), way);
  apply_connection_rules(pos, node, rules, mask);
  if (const Rail* shaped = rail_of(get_node(pos)); shaped && shaped->can_slope) slope_up_to_neighbours(pos);
  if (how.convert_neighbors) reshape_branches(pos, {.convert_neighbors = false});
}

// A diagonal way has skipped a corner. For (1, 0, 1) the first guess is the corner west of pos,
// entered northwards and left eastwards. It must lead back the same way too, or it isn't the one
// that was cut.
std::optional<Pos> last_way_around_corner(Pos pos, Pos way) {
  if (!way.x || !way.z) return {};
  for (const Pos last : {Pos{way.x, 0, 0}, Pos{0, 0, way.z}}) {
    const Pos corner = pos - last, first = way - last;
    if (next_direction(corner, first) == last && next_direction(corner, -last) == -first) return last;
  }
  return {};
}

Pos get_rail_direction(Pos pos, Pos way) {
  if (const auto around = last_way_around_corner(pos, way)) return get_rail_direction(pos, *around);
  if (way.x && way.z) {  // through a zigzag of corners
    const Pos a{way.x, 0, 0}, b{0, 0, way.z};
    const Pos after_a = get_rail_direction(pos, a), after_b = get_rail_direction(pos, b);
    if (after_a == way || after_b == way) return way;
    if (after_a == a) return a;
    if (after_b == b) return b;
  }
  const Pos next = next_direction(pos, way);
  if (next.y) return next;
  const Pos then = next_direction(pos + next, next);
  // Two steps become one diagonal when the second takes up the old heading again: north, then
  // east, then north gives (1, 0, 1). A second step straight back is left out, since the sum would
  // be zero.
  const bool cuts_corner = !then.y && then == way && then != next && then != -next;
  return cuts_corner ? next + then : next;
}

Pos snap_direction(Vec way) {
  way = normalize(way);
  Pos best = north;
  double closest = -1;
  for (const Pos side : {north, south, east, west})
    for (const int up : {0, 1, -1}) {
      const Pos candidate = side + Pos{0, up, 0};
      // Slopes are longer than level candidates, which favours them on steep ways: {0, -9.81, 0.1}
      // gives about 1.01 for {0, -1, 1} and 0.01 for north.
      const double match = dot(Vec(candidate), way);
      if (match <= closest) continue;
      best = candidate;
      closest = match;
    }
  return best;
}

std::optional<Vec> get_cart_position(const CartData& cart) {
  if (!cart.connected_at) return {};
  return Vec(*cart.connected_at) + Vec(cart.dir) * cart.distance;
}

// The cart must be on rails. Before the half of its way the rail at the anchor tells where it came
// from; after it, the next rail tells where it goes. In a corner with ends south and east, east
// minus south gives (1, 0, 1). Equal ways, as at a dead end, cancel out, and the flat heading is
// taken.
Vec track_under(const CartData& cart) {
  Pos onward = cart.dir, back = -cart.dir;
  if (cart.distance < 0.5) back = get_rail_direction(*cart.connected_at, back);
  else onward = get_rail_direction(*cart.connected_at + cart.dir, onward);
  const Pos across = flat(onward) - flat(back);
  return normalize(Vec(across == Pos{0, 0, 0} ? flat(cart.dir) : across));
}

// A cart that turns back keeps its front where it was.
void update_cart_orientation(Object entity, CartData& cart) {
  constexpr double turn = 2 * M_PI;
  const auto whole = [](double angle) { return std::fmod(std::fmod(angle, turn) + turn, turn); };
  const Vec rotation = entity.rotation();
  const double now = whole(rotation.y - M_PI / 2);
  double heading = whole(std::atan2(cart.dir.z, cart.dir.x) + cart.rot_adjust);
  // Angles wrap, so an exact half turn shows as a difference near 0 or near 2π.
  const double from_reverse = std::abs(heading - whole(now + M_PI));
  if (from_reverse < 0.001 || from_reverse > turn - 0.001) {
    cart.rot_adjust = whole(cart.rot_adjust + M_PI);
    heading = now;
  }
  const double pitch = cart.dir.y * M_PI / 4;
  entity.set_rotation({cart.rot_adjust < 0.01 ? -pitch : pitch, whole(heading + M_PI / 2), rotation.z});
}

// Between two rails it is anchored at the one that it was rolling to. Who stands on a curve goes back around it.
void reverse_cart_direction(CartData& cart) {
  if (!cart.connected_at) {
    cart.dir = -cart.dir;
    return;
  }
  if (cart.distance > 0) {
    *cart.connected_at += cart.dir;
    // A quarter of the way from x = 10 to 11 becomes three quarters of the way from 11 to 10: the
    // same spot, 10.25, told from the other end.
    cart.distance = 1 - cart.distance;
  }
  cart.dir = get_rail_direction(*cart.connected_at, -cart.dir);
}

}  // namespace tarnwick::kyr_minecarts
