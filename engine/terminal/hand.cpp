#include "engine/terminal/hand.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <utility>
#include "engine/base/interrupt.h"
#include "engine/client/chat.h"
#include "engine/client/form_parse.h"
#include "engine/client/hud.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/objects/sight.h"
#include "engine/server/joining.h"
#include "engine/server/steps.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/flight.h"
#include "engine/terminal/footprints.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/typed.h"
#include "engine/terminal/way.h"
#include "engine/terminal/words.h"

namespace engine {

namespace {

constexpr double usual_step = 0.1;
constexpr Pos sides_of_node[] = {{0, 1, 0}, {0, -1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

void check(const Refusal& refusal) {
  if (!refusal.empty()) refuse(refusal);
}

// Whatever takes long ends here when somebody wants it to.
void check_interrupted() {
  if (interrupted) refuse("you stop");
}

void check_diggable(Player player, const Pointed& what) {
  if (runs_on_rails(what.target())) {
    const std::string name = called(what.target());
    refuse(cat(name, " can't be dug; keys sneak; hit ", lower(name), "; keys takes it along"));
  }
  if (what.kind == Pointed::object) refuse(cat(called(what.target()), " can't be dug; hit strikes it"));
  if (what.kind != Pointed::nothing) return;
  const std::string harm = harmful_liquid_around(player);
  if (!harm.empty())
    refuse(cat("there is nothing to dig within reach; you are in ", harm, ", and walk 5 gets you out"));
  const bool can_dive = swims(player) && !player.parent();
  refuse(cat("there is nothing to dig", can_dive ? " within reach; you swim, and keys sneak takes you down" : ""));
}

// What is neither placed nor worn nor held before oneself only goes into other things.
const char* other_use(const ItemStack& held) {
  const ItemDef& def = held.def();
  if (typed::is_food(held)) return "; place 2 eats or drinks it";
  if (def.kind == ItemKind::tool && def.tool && !def.on_place && !def.on_secondary_use)
    return "; dig and hit work with it";
  return def.kind == ItemKind::craftitem && !def.on_place && !def.on_secondary_use ? "" : "; try place";
}

double in_radians(double degrees) { return degrees * std::numbers::pi / 180; }

// "main", "node:1,2,3:fuel", "detached:NAME:main". The name of a detached inventory may hold colons.
SlotAt read_slot(const std::string& list, int slot) {
  const auto end = list.rfind(':');
  if (end == list.npos) return {{}, Name(list), slot};
  const std::string where = list.substr(0, end), name = list.substr(end + 1);
  if (where.starts_with("detached:")) return {{Place::detached, {}, where.substr(9)}, Name(name), slot};
  const auto pos = where.starts_with("node:") ? read_pos(where.substr(5)) : std::nullopt;
  if (!pos) refuse(cat("\"", list, "\" is no list: write main, node:X,Y,Z:LIST or detached:NAME:LIST"));
  return {{Place::node, node_at(*pos), {}}, Name(name), slot};
}

}  // namespace

Player Hand::join(const std::string& name) {
  const Player player = join_game(name);
  name_ = name;
  aimed_.reset();
  held_ = {};
  clicked_ = {};
  // Who left as a swimmer would sink. A diver stays below.
  const Pos below = node_at(player.pos() - Vec{0, 0.3, 0});
  force_node(below);
  const bool bobs = !def_at(below).walkable && is_swum_in(def_at(below.below()));
  if ((is_swum_in(def_at(below)) || bobs) && !typed::has_dived(player)) typed::keep_afloat(*this);
  return player;
}
void Hand::leave() {
  leave_game(player());
  name_.clear();
}
void Hand::as(const std::string& name) {
  if (!find_player(name)) refuse(cat(name, " isn't in the game"));
  name_ = name;
  aimed_.reset();
  clicked_ = {};
  held_ = player().controls();
}
Player Hand::player() const {
  const Player player = name_.empty() ? Player() : find_player(name_);
  if (player) return player;
  if (!name_.empty()) refuse(cat(name_, " isn't in the game any more"));
  const auto others = players();
  if (others.empty()) refuse("nobody has joined; join NAME does it");
  const std::string other = others.front().name();
  refuse(cat("you have left, and ", other, " is still in the game; as ", other, " goes on for them"));
}

namespace {

// What has just been let go is a new click when it goes down again, and no key that was held all the time.
void hold(Player player, Controls keys) {
  release_keys(player);
  set_controls(player, keys);
}

bool holds_shield_up(Player player) { return !has_privilege(player.name(), "interact"); }

// It binds the hands for a moment longer than the key is down, and they are needed next.
void lower_shield(Game& game, Player player, Controls held) {
  if (player && !held[Key::place] && holds_shield_up(player)) game.step(usual_step);
}

}  // namespace

// Who has dived and wants neither up nor down would sink slowly: they tap the jump key now and then.
void Hand::pass(double seconds) {
  const Player player = find_player(name_);
  const Controls keys = player ? player.controls() : Controls();
  const bool swims_on = keys[Key::up] || keys[Key::down] || keys[Key::left] || keys[Key::right];
  const bool wants_neither = depth_ && !swims_on && keys[Key::jump] == keys[Key::sneak];
  const auto below_rung = wants_neither ? height_below_rung(player) : std::nullopt;
  const bool stays = wants_neither && (below_rung || typed::has_dived(player));
  const bool taps = stays && player.pos().y < below_rung.value_or(*depth_) && (below_rung || typed::has_air(player));
  Controls tapped = keys;
  tapped.set(Key::jump);
  tapped.set(Key::sneak, false);
  if (taps) set_controls(player, tapped);
  std::vector<Hand> others = typed::begin_work_of_others(*this, name_, seconds);
  const std::map<std::string, Controls> runners = run_others_from_fuses(*this, name_);
  game_->step(seconds);
  for (const auto& [name, held] : runners)
    if (const Player runner = find_player(name)) set_controls(runner, held);
  typed::end_work_of_others(others, seconds);
  if (taps && find_player(name_)) set_controls(player, held_);
  if (!stays && depth_ && find_player(name_)) depth_ = player.pos().y;
  if (find_player(name_)) typed::remember_dive(player);
  for (const Player player : players()) notice(player);
  typed::keep_others_afloat(name_);
}

void Hand::click(Key key) {
  hold(player(), held_);
  clicked_.set(key);
}
void Hand::wait(double seconds, double step) {
  if (!(seconds >= 0) || !(step > 0)) refuse("time only goes forward");
  if (const Player player = find_player(name_); player && clicked_.bits && seconds >= step) {
    hold(player, {static_cast<std::uint16_t>(held_.bits | clicked_.bits)});
    pass(step);
    seconds -= step;
    clicked_ = {};
    hold(player, held_);
  }
  const bool works = are_buttons_held(find_player(name_));
  const auto leave_prints = [this] {
    if (const Player player = find_player(name_)) leave_footprint(player);
  };
  for (double left = works ? 0 : std::round(seconds / step); left > 0 && !interrupted; --left) {
    pass(step);
    leave_prints();
  }
  for (double left = works ? seconds : 0; left > 1e-9 && find_player(name_) && !interrupted; left -= step) {
    const double now = std::min(left, step);
    begin_held_work(*this, now);
    pass(now);
    if (find_player(name_)) end_held_work(*this, now);
    leave_prints();
  }
  // Back in life they would dig up their bed, or go on swimming on land.
  if (const Player player = find_player(name_); player && player.health() <= 0 && held_.bits) hold_buttons(*this, {});
  check_interrupted();
}

Hand& Hand::go(Vec pos) {
  Player player = this->player();
  inside_world(pos);
  for (const Pos side : sides_of_node) force_node(node_at(pos) + side * 6);
  // Under a low ceiling the middle of a node is too high for the feet.
  if (const auto floor = ground_under(pos, 0.5); floor && !has_room(player, pos))
    if (const Vec feet{pos.x, floor->height, pos.z}; has_room(player, feet)) pos = feet;
  teleport(player, pos);
  player.set_velocity({0, 0, 0});
  update_active_blocks();
  aimed_.reset();
  return *this;
}
// Who is below the roof of another realm, as in the Nether, stays below it, on firm ground near there.
static std::optional<Vec> floor_below_roof(Player player, int x, int z) {
  constexpr int highest = 130, around = 16;
  constexpr double other_realm = 20'000;
  const Pos here = node_at(player.pos() + Vec{0, 0.1, 0});
  const std::string region = region_called(here);
  const auto has_roof = [&](Pos pos) {
    for (int up = 1; up <= highest; ++up)
      if (item_def(force_node(pos.above(up))).walkable) return true;
    return false;
  };
  if (std::abs(here.y) < other_realm || !has_roof(here) || !has_roof({x, here.y, z})) return {};
  const auto is_floor = [&](Pos pos) {
    const ItemDef& ground = item_def(force_node(pos.below()));
    if (!ground.walkable || is_swum_in(ground) || region_called(pos) != region) return false;
    const Vec feet = Vec(pos) - Vec{0, 0.5, 0};
    return has_room(player, feet) && !is_swum_in(def_at(pos)) && harm_at(player, feet).empty() && has_roof(pos);
  };
  for (int away = 0; away <= around; ++away)
    for (int off = 0; off <= highest; ++off)
      for (int dx = -away; dx <= away; ++dx)
        for (int dz = -away; dz <= away; dz += std::abs(dx) == away ? 1 : 2 * away)
          for (const int y : {here.y - off, here.y + off})
            if (const Pos pos{x + dx, y, z + dz}; is_floor(pos)) return Vec(pos) - Vec{0, 0.5, 0};
  refuse(cat("there is no firm ground below the roof near ", x, " ", z, "; go X Y Z takes you there all the same"));
}

Hand& Hand::go(int x, int z) {
  constexpr int most_steps = 300;
  if (const auto floor = floor_below_roof(player(), x, z)) return go(*floor);
  const int here = node_at(player().pos()).y;
  const auto is_free = [&](int y) { return !item_def(force_node({x, y, z})).walkable; };
  const auto is_ground = [&](int y) { return !is_free(y) || is_swum_in(def_at({x, y, z})); };
  int y = here;
  const auto is_same_world = [&](int height) {  // and no other one below the ground, such as the underworld
    return region_called({1.0 * x, 1.0 * height, 1.0 * z}) == region_called(player().pos());
  };
  if (const auto ground = spawn_height(x, z); ground && is_same_world(*ground)) y = *ground;
  const auto is_room = [&](int y) { return is_free(y) && is_free(y + 1) && !is_swum_in(def_at({x, y, z})); };
  for (int i = 0; i < most_steps && !is_room(y); ++i) ++y;
  for (int i = 0; i < most_steps && !is_ground(y - 1); ++i) --y;
  if (def_at({x, y - 1, z}).damage_per_second > 0)
    refuse(
        cat("there is only ", called_at({x, y - 1, z}), " at ", x, " ", z, "; go X Y Z takes you there all the same"));
  return go(Vec{static_cast<double>(x), y - 0.5, static_cast<double>(z)});
}
Hand& Hand::turn(double yaw, double pitch) {
  player().set_look(in_radians(yaw), in_radians(std::clamp(pitch, -90.0, 90.0)));
  aimed_.reset();
  return *this;
}
void Hand::look_at(Vec point) {
  Player player = this->player();
  const Vec to = direction(player.eye_pos(), point);
  const bool is_upright = to.x == 0 && to.z == 0;  // one looks so with any yaw
  if (to != Vec{0, 0, 0}) player.set_look(is_upright ? player.look_yaw() : yaw_of(to), -std::asin(to.y));
}

namespace {

// A lever or an alarm on a wall lies beside the middle of its place. Buckets and shields heed what the look really
// meets.
Vec point_to_click(Vec eye, Pos node, Vec point) {
  const std::vector<Hit> hits = cast_ray(eye, eye + (point - eye) * 1.5, false);
  const bool is_first = !hits.empty() && hits.front().what.under == node;
  const bool is_met = std::ranges::any_of(hits, [&](const Hit& hit) { return hit.what.under == node; });
  if (is_first || (is_met && !def_at(node).on_rightclick)) return point;
  const std::vector<Box> boxes = node_boxes(node, BoxKind::selection);
  if (boxes.empty()) return point;
  const Box& b = boxes.front();
  return Vec(node) + Vec{b.x0 + b.x1, b.y0 + b.y1, b.z0 + b.z1} / 2;
}

bool encloses(const Box& box, Vec at) {
  return at.x >= box.x0 && at.x <= box.x1 && at.y >= box.y0 && at.y <= box.y1 && at.z >= box.z0 && at.z <= box.z1;
}

// By a look straight up or down.
bool is_met_upright(Vec eye, Pos node) {
  const std::vector<Box> boxes = node_boxes(node, BoxKind::selection);
  const double x = eye.x - node.x, z = eye.z - node.z;
  return boxes.empty() || std::ranges::any_of(boxes, [&](const Box& b) {
    return x >= b.x0 && x <= b.x1 && z >= b.z0 && z <= b.z1;
  });
}

}  // namespace

Hand& Hand::aim(Pos node, Pos face) {
  const Vec eye = player().eye_pos();
  const double yaw = player().look_yaw();
  if (face == Pos{0, 0, 0}) {
    // Of water in a pond only the surface shows.
    const bool is_liquid = def_at(node).liquid != Liquid::none;
    const auto cost = [&](Pos side) {
      const ItemDef& beside = def_at(node + side);
      const bool covered = beside.walkable || (is_liquid && beside.liquid != Liquid::none);
      return distance(eye, Vec(node) + Vec(side) / 2) + (covered ? 1000 : 0);
    };
    face = *std::min_element(std::begin(sides_of_node), std::end(sides_of_node), [&](Pos a, Pos b) {
      return cost(a) < cost(b);
    });
  }
  const Pointed pointed = pointed_node(node, node + face);
  check(refuse_pointing(player(), pointed));
  // Of the ground of a pit only a part may show, and a bucket pours where one looks.
  const Vec middle = Vec(node) + Vec(face) / 2, seen = seen_point_of_face(eye, node, face).value_or(middle);
  const Vec clicked = point_to_click(eye, node, distance(seen, middle) > 0.1 ? seen : middle);
  look_at(point_past_clicked(player(), pointed, clicked));
  // Nobody turns round for the ground at their feet, but for the leaf of a door in which they stand.
  const Vec straight = upright(eye, Vec(node) + Vec(face) / 2);
  if (face.y && straight.x == eye.x && straight.z == eye.z && is_met_upright(eye, node))
    Player(player()).set_look(yaw, in_radians(straight.y < eye.y ? 90 : -90));
  keep_aim(pointed);
  return *this;
}
Hand& Hand::aim(Object object) {
  const Pointed pointed{Pointed::object, {}, {}, object.id()};
  check(refuse_pointing(player(), pointed));
  const Box box = object.selection_box();
  const Vec eye = player().eye_pos();
  // Who is pushed into one is met by any look, the low ones only by their name. A shield stops their blows when it
  // isn't turned to the ground; a potion is thrown there.
  Box within = box;
  if (is_creature(object) && !is_own_seat(player(), pointed) && !player().wielded().def().fields[shoots_at])
    within.y1 += eye.y - player().pos().y;
  if (const Vec at = eye - object.pos(); encloses(within, at)) {
    const bool is_same_place = at.x == 0 && at.z == 0;
    player().set_look(is_same_place ? player().look_yaw() : yaw_of(at * -1), 0);
    keep_aim(pointed);
    return *this;
  }
  look_at(point_past_clicked(player(), pointed, upright(eye, point_to_hit(eye, pointed), (box.x1 - box.x0) / 2)));
  keep_aim(pointed);
  return *this;
}
Hand& Hand::aim_at_nothing() {
  keep_aim({});
  return *this;
}
void Hand::keep_aim(const Pointed& what) {
  aimed_ = what;
  aimed_look_ = player().rotation();
  aimed_from_ = player().pos();
}
// Whoever moves about is followed with the eyes, but not to behind one's back.
static bool has_passed(Player player, const Pointed& what) {
  constexpr double edge = 0.5;  // the cosine of sixty degrees
  const Vec way = middle_of(what) - player.eye_pos();
  return !is_own_seat(player, what) && dot(normalize({way.x, 0, way.z}), yaw_direction(player.look_yaw())) < edge;
}
Pointed Hand::target() {
  const Player player = this->player();
  const ItemStack held = player.wielded();
  const ItemDef& pointer = held.empty() ? hand_of(player).def() : held.def();
  // Who has aimed at water with a bucket looks through it with a chest in the hand.
  const auto is_looked_through = [&](const ItemDef& node) {
    return node.liquid != Liquid::none && !can_aim_at(node, pointer);
  };
  const bool is_gone =
      aimed_ && (aimed_->kind == Pointed::object ? !aimed_->target() : is_looked_through(def_at(aimed_->under)));
  // Then something else lies before the same look. Who was set down over the ground falls half a node.
  constexpr double aside = 0.3, up_or_down = 0.6, a_step = 1;
  const Vec gone = player.pos() - aimed_from_;
  const double away = std::hypot(gone.x, gone.z);
  const bool has_gone_on =
      aimed_ &&
      (aimed_->kind == Pointed::node
              ? away > aside || std::abs(gone.y) > up_or_down
              : away > a_step && has_passed(player, *aimed_));
  if (is_gone || has_gone_on || player.rotation() != aimed_look_)
    aimed_.reset();  // who gets out of bed is turned round
  if (aimed_) return *aimed_;
  const Vec eye = player.eye_pos(), look = player.look_dir();
  load_land(node_at(eye), static_cast<int>(std::ceil(reach(player))));
  for (const Hit& hit : cast_ray(eye, eye + look * reach(player), true, pointer)) {
    const Object met = hit.what.target();
    if (met == player || (met.is_player() && hit.normal == Vec{0, 0, 0})) continue;  // they stand in each other
    if (met && met[item_entity::itemstring]) continue;  // one looks past what lies there, unless one has aimed at it
    if (hit.what.kind != Pointed::node || hit.what.above != hit.what.under) return hit.what;
    // The eye is inside of it: it looks at the face that the look comes from.
    const Pos away = *std::ranges::min_element(sides_of_node, {}, [&](Pos side) { return dot(side, look); });
    return pointed_node(hit.what.under, hit.what.under + away);
  }
  return {};
}

Hand& Hand::keys(std::initializer_list<Key> keys) {
  Controls controls;
  for (const Key key : keys) controls.set(key);
  return this->keys(controls);
}
Hand& Hand::keys(Controls keys) {
  const bool held_place = held_[Key::place];
  held_ = keys;
  hold(player(), held_);
  if (held_place) lower_shield(*game_, player(), held_);
  return *this;
}

Hand& Hand::slot(int slot) {
  Player player = this->player();
  const int slots = std::min(hotbar(player).slots, player.inventory().size("main"));
  if (slot < 1 || slot > slots) refuse(cat("the hotbar has the slots 1 to ", slots));
  player.set_wield_slot(slot);
  close_lost_forms();  // such as that of a book which was in the hand
  return *this;
}
Hand& Hand::holds(const ItemStack& stack) {
  player().set_wielded(stack);
  return *this;
}
void Hand::give(const ItemStack& stack) {
  if (stack.empty() || !stack.known()) refuse(cat("there is no item \"", stack.name, "\""));
  Inventory& inventory = player().inventory();
  if (!inventory.has_room("main", stack)) refuse(cat("there is no room for ", called(stack)));
  inventory.add("main", stack);
}
std::vector<ItemStack> stacks_in(Player player, const std::string& list) {
  const SlotAt at = read_slot(list, 1);
  const Inventory* inventory = nullptr;
  switch (at.place.kind) {
    case Place::player: inventory = &player.inventory(); break;
    case Place::node: inventory = has_meta(at.place.pos) ? &engine::inventory(at.place.pos) : nullptr; break;
    case Place::detached: inventory = find_detached(at.place.name); break;
  }
  if (!inventory || !inventory->has_list(at.list)) refuse(cat("there is no list ", list));
  return inventory->list(at.list);
}
int Hand::move(const std::string& from, int from_slot, const std::string& to, int to_slot, int count) {
  moved_ = move_items(player(), read_slot(from, from_slot), read_slot(to, to_slot), count);
  check(moved_.refusal);
  return moved_.count;
}

int Hand::move(const std::string& from, int from_slot) {
  moved_ = move_along_ring(player(), read_slot(from, from_slot));
  check(moved_.refusal);
  return moved_.count;
}

std::optional<double> Hand::dig_time() {
  const Pointed what = target();
  return what.kind == Pointed::node ? engine::dig_time(player(), what.under) : std::nullopt;
}
bool Hand::dig() {
  const Pointed what = target();
  check_diggable(player(), what);
  keep_aim(what);
  notice_blow(player(), what);
  check(press_dig(player(), what));
  if (!engine::dig_time(player(), what.under)) return false;

  const Controls held = held_;
  held_.set(Key::dig);
  hold(player(), held_);
  // Seconds; who is attacked finishes what takes less, as long as that doesn't cost them or a friend their life, and
  // the end of longer work when they are struck only once. No fuse burns as long. Who lacks air, is buried or burns
  // already, or has such a friend, digs though it hurts until the way is free.
  constexpr double long_work = 5, soon = 1;
  const double health = player().health(), half = player().properties().hp_max / 2.0;
  const bool was_suffering = suffers(player());
  const Friends friends(player());
  Alarm alarm(player());
  const Captions heard = harmless_captions_of(player());
  std::string rings;
  int blows = 0;
  double last_health = health;
  // A lid may fall meanwhile, or a furnace go out.
  const auto goes_on = [&](double passed) {
    const Player digger = find_player(name_);
    if (digger && digger.health() < std::exchange(last_health, digger.health()) && last_attacker(digger)) ++blows;
    const auto time = digger && digger.health() > 0 ? engine::dig_time(digger, what.under) : std::nullopt;
    if (time) rings = *time - passed > long_work ? alarm.rings() : newly_hissing(digger, heard);
    const bool frees_them = digger && !last_attacker(digger) && is_freed_by(digger, what.under, was_suffering);
    const bool is_weak = time && digger.health() < health && digger.health() <= half;
    const bool is_hurt = (is_weak || (time && *time > long_work && blows > 1)) && !frees_them;
    if (time && rings.empty() && *time - passed > soon) rings = is_hurt ? "a wound" : friends.hurt(what.under);
    if (time && rings.empty() && *time - passed > usual_step) rings = told_new_missile(digger);
    return time && passed < *time - 1e-9 && !interrupted && rings.empty();
  };
  for (double passed = 0; goes_on(passed); passed += usual_step) pass(usual_step);
  held_ = held;
  hold(player(), held_);
  check_interrupted();
  if (!rings.empty()) refuse(cat("you are stopped by ", rings));
  if (!find_player(name_) || !finish_dig(player(), what).empty()) return false;
  if (!def_at(what.under).pointable) aimed_.reset();  // what lies behind the hole is next
  return true;
}
bool Hand::dig_now() {
  const Pointed what = target();
  check_diggable(player(), what);
  notice_blow(player(), what);
  check(press_dig(player(), what));
  click(Key::dig);
  return finish_dig(player(), what).empty();
}

namespace {

// Who has just taken a bottle out of a brewing stand looks at what is left of it.
void look_again(Hand& hand) {
  const Player player = hand.player();
  const Pointed what = hand.target();
  if (what.kind != Pointed::node || !def_at(what.under).pointable || !refuse_pointing(player, what).empty()) return;
  const Vec eye = player.eye_pos();
  const std::vector<Hit> hits = cast_ray(eye, eye + player.look_dir() * reach(player), false);
  const bool is_met = std::ranges::any_of(hits, [&](const Hit& hit) { return hit.what.under == what.under; });
  if (!is_met) hand.aim(what.under, what.above - what.under);
}

}  // namespace

void Hand::place() {
  look_again(*this);
  click(Key::place);  // the key is heard even by those who may do nothing with it
  check(press_place(player(), target()));
}
void Hand::place(double seconds, const std::function<void()>& meanwhile) {
  look_again(*this);
  const Controls held = held_;
  held_.set(Key::place);
  hold(player(), held_);
  const Captions heard = harmless_captions_of(player());
  const bool eats = typed::is_food(player().wielded());  // also with a shield in the other hand
  Pointed what = past_pet(player(), target());
  if (eats && what.target() && hunts(what.target(), player())) what = {};  // who has come before them meanwhile
  const Refusal refusal = press_place(player(), what);
  const double health = player().health();
  const Friends friends(player());
  // Lava counts as it begins to run towards them, and again as it gets there.
  std::string lava = harmful_liquid_around(player()), coming = lava_coming_to(player());
  constexpr double one_meal = 2;  // s; it heals whoever is being wounded
  std::string rings = eats && is_beside_fuse(player()) ? still_hisses : "";
  if (eats && rings.empty()) rings = told_new_missile(player());
  for (double left = refusal.empty() ? seconds : 0; left > 1e-9 && rings.empty(); left -= usual_step) {
    wait(std::min(left, usual_step));
    if (meanwhile && find_player(name_)) meanwhile();
    const Player busy = find_player(name_);
    if (!busy) continue;
    if (eats && busy.wielded().empty()) break;  // the last piece; the empty hand would open the door before them
    const bool hides = !eats && holds_shield_up(busy),  // from what hisses, too
        is_wounded = busy.health() < health && last_attacker(busy);
    if (!hides) rings = newly_hissing(busy, heard);
    if (!hides && rings.empty()) rings = told_new_missile(busy);
    if (rings.empty()) rings = newly_told_fall(busy);
    const bool was_in_it = !std::exchange(lava, harmful_liquid_around(busy)).empty(),
               came = !std::exchange(coming, lava_coming_to(busy)).empty();
    if (rings.empty() && !was_in_it) rings = lava;
    if (rings.empty() && !came) rings = coming;
    if (rings.empty() && is_wounded && (hides || (eats && seconds - left > one_meal))) rings = "a wound";
    if (rings.empty() && eats && busy.health() > busy.properties().hp_max / 2.0) rings = friends.hurt();
  }
  held_ = held;
  if (const Player player = find_player(name_)) hold(player, held_);
  check(refusal);
  wait(usual_step);  // lets go
  if (!rings.empty()) refuse(cat("you are stopped by ", rings));
}
void Hand::use() {
  const ItemStack held = player().wielded();
  if (!(held.empty() ? hand_of(player()) : held).def().on_use) {
    const std::string what = held.empty() ? "the hand" : called(held.name);
    refuse(cat(what, " has no use of its own", other_use(held)));
  }
  check(press_dig(player(), target()));
  click(Key::dig);
}
void Hand::hit() {
  const Pointed what = target();
  if (what.kind == Pointed::nothing)
    refuse(cat("there is nothing to hit", player().wielded().def().on_use ? "; use throws or uses what you hold" : ""));
  notice_blow(player(), what);
  check(press_dig(player(), what));
  click(Key::dig);
}
void Hand::drop(int count) { check(drop_wielded(player(), count)); }

std::string Hand::say(const std::string& text) {
  const CommandAnswer answer = engine::say(player().name(), text);
  if (!answer.success && !text.starts_with("/")) refuse(answer.text);
  return answer.text;
}

std::string Hand::form() {
  const OpenForm* form = open_form(player());
  return form ? form->text : inventory_form(player());
}
std::string Hand::form_name() {
  const OpenForm* form = open_form(player());
  return form ? form->name : "";
}
void Hand::press(const std::vector<std::pair<std::string, std::string>>& fields) {
  close_lost_forms();  // what is gone isn't filled in any more
  const std::vector<FormElement> form = visible_form(player());
  const FormFields sent = fill_in(form, fields);
  if (is_only_typed(form, fields)) return type_into_form(player(), sent);
  if (!submit_form(player(), form_name(), sent)) refuse("that form isn't open any more");
}
void Hand::close() { press("quit"); }
std::vector<std::string> Hand::heard() {
  std::vector<std::string> lines;
  for (const auto& effect : take_effects(player())) lines.push_back(effect_text(*effect));
  return lines;
}
std::vector<std::string> Hand::told() {
  if (const std::string last = take_parting_words(name_); !last.empty()) return {last};
  return take_chat(player());
}
void Hand::restart() {
  game_->restart();
  name_.clear();
  aimed_.reset();
  held_ = {};
  clicked_ = {};
}

}  // namespace engine
