// carts.cpp: the cart. Between two nodes it rolls by itself; at each new one it looks where the rails lead.
#include "carts/carts.h"
#include "carts/parts.h"
#include "default/default.h"
#include "dungeon_loot/dungeon_loot.h"
#include "engine/defs/harm.h"
#include "engine/mapgen/spawn_point.h"
#include "player_api/player_api.h"

namespace brenmoor::carts {
namespace {

constexpr Name cart = "carts:cart";
constexpr double sound_seconds = 1, sound_overlap = 0.2, push = 2;
constexpr double on_slopes = 4, hand_brake = 3, friction = 0.4;  // nodes per second squared

// What one cart remembers from step to step. old_pos, old_dir and old_switch belong together:
// rail_on_step sets them at a node and reads them later, to tell whether the cart is at a new
// node, has turned round or has missed a rail.
struct Cart {
  std::string driver{};
  // Set by punch and used up by the next rail_on_step, so a blow takes effect in the step after
  // it. Of several blows before that step the last one counts.
  bool punched = false;
  Vec velocity{0, 0, 0};  // of the last punch
  Vec left_at{0, 0, 0};   // its velocity when its rider left the game, until it rolls again
  Pos old_dir{1, 0, 0};
  std::optional<Pos> old_pos{};  // the node where it last looked around
  Switch old_switch = 0;
  std::optional<int> railtype{};
  std::vector<Object> attached_items{};
  SoundHandle sound_handle = 0;
  std::optional<double> sound_ttl{};
};
constexpr Field<Cart> own{"carts:own"};

// Riders

void leave(Object self, Object child) {
  Cart& it = self.get(own);
  if (!child.is_player() || child.name() != it.driver) return;
  // Cleared before manage_attachment, whose detach may lead back here: the name then no longer
  // matches and the second call ends at once.
  it.driver.clear();
  manage_attachment(child, {});
  child.set_pos(free_place(child.pos()));  // out of a tunnel that is too low for them
}

// At a station carts stop inside of each other. Who sits in one of them means their own, and others mean a free one.
Object meant_by(Object who, Object met) {
  constexpr double same_place = 0.5;
  const Object seat = who.parent();
  if (seat.is(cart)) return distance(seat.pos(), met.pos()) < same_place ? seat : met;
  if (met.get(own).driver.empty()) return met;
  for (const Object other : objects_near(met.pos(), same_place))
    if (other.is(cart) && other.get(own).driver.empty()) return other;
  return met;
}

void board(Object met, Object clicker) {
  const Player player(clicker);
  if (!player) return;
  const Object self = meant_by(player, met);
  Cart& it = self.get(own);
  // A second click by the driver lets them out; their name is cleared in leave, when the detach
  // gets there.
  if (it.driver == player.name()) return manage_attachment(player, {});
  if (!it.driver.empty()) return;
  it.driver = player.name();
  manage_attachment(player, self);
}

// After their return to the game.
void ride_on(Object met, Player player) {
  board(met, player);
  // board may have found the cart taken, or seated them in a free one beside it, so the cart they
  // now sit in is asked for its left_at.
  Object self = player.parent();
  if (!self.is(cart)) return;
  Cart& it = self.get(own);
  if (it.left_at == Vec{0, 0, 0}) return;
  self.set_velocity(it.left_at);
  it.old_pos.reset();  // it looks around at once
}

// On a slope it may already be over the next node, but still below the rail there, or above it.
Pos rail_at(Vec pos, std::optional<int> railtype) {
  // Tried in this order, so a rail in the node itself wins. Without a rail the node comes back
  // unchanged, and callers see by a comparison with round_away(pos) whether there is something to
  // correct.
  const Pos node = round_away(pos);
  for (const Pos rail : {node, node.above(), node.below()})
    if (is_rail(rail, railtype)) return rail;
  return node;
}

// Punches

void pick_up(Object self, Player by) {
  Cart& it = self.get(own);
  stop_sound(it.sound_handle);
  if (const Player driver = it.driver.empty() ? Player() : find_player(it.driver)) {
    if (it.old_pos) self.set_pos(*it.old_pos);
    manage_attachment(driver, {});
  }
  for (Object item : it.attached_items) {
    item.detach();
    item.change_properties([](Properties& p) { p.physical = true; });  // it falls again
  }
  if (!is_creative(by.name()) || !by.inventory().contains("main", ItemStack(cart))) give_or_drop(by, self.pos(), cart);
  self.remove();
}

void punch(Object met, Object puncher, std::optional<double> since_last, const ToolCaps& caps) {
  const Object self = puncher.is_player() ? meant_by(puncher, met) : met;
  Cart& it = self.get(own);
  const Vec pos = self.pos(), v = self.velocity();
  // Read anew only while the cart stands or has no type yet: a rolling one keeps to the type of
  // rail it started on.
  if (!it.railtype || v == Vec{0, 0, 0}) it.railtype = group(get_node(round_away(pos)), "connect_to_raillike");
  const Player player(puncher);
  if (!player) {
    const Pos dir = get_rail_direction(pos, it.old_dir, {}, {}, it.railtype).dir;
    if (dir != Pos{0, 0, 0}) {
      it.velocity = Vec(dir) * push;
      it.punched = true;
    }
    return;
  }
  if (player.holds(Key::sneak)) return pick_up(self, player);
  // On rails one of x and z is 0, so the sum is the speed over the ground: (0, 0, -6) gives 6,
  // which is above the limit of 5.
  if (player.name() == it.driver && std::abs(v.x + v.z) > limits().punch_speed_max) return;
  const Vec look = player.look_dir();
  const Pos dir = get_rail_direction(pos, velocity_to_dir({look.x, 0, look.z}), {}, {}, it.railtype).dir;
  if (dir == Pos{0, 0, 0}) return;
  const double interval = caps.interval > 0 ? double{caps.interval} : 1;
  // The push grows with the rest since the last blow: with an interval of 1, 0.5 seconds give 2 *
  // 0.5 / 1 = 1 node a second, and 3 seconds still only 2. An unknown time counts as a full
  // interval.
  it.velocity = Vec(dir) * (push * std::min(since_last.value_or(interval), interval) / interval);
  it.old_dir = dir;
  it.punched = true;
}

// Rolling

RailParams params_at(Vec pos) {
  const auto found = railparams().find(node_name(round_away(pos)));
  return found == railparams().end() ? RailParams() : found->second;
}

void collect_items(Object self, Vec pos) {
  for (Object item : objects_near(pos, 1)) {
    // physical also marks what is already taken: an item on this or another cart has it off and is
    // skipped.
    if (!item.is("__builtin:item") || !item.properties().physical) continue;
    item.change_properties([](Properties& p) { p.physical = false; });
    item.attach(self);
    self.get(own).attached_items.push_back(item);
  }
}

void show_slope(Object self, Pos dir) {
  self.set_yaw(dir.x < 0 ? M_PI / 2 : dir.x > 0 ? 1.5 * M_PI : dir.z < 0 ? M_PI : 0);
  const double frame = dir.y < 0 ? 1 : dir.y > 0 ? 2 : 0;
  self.set_animation({.first = frame, .last = frame, .speed = 1});
}

// Onto the middle of the rail.
bool centre(double& across) {
  // Rounds to the nearest whole number, halves upwards: 2.3 becomes 2 and 2.5 becomes 3. True only
  // if this moved it.
  const double middle = std::floor(across + 0.5);
  return std::exchange(across, middle) != middle;
}

// What becomes of a cart at a node: worked out first, then shown.
struct Course {
  Vec pos, velocity;
  Pos dir;
  bool turns = false;  // it goes another way than before
  bool new_pos = false, new_velocity = false;
};

// False: it stands, and nobody has pushed it.
bool take_push(Object self, Cart& it) {
  if (!it.punched) return self.velocity() != Vec{0, 0, 0};
  // punched stays set here: rail_on_step still asks for it, to tell a push from a turn by itself.
  self.add_velocity(it.velocity);
  it.old_dir.y = 0;
  return true;
}

std::optional<Controls> controls_of(const std::string& driver) {
  const Player player = driver.empty() ? Player() : find_player(driver);
  return player ? std::optional(player.controls()) : std::nullopt;
}

// Back to where the rails lead, when it has missed a node.
void follow_rails(Object self, const Cart& it, Course& course, std::optional<Controls> keys, double seconds) {
  // This is v * t + a * t * t / 2: at 4 nodes a second, accelerating by 4, a step of 0.1 seconds
  // covers 0.1 * (4 + 0.2) = 0.42 nodes. old_pos must be set, which the caller has checked.
  const double way = seconds * (length(course.velocity) + 0.5 * seconds * length(self.acceleration()));
  const auto right = pathfinder(course.pos, *it.old_pos, it.old_dir, way, keys, it.old_switch, it.railtype);
  if (!right) return;
  course.pos = right->pos;
  course.dir = right->dir;
  course.new_pos = true;
}

// On the rail, or where it last was on one.
void stop(const Cart& it, Course& course, bool has_turned_back) {
  const Pos node = round_away(course.pos);
  course.dir = it.old_dir;
  course.velocity = {0, 0, 0};
  course.new_pos = course.new_velocity = true;
  // Off the rails it goes back to its last node. One that has turned back on the track keeps its
  // place along it and only gets its height rounded; else it settles in the middle of the rail,
  // lying level.
  if (it.old_pos && !is_rail(node, it.railtype)) {
    course.pos = *it.old_pos;
  } else if (has_turned_back) {
    course.pos.y = std::floor(course.pos.y + 0.5);
  } else {
    course.pos = node;
    course.dir.y = 0;
    course.turns = false;
  }
}

void roll_on(const Cart& it, Course& course) {
  if (course.turns) {
    // The whole speed goes into the new way: (3, 0, 0) at a turn to z becomes (0, 0, 3).
    course.velocity = Vec(course.dir) * std::abs(course.velocity.x + course.velocity.z);
    course.new_velocity = true;
  }
  if (course.dir.y != it.old_dir.y) {
    course.pos = round_away(course.pos);
    course.new_pos = true;
  }
  // Only across its way is it put onto the middle; a change along it would show as a jerk.
  if (course.dir.z != 0 && centre(course.pos.x)) course.new_pos = true;
  if (course.dir.x != 0 && centre(course.pos.z)) course.new_pos = true;
}

double acceleration_on(const RailParams& rail, Pos dir, std::optional<Controls> keys) {
  // Downhill, with y at -1, this is 4, and friction leaves 3.6; uphill it is -4, and -4.4 with
  // friction.
  const double downhill = dir.y * -on_slopes;
  if (rail.acceleration != 0) return downhill + rail.acceleration;
  return downhill - (keys && (*keys)[Key::down] ? hand_brake : friction);
}

void show(Object self, const Course& course) {
  if (!course.new_pos && !course.new_velocity) return;
  show_slope(self, course.dir);
  if (course.new_velocity) self.set_velocity(course.velocity);
  if (course.new_pos && course.turns) self.set_pos(course.pos);
  else if (course.new_pos) self.move_to(course.pos);
}

void rail_on_step(Object self, double seconds) {
  Cart& it = self.get(own);
  if (!take_push(self, it)) return;
  it.left_at = {0, 0, 0};
  Course course{.pos = self.pos(), .velocity = self.velocity(), .dir = velocity_to_dir(self.velocity())};
  const bool goes_on = course.dir == it.old_dir, was_here = it.old_pos && round_away(course.pos) == *it.old_pos;
  // Between two nodes nothing is left to decide; the engine moves the cart by its velocity and
  // acceleration.
  if (was_here && goes_on && !it.punched) return;

  const std::optional<Controls> keys = controls_of(it.driver);
  if (it.old_pos && goes_on) follow_rails(self, it, course, keys, seconds);
  if (const Pos rail = rail_at(course.pos, it.railtype); rail != round_away(course.pos)) {
    course.pos = rail;
    course.new_pos = true;
  }
  // The velocity points another way than before without a blow. On level track this means that
  // friction has used it up and gone past 0, for example from 0.02 to -0.02 in a step of 0.1
  // seconds, so the cart has come to rest.
  const bool has_turned = it.old_pos && !goes_on && !it.punched;
  const bool has_turned_back = has_turned && it.old_dir.y != 1;  // on level track
  const Way way = get_rail_direction(course.pos, course.dir, keys, it.old_switch, it.railtype);
  // Back from a slope it would go up again: in a dip of a single node, or where the track ends on the slope.
  const bool lies_lowest = has_turned && it.old_dir.y == 1 && way.dir.y == 1;
  const bool stops = has_turned_back || lies_lowest || way.dir == Pos{0, 0, 0};
  course.dir = way.dir;
  course.turns = way.dir != it.old_dir;
  if (stops) stop(it, course, has_turned_back);
  else roll_on(it, course);

  const RailParams rail = params_at(course.pos);
  double acceleration = stops ? 0 : acceleration_on(rail, course.dir, keys);
  const double speed = length(course.velocity), most = limits().speed_max;
  // At full speed only braking still counts, and what is above it is cut: 8 becomes 8 * 7 / 8 = 7.
  if (speed >= most) acceleration = std::min(acceleration, 0.0);
  if (speed > most) {
    course.velocity *= most / speed;
    course.new_velocity = true;
  }
  self.set_acceleration(Vec(course.dir) * acceleration);
  // After the corrections above, so the next step compares with where the cart was put, not with
  // where it had strayed.
  it.old_pos = round_away(course.pos);
  it.old_dir = course.dir;
  it.old_switch = way.last_switch;
  // Only a push makes the cart take items along; those it passes later stay on the ground.
  if (std::exchange(it.punched, false)) {
    collect_items(self, course.pos);
    course.new_velocity = true;
  }
  show(self, course);
  // Last, so what the handler sets isn't overwritten in this step. It isn't called in the steps
  // that returned above.
  if (rail.on_step) rail.on_step(self, seconds);
}

void rail_sound(Object self, double seconds) {
  Cart& it = self.get(own);
  if (!it.sound_ttl) {
    it.sound_ttl = sound_seconds;
    return;
  }
  if (*it.sound_ttl > 0) {
    *it.sound_ttl -= seconds;
    return;
  }
  it.sound_ttl = sound_seconds;
  // The old sound ends 0.2 seconds later, when the next one is under way if the cart still rolls,
  // so no gap is heard. Only the handle is captured, as the cart may be gone by then.
  if (const SoundHandle old = std::exchange(it.sound_handle, 0)) after(sound_overlap, [old] { stop_sound(old); });
  // The volume follows the speed: 7 of 7 nodes a second gives 0.5. A standing cart gets no new
  // sound.
  const double speed = length(self.velocity());
  if (speed > 0)
    it.sound_handle = play_sound({"carts_cart_moving", speed / limits().speed_max / 2}, {.object = self, .loop = true});
}

// What lasts

void wake(Object self, const std::string& data) {
  self.set_armor({{"immortal", 1}});
  const Value table = data.starts_with("return") ? deserialize(data) : Value();
  if (!table.is_table()) return;
  Cart& it = self.get(own);
  if (const Value& type = table["railtype"]) it.railtype = type.whole();
  if (const auto dir = table["old_dir"].pos()) it.old_dir = node_at(*dir);
  it.left_at = table["left_at"].pos().value_or(Vec{0, 0, 0});
  // Older worlds may hold carts that have come to rest in the ground under a rail.
  if (const Pos rail = rail_at(self.pos(), {}); rail != round_away(self.pos())) self.set_pos(rail);
}
// old_pos and driver aren't kept, so after loading the cart has no rider and looks around at its
// first step of rolling.
std::string save(Object self) {
  const Cart& it = self.get(own);
  Value table = Value::table({{"railtype", it.railtype ? Value(*it.railtype) : Value()}, {"old_dir", it.old_dir}});
  if (it.left_at != Vec{0, 0, 0}) table.set("left_at", it.left_at);
  return serialize(table);
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (const Answer clicked = default_::click_pointed_node(stack, placer, pointed)) return clicked;
  if (pointed.kind != Pointed::node) return stack;
  if (is_rail(pointed.under)) add_entity(pointed.under, cart);
  else if (is_rail(pointed.above)) add_entity(pointed.above, cart);
  else return stack;
  play_sound({"default_place_node_metal", 0.5}, {.pos = pointed.above}, true);
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

const Module module{
    "carts", {.needs = {"creative", "default", "player_api", "dungeon_loot"}}, [] {
      load_rails();
      load_cart();
      dungeon_loot::register_({.name = "carts:rail", .chance = 0.35, .count = dungeon_loot::Range{1, 6}});
    }};

}  // namespace

void manage_attachment(Player player, Object cart) {
  if (!player || (cart && player.parent() == cart)) return;
  if (cart) {
    player.attach(cart, {}, {0, -4.5, 0});  // out of another seat first, which ends what that one had set
    // After attach, not before: leaving another seat runs through leave, which sets this to false.
    player_api::player_attached()[player.name()] = true;
    player.set_eye_offsets({.first = {0, -4, 0}, .third = {0, -4, 0}});
    player_api::set_animation(player, "stand", {}, {});
  } else {
    player.detach();
    player_api::player_attached()[player.name()] = false;
    player.set_eye_offsets({});
  }
}

void load_cart() {
  register_entity(cart,
      {
          .properties =
              {
                  .collision_box = Box{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5},
                  .visual = Visual::mesh,
                  .visual_size = Vec{1, 1, 1},
                  .mesh = "carts_cart.b3d",
                  .textures = {"carts_cart.png"},
              },
          .on_activate = wake,
          .on_step =
              [](Object self, double seconds) {
                rail_on_step(self, seconds);
                rail_sound(self, seconds);
              },
          .on_punch = [](Object self, Object puncher, std::optional<double> since_last,
                          const ToolCaps& caps) { punch(self, puncher, since_last, caps); },
          .on_rightclick = board,
          .get_staticdata = save,
          .on_detach_child = leave,
          .fields = {engine::takes_back(ride_on), engine::needs_rails(true)},
      });
  register_craftitem(cart,
      {
          .description = cat(S("Cart"), "\n", S("(Sneak+Click to pick up)")),
          .inventory_image = "[inventorycube{carts_cart_top.png{carts_cart_front.png{carts_cart_side.png",
          .wield_image = "carts_cart_front.png",
          .on_place = place,
      });
  on_leave.add([](Player player) {
    // The seat has to be looked up before the detach, and its velocity stored before it is set to
    // 0.
    Object seat = player.parent();
    if (!seat.is(cart)) return;
    manage_attachment(player, {});
    seat.get(own).left_at = seat.velocity();
    seat.set_velocity({0, 0, 0});  // or it would roll off without them
    seat.set_acceleration({0, 0, 0});
  });
  constexpr Name steel = "default:steel_ingot";
  register_shaped(cart, {{steel, "", steel}, {steel, steel, steel}});
}

}  // namespace brenmoor::carts
