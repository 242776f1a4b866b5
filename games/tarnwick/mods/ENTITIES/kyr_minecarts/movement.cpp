// movement.cpp: how carts roll, from one rail to the next, whether or not anybody sees them.
#include "corvels/queue.h"
#include "corvels_mvps/corvels_mvps.h"
#include "kyr_minecarts/parts.h"
#include "kyr_playerinfo/kyr_playerinfo.h"
#include "kyr_util/kyr_util.h"
#include "kyr_util/steps.h"

namespace tarnwick::kyr_minecarts {
namespace {

// Nodes per second, and that per second.
constexpr double gravity = 2.45, forward = 4, brake = -1.5, furnace = 0.6, furnace_speed = 4, rail_factor = 4;
constexpr double standing = 0.025, turns_below = 0.05, rolls_back = FRICTION / 5, links_below = 4;
constexpr double almost_there = 0.99;  // of the way to the next node
constexpr double at_once = 0.01;       // seconds
constexpr double players_reach = 1.1, pushes_with = 4;

struct State {
  kyr_util::Logger log = kyr_util::make_kyr_logger("kyr_logging_minecart_debug", "Minecart Debug");
  bool links_trains = true;
};
PerGame<State> state;

Object entity_of(const CartData& cart) { return kyr_util::get_entity_from_uuid(cart.uuid); }
double settled(double speed) { return speed < standing ? 0 : std::min(speed, SPEED_MAX); }

// What drives a cart

bool is_active(const std::optional<long long>& pressed) {
  return pressed && static_cast<double>(*pressed) > static_cast<double>(world_age()) - 0.25;
}

void turn_to_look(CartData& cart) {
  constexpr Pos looks[] = {north, west, south, east};
  const Pos look = looks[cart.controls.look & 3];
  if (cart.velocity <= turns_below && dot(Vec(look), track_under(cart)) < 0) reverse_direction(cart);
}

std::optional<double> acceleration_by(Pos rail, const CartData& cart) {
  const ItemDef& def = def_at(rail);
  const auto* own = def.fields[_rail_acceleration];
  if (!own) return {};
  const double gain = rail_factor * (*own)(rail, cart);
  const bool is_fast = cart.velocity >= def.fields[_max_acceleration_velocity].value_or(SPEED_MAX);
  return gain >= 0 && is_fast ? std::nullopt : std::optional(gain);  // brakes work at every speed
}

double level_acceleration(CartData& cart, double pace) {
  if (is_active(cart.controls.forward)) {
    turn_to_look(cart);
    return std::max(forward, acceleration_by(*cart.connected_at, cart).value_or(0));
  }
  if (is_active(cart.controls.brake)) return brake;
  if (cart.fueltime > 0 && cart.velocity <= furnace_speed) return furnace;
  const auto by_rail = acceleration_by(*cart.connected_at, cart);
  if (by_rail.value_or(0) != 0) return *by_rail;
  // One that has stopped between two rails lies on both.
  const bool lies_on_next = cart.velocity == 0 && cart.distance > 0;
  const auto by_next = lies_on_next ? acceleration_by(*cart.connected_at + cart.dir, cart) : std::nullopt;
  if (by_next.value_or(0) > 0) return *by_next;
  return pace > 0 ? -FRICTION : 0;
}

double calculate_acceleration(CartData& cart, double pace) {
  const double level = level_acceleration(cart, pace);
  if (cart.dir.y < 0) return gravity - FRICTION;
  if (cart.dir.y > 0) return FRICTION - gravity;
  return level;
}

// Friction slows a train as long as its rear car rolls, so that all of it comes to rest. At the end of a line it may be
// the rear car that sets out.
double train_acceleration(CartData& cart) {
  if (!is_in_train(cart)) return calculate_acceleration(cart, cart.velocity);
  const std::vector<CartData*> cars = train_cars(cart);
  const double pace = cars.front()->velocity;
  double sum = 0;
  for (CartData* car : cars)
    if ((car_behind(*car) || pace == 0) && car->connected_at) sum += calculate_acceleration(*car, pace);
  return sum / static_cast<double>(cars.size());
}

// Whoever gets off stands close by. The cart stays there until they walk into it.
bool has_parked(Player player, const CartData& cart) {
  const auto holds = [player](Key key) { return player.holds(key); };
  const bool walks = std::ranges::any_of(std::array{Key::up, Key::down, Key::left, Key::right}, holds);
  return cart.velocity == 0 && cart.last_player == player.name() && !walks;
}

// The nearest one who could push it there; who has parked it doesn't.
Player player_in_the_way(Vec pos, const CartData* parked = nullptr) {
  const auto rides = [](Object player) {
    return bool(kyr_playerinfo::get_mod_meta(player.name(), "kyr_minecarts")["attached_to"]);
  };
  Player nearest;
  for (const Object object : objects_near(pos, players_reach)) {
    if (!object.is_player() || rides(object) || (parked && has_parked(Player(object), *parked))) continue;
    if (!nearest || distance(object.pos(), pos) < distance(nearest.pos(), pos)) nearest = Player(object);
  }
  return nearest;
}

// A speed away from them; below 0: turn back first.
double direction_away_from_players(const CartData& cart) {
  const Vec pos = *get_cart_position(cart);
  const Player player = player_in_the_way(pos, &cart);
  if (!player) return 0;
  const Vec way = player.pos() - pos;
  const double ahead = dot(normalize(way), track_under(cart));
  const Pos escape = ahead > 0 ? get_rail_direction(*cart.connected_at, -cart.dir) : cart.dir;
  const bool is_end = ahead > 0 && escape == cart.dir;  // nothing leads back
  if (std::abs(ahead) <= 0.5 || is_end || !is_rail(*cart.connected_at + escape)) return 0;
  return (ahead > 0 ? -pushes_with : pushes_with) * length(way);
}

// The circuits rest for a while after a start. A cart that went on meanwhile would pass detector rails unseen.
bool rests(CartData& cart) {
  if (!cart.rests) return false;
  const bool is_moved =
      is_active(cart.controls.forward) || cart.controls.impulse != 0 || direction_away_from_players(cart) != 0;
  if (is_moved || !corvel::queue::rests())
    for (CartData* car : train_cars(cart)) car->rests = false;
  return cart.rests;
}

// Hooks

struct Event {
  const char* name;
  const Field<RailHook>* own;
  const GameHook* of_game;
};
struct Neighbour {
  Pos offset;
  Event enters, leaves;
};

void call_hook(CartData& cart, Object entity, Pos pos, const Event& event, Pos next, Pos rail) {
  const ItemDef* def = find_item(load_node(pos).name);
  if (!def) return;
  if (const RailHook* hook = def->fields[*event.own]) (*hook)(pos, entity, next, rail, cart);
  event.of_game->run(event.name, pos, entity, next, rail, cart, *def);
}

void call_hooks(CartData& cart, Pos rail, Pos next, bool enters) {
  constexpr Event enters_above{"on_enter_above", &_kyr_minecarts_on_enter_above, &on_enter_above},
      enters_below{"on_enter_below", &_kyr_minecarts_on_enter_below, &on_enter_below},
      enters_beside{"on_enter_side", &_kyr_minecarts_on_enter_side, &on_enter_side},
      leaves_above{"on_leave_above", &_kyr_minecarts_on_leave_above, &on_leave_above},
      leaves_below{"on_leave_below", &_kyr_minecarts_on_leave_below, &on_leave_below},
      leaves_beside{"on_leave_side", &_kyr_minecarts_on_leave_side, &on_leave_side};
  const Pos up{0, 1, 0}, side{cart.dir.z, cart.dir.y, -cart.dir.x};
  const Neighbour around[] = {
      {{0, 0, 0}, {"on_enter", &_kyr_minecarts_on_enter, &on_enter}, {"on_leave", &_kyr_minecarts_on_leave, &on_leave}},
      {up, enters_above, leaves_above},
      {-up, enters_below, leaves_below},
      {side, enters_beside, leaves_beside},
      {-side, enters_beside, leaves_beside},
  };
  const Object entity = entity_of(cart);
  for (const auto& [offset, entering, leaving] : around)
    call_hook(cart, entity, rail + offset, enters ? entering : leaving, next, rail);
  const CartType* type = entity ? entity[cart_type] : nullptr;
  if (!type) return;
  if (enters) type->_kyr_minecarts_on_enter(entity, rail, cart);
  else type->_kyr_minecarts_on_leave(entity, rail, cart);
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

// Collisions

// Between two rails it is at the nearer one, too.
bool is_there(const CartData& cart, Pos rail) {
  return cart.connected_at &&
         (*cart.connected_at == rail || (cart.distance > 0.5 && *cart.connected_at + cart.dir == rail));
}

// Somebody else at the next rail, in the corner that it cuts on its way there, or standing where it has just come.
CartData* cart_in_the_way(const CartData& cart, Pos rail, Pos next) {
  const Pos ahead = rail + next, corner = ahead - last_way_around_corner(ahead, next).value_or(Pos{0, 0, 0});
  for (CartData* other : carts()) {
    if (other == &cart || other == car_ahead(cart) || other == car_behind(cart)) continue;
    const bool stands_here = other->velocity == 0 && is_there(*other, rail);
    if (stands_here || is_there(*other, corner) || is_there(*other, ahead)) return other;
  }
  return nullptr;
}

bool may_link(CartData& cart, const CartData& other) {
  return state->links_trains && other.velocity == 0 && cart.velocity < links_below &&
         train_length(cart) < MAX_TRAIN_LENGTH && !is_in_same_train(cart, other);
}

// Elastic, along the track. A cart that is thrown back turns round.
void bounce(CartData& cart, CartData& other) {
  const Pos here = *cart.connected_at, there = *other.connected_at;
  const Vec between = here == there ? Vec(cart.dir) : direction(Vec(here), Vec(there));
  double its = other.velocity;
  if (dot(between, Vec(other.dir)) < 0) {
    reverse_cart_direction(other);
    its = -its;
  }
  const double m1 = cart.mass, m2 = other.mass, own = cart.velocity;
  const double after = ((m1 - m2) * own + 2 * m2 * its) / (m1 + m2);
  other.velocity = std::max(0.0, (2 * m1 * own + (m2 - m1) * its) / (m1 + m2));
  cart.velocity = std::abs(after);
  if (after < 0) cart.dir = -cart.dir;
}

void handle_cart_collision(CartData& cart, Pos rail, Pos next) {
  CartData* other = cart_in_the_way(cart, rail, next);
  if (!other) return;
  if (!may_link(cart, *other)) return bounce(cart, *other);
  link_cart_ahead(cart, *other);
  other->dir = get_rail_direction(*other->connected_at, next);
  other->velocity = cart.velocity;
}

// Rolling

void enter_next_node(CartData& cart) {
  const Pos old = *cart.connected_at, now = old + cart.dir, before = cart.dir;
  cart.distance = 0;
  cart.connected_at = now;
  const Pos next = get_rail_direction(now, before);
  handle_cart_collision(cart, now, next);
  const bool thrown_back = cart.dir != before;
  handle_cart_leave(cart, old, next);
  if (cart.connected_at) handle_cart_enter(cart, now, next);
  if (thrown_back) return;
  if (next == -before && !next.y) {
    cart.velocity = 0;
    state->log(cat("Stopping cart at end of track at ", now));
  }
  if (next != before) state->log(cat("Changing direction from ", before, " to ", next));
  cart.dir = next;
}

// The speed with which this piece of the way begins.
double first_speed(CartData& cart) {
  const double impulse = std::exchange(cart.controls.impulse, 0);
  return impulse == 0 ? cart.velocity : settled(cart.velocity + impulse);
}

// How long it rolls on its way to the next node, and whether it comes to rest before it gets there.
struct Roll {
  double seconds;
  bool comes_to_rest;
};
Roll roll_to_next_node(double speed, double acceleration, double way_left) {
  const double speed_there_squared = speed * speed + 2 * acceleration * way_left;
  if (speed_there_squared < 0) return {-speed / acceleration, true};
  if (acceleration == 0) return {way_left / speed, false};
  return {(std::sqrt(speed_there_squared) - speed) / acceleration, false};
}

// Uphill it rolls back. Brakes turn a single cart round, but a train would change its leader with each car that stops.
void stop(CartData& cart) {
  if (cart.dir.y > 0 || !is_in_train(cart)) reverse_direction(cart);
  cart.velocity = 0;
}

void log_state(const char* when, const CartData& cart, double acceleration, double seconds) {
  if (!state->log.enabled()) return;
  state->log(cat(when, " cart #", cart.uuid, ": acceleration ", acceleration, ", speed ", cart.velocity, ", distance ",
      cart.distance, ", time ", seconds, ", direction ", cart.dir, " from ", *cart.connected_at));
}

// When more rails are laid beside the one on which it stands, that may turn under it.
void turn_with_rail(CartData& cart) {
  const Pos rail = *cart.connected_at;
  const auto leads_on = [&](Pos way) {
    return is_rail(rail + way) || is_rail(rail + way + Pos{0, 1, 0}) || is_rail(rail + way - Pos{0, 1, 0});
  };
  if (cart.velocity != 0 || cart.distance != 0 || leads_on(cart.dir) || leads_on(-cart.dir)) return;
  const Pos across{cart.dir.z, 0, cart.dir.x};
  if (leads_on(across) || leads_on(-across)) cart.dir = get_rail_direction(rail, leads_on(across) ? across : -across);
}

// Up to the next node at most. The seconds that are left.
double do_movement_step(CartData& cart, double seconds) {
  turn_with_rail(cart);
  double speed = first_speed(cart);
  const double acceleration = train_acceleration(cart);
  if (const double away = direction_away_from_players(cart); away != 0) {
    if (away < 0) reverse_direction(cart);
    speed = std::abs(away);
  }
  if (acceleration == 0 && speed == 0) return 0;
  const Pos ahead = *cart.connected_at + cart.dir;
  if (!find_item(load_node(ahead).name) || blocks_carts(ahead)) {
    cart.distance = 0;  // a door may have shut while it was on its way there
    reverse_direction(cart);
    return 0;
  }
  if (stops_carts(ahead)) {
    cart.distance = cart.velocity = 0;
    if (cart.dir.y > 0) reverse_direction(cart);  // it rolls back
    return 0;
  }
  const Roll roll = roll_to_next_node(speed, acceleration, 1 - cart.distance);
  if (roll.comes_to_rest && roll.seconds <= at_once) {
    stop(cart);
    return 0;
  }
  double time = std::min(roll.seconds, seconds);
  if (speed < SPEED_MAX && speed + acceleration * time > SPEED_MAX) time = (SPEED_MAX - speed) / acceleration;
  if (!(time > 0)) return 0;

  log_state("Before:", cart, acceleration, time);
  cart.velocity = settled(speed + acceleration * time);
  cart.distance += (speed * time + acceleration * time * time / 2) / length(Vec(cart.dir));
  log_state("After:", cart, acceleration, time);
  if (cart.distance >= almost_there) {
    enter_next_node(cart);
  } else if (roll.comes_to_rest && cart.velocity < rolls_back && acceleration <= 0 && cart.dir.y > 0) {
    state->log("Gravity flipped direction");
    stop(cart);
  }
  return seconds - time;
}

// Only its entity can roll on beside the rails. As long as nobody sees it there, it waits, and keeps its speed.
bool is_off_rails(CartData& cart) {
  if (!cart.connected_at) return true;
  if (is_rail(*cart.connected_at)) return false;
  if (engine::is_active(*cart.connected_at) && entity_of(cart)) detach_minecart(cart);
  return true;
}

void go_with_pushed_rails(const std::vector<corvel::MovedNode>& pushed) {
  for (CartData* cart : carts()) {
    const auto rail = std::ranges::find(pushed, cart->connected_at, &corvel::MovedNode::oldpos);
    if (rail == pushed.end() || !is_rail(rail->pos)) continue;
    handle_cart_leave(*cart, rail->oldpos, cart->dir);
    cart->connected_at = rail->pos;
    handle_cart_enter(*cart, rail->pos, cart->dir);
  }
}

// Off the rails

// Lifts it over the edges of rails and carpets, away from who pushes it.
void push_aside(Object entity, Vec way_to_pusher, double seconds) {
  const Vec pos = entity.pos(), boost = normalize(way_to_pusher) * 0.1 + Vec{0, 0.07, 0};
  constexpr double slowed = 0.65;
  const double kept = kyr_util::kept(slowed, seconds);
  entity.set_velocity(entity.velocity() * kept - way_to_pusher * (slowed * (1 - kept) / (1 - slowed)));
  if (pos.y - std::floor(pos.y) < boost.y) entity.set_pos(pos + boost);
}

std::optional<Pos> rail_below(Vec pos, double yaw) {
  const Vec half = yaw_direction(yaw) * 0.5, lower{0, 0.55, 0};
  for (const Vec probe : {pos, pos + half - lower, pos - half - lower})
    if (group(get_node(node_at(probe)), "rail")) return node_at(probe);
  return {};
}

void land(Object entity, CartData& cart, Pos rail) {
  const Vec velocity = entity.velocity();
  cart.connected_at = rail;
  cart.railtype = node_name(rail);
  cart.distance = 0;
  cart.dir = get_rail_direction(rail, snap_direction(velocity));
  const double along = dot(Vec(cart.dir), velocity);
  if (along < 0) cart.dir = -cart.dir;
  cart.velocity = std::min(std::abs(along), SPEED_MAX);
  entity.set_velocity({0, 0, 0});
  entity.set_acceleration({0, 0, 0});
}

}  // namespace

constinit GameHook on_enter, on_enter_above, on_enter_below, on_enter_side;
constinit GameHook on_leave, on_leave_above, on_leave_below, on_leave_side;

void load_movement() {
  state->links_trains = settings().flag("kyr_minecarts_enable_trains", true);
  corvel::on_mvps_move.add(go_with_pushed_rails);
}

void reverse_direction(CartData& cart) {
  if (is_in_train(cart)) reverse_train(cart);
  else reverse_cart_direction(cart);
}

void handle_cart_enter(CartData& cart, Pos rail, Pos next) {
  cart.entered = rail;
  call_hooks(cart, rail, next, true);
}

// A cart that has turned round on its way is anchored at a rail where it never came: it leaves the one that it entered.
void handle_cart_leave(CartData& cart, Pos rail, Pos next) {
  const Pos left = cart.entered.value_or(rail);
  cart.entered.reset();
  call_hooks(cart, left, next, false);
}

void detach_minecart(CartData& cart) {
  state->log(cat("Detaching minecart #", cart.uuid));
  handle_cart_leave(cart, *cart.connected_at, cart.dir);
  Object entity = entity_of(cart);
  if (entity) {
    entity.set_pos(*get_cart_position(cart));  // it may have slept elsewhere
    entity.set_velocity(Vec(cart.dir) * cart.velocity);
  }
  cart.connected_at.reset();
  break_train_at(cart);
}

void do_movement(CartData& cart, double seconds) {
  if (rests(cart)) return;
  while (seconds > 0 && !is_off_rails(cart)) {
    const double left = do_movement_step(cart, seconds);
    update_train(cart);
    handle_cart_node_watches(cart, seconds - left);
    seconds = left;
  }
}

// It flies and rolls as the engine has it, until there is a rail below it.
void do_detached_movement(Object entity, CartData& cart, double seconds) {
  const Vec pos = entity.pos(), velocity = entity.velocity(), level{velocity.x, 0, velocity.z};
  const double yaw = entity.yaw(), shake = 0.05 * length(level);
  const bool in_air = node_name(node_at(pos).below()) == "air";
  const Vec friction = in_air ? Vec{0, 0, 0} : level * -OFF_RAIL_FRICTION;
  entity.set_acceleration(Vec{0, -9.81, 0} + friction);
  if (const Player player = player_in_the_way(pos)) push_aside(entity, player.pos() - pos, seconds);
  if (const std::optional<Pos> rail = rail_below(pos, yaw)) return land(entity, cart, *rail);
  entity.set_rotation({0, yaw, random_real(-0.5, 0.5) * shake});
}

void add_node_watch(CartData& cart, Pos pos) {
  if (!std::ranges::count(cart.node_watches, pos)) cart.node_watches.push_back(pos);
}
void remove_node_watch(CartData& cart, Pos pos) { std::erase(cart.node_watches, pos); }

}  // namespace tarnwick::kyr_minecarts
