// directions.cpp: which shapes rails take from those around them, and where a cart goes on them.
#include "kyr_minecarts/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_minecarts {
namespace {

// What lies around a rail, as a mask.
enum Side { N = 1, S = 2, E = 4, W = 8 };
struct Neighbour { Pos way; int bit; };
constexpr Neighbour neighbours[] = {{north, N}, {south, S}, {east, E}, {west, W}};

struct Rule { int mask; const char* suffix; int byte, score; };
constexpr Rule HORIZONTAL_STANDARD_RULES[] = {{N, "", 0, 1}, {S, "", 0, 1}, {N | S, "", 0, 2}, {E, "", 1, 1}, {W, "", 1, 1}, {E | W, "", 1, 2}};
constexpr Rule curves[] = {
    {N | E, "_corner", 3, 3}, {N | W, "_corner", 2, 3}, {S | E, "_corner", 0, 3}, {S | W, "_corner", 1, 3},
    {N | E | W, "_tee_off", 3, 4}, {S | E | W, "_tee_off", 1, 4}, {N | S | E, "_tee_off", 0, 4}, {N | S | W, "_tee_off", 2, 4},
    {N | S | E | W, "_cross", 0, 5}};
constexpr int with_curves = 2;  // rating of the group "rail"

const Rail* rail_of(const Node& node) {
  const ItemDef* def = find_item(node.name);
  return def ? def->fields[_kyr_minecarts] : nullptr;
}

bool leads_on(Pos pos, Pos way, bool exactly) {
  const Node node = load_node(pos);
  const Rail* rail = rail_of(node);
  if (!rail || !rail->get_next_dir) return false;
  const Pos next = rail->get_next_dir(way, node);
  return (exactly ? next : flat(next)) == way;
}
bool is_connection(Pos pos, Pos way) { return leads_on(pos, way, false); }
bool is_rail_end_connected(Pos pos, Pos way) { return leads_on(pos, way, true); }

int get_rail_connections(Pos pos, const Connecting& how) {
  int mask = 0;
  for (const Neighbour& side : neighbours)
    for (const Pos at : {pos + side.way, pos + side.way + Pos{0, -1, 0}})
      if (is_rail(at) && (how.legacy || rail_of(load_node(at))) && (how.ignore_neighbor_connections || is_connection(at, -side.way))) mask |= side.bit;
  return mask;
}

void apply_connection_rules(Pos pos, const Node& node, int mask) {
  const Rule* best = nullptr;
  const auto consider = [&](const Rule& rule) { if ((rule.mask & mask) == rule.mask && (!best || rule.score > best->score)) best = &rule; };
  for (const Rule& rule : HORIZONTAL_STANDARD_RULES) consider(rule);
  if (group(node, "rail") == with_curves) for (const Rule& rule : curves) consider(rule);
  if (!best) return;
  const Node shaped{cat(rail_of(node)->base_name, best->suffix), best->byte};
  if (shaped.name != node.name || shaped.byte != node.byte) swap_node(pos, shaped);
}

void bend_straight_rail(Pos pos, Pos towards) {
  const Node node = load_node(pos);
  const Rail* rail = rail_of(node);
  if (!rail || !group(node, "rail") || node.name != rail->base_name) return;
  const Pos ends[] = {quarter(node.byte), quarter(node.byte + 2)};
  const bool connected[] = {is_rail_end_connected(pos + ends[0], ends[1]), is_rail_end_connected(pos + ends[1], ends[0])};
  if (connected[0] && connected[1]) return;
  int mask = 0;
  for (const Neighbour& side : neighbours)
    if (side.way == flat(towards - pos) || (connected[0] && side.way == ends[0]) || (connected[1] && side.way == ends[1])) mask |= side.bit;
  apply_connection_rules(pos, node, mask);
}

// Its low end faces that way.
void make_sloped_if_straight(Pos pos, Pos low_end) {
  const Node node = get_node(pos);
  const Rail* rail = rail_of(node);
  if (rail && rail->railtype == "straight") swap_node(pos, {cat(rail->base_name, "_sloped"), (quarter_of(low_end) + 2) % 4});
}

bool is_ahead_slope(Pos pos, Pos way) {
  const Pos ahead = pos + way, below = ahead.below();
  return !is_rail(ahead) && is_rail(below) && group(load_node(below), "rail_slope");
}

Pos next_direction(Pos pos, Pos way) {
  const Node node = get_node(pos);
  const Rail* rail = rail_of(node);
  if (!rail || !rail->get_next_dir) return way;
  Pos next = rail->get_next_dir(way, node);
  if (blocks_carts(pos + next)) next = -flat(next);
  if (is_ahead_slope(pos, next)) next.y -= 1;
  return next;
}

}  // namespace

int quarter_of(Pos way) { return std::abs(way.x) > std::abs(way.z) ? way.x < 0 ? 3 : 1 : way.z < 0 ? 2 : 0; }
Pos quarter(int number) {
  constexpr Pos all[] = {north, east, south, west};
  return all[number & 3];
}
bool blocks_carts(Pos pos) {
  const Node node = get_node(pos);
  return group(node, "solid") || group(node, "stair");
}
bool is_rail(Pos pos) { return group(load_node(pos), "rail") != 0; }

void update_rail_connections(Pos pos, const Connecting& how) {
  const Node node = get_node(pos);
  if (!rail_of(node) || !group(node, "rail")) return;
  if (!how.no_bend_straights) for (const Neighbour& side : neighbours) bend_straight_rail(pos + side.way, pos);
  const int mask = get_rail_connections(pos, how);
  for (const Neighbour& side : neighbours) make_sloped_if_straight(pos + side.way + Pos{0, -1, 0}, side.way);
  apply_connection_rules(pos, node, mask);
  if (rail_of(get_node(pos))->can_slope)
    for (const Neighbour& side : neighbours)
      if (const Pos high = pos + side.way + Pos{0, 1, 0}; is_rail(high) && is_connection(high, -side.way)) make_sloped_if_straight(pos, -side.way);
  if (!how.convert_neighbors) return;
  for (const Neighbour& side : neighbours) {
    if (!is_connection(pos, side.way)) continue;
    const Rail* other = rail_of(get_node(pos - side.way));
    if (other && (other->railtype == "corner" || other->railtype == "tee")) update_rail_connections(pos - side.way, {.convert_neighbors = false});
  }
}

Pos get_rail_direction(Pos pos, Pos way) {
  if (way.x && way.z) {  // through a zigzag of corners
    const Pos a{way.x, 0, 0}, b{0, 0, way.z}, after_a = get_rail_direction(pos, a), after_b = get_rail_direction(pos, b);
    if (after_a == way || after_b == way) return way;
    if (after_a == a) return a;
    if (after_b == b) return b;
  }
  const Pos next = next_direction(pos, way);
  if (next.y) return next;
  const Pos then = next_direction(pos + next, next);
  return !then.y && then == way && then != next && then != -next ? next + then : next;
}

Pos snap_direction(Vec way) {
  way = normalize(way);
  Pos best = north;
  double closest = -1;
  for (const Pos side : {north, south, east, west})
    for (const int up : {0, 1, -1})
      if (const Pos candidate = side + Pos{0, up, 0}; dot(Vec(candidate), way) > closest) best = candidate, closest = dot(Vec(candidate), way);
  return best;
}

std::optional<Vec> get_cart_position(const CartData& cart) {
  return cart.connected_at ? std::optional(Vec(*cart.connected_at) + Vec(cart.dir) * cart.distance) : std::nullopt;
}

// A cart that turns back keeps its front where it was.
void update_cart_orientation(Object entity, CartData& cart) {
  constexpr double turn = 2 * M_PI;
  const auto whole = [](double angle) { return std::fmod(std::fmod(angle, turn) + turn, turn); };
  const Vec rotation = entity.rotation();
  double heading = whole(std::atan2(cart.dir.z, cart.dir.x) + cart.rot_adjust);
  const double now = whole(rotation.y - M_PI / 2), away = std::abs(heading - whole(now + M_PI));
  if (away < 0.001 || away > turn - 0.001) cart.rot_adjust = whole(cart.rot_adjust + M_PI), heading = now;
  const double pitch = cart.dir.y * M_PI / 4;
  entity.set_rotation({cart.rot_adjust < 0.01 ? -pitch : pitch, whole(heading + M_PI / 2), rotation.z});
}

void reverse_cart_direction(CartData& cart) {
  if (cart.distance == 0) return void(cart.dir = -cart.dir);
  if (!cart.connected_at) return;
  *cart.connected_at += cart.dir;
  cart.distance = 1 - cart.distance;
  cart.dir = get_rail_direction(*cart.connected_at, -cart.dir);
}

}  // namespace tarnwick::kyr_minecarts
