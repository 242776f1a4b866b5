#include "engine/terminal/holding.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include "engine/base/per_game.h"
#include "engine/client/records.h"
#include "engine/client/seen.h"
#include "engine/defs/clicked.h"
#include "engine/objects/body.h"
#include "engine/objects/sight.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/building.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/typed.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr double place_again = 0.2;  // s

struct Work {
  Pointed digs{};  // what the left button is at
  Name node{};
  double for_so_long = 0, since_place = 0;
  bool has_pressed = false, places_on = false;
  Pos pressed_at{0, 0, 0};             // where they looked then
  std::optional<bool> digs_in_vain{};  // as they began to: through stone with the bare hand
  bool spares = false;
  Name held{};
  std::optional<Pos> agreed{};
};
struct DoorClick {
  Pos door;
  Micros at;
};
struct Workers {
  std::map<std::string, Work> at_work;
  std::map<std::string, Pos> warned;
  std::map<std::string, DoorClick> clicks;          // the last of everybody
  std::set<std::string> leave_behind;               // what they dig, as they have no room for it
  std::map<std::string, std::string> finds_left{};  // "Diamond"
  std::map<std::string, std::set<std::string>> finds_told{};
};
PerGame<Workers> workers;

bool is_same(const Pointed& a, const Pointed& b) {
  return a.kind == b.kind && a.under == b.under && a.object_id == b.object_id;
}

void strike(Hand& hand, Work& work) {
  work.spares = false;
  Pointed what = hand.target();
  // Who digs through to a friend or to their own dog doesn't mean them; a click does. A parrot flies before the rock.
  if (is_pet(what.target()) && what.target() != hand.player().parent()) what = node_ahead(hand.player()).value_or(what);
  const Object met = what.target();
  if (what.kind == Pointed::nothing || (met && met.is_player()) || is_pet(met)) {
    work.digs = {};
    return;
  }
  const Name node = what.kind == Pointed::node ? node_name(what.under) : Name();
  // A pickaxe of stone that comes to a diamond in its tunnel would spoil it.
  const bool is_in_vain = what.kind == Pointed::node && !told_vain_work(hand.player(), what.under, true).empty();
  if (what.kind == Pointed::node && !work.digs_in_vain)
    work.digs_in_vain = is_in_vain && !is_weak_tool(hand.player(), what.under);
  work.spares = is_in_vain && !*work.digs_in_vain;
  if (work.spares) {
    work.digs = {};
    return;
  }
  const double pause = caps_of(hand.player()).interval;
  const bool hits_again = what.kind == Pointed::object && work.for_so_long >= pause;
  if (is_same(what, work.digs) && node == work.node && !hits_again) return;
  work.digs = what;
  work.node = node;
  work.for_so_long = 0;
  notice_blow(hand.player(), what);
  press_dig(hand.player(), what);
}

void dig_on(Hand& hand, Work& work, double seconds) {
  work.for_so_long += seconds;
  if (work.digs.kind != Pointed::node || node_name(work.digs.under) != work.node) return;
  const Player player = hand.player();
  const auto time = dig_time(player, work.digs.under);
  if (!time || work.for_so_long < *time - 1e-6 || falls_onto(player, work.digs.under)) return;
  // A fast pickaxe is through before they have looked: they do so between two steps.
  const bool has_just_begun = work.for_so_long <= seconds;
  if (has_just_begun && !typed::danger_of_digging(player, work.digs.under).empty()) return;
  const LeftLying lying(player, work.digs.under);
  finish_dig(player, work.digs);
  if (!lying.told().empty()) workers->leave_behind.insert(player.name());
  note_finds_left(player, lying);
  work.digs = {};
  hand.turn(player.look_yaw() * degrees, player.look_pitch() * degrees);  // on to what lies behind it
}

// Vines that hang before the eyes of whoever jumps hide no ground: a little aside they look past them.
Pointed past_vines(Player player, const Pointed& what) {
  constexpr double steep = 1.2;  // radians
  const Vec eye = player.eye_pos();
  const auto hangs = [](Pos pos) { return def_at(pos).climbable && !def_at(pos).walkable; };
  const bool climbs = hangs(node_at(player.pos()));
  if (what.kind != Pointed::node || !hangs(what.under) || climbs || player.look_pitch() < steep) return what;
  for (const Hit& hit : cast_ray(eye, eye + player.look_dir() * reach(player), false))
    if (!hangs(hit.what.under)) return hit.what;
  return what;
}

// A held button opens a door once, and eats one apple; it lays stone after stone.
void place_on(Hand& hand, Work& work) {
  const Player player = hand.player();
  const ItemStack held = player.wielded();
  Pointed what = hand.target();
  // A dog comes along into a shaft: who builds there means the ground, and doesn't tell it to sit.
  const bool builds = held.def().kind == ItemKind::node && (player.holds(Key::jump) || player.holds(Key::sneak));
  if (builds && is_pet(what.target()) && what.target() != player.parent()) what = node_ahead(player).value_or(what);
  what = past_pet(player, what);
  if (builds && player.holds(Key::jump)) what = past_vines(player, what);
  const bool is_first = !work.has_pressed, opens = is_clicked(what.under) && !player.holds(Key::sneak);
  if (held.name != work.held && held.def().kind == ItemKind::node) work.places_on = true;  // it wasn't in the hand yet
  work.held = held.name;
  if (!is_first && (!work.places_on || what.kind != Pointed::node || held.empty() || opens)) return;
  // Who raises their shield and then turns to a door doesn't open it, nor shut one through which they look.
  const auto is_met = [&] { return met_by_click(player, player.look_dir()) == what.under; };
  if (opens && raises_shield(player) && (what.under != work.pressed_at || !is_met())) {
    work.has_pressed = true;
    return;
  }
  // Who jumps to build under themselves would be stuck in the first stone below a low ceiling, and who leans out over
  // an edge would lose their hold in it.
  const bool is_careful = !is_first || player.holds(Key::jump) || player.holds(Key::sneak);
  if (!opens && (is_careful ? stands_in_the_way(player, what, held) : builds_into_own_legs(player, what))) return;
  work.has_pressed = true;
  const Node before = get_node(what.under), beside = get_node(what.above);
  press_place(player, what);
  if (!hand.player()) return;
  if (held.def().kind == ItemKind::node) take_next_stack(hand, held);
  const auto changed = [](const Node& a, const Node& b) { return a.name != b.name || a.byte != b.byte; };
  work.places_on =
      work.places_on || held.def().kind == ItemKind::node || changed(before, get_node(what.under)) ||
      changed(beside, get_node(what.above));
  hand.turn(player.look_yaw() * degrees, player.look_pitch() * degrees);
}

// Past a bush or a door behind the fighter, for which the key would be: they may have glided on since they took aim.
void clear_shield(Hand& hand) {
  constexpr int steepest = 60, finely = 5;  // degrees
  const Player player = hand.player();
  const Object fighter = hand.target().target();
  if (!fighter || !hunts(fighter, player) || !raises_shield(player)) return;
  for (int up = 0; up <= steepest; up += finely) {
    const double pitch = player.look_pitch() - up / degrees;
    if (met_by_click(player, look_direction(player.look_yaw(), pitch))) continue;
    if (up > 0) hand.turn(player.look_yaw() * degrees, pitch * degrees);
    return;
  }
}

}  // namespace

double height_of(const ItemDef& def) {
  double highest = -0.5;
  const Boxes& boxes = def.draw == Draw::boxes ? def.node_box : def.collision_box;
  for (const Box& box : boxes.fixed) highest = std::max(highest, box.y1);
  return highest > -0.5 ? highest : 0.5;
}

// A ladder hangs at the wall, beside whoever stands there. Through what a bucket pours one goes, and through what one
// sows.
static bool takes_up_room(const ItemDef& thing, Pos place) {
  const Node ground = get_node(place.below());
  const bool is_bucket = thing.kind != ItemKind::node && contains(cat(thing.name), "bucket"),
             is_field = group(ground, "soil") > 1 || group(ground, "soil_nether_wart");
  return thing.walkable && !thing.climbable && !is_bucket && !(is_sown(thing) && is_field);
}

bool fills_own_body(Player player, Pos place, const ItemDef& thing, double low) {
  const Box body = player.collision_box();
  const Vec to = Vec(place) - player.pos();
  return takes_up_room(thing, place) && std::abs(to.x) < 0.5 + body.x1 && std::abs(to.z) < 0.5 + body.z1 &&
         to.y + height_of(thing) > low && to.y - 0.5 < body.y1;
}

std::string who_stands_at(Player builder, Pos place, const ItemDef& thing) {
  for (const Player& other : players()) {
    const Pos feet = node_at(other.pos());
    const bool is_there = place.x == feet.x && place.z == feet.z && fills_own_body(other, place, thing);
    if (is_there && other != builder && other.health() > 0) return other.name();
  }
  constexpr double largest = 8;
  for (const Object animal : objects_near(Vec(place), largest)) {
    const Vec to = animal.pos() - Vec(place);
    const Box body = animal.collision_box();
    const bool is_there =
        std::abs(to.x) < 0.5 && std::abs(to.z) < 0.5 && takes_up_room(thing, place) &&
        to.y + body.y0 < height_of(thing) && to.y + body.y1 > -0.5;
    if (is_there && !animal.is_player() && is_creature(animal) && health_of(animal) > 0) return called(animal);
  }
  return "";
}

bool stands_in_the_way(Player player, const Pointed& what, const ItemStack& held) {
  const Pos place = def_at(what.under).buildable_to ? what.under : what.above;  // grass gives way to it
  return what.kind == Pointed::node && held.def().kind == ItemKind::node && fills_own_body(player, place, held.def());
}

static bool makes_whole(const Pointed& what, const ItemStack& held) {
  return node_name(what.under) == held.name && what.above == what.under.above() && held.def().fields[joins_its_kind];
}

bool builds_into_own_legs(Player player, const Pointed& what) {
  constexpr double snow = 0.3;  // as high as a layer of it one steps up, but in a jump one would be caught
  const double low = ground_under(player.pos(), 0.1) ? snow : 0.1;
  const Pos place = def_at(what.under).buildable_to ? what.under : what.above, feet = node_at(player.pos());
  const ItemDef& held = player.wielded().def();
  return what.kind == Pointed::node && held.kind == ItemKind::node && place.x == feet.x && place.z == feet.z &&
         !makes_whole(what, player.wielded()) && fills_own_body(player, place, held, low);
}

bool is_pet(Object object) { return object && condition_of(object).starts_with("tame"); }

bool bears_shield(Player player) {
  const Inventory& inventory = player.inventory();
  return inventory.has_list("offhand") && inventory.get("offhand", 1).def().groups["shield"];
}
bool raises_shield(Player player) {
  const ItemStack held = player.wielded();
  const ItemDef& def = held.def();
  const bool has_free_key = def.kind != ItemKind::node && !def.groups["weapon_ranged"] && !typed::is_food(held);
  return def.groups["shield"] || (has_free_key && bears_shield(player));
}

// A dog runs ahead in a fight, a parrot flies by at a meal, and the horse is below one's look. What is no tool may be
// for them, such as a bone.
Pointed past_pet(Player player, const Pointed& what) {
  const ItemStack held = player.wielded();
  const Object pet = what.target();
  if (!is_pet(pet)) return what;
  const bool eats = typed::is_food(held) && !std::ranges::count(food_of(pet), held.name);
  if (eats || held.def().fields[shoots_at]) return {};
  const bool is_for_fight = held.empty() || held.def().kind == ItemKind::tool;
  return is_for_fight && raises_shield(player) ? node_ahead(player).value_or(Pointed()) : what;
}

std::optional<Pointed> node_ahead(Player player) {
  const Vec eye = player.eye_pos();
  const std::vector<Hit> hits = cast_ray(eye, eye + player.look_dir() * reach(player), false);
  return hits.empty() ? std::nullopt : std::optional(hits.front().what);
}

bool falls_onto(Player player, Pos pos) {
  constexpr double fast = 1;
  const Course now = course_of(player);
  const bool is_below = pos.y < now.pos.y && std::hypot(pos.x - now.pos.x, pos.z - now.pos.z) < 1;
  return is_below && !now.on_ground && now.velocity.y < -fast;
}

void hold_buttons(Hand& hand, Controls keys) {
  const bool digs_on = hand.player().holds(Key::dig);
  hand.keys(keys);
  const std::string& name = hand.player().name();
  const auto before = workers->at_work.extract(name);
  workers->finds_left.erase(name);
  if (!keys[Key::dig] && !keys[Key::place]) return;
  Work& work = workers->at_work[name];
  work.pressed_at = hand.target().under;
  // The click that has just opened a door goes on, or it would fall shut before whoever raises their shield there.
  if (const auto click = workers->clicks.find(name); keys[Key::place] && click != workers->clicks.end())
    work.has_pressed = click->second.at == step_time() && click->second.door == hand.target().under;
  if (work.has_pressed) hand.turn(hand.player().look_yaw() * degrees, hand.player().look_pitch() * degrees);
  if (!keys[Key::dig]) return;
  if (digs_on && before) {
    work.digs = before.mapped().digs;
    work.node = before.mapped().node;
    work.for_so_long = before.mapped().for_so_long;
    work.agreed = before.mapped().agreed;
  }
  const auto warned = workers->warned.extract(name);
  if (warned && warned.mapped() == hand.target().under) work.agreed = warned.mapped();
}

void note_door_click(Player player, Pos door) { workers->clicks[player.name()] = {door, step_time()}; }

void warn_of_digging(Player player, Pos pos) { workers->warned[player.name()] = pos; }
bool has_agreed_to_dig(Player player, Pos pos) {
  const auto work = workers->at_work.find(player.name());
  return work != workers->at_work.end() && work->second.agreed == pos;
}

bool are_buttons_held(Player player) { return player && workers->at_work.contains(player.name()); }

bool spares_ore(Player player) {
  const auto work = workers->at_work.find(player.name());
  return work != workers->at_work.end() && player.holds(Key::dig) && work->second.spares;
}

std::optional<Pos> dug_by_held_key(Player player) {
  const auto work = workers->at_work.find(player.name());
  const bool digs = work != workers->at_work.end() && work->second.digs.kind == Pointed::node;
  return digs && player.holds(Key::dig) ? std::optional(work->second.digs.under) : std::nullopt;
}

// Who digs on has read of it: they aren't stopped by each piece of the vein.
bool note_finds_left(Player player, const LeftLying& lying) {
  std::set<std::string>& known = workers->finds_told[player.name()];
  if (std::ranges::any_of(player.inventory().list("main"), &ItemStack::empty)) known.clear();
  std::vector<std::string> finds = lying.names(true);
  std::erase_if(finds, [&](const std::string& name) { return !known.insert(name).second; });
  if (!finds.empty()) workers->finds_left[player.name()] = join(finds, ", ");
  return !finds.empty();
}
std::string take_find_left(Player player) {
  const auto find = workers->finds_left.extract(player.name());
  if (find) workers->leave_behind.erase(player.name());
  return find ? cat("a find: ", no_room, find.mapped()) : "";
}
bool leaves_behind(Player player) { return workers->leave_behind.erase(player.name()) > 0; }

void begin_held_work(Hand& hand, double seconds) {
  const Player player = hand.player();
  if (player.health() <= 0) return;
  Work& work = workers->at_work[player.name()];
  if (open_form(player)) {  // both hands are in the chest
    work.digs = {};
    return;
  }
  if (player.holds(Key::dig)) strike(hand, work);
  if (player.holds(Key::place)) clear_shield(hand);
  work.since_place += seconds;
  if (!player.holds(Key::place) || (work.has_pressed && work.since_place < place_again)) return;
  work.since_place = 0;
  place_on(hand, work);
}

void end_held_work(Hand& hand, double seconds) {
  const Player player = hand.player();
  if (player.health() > 0 && player.holds(Key::dig)) dig_on(hand, workers->at_work[player.name()], seconds);
}

}  // namespace engine
