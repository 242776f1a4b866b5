// movement.cpp: how carts roll, from one rail to the next, whether or not anybody sees them.
#include "kyr_minecarts/parts.h"
#include "kyr_playerinfo/kyr_playerinfo.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_minecarts {
namespace {

constexpr double gravity = 2.45, forward = 4, brake = -1.5, furnace = 0.6, furnace_speed = 4, rail_factor = 4;
constexpr double standing = 0.025, almost_there = 0.99, rolls_back = FRICTION / 5, links_below = 4;
constexpr const char* carts_here = "_kyr_minecarts_carts";  // at a rail: who is there

struct State { kyr_util::Logger log{"kyr_logging_minecart_debug", "Minecart Debug"}; };
PerGame<State> state;

Object entity_of(const CartData& cart) { return kyr_util::get_entity_from_uuid(cart.uuid); }
double settled(double speed) { return speed < standing ? 0 : std::min(speed, SPEED_MAX); }
bool active(const std::optional<long long>& pressed) { return pressed && static_cast<double>(*pressed) > static_cast<double>(world_age()) - 0.25; }

double level_acceleration(CartData& cart) {
  if (active(cart.controls.forward)) {
    constexpr Pos looks[] = {north, west, south, east};
    if (cart.velocity <= 0.05 && dot(Vec(looks[cart.controls.look & 3]), Vec(cart.dir)) < 0) reverse_direction(cart);
    return forward;
  }
  if (active(cart.controls.brake)) return brake;
  if (cart.fueltime > 0 && cart.velocity <= furnace_speed) return furnace;
  const ItemDef& rail = def_at(*cart.connected_at);
  if (const auto* own = rail.fields[_rail_acceleration]; own && cart.velocity < rail.fields[_max_acceleration_velocity].value_or(SPEED_MAX))
    return rail_factor * (*own)(*cart.connected_at, cart);
  return cart.velocity > 0 ? -FRICTION : 0;
}
double calculate_acceleration(CartData& cart) {
  const double level = level_acceleration(cart);
  return cart.dir.y ? cart.dir.y < 0 ? gravity - FRICTION : FRICTION - gravity : level;
}

double train_acceleration(CartData& cart) {
  if (cart.ahead.empty() && cart.behind.empty()) return calculate_acceleration(cart);
  const std::vector<CartData*> cars = train_cars(cart);
  double sum = 0;
  for (CartData* car : cars) if (!car->behind.empty() && car->connected_at) sum += calculate_acceleration(*car);
  return sum / static_cast<double>(cars.size());
}

// To somebody who stands in the way.
std::optional<Vec> way_to_player(Vec pos) {
  for (const Object object : objects_near(pos, 1.1))
    if (object.is_player() && !kyr_playerinfo::get_mod_meta(object.name(), "kyr_minecarts")["attached_to"]) return object.pos() - pos;
  return {};
}
// A speed away from them; below 0: turn back first.
double direction_away_from_players(const CartData& cart) {
  const auto way = way_to_player(*get_cart_position(cart));
  if (!way) return 0;
  const double ahead = dot(normalize(*way), normalize(Vec(cart.dir)));
  if (std::abs(ahead) <= 0.5 || !is_rail(*cart.connected_at + (ahead > 0 ? -cart.dir : cart.dir))) return 0;
  return (ahead > 0 ? -4 : 4) * length(*way);
}

void set_metadata_cart_status(Pos rail, const std::string& uuid, bool there) {
  Value all = deserialize(meta(rail).text(carts_here));
  all.set(uuid, there ? Value(1) : Value());
  meta(rail).set(carts_here, serialize(all.is_table() ? all : Value::table()));
}

struct Check { Pos offset; const Field<RailHook>*enter, *leave; };
void call_hooks(CartData& cart, Pos rail, Pos next, bool enters) {
  const Pos up{0, 1, 0}, side{cart.dir.z, cart.dir.y, -cart.dir.x};
  const Check checks[] = {
      {{0, 0, 0}, &_kyr_minecarts_on_enter, &_kyr_minecarts_on_leave},
      {up, &_kyr_minecarts_on_enter_above, &_kyr_minecarts_on_leave_above},
      {-up, &_kyr_minecarts_on_enter_below, &_kyr_minecarts_on_leave_below},
      {side, &_kyr_minecarts_on_enter_side, &_kyr_minecarts_on_leave_side},
      {-side, &_kyr_minecarts_on_enter_side, &_kyr_minecarts_on_leave_side},
  };
  const Object entity = entity_of(cart);
  for (const Check& check : checks) {
    const Pos pos = rail + check.offset;
    const ItemDef* def = find_item(get_node(pos).name);
    if (const RailHook* hook = def ? def->fields[enters ? *check.enter : *check.leave] : nullptr) (*hook)(pos, entity, next, rail, cart);
  }
  const CartType* type = entity ? entity[cart_type] : nullptr;
  if (type && enters) type->on_enter(entity, rail);
}

void handle_cart_collision(CartData& cart, Pos rail, Pos next) {
  const Pos ahead = rail + next;
  if (!has_meta(ahead)) return;
  const Value there = deserialize(meta(ahead).text(carts_here));
  CartData* other = nullptr;
  for (const auto& [uuid, _] : there.entries()) {
    CartData* found = get_cart_data(uuid.text());
    if (!found || !found->connected_at) set_metadata_cart_status(ahead, uuid.text(), false);
    else if (found != &cart) other = found;
  }
  if (!other || other->uuid == cart.ahead) return;
  if (settings().flag("kyr_minecarts_enable_trains", true) && other->velocity == 0 && cart.velocity < links_below && std::ssize(train_cars(cart)) < MAX_TRAIN_LENGTH) {
    link_cart_ahead(cart, *other);
    other->dir = get_rail_direction(*other->connected_at, cart.dir);
    other->velocity = cart.velocity;
    return;
  }
  const Vec between = direction(Vec(*cart.connected_at), Vec(*other->connected_at));
  double its = other->velocity;
  if (dot(between, Vec(other->dir)) < 0) other->dir = -other->dir, its = -its;
  const double m1 = cart.mass, m2 = other->mass, own = cart.velocity;
  const double after = ((m1 - m2) * own + 2 * m2 * its) / (m1 + m2);
  other->velocity = std::max(0.0, (2 * m1 * own + (m2 - m1) * its) / (m1 + m2));
  cart.velocity = std::abs(after);
  if (after < 0) cart.dir = -cart.dir;
}

void detach_minecart(CartData& cart) {
  state->log(cat("Detaching minecart #", cart.uuid));
  handle_cart_leave(cart, *cart.connected_at, cart.dir);
  cart.connected_at.reset();
  break_train_at(cart);
  if (Object entity = entity_of(cart)) entity.set_velocity(Vec(cart.dir) * cart.velocity);
}

void handle_cart_node_watches(CartData& cart, double seconds) {
  if (cart.node_watches.empty()) return;
  const Object entity = entity_of(cart);
  const std::vector<Pos> watched = cart.node_watches;
  for (const Pos pos : watched) {
    const ItemDef* def = find_item(get_node(pos).name);
    const auto* hook = def ? def->fields[_kyr_minecarts_node_on_step] : nullptr;
    if (!hook || !(*hook)(pos, entity, seconds, cart)) remove_node_watch(cart, pos);
  }
}

void enter_next_node(CartData& cart) {
  const Pos old = *cart.connected_at, now = old + cart.dir;
  cart.distance = 0;
  cart.connected_at = now;
  const Pos next = get_rail_direction(now, cart.dir), before = cart.dir;
  handle_cart_collision(cart, now, next);
  const bool bounced = cart.dir != before;
  handle_cart_leave(cart, old, next);
  if (cart.connected_at) handle_cart_enter(cart, now, next);
  if (bounced) return;
  if (next == -before && !next.y) {
    cart.velocity = 0;
    state->log(cat("Stopping cart at end of track at ", now));
  }
  if (next != before) state->log(cat("Changing direction from ", before, " to ", next));
  cart.dir = next;
}

// Up to the next node at most. The seconds that are left.
double do_movement_step(CartData& cart, double seconds) {
  if (!cart.connected_at) return 0;
  double speed = cart.velocity;
  if (const double impulse = std::exchange(cart.controls.impulse, 0); impulse != 0) speed = settled(speed + impulse);
  const double a = train_acceleration(cart);
  if (const double away = direction_away_from_players(cart); away != 0) {
    if (away < 0) reverse_direction(cart);
    speed = std::abs(away);
  }
  if (a == 0 && speed == 0) return 0;
  if (cart.distance == 0) {
    const Pos ahead = *cart.connected_at + cart.dir;
    if (!find_item(get_node(ahead).name) || blocks_carts(ahead)) return reverse_direction(cart), 0;
  }
  const double rest = 1 - cart.distance, root = speed * speed + 2 * a * rest;
  const bool stops = root < 0;
  double time = stops ? -speed / a : a != 0 ? (std::sqrt(root) - speed) / a : rest / speed;
  if (stops && time <= 0.01) {
    reverse_direction(cart);
    cart.velocity = 0;
    return 0;
  }
  time = std::min(time, seconds);
  if (speed < SPEED_MAX && speed + a * time > SPEED_MAX) time = (SPEED_MAX - speed) / a;
  if (!(time > 0)) return 0;
  const auto tell = [&](const char* when) {
    if (state->log.enabled())
      state->log(cat(when, " cart #", cart.uuid, ": acceleration ", a, ", speed ", cart.velocity, ", distance ", cart.distance, ", time ", time, ", direction ", cart.dir, " from ", *cart.connected_at));
  };
  tell("Before:");
  cart.velocity = settled(speed + a * time);
  cart.distance += (speed * time + a * time * time / 2) / length(Vec(cart.dir));
  tell("After:");
  if (cart.distance >= almost_there) {
    enter_next_node(cart);
  } else if (stops && cart.velocity < rolls_back && a <= 0 && cart.dir.y > 0) {
    state->log("Gravity flipped direction");
    cart.velocity = 0;
    reverse_direction(cart);
  }
  return seconds - time;
}

}  // namespace

void reverse_direction(CartData& cart) {
  if (cart.ahead.empty() && cart.behind.empty()) reverse_cart_direction(cart);
  else reverse_train(cart);
}

void handle_cart_enter(CartData& cart, Pos rail, Pos next) {
  set_metadata_cart_status(rail, cart.uuid, true);
  call_hooks(cart, rail, next, true);
}
void handle_cart_leave(CartData& cart, Pos rail, Pos next) {
  set_metadata_cart_status(rail, cart.uuid, false);
  call_hooks(cart, rail, next, false);
}

void do_movement(CartData& cart, double seconds) {
  while (seconds > 0 && cart.connected_at) {
    const double left = do_movement_step(cart, seconds);
    if (cart.connected_at && !is_rail(*cart.connected_at)) detach_minecart(cart);
    update_train(cart);
    handle_cart_node_watches(cart, seconds - left);
    seconds = left;
  }
}

// It flies and rolls as the engine has it, until there is a rail below it.
void do_detached_movement(Object entity, CartData& cart) {
  Vec velocity = entity.velocity();
  const Vec pos = entity.pos(), level{velocity.x, 0, velocity.z};
  const bool in_air = node_name(node_at(pos).below()) == "air";
  entity.set_acceleration(Vec{0, -9.81, 0} - (in_air ? Vec{0, 0, 0} : level * OFF_RAIL_FRICTION));
  const double shake = 0.05 * length(level);
  const Vec rotation = entity.rotation();
  entity.set_rotation({random_real(-0.5, 0.5) * shake, rotation.y, random_real(-0.5, 0.5) * shake});
  if (const auto way = way_to_player(pos)) {
    velocity = (velocity - *way) * 0.65;
    entity.set_velocity(velocity);
    const Vec boost = normalize(*way) * 0.1 + Vec{0, 0.07, 0};
    if (pos.y - std::floor(pos.y) < boost.y) entity.set_pos(pos + boost);
  }
  const Vec half = yaw_direction(rotation.y) * 0.5, lower{0, 0.55, 0};
  for (const Vec probe : {pos, pos + half - lower, pos - half - lower}) {
    const Pos rail = node_at(probe);
    if (!group(get_node(rail), "rail")) continue;
    cart.connected_at = rail;
    cart.distance = 0;
    cart.dir = get_rail_direction(rail, snap_direction(velocity));
    cart.velocity = dot(Vec(cart.dir), velocity);
    if (cart.velocity < 0) cart.dir = -cart.dir, cart.velocity = -cart.velocity;
    cart.velocity = std::min(cart.velocity, SPEED_MAX);
    entity.set_velocity({0, 0, 0});
    entity.set_acceleration({0, 0, 0});
    return;
  }
  entity.set_rotation({0, rotation.y, entity.rotation().z});
}

void add_node_watch(CartData& cart, Pos pos) { if (!std::ranges::count(cart.node_watches, pos)) cart.node_watches.push_back(pos); }
void remove_node_watch(CartData& cart, Pos pos) { std::erase(cart.node_watches, pos); }

}  // namespace tarnwick::kyr_minecarts
