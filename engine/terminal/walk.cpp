#include "engine/terminal/walk.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <set>
#include <span>
#include "engine/client/effects.h"
#include "engine/client/seen.h"
#include "engine/defs/losses.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/objects/sight.h"
#include "engine/server/clicks.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/flight.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/look.h"
#include "engine/terminal/riding.h"
#include "engine/terminal/typed.h"
#include "engine/terminal/way.h"
#include "engine/world/liquids.h"

namespace engine {

// On its feet, without going round through the door. One that is kept in a pen doesn't.
static bool comes_to(Player player, Object monster, Vec inside, Vec in) {
  constexpr double jump = 1.1, deepest = 4, far = 12;
  constexpr Vec sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const auto stand = [&](Vec feet) {
    const Vec above{std::round(feet.x), feet.y + jump, std::round(feet.z)};
    const auto ground = ground_under(above, jump + deepest);
    const Vec there{above.x, ground ? ground->height : above.y, above.z};
    return ground && there.y <= above.y && has_room(player, there) ? std::optional(there) : std::nullopt;
  };
  const auto start = stand(monster.pos());
  if (!start) return true;  // it flies, say
  std::vector<Vec> places{*start};
  std::set<Pos> known{node_at(*start)};
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (length(places[i] - inside) < 1) return true;
    for (const Vec side : sides) {
      const auto next = stand(places[i] + side);
      if (!next || dot(*next - inside, in) < -0.5 || distance(*next, inside) > far) continue;
      if (known.insert(node_at(*next)).second) places.push_back(*next);
    }
  }
  return false;
}

bool is_held_by_monster(Player player, Vec eyes, Vec in) {
  constexpr double near = 12, reach = 4, high = 1.5;
  const Vec inside = eyes - Vec{0, high, 0};
  return std::ranges::any_of(objects_near(eyes, near), [&](Object object) {
    const bool is_behind_door = dot(object.pos() - (eyes - in), in) > 0;
    if (!is_behind_door || !is_creature(object) || !(object[is_monster] || hunts(object, player))) return false;
    if (!line_of_sight(eyes, object.pos() + Vec{0, high, 0})) return false;
    const bool is_hatch = in.y != 0, blows_up = object[hisses] && distance(object.pos(), inside) < reach;
    return is_hatch || object[shoots] || blows_up || comes_to(player, object, inside, in);
  });
}

double turn_of(Key key) {
  const double quarter = std::numbers::pi / 2;
  return key == Key::left ? quarter : key == Key::right ? -quarter : key == Key::down ? 2 * quarter : 0;
}

namespace {

constexpr double step = 0.1;        // seconds
constexpr double at_rest = 0.1;     // nodes a second; slower ones stand
constexpr double exact = 0.02;      // nodes
constexpr double passes_at = 0.2;   // how near one comes to a corner of the way
constexpr double on_ladder = 0.25;  // the same there, where nobody is slow enough to come nearer in a step
constexpr double recently = 1.5;    // seconds
constexpr double no_fuse = 1e9;     // nodes away
constexpr double little_bite = 1;
// Where they last read that they would dig for long and get nothing; who goes on there means it.
constexpr Field<Vec> told_vain_digging{"told_vain_digging"};
constexpr Field<std::uint64_t> eyes_kept_off{"eyes_kept_off"};

Key opposite(Key key) {
  return key == Key::up ? Key::down : key == Key::down ? Key::up : key == Key::left ? Key::right : Key::left;
}
Controls with(Controls keys, Key key) {
  keys.set(key);
  return keys;
}
Vec level(Vec v) { return {v.x, 0, v.z}; }
Vec along_rows(Vec way) {
  return std::abs(way.x) > std::abs(way.z) ? Vec{std::copysign(1, way.x), 0, 0} : Vec{0, 0, std::copysign(1, way.z)};
}
// What holds the feet may begin a little above them: on mud, and on what grows between vines.
constexpr Vec little{0, 0.15, 0};
bool floats(Vec feet) { return is_swum_in(def_at(node_at(feet))) || is_swum_in(def_at(node_at(feet + little))); }
bool is_caught(Vec feet) { return is_web(def_at(node_at(feet))) || is_web(def_at(node_at(feet + little))); }
// A waterfall, out of whose side one falls.
bool is_in_fall(Vec feet) {
  const Pos stream = node_at(feet + little);
  return is_swum_in(def_at(stream)) && def_at(stream).liquid == Liquid::flowing &&
         def_at(stream.below()).liquid == Liquid::flowing;
}
bool hangs(Vec feet) { return def_at(node_at(feet)).climbable || def_at(node_at(feet + little)).climbable; }
// Such as the first rung below a waterfall.
bool is_below_water(Vec feet) { return is_swum_in(def_at(node_at(feet + little).above())); }
// With the head in the air of a door or ladder that stands there.
bool is_in_pocket(Vec feet) {
  const Pos head = node_at(feet + little).above();
  const bool is_in_door = is_door(def_at(head)) && has_water_over(head.above());  // in its lower half, from a ladder
  return !is_swum_in(def_at(head)) && (has_water_over(head) || is_in_door);
}
bool falls_deep(double from, Vec feet) { return from - feet.y > deepest_step && !floats(feet); }
bool has_hold(const Course& at) { return at.on_ground || floats(at.pos) || hangs(at.pos); }
// In a waterfall that goes on down below that height: nobody comes back up where they have got in.
bool is_in_fall_below(Vec feet, double lowest) {
  while (is_in_fall(feet)) {
    if (feet.y < lowest) return true;
    feet.y -= 1;
  }
  return false;
}
// In vines, or on a ladder, that end over an abyss or lava.
bool hangs_loose(Player player, Vec feet) {
  if (!hangs(feet)) return false;
  Pos end = node_at(def_at(node_at(feet)).climbable ? feet : feet + little);
  while (def_at(end.below()).climbable) end = end.below();
  if (def_at(end.below()).walkable) return false;
  const Vec below = Vec(end) - Vec{0, 1, 0};
  const auto ground = ground_under(below, deepest_step);
  return !ground || !harm_at(player, {below.x, ground->height, below.z}).empty();
}

// What would run into a tunnel: lava beside what is open ahead. Who doesn't dig waits for nothing but springs.
const ItemDef* lava_beside(Pos open, bool digs = true) {
  constexpr Pos sides[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}};
  if (def_at(open).walkable) return nullptr;
  for (const Pos side : sides)
    if (const ItemDef& def = def_at(open + side); is_swum_in(def) && def.damage_per_second > 0)
      if (digs || def.liquid == Liquid::source) return &def;
  return nullptr;
}
std::array<Pos, 2> ahead_of(Vec feet, Vec way) {
  return {node_at(feet + way + Vec{0, 1.1, 0}), node_at(feet + way + Vec{0, 0.1, 0})};
}
const ItemDef* lava_ahead(Vec feet, Vec way, bool digs = true) {
  for (const Pos ahead : ahead_of(feet, way))
    if (const ItemDef* lava = lava_beside(ahead, digs)) return lava;
  return nullptr;
}

// Beside which a blow, or a hasty step, leads down or into lava.
bool is_exposed(Player player, Vec place, Vec way) {
  constexpr double low = 1.5;
  const Vec side{way.z, 0, -way.x};
  return std::ranges::any_of(std::array{side, side * -1}, [&](Vec aside) {
    const Vec beside = place + aside;
    const auto ground = has_room(player, beside) ? ground_under(beside, low) : Ground{place.y};
    return !ground || !harm_at(player, {beside.x, ground->height, beside.z}).empty();
  });
}

constexpr double reach_of_lava = 4;  // from where it comes to

// In a dead end it would come to them.
bool is_shut_in_by(Player player, Pos lava) {
  const Vec here = player.pos();
  return is_kept_from_all(player, here, [&](Vec feet) { return distance(feet, here) > reach_of_lava; }, {lava});
}

// What still runs towards who doesn't dig: it would come to them while they think.
std::optional<Pos> lava_coming(Vec feet, Vec way) {
  constexpr int farthest = 3;
  for (int away = 1; away <= farthest; ++away) {
    const Pos ahead = node_at(feet + way * away + Vec{0, 0.1, 0});
    if (def_at(ahead).walkable) break;
    const ItemDef* def = find_item(liquid_coming_to(ahead));
    if (def && def->damage_per_second > 0) return ahead;
  }
  return {};
}

// Who stands before no wall may hang in vines, say.
std::string held_by(Vec feet) {
  for (const Pos pos : {node_at(feet), node_at(feet + little)})
    if (def_at(pos).climbable || is_web(def_at(pos))) return called_at(pos);
  return "something";
}

const Collision* wall_met(const Course& at) {
  const auto wall = std::ranges::find_if(at.moved.collisions, [](const Collision& hit) { return hit.axis != 'y'; });
  return wall == at.moved.collisions.end() ? nullptr : &*wall;
}
// Who runs into a friend would push them on, over an edge, say. One gets away from a friend at one's back or side.
std::string friend_met(const Course& at, Vec way) {
  constexpr double ahead = 0.3;  // a cosine
  for (const Collision& hit : at.moved.collisions) {
    const Object met = hit.with_object ? Object(hit.object_id) : Object();
    if (hit.axis != 'y' && met && met.is_player() && dot(normalize(level(met.pos() - at.pos)), way) > ahead)
      return called(met);
  }
  return "";
}
// Nobody climbs past a friend on the same ladder.
std::string friend_on_ladder(const Course& at, Controls keys) {
  for (const Collision& hit : at.moved.collisions) {
    const Object met = hit.with_object ? Object(hit.object_id) : Object();
    if (hit.axis != 'y' || !met || !met.is_player() || !hangs(at.pos)) continue;
    if (keys[met.pos().y > at.pos.y ? Key::jump : Key::sneak]) return called(met);
  }
  return "";
}
std::string called(const Collision& wall) {
  if (wall.with_object) return called(Object(wall.object_id));
  return force_node(wall.node).name == "ignore" ? "the end of the world" : called(node_name(wall.node));
}

// Whoever jumps rises more slowly with each step. A potion lifts them as fast as before.
class Lift {
 public:
  bool carries(const Course& now) {  // asked once a step
    constexpr double slower = 0.3;
    if (now.pos == pos_) return carries();
    const bool climbs = hangs(now.pos - Vec{0, 1, 0});  // from the last rung
    const double speed = climbs || has_hold(now) ? 0 : now.velocity.y;
    steps_ = speed > 0 && before_ > 0 && speed > before_ - slower ? steps_ + 1 : 0;
    before_ = speed;
    pos_ = now.pos;
    return carries();
  }
  bool carries() const { return steps_ >= 2; }

 private:
  Vec pos_{0, 0, 0};
  double before_ = 0;
  int steps_ = 0;
};

// Without that of whom they are after.
std::vector<Vec> fuses_but_of(Object quarry, Player player) {
  std::vector<Vec> places;
  for (const BurningFuse& fuse : fuses_heard_by(player))
    if (!quarry || fuse.source != quarry) places.push_back(fuse.place);
  return places;
}

// Whether what hisses beside them would blow up before they are past it: one that stands in the way, say, or on a slope
// up which one gets too slowly.
bool is_held_up_by_fuse(Player player, std::span<const Vec> way, Object quarry) {
  constexpr double near = 8, until_past = 6, safe = 4, touches = 1.3, climbing = 3, swimming = 0.5;
  std::vector<Vec> fuses = fuses_but_of(quarry, player);
  std::erase_if(fuses, [&](Vec fuse) { return distance(fuse, player.pos()) > near; });
  const auto nearest = [&](Vec feet) {
    double least = near;
    for (const Vec fuse : fuses) least = std::min(least, distance(fuse, feet));
    return least;
  };
  Vec feet = player.pos();
  double gone = 0;
  for (const Vec place : way)
    while (!fuses.empty() && gone < until_past && feet != place) {
      const Vec left = place - feet, next = length(left) > 1 ? feet + normalize(left) : place;
      gone += length(next - feet) + climbing * std::max(0.0, next.y - feet.y) + (floats(next) ? swimming : 0);
      feet = next;
      if (nearest(feet) < touches) return true;
    }
  return nearest(feet) < safe;
}

// By what would blow up beside them, also when it hasn't hissed yet.
bool is_crept_up_on(Player player) {
  constexpr double near = 16;
  return is_beside_fuse(player) || std::ranges::any_of(objects_near(player.pos(), near), [&](Object object) {
    return object[hisses] && hunts(object, player);
  });
}

// Where nobody comes after them: far down or up a ladder, or behind a door that they shut.
struct Refuge {
  std::vector<Vec> places{};  // on the way there; none when there is no refuge
  std::size_t entry = 0;      // the last places, to which one also gets from elsewhere
  std::optional<Pos> door{};  // to shut behind them
};
constexpr double near_refuge = 12;

// Who climbs there gets away from no arrow.
bool is_shot_at(Player player, std::span<const Vec> rungs) {
  constexpr double far = 24;
  constexpr Vec eyes{0, 1.5, 0};
  return std::ranges::any_of(objects_near(player.pos(), far), [&](Object archer) {
    const auto sees = [&](Vec rung) { return line_of_sight(archer.pos() + eyes, rung + eyes); };
    return archer[shoots] && hunts(archer, player) && std::ranges::any_of(rungs, sees);
  });
}

// When it begins close ahead on their way, and no others wait there.
Refuge ladder_ahead(Player player, std::span<const Vec> way) {
  constexpr double high = 3, out_of_reach = 9;
  const auto waits_there = [&](Vec end) {
    constexpr double on_land = 16, in_shaft = 6;
    const std::vector<Object> near = objects_near(end, end.y > player.pos().y ? on_land : in_shaft);
    return std::ranges::any_of(near, [&](Object object) {
      return is_creature(object) && hunts(object, player) && std::abs(object.pos().y - end.y) < high;
    });
  };
  Refuge refuge;
  Vec feet = player.pos(), foot = feet;
  double gone = 0;
  for (const Vec place : way) {
    const bool climbs = hangs(place) && length(level(place - foot)) < 1;
    if (!climbs && std::abs(feet.y - foot.y) >= high) break;
    if (!climbs) foot = place;
    if (std::abs(place.y - foot.y) > out_of_reach) break;
    gone += climbs ? 0 : distance(feet, place);
    if (gone > near_refuge) return {};
    refuge.places.push_back(place);
    refuge.entry = climbs ? refuge.entry + 1 : 0;
    feet = place;
  }
  if (std::abs(feet.y - foot.y) < high || waits_there(feet)) return {};
  const std::span<const Vec> rungs = std::span(refuge.places).last(refuge.entry);
  return feet.y > foot.y && is_shot_at(player, rungs) ? Refuge() : refuge;
}

// The first open one through which that way leads, and the places before, in and behind it.
struct Doorway {
  Pos door;
  std::array<Vec, 3> places;
  std::size_t before = 0;  // so many places of the way
};
std::optional<Doorway> doorway_on(Vec feet, std::span<const Vec> way) {
  constexpr double finely = 0.5;
  double gone = 0;
  for (std::size_t i = 0; i < way.size(); ++i)
    while (feet != way[i]) {
      const Vec left = way[i] - feet, before = feet;
      feet = length(left) > finely ? feet + normalize(left) * finely : way[i];
      gone += finely;
      if (gone > near_refuge) return {};
      const Pos cell = node_at(feet + little);
      const ItemDef& def = def_at(cell);
      if (!is_door(def) || !is_clicked(cell) || def.groups["trapdoor"]) continue;
      const Vec middle{1.0 * cell.x, feet.y, 1.0 * cell.z}, in = along_rows(feet - before);
      return Doorway{cell, {middle - in, middle, middle + in}, i};
    }
  return {};
}

// The same of an open door, and the floor under a roof behind it.
Refuge door_ahead(Player player, std::span<const Vec> way) {
  const auto doorway = doorway_on(player.pos(), way);
  if (!doorway || !has_roof(doorway->places.back()) || !has_room(player, doorway->places.back())) return {};
  constexpr Vec eyes{0, 1.5, 0};
  const auto& [outside, middle, inside] = doorway->places;
  if (is_held_by_monster(player, inside + eyes, inside - middle)) return {};
  Refuge refuge{{way.begin(), way.begin() + static_cast<std::ptrdiff_t>(doorway->before)}, 3, doorway->door};
  refuge.places.insert(refuge.places.end(), doorway->places.begin(), doorway->places.end());
  return refuge;
}

}  // namespace

static bool is_shut(Pos door) { return !contains(called_at(door), "(open"); }

void shut_behind(Hand& hand, Pos door) {
  constexpr double near = 8;
  const auto is_open = [&] { return !is_shut(door); };
  if (!is_open()) return;
  const Player player = hand.player();
  const std::vector<Object> around = objects_near(door, near);
  const bool is_alone = std::ranges::none_of(around, [&](Object other) {
    const bool is_outside = dot(other.pos() - Vec(door), Vec(door) - player.pos()) > 0;
    return is_outside && other != player && (other.is_player() || is_companion(other));
  });
  hand.keys({});
  if (is_alone)
    refuses([&] {
      hand.aim(door);
      hand.place();
    });
  hand.wait(step);
  notice(player,
      is_open() ? cat(called_at(door), " at ", door, " is behind you")
                : cat("you shut ", called_at(door), " at ", door));
}

namespace {

constexpr double blast = 8;  // nodes

// What burns down by itself.
std::vector<Vec> charges_heard_by(Player player) {
  std::vector<Vec> charges;
  for (const BurningFuse& fuse : fuses_heard_by(player))
    if (!fuse.source || !is_creature(fuse.source)) charges.push_back(fuse.place);
  return charges;
}

// Whether one would blow up beside them there.
bool leads_past_charge(Player player, std::span<const Vec> way) {
  constexpr double until_then = 24, every = 1;  // nodes
  const std::vector<Vec> charges = charges_heard_by(player);
  Vec feet = player.pos();
  const auto is_nearer = [&](Vec charge) {  // and not on the way out of its reach
    return distance(feet, charge) < std::min(blast, distance(player.pos(), charge) - every / 2);
  };
  double gone = 0;
  for (const Vec place : way)
    while (!charges.empty() && gone < until_then && feet != place) {
      const Vec left = place - feet;
      feet = length(left) > every ? feet + normalize(left) * every : place;
      gone += every;
      if (std::ranges::any_of(charges, is_nearer)) return true;
    }
  return false;
}

// Who comes after them, and not only shoots: such a one is left behind, or not, as they run.
std::vector<Object> pursuers_near(Player player) {
  constexpr double near = 12;
  std::vector<Object> pursuers = objects_near(player.pos(), near);
  std::erase_if(pursuers, [&](Object object) {
    return !is_creature(object) || object[shoots] || !hunts(object, player);
  });
  return pursuers;
}

// Before each step it is tried out what would come of it: when the walker couldn't stop in time any more, it isn't
// made.
class Walker {
 public:
  Walker(Hand& hand, Key key, std::function<bool()> ends = {}, double began_with = 0)
      : hand_(hand),
        key_(key),
        ends_(std::move(ends)),
        health_(player().health()),
        began_with_(std::max(health_, began_with)),
        least_(began_with_ * 2 / 3),
        escapes_(player()[escapes].value_or(0)),
        heard_(captions_of(player())),
        tool_(player().wielded().name) {
    for (const Key held : {Key::sneak, Key::aux1, Key::dig, Key::place})
      if (player().holds(held)) steady_.set(held);
    uses_hand_ = steady_[Key::dig] || steady_[Key::place];
    digs_ = steady_[Key::dig];
    is_in_dry_tunnel_ = digs_ && is_dry_in_dark(player());
    is_in_harm_ = is_harmed(course_of(player()));
    began_at_ = player().pos();
    const auto wound = since_wound(player());
    const bool drowns = player().breath() <= 0;  // no way leads out of that, only up
    runs_from_wounds_ = is_in_harm_ || (wound && *wound < recently && !drowns);
    look_at_ground();
  }

  // On an open way nobody digs with the key that they still hold: what stands beside it may be their own house.
  void go_by_open_way(bool is_open) {
    steady_.set(Key::dig, digs_ && !is_open);
    is_way_open_ = is_open;
  }

  enum class Until : std::uint8_t { passing, exactly };
  // "" when it came there, else what stopped it. At the end of a way it stands.
  std::string go(Vec goal, Until until) {
    constexpr int patience = 8;  // steps without getting on
    constexpr double in_passing = 0.9;
    double nearest = 1e9, highest = -1e9, above = 1e9;
    std::string obstacle;
    bool is_followed = true;  // by lava
    for (int idle = 0;;) {
      if (steady_[Key::dig]) dig_free(hand_);
      look_in_passing(player());
      const Course now = course_of(player());
      if (is_carried()) return "";
      if (const std::string fall = told_fall(player()); !fall.empty()) return fall;
      if (lift_.carries(now)) return lift_into_air;
      const Vec left = level(goal - now.pos);
      const bool is_in_web = is_caught(now.pos);
      const bool is_above_rung =
          goal.y < now.pos.y && hangs(goal) && is_below_water(goal) && floats(now.pos) && node_at(left) == Pos{0, 0, 0};
      constexpr Vec bobbing{0, 0.3, 0};  // out of the water for a moment
      const bool swims = floats(now.pos) || (stays_below_ && !now.on_ground && floats(now.pos - bobbing));
      const bool is_diver =
          is_in_web || is_above_rung ||
          (swims && (goes_on_ || stays_below_) &&
              (is_under_water(goal) ||
                  (stays_below_ && (!has_room(player(), goal) || is_beside_air_ || is_in_pocket(goal)))));
      const double away = length(left), up = hangs(now.pos) || hangs(goal) || is_diver ? goal.y - now.pos.y : 0;
      const bool is_slow = length(level(now.velocity)) < at_rest;
      // In a waterfall or flooded shaft, or from below one's own pier.
      const bool is_coming_up = floats(now.pos) && goal.y > now.pos.y + (is_under_water(now.pos) ? 0.8 : 1.5);
      const bool was_saved = player()[escapes].value_or(0) != escapes_;  // and needs another totem before the next blow
      if ((runs_from_wounds_ && has_enough_of_it()) || (was_saved && !is_in_harm_)) return "a wound";
      if (ends_ && ends_()) return "";
      const bool swims_past =
          until == Until::passing || (goes_on_ && is_under_water(now.pos));  // there nobody comes to rest
      // Who is struck from behind doesn't turn back for the middle of a step beside which they have come.
      const bool is_hurried =
          until == Until::passing && goes_on_ && runs_from_wounds_ && is_pursued() &&
          !is_exposed(player(), goal, along_rows(away > exact ? left : way_));
      const double close =
          !swims_past      ? exact
          : hangs(now.pos) ? on_ladder
          : is_hurried && !floats(now.pos)
              ? in_passing
              : passes_at;
      const bool is_on_it = !is_hurried || now.pos.y > goal.y - passes_at;
      if (swims_past && is_on_it && away < close && std::abs(up) < close && !is_coming_up) return "";
      if (until == Until::passing && !is_diver && !is_coming_up && is_past(now)) return "";
      const bool is_above = up < -on_ladder;  // and climbs down
      const bool is_below = up > on_ladder;   // and climbs up
      if (until == Until::exactly && !is_coming_up && !is_above && !is_below &&
          away < (floats(now.pos) ? passes_at : exact) && is_slow && has_hold(now)) {
        const auto hole = now.on_ground ? hole_beside_leaf(now.pos, goal) : std::nullopt;
        if (!hole) return "";
        goal = *hole;
        continue;
      }
      look_out_for_trap();
      // And not in mid-jump over an edge; who has jumped at a step when something hisses there drops back at once.
      const bool may_stop =
          has_hold(now) || player().health() <= 0 || (goal.y > stood_at_ - passes_at && is_above_step(now));
      if (const std::string reason = may_stop ? reason_to_stop() : ""; !reason.empty()) return reason;
      const bool runs_past_lava = passed_lava_ && distance(Vec(*passed_lava_), now.pos) < reach_of_lava;
      if (runs_past_lava && is_harmed(now)) is_in_harm_ = runs_from_wounds_ = true;  // it was quicker
      is_in_harm_ = is_in_harm_ && (is_harmed(now) || !has_hold(now));
      look_out_for_hunters();

      const bool gets_on = away < nearest - exact || now.pos.y > highest + exact || (is_above && -up < above - exact);
      nearest = std::min(nearest, away);
      if (is_above) above = std::min(above, -up);
      highest = std::max(highest, now.pos.y);
      const bool falls = !has_hold(now) && now.velocity.y < 0;  // past a step, say, onto which one jumps back
      idle = gets_on ? 0 : falls ? idle : idle + 1;
      if (idle > patience && !obstacle.empty()) return obstacle;
      const bool is_at_edge_of_land = steady_[Key::sneak] && now.on_ground && !floats(now.pos);
      if (idle > patience) return away < passes_at ? "" : is_at_edge_of_land ? edge_of_sneaker : held_by(now.pos);

      if (away > exact) way_ = left / away;
      const Vec ahead = until == Until::passing ? left - slide(now) : left;
      yaw_ = yaw_of(length(ahead) > exact ? normalize(ahead) : way_) - turn_of(key_);
      const bool climbs_past = hangs(now.pos) && (is_above || is_below) && node_at(left) == Pos{0, 0, 0};
      const bool heeds_lava = !is_in_harm_ && !climbs_past;
      const ItemDef* lava = heeds_lava ? lava_ahead(now.pos, way_, steady_[Key::dig]) : nullptr;
      if (lava) return called(lava->name);
      const auto coming =
          heeds_lava && !steady_[Key::dig] && !runs_past_lava ? lava_coming(now.pos, way_) : std::nullopt;
      const bool is_quick = !steady_[Key::sneak] && player().physics().speed >= 1;
      if (coming && !(is_way_open_ && is_quick && is_shut_in_by(player(), *coming)))
        return called(liquid_coming_to(*coming));
      if (coming) passed_lava_ = coming;
      // It may also run after who digs; from where it was at the beginning they get away.
      const ItemDef* behind = steady_[Key::dig] && !is_in_harm_ ? lava_ahead(now.pos, way_ * -1) : nullptr;
      if (behind && !is_followed) return called(behind->name);
      is_followed = behind != nullptr;
      // Nobody sneaks off an edge, past vines that hang before it.
      const bool leaves_edge = is_above && now.on_ground && (away > exact || !def_at(node_at(now.pos)).climbable);
      Controls keys = away > (hangs(now.pos) && !leaves_edge ? close : exact) ? with(steady_, key_) : steady_;
      const bool wades = goes_on_ && floats(now.pos) && is_under_water(goal);  // below a waterfall
      const bool runs =
          is_in_harm_ || runs_past_lava || coming || hides_ || (runs_from_wounds_ && is_pursued()) ||
          is_hissed_after(player());
      if (runs) keys.set(Key::aux1);
      const bool leaps =
          runs && !floats(now.pos) && !hangs(now.pos) && leads_up_soon(now.pos, goal) &&
          !is_exposed(player(), goal, along_rows(way_));
      if (leaps) keys.set(Key::jump);
      if (runs && sneaks_as_diver_ && now.on_ground && !floats(now.pos)) keys.set(Key::sneak, false);
      // Who dives sneaks, but gets into the water over its edge, and onto their ladder. Who lays a bridge doesn't.
      const bool goes_down = !steady_[Key::place] && now.on_ground && goal.y < now.pos.y;
      const bool breathes_there =
          is_swum_in(def_at(node_at(player().eye_pos()))) && has_air_at(player(), goal);  // in a door on the bottom
      const bool gets_in = goes_down && !floats(now.pos) && (floats(goal) || breathes_there);
      const bool climbs_down = goes_down && (hangs(goal) || (!floats(now.pos) && leads_to_ladder_or_water()));
      if (gets_in || climbs_down) keys.set(Key::sneak, false);
      const bool dives = (wades && now.pos.y > goal.y + exact) || (!is_coming_up && dives_towards(now.pos, goal));
      const bool is_low = (wades && now.pos.y > goal.y - passes_at) || (!is_coming_up && is_low_ahead(now.pos)),
                 passes = has_room(player(), now.pos + way_ * 0.6);
      if (is_diver) {
        constexpr double level = 0.1, over_edge = 0.2;
        const double rise = up + (is_under_water(goal) || is_in_web ? 0 : over_edge);
        keys.set(Key::sneak, rise < level);  // both keys keep the height
        keys.set(Key::jump, rise > -level);
      } else if (floats(now.pos) && (dives || is_low)) {
        keys.set(Key::sneak, !is_in_harm_ && (dives || !passes));
      } else if (floats(now.pos)) {
        keys.set(Key::jump);
        keys.set(Key::sneak, false);  // who has dived comes up
      } else if (up > exact && (hangs(now.pos) || away < on_ladder)) {
        keys.set(Key::jump);
        keys.set(Key::sneak, false);
      } else if (is_above && !leaves_edge && hangs(now.pos)) {
        keys.set(Key::sneak);
      } else if (goal.y > now.pos.y + exact && !now.on_ground && hangs(now.pos - Vec{0, 1, 0})) {
        keys.set(Key::jump);  // over the edge of the floor, from the last rung
      }
      Course next = foresee(player(), now, keys, yaw_, step);
      constexpr double clear = 0.1;  // of the edge of a hatch, say, with hardly any room above it
      const bool is_at_edge = now.pos.y < goal.y + clear && has_room(player(), {now.pos.x, goal.y + clear, now.pos.z});
      const bool is_before_bank =
          is_diver && wall_met(next) && (is_at_edge || (follows_bottom_ && has_room(player(), now.pos + Vec{0, 1, 0})));
      if (is_before_bank) {
        keys.set(Key::sneak, false);
        keys.set(Key::jump);
        next = foresee(player(), now, keys, yaw_, step);
      }
      const bool is_held_back = is_in_harm_ && floats(now.pos) && wall_met(next);
      const auto strokes = is_held_back ? strokes_up(now, keys) : std::nullopt;
      if (strokes) keys.set(Key::jump, *strokes > 0);
      if (strokes) next = foresee(player(), now, keys, yaw_, step);
      if (const Collision* met = wall_met(next);
          met && !strokes && !is_before_bank && has_hold(now) && !falls_towards(now, goal) &&
          !(keys[Key::dig] && lies_past_end(*met))) {
        obstacle = called(*met);
        body_met_ = met->with_object ? obstacle : "";
        const bool is_climbed = is_dull_step(*met) && jump_leads_over(now, keys);
        if (const std::string reason = is_climbed ? "" : reason_not_to_dig(*met); !reason.empty()) return reason;
        if (!is_climbed && dig_through(*met)) continue;
        if (!is_climbed && is_spared_) return cat(obstacle, told_spared);
        // Down a step one is only held up by a corner, and doesn't want onto what stands there.
        const bool leads_down = goal.y < now.pos.y - 0.5 && now.on_ground && !is_straightened_;
        const bool leads_over =
            jump_leads_over(now, keys) || (goal.y > now.pos.y - passes_at && gets_ashore(now, keys));
        if ((!leads_down && leads_over) || (hangs(now.pos) && up > 0)) {
          keys.set(Key::jump);
        } else if (const auto yaw = yaw_past_leaf(now, keys, *met)) {
          yaw_ = *yaw;
        } else if (!is_straightened_ && !dives && !hangs(now.pos)) {
          is_straightened_ = true;
          go_into_row(goal, now.pos);
          nearest = 1e9;
          continue;
        }
      }
      const bool ends_here = until == Until::exactly && (!floats(now.pos) || hangs(now.pos)) && !gets_in;
      if (climbs_below_lintel(now, keys, goal)) continue;
      const Stroke stroke = ends_here ? stroke_to_end(now, keys, away) : Stroke{keys, step};
      if (const std::string danger = danger_of(now, stroke); !danger.empty()) {
        constexpr double falling = -3;  // also past the top of a waterfall, which doesn't hold them
        if (has_hold(now) && now.velocity.y > falling) return danger;
        obstacle = danger;
        if (can_stop(now)) press(steady_, step);
        else brake(now);
        continue;
      }
      if (stroke.seconds > 0) press(stroke.keys, stroke.seconds);
      if (stroke.seconds < step) press(steady_, step - stroke.seconds);
    }
  }

  // From where one stands over a hole or past a corner: by a run, or with a jump at the edge.
  std::string jump_to(Vec place) {
    const Vec feet = player().pos();
    const double high = std::max(feet.y, place.y);
    const Vec beside{place.x, high, feet.z}, other{feet.x, high, place.z};
    const bool is_open = has_room(player(), beside);
    if (std::abs(place.x - feet.x) > 0.5 && std::abs(place.z - feet.z) > 0.5 && is_open != has_room(player(), other)) {
      constexpr double to_edge = 0.7;
      const std::string stopped_by = go(feet + level((is_open ? beside : other) - feet) * to_edge, Until::exactly);
      if (!stopped_by.empty()) return stopped_by;
    }
    return jump_from_edge(place);
  }
  std::string jump_from_edge(Vec place) {
    constexpr int longest = 12, longest_flight = 60;  // steps; who has drunk a potion may fly for long
    constexpr double ahead = 0.3;                     // seconds that one thinks ahead in the air
    const Course start = course_of(player());
    const double beyond = length(level(place - start.pos)) - 0.5;
    way_ = normalize(level(place - start.pos));
    const struct {
      bool steers, is_exact;
    } styles[] = {{false, true}, {true, true}, {false, false}, {true, false}};  // onto a ledge behind it will do, too
    for (const auto [steers, is_exact] : styles)
      for (int jump_at = -1; jump_at < longest; ++jump_at) {
        const auto keys = [&](const Course& at, int i) {
          const Vec left = steers ? level(place - at.pos - at.velocity * ahead) : way_;
          yaw_ = yaw_of(normalize(left)) - turn_of(key_);
          return i == jump_at ? with(with(steady_, key_), Key::jump) : with(steady_, key_);
        };
        Course at = start;
        int steps = 0;
        bool is_safe = true;  // and leads past the lava beside it
        const auto is_over = [&] {
          const bool has_caught_it = hangs(at.pos) && node_at(level(at.pos - place)) == Pos{0, 0, 0};
          return (at.on_ground || has_caught_it) && dot(at.pos - start.pos, way_) > beyond;
        };
        for (; steps < longest_flight && !is_over() && is_safe && (steps < longest || !at.on_ground); ++steps) {
          const Controls pressed = keys(at, steps);
          at = foresee(player(), at, pressed, yaw_, step);
          is_safe = is_in_harm_ || harm_at(player(), at.pos).empty();
        }
        if (!is_over() || !is_safe) continue;
        const auto end = place_of_rest(at);
        const double low = hangs(place) ? 1 : passes_at;  // one climbs up again
        if (!end || end->y < place.y - low || (is_exact && node_at(level(*end - place)) != Pos{0, 0, 0})) continue;
        const auto is_in_air = [&] { return !has_hold(course_of(player())); };  // and would fall into the hole
        for (int i = 0; i < steps && (reason_to_stop().empty() || is_in_air()); ++i) {
          const Controls pressed = keys(course_of(player()), i);
          press(pressed, step);
        }
        return reason_to_stop();
      }
    return "a hole";
  }

  // Through a few blows and arrows: to stop before it would be worse. False when it is far, or they don't get there,
  // and nearer to the end of their way.
  bool take_refuge(const std::function<Way()>& find) {
    constexpr int tries = 3;
    for (int i = 0; i < tries && player().health() > 0 && is_hunted(player()); ++i) {
      const Way way = find();
      const double left = length_of(way, player().pos());
      Refuge refuge = ladder_ahead(player(), way.places);
      if (refuge.places.empty()) refuge = door_ahead(player(), way.places);
      if (refuge.places.empty()) return false;
      if (!run_past_fuses(hand_, refuge.places, refuge.entry)) {
        if (is_worn_down(player())) return false;
        continue;
      }
      if (refuge.door) shut_behind(hand_, *refuge.door);
      return length_of(find(), player().pos()) < left - 1;
    }
    return false;
  }

  // From what hisses beside them. Then they are somewhere else, perhaps far below their way.
  void flee(std::optional<Vec> towards = {}) {
    run_from_fuses(hand_, towards);
    begin_leg();
    stood_at_ = last_stand(course_of(player()), std::numeric_limits<double>::infinity());
  }

  // Of a long way, on which a shoulder may touch more than one wall. Below `lowest` it doesn't lead, and maybe nothing
  // leads back up.
  void begin_leg(double lowest = -std::numeric_limits<double>::infinity(), bool goes_on = false) {
    is_straightened_ = false;
    lowest_ = lowest;
    goes_on_ = goes_on;
  }

  // From those who come after them, whatever flies at them there.
  void hide() { hides_ = runs_from_wounds_ = true; }
  bool is_driven_back(const std::string& stopped_by) const {
    return !hunters_.empty() && (stopped_by == hunters_ || stopped_by == "a wound");
  }

  void forget_wounds() { health_ = player().health(); }
  void forget_sounds() { heard_ = captions_of(player()); }
  void stay_below(bool does, bool is_beside_air = false) {
    stays_below_ = does;
    is_beside_air_ = is_beside_air;
  }

  void come_to_air(bool does) { comes_to_air_ = does; }

  // Who digs opens no more than they walk: behind it may be their own window.
  void dig_up_to(Vec end) {
    end_of_tunnel_ = end;
    tunnel_ = normalize(level(end - player().pos()));
  }

  // Who goes straight on doesn't want onto vines that lead nowhere, nor into a waterfall, unless they are there
  // already.
  void keep_to_ground() { keeps_to_ground_ = !hangs(player().pos()) && !is_in_fall(player().pos()); }

  // Up and down with it, to a place on it.
  void follow_bottom() { stays_below_ = follows_bottom_ = true; }

  // Stands still, and on the ground when it is near.
  void stop() {
    constexpr int longest = 30;
    constexpr double gentle = 1;  // nodes a second, by which creatures push whom they stand beside
    double before = 0;
    for (int i = 0; i < longest && !is_startled() && !is_struck(); ++i) {
      const Course now = course_of(player());
      const double speed = length(level(now.velocity));
      const bool is_pushed = speed < gentle && speed >= before && before > 0;  // and wouldn't come to rest
      if (has_hold(now) &&
          (speed < at_rest || (is_pushed && can_stop(now)) || (floats(now.pos) && !is_in_fall(now.pos))))
        break;
      before = has_hold(now) ? speed : 0;
      if (can_stop(now)) press(steady_, step);
      else brake(now);
    }
  }

  std::optional<Vec> nearest_middle(Vec feet) const {
    constexpr Vec into_floor{0, -0.1, 0}, into_stream{0, -1, 0};
    const auto is_shallow = [&](Vec at) {  // also while they bob on it
      return !has_room(player(), at + into_floor) ||
             (!has_room(player(), at + into_stream + into_floor) && harm_at(player(), at + into_stream).empty());
    };
    std::optional<Vec> nearest;
    for (const double x : {-1, 0, 1})
      for (const double z : {-1, 0, 1}) {
        const Vec middle{std::round(feet.x) + x, feet.y, std::round(feet.z) + z};
        const auto ground = ground_under(middle, exact);
        if (!ground || (ground->is_held && !is_shallow(middle))) continue;
        if (!has_room(player(), middle) || !harm_at(player(), middle).empty()) continue;
        if (!nearest || distance(middle, feet) < distance(*nearest, feet)) nearest = middle;
      }
    return nearest;
  }
  // For whom only the rim of a hole holds, as a chest stands on the floor beside it: past the chest.
  std::optional<Vec> end_of_rim(Vec feet) const {
    constexpr double farthest = 3, finely = 0.1;
    const auto stands = [&](Vec at) { return has_room(player(), at) && !has_room(player(), at - Vec{0, finely, 0}); };
    std::optional<Vec> end;
    double least = farthest;
    for (const Vec side : {Vec{1, 0, 0}, Vec{-1, 0, 0}, Vec{0, 0, 1}, Vec{0, 0, -1}})
      for (double away = finely; away < least && stands(feet + side * away); away += finely) {
        const Vec at = feet + side * away;
        const auto floor = nearest_middle(at);
        if (!floor || distance(*floor, at) >= 1 || std::abs(dot(*floor - at, side)) > finely) continue;
        end = at;
        least = away;
      }
    return end;
  }
  // After a walk that something has ended: off the edge, or away from the wall.
  void stand_in_middle() {
    stop();
    begin_leg();
    const Vec feet = player().pos();
    if (!(course_of(player()).on_ground || floats(feet)) || player().health() <= 0 || is_startled()) return;
    const double look = player().look_yaw();
    std::optional<Vec> nearest = nearest_middle(feet);
    if (!nearest || distance(*nearest, feet) >= 1) {
      const auto end = end_of_rim(feet);
      if (!end) return;
      step_aside(*end);
      nearest = nearest_middle(player().pos());
    }
    if (nearest && distance(*nearest, player().pos()) < 1) step_aside(*nearest);
    hand_.turn(look * degrees, player().look_pitch() * degrees);  // towards what has stopped them
  }
  // Who goes back a little, or aside, neither digs nor places anything there, but a raised shield stays up.
  void step_aside(Vec goal) {
    const Controls held = steady_;
    steady_.set(Key::dig, false);
    if (!raises_shield(player())) steady_.set(Key::place, false);
    go(goal, Until::exactly);
    steady_ = held;
  }

  // By a portal: the goal may lie in another land now.
  bool is_carried() const { return times_carried(player()) != carried_before_; }
  bool is_in_harm() const { return is_in_harm_; }

  // Then no time must be lost: each moment counts.
  const std::string& body_met() const { return body_met_; }  // "" when a node was in the way
  bool is_startled() const { return !startled_by().empty(); }
  // While they walk away from a fuse, but uphill, say, or in a bend round it: then only another way gets them off.
  bool is_overtaken() const {
    return !rest_.empty() && runs_from_sounds() && is_held_up_by_fuse(player(), rest_, quarry_);
  }
  void follow(std::span<const Vec> rest, bool leads_straight_on = false) {
    rest_ = rest;
    leads_straight_on_ = leads_straight_on;
  }
  // Onto a stair, from the run before it.
  bool leads_up_soon(Vec feet, Vec goal) const {
    constexpr double high = 0.6, leap = 2.3;
    if (goal.y > feet.y + high) return true;
    return rest_.size() > 1 && rest_[1].y > goal.y + high && length(level(goal - feet)) < leap;
  }
  void go_after(Object quarry) { quarry_ = quarry; }  // to strike it, also when it hisses

  // Down a step or two before the hatch, say.
  bool leads_to_ladder_or_water() const {
    constexpr std::size_t few = 4;  // places
    const auto holds = [](Vec place) { return hangs(place) || floats(place); };
    return std::ranges::any_of(rest_.first(std::min(few, rest_.size())), holds);
  }

  // Who wants to get off and doesn't, as it is steep there or something is in the way, must try elsewhere at once.
  bool stays_beside_fuse() const {
    constexpr std::size_t steps = 4;
    constexpr double near = 4, little = 0.8;
    if (gaps_.size() <= steps) return false;
    const double gap = gaps_.back(), before = gaps_[gaps_.size() - 1 - steps];
    return gap < near && before < no_fuse && gap - before < little;
  }

  // The next blow comes soon, too.
  bool is_struck() const { return last_attacker(player()) && player().health() < health_; }

  // There are those who take it ill when somebody looks them in the face. On a slope they may stand below, also right
  // before who walks down there.
  void look_at_ground(bool is_at_rest = false) {
    constexpr double usual = 25 / degrees, past_those_below = 60 / degrees, to_feet = 80 / degrees;
    const double down = !is_near_touchy_one() ? usual : is_at_rest ? past_those_below : to_feet;
    Player player = this->player();
    if (!uses_hand_) player.set_look(player.look_yaw(), std::max(pitch_, down));
  }

  // One that moves may step into their look at any time.
  Object touchy_one_near() const {
    constexpr double far = 64;
    const std::vector<Object> near = objects_near(player().pos(), far);
    const auto touchy = std::ranges::find_if(near, [](Object object) { return object[minds_looks]; });
    return touchy == near.end() ? Object() : *touchy;
  }
  bool is_near_touchy_one() const { return !!touchy_one_near(); }
  // Of each that comes near it is said once, or nobody knows why they see nothing but the floor.
  void tell_touchy_one() {
    Player player = this->player();
    const Object touchy = touchy_one_near();
    if (uses_hand_ || player[eyes_kept_off] == touchy.id()) return;  // who digs looks ahead
    player.set(eyes_kept_off, touchy.id());
    notice(player, cat("you keep your eyes on the ground, as ", called(touchy), " is near"));
  }

  void let_go() {
    Player player = this->player();
    player.set_look(player.look_yaw(), pitch_);
    if (is_near_touchy_one()) {
      look_at_ground(true);
      remember_led_look(player);
      tell_touchy_one();
    }
    Controls keys = steady_;
    const Pointed aim = digs_ ? hand_.target() : Pointed();
    keys.set(Key::dig, digs_ && !(aim.kind == Pointed::node && lava_behind(aim.under)));
    const bool stays_on_ladder = keys[Key::sneak] && hangs(player.pos()) && !course_of(player).on_ground;
    if (stays_on_ladder) keys.set(Key::jump);
    if (floats(player.pos()) && !is_caught(player.pos()) && !height_below_rung(player)) {
      // Keeps afloat, or both keys the height.
      keys.set(Key::jump, !stays_below_ || keys[Key::sneak]);
      keys.set(Key::sneak, stays_below_ && keys[Key::sneak]);
    }
    if (stays_on_ladder) typed::keep_afloat(hand_, keys);
    else hand_.keys(keys);
  }

 private:
  Player player() const { return hand_.player(); }

  // A blow from behind, or a long step, may have carried them past a place of their way: nobody turns back to it.
  bool is_past(const Course& now) const {
    constexpr double beside = 0.4;
    if (!leads_straight_on_ || hangs(now.pos)) return false;
    const Vec on = normalize(level(rest_[1] - rest_[0])), off = level(now.pos - rest_[0]);
    const double past = dot(off, on);
    return past > 0 && length(off - on * past) < beside;
  }

  // They stand there still when the same line begins again.
  void look_out_for_hunters() {
    const bool goes_to_fight = quarry_ && hunts(quarry_, player());
    if (is_in_harm_ || hides_ || goes_to_fight || !hunters_.empty()) return;
    hunters_ = hunters_met(player(), runs_from_wounds_ ? std::span<const Vec>() : rest_);
  }
  void look_out_for_trap() {
    if (is_in_harm_ || hides_ || quarry_ || !trap_.empty() || is_beside_fuse(player())) return;
    trap_ = met_in_passage(player(), rest_);
  }

  std::string startled_by() const {
    if (lift_.carries()) return lift_into_air;
    if (hides_) return "";
    if (!hunters_.empty()) return hunters_;
    if (!trap_.empty()) return trap_;
    const std::string heard = newly_heard(player(), heard_);
    if (!heard.empty() && (!runs_from_sounds() || is_overtaken())) return heard;
    if (stays_beside_fuse()) return heard.empty() ? still_hisses : heard;
    if (const std::string fire = fire_.danger(); !fire.empty()) return fire;
    const bool is_short = is_far_from_air_ || is_stopped_by_lack_of_air(player(), breath_);
    if (is_short && !(comes_to_air_ && gets_there_with_breath())) return "lack of air";
    const std::string danger = danger_of_friends(player());
    return danger.empty() ? death_of_pet(player()) : danger;  // the other dogs may still be saved
  }
  // Who is held up on their way to the air doesn't try on until they drown.
  bool gets_there_with_breath() const {
    constexpr double nodes_in_a_breath = 4;
    Vec feet = player().pos();
    double left = 0;
    for (const Vec place : rest_) {
      left += distance(std::exchange(feet, place), place);
      if (!is_under_water(place)) break;
    }
    return left <= (player().breath() + 1) * nodes_in_a_breath;  // nobody drowns at once after the last one
  }
  // Who walks away from a fuse doesn't stop beside it, also when it follows them and hisses again. Nobody gets away by
  // digging.
  bool runs_from_sounds() const {
    constexpr double ahead = 0.3, harmless = 8;  // a cosine, and nodes
    return !steady_[Key::dig] && std::ranges::all_of(captions_of(player()), [&](const auto& caption) {
      const auto& place = caption.second;
      const Vec to = place.value_or(player().pos()) - player().pos();
      return is_known(caption, heard_) || (place && (dot(way_, normalize(to)) < ahead || length(to) > harmless));
    });
  }

  double gap_to_fuse() const {
    constexpr double ahead = 0.3, beside = 2;  // a cosine, and nodes
    const Vec feet = player().pos();
    double gap = no_fuse;
    for (const Vec fuse : fuses_but_of(quarry_, player())) {
      const bool is_sought =
          rest_.empty() ? dot(way_, normalize(fuse - feet)) > ahead : distance(fuse, rest_.back()) < beside;
      if (!is_sought) gap = std::min(gap, distance(fuse, feet));
    }
    return gap;
  }

  bool is_above_step(const Course& at) const {
    constexpr double jump = 1.5;
    return !burning_fuses(player()).empty() && ground_under(at.pos, jump) && harm_at(player(), at.pos).empty();
  }
  std::string reason_to_stop() const {
    const double health = player().health();
    if (health <= 0 || (health < health_ && !runs_from_wounds_ && !is_beside_air_)) return "a wound";
    if (const std::string alarm = startled_by(); !alarm.empty()) return alarm;
    if (const std::string find = take_find_left(player()); !find.empty()) return find;
    const Object aimed_at = steady_[Key::dig] ? hand_.target().target() : Object();
    if (aimed_at && aimed_at.is_player()) return called(aimed_at);  // nobody digs on through a friend
    if (is_in_dry_tunnel_ && steady_[Key::dig] && !is_in_harm_)
      if (const std::string water = water_come_in(player()); !water.empty()) return water;
    const bool is_worn_out = steady_[Key::dig] && !tool_.empty() && player().wielded().empty();
    return is_worn_out ? cat("an empty hand: there is no ", called(tool_), " left in it") : "";
  }
  // Such as the floor of a cave before who has only a shovel. Of ore they read.
  bool is_dull_step(const Collision& wall) const {
    if (!steady_[Key::dig] || is_agreed_ || wall.with_object || def_at(wall.node).groups["xp"]) return false;
    const auto is_find = [](const ItemStack& drop) { return is_missed(drop); };
    return !told_vain_work(player(), wall.node, true).empty() && better_tool(player(), wall.node).empty() &&
           std::ranges::none_of(node_drops(get_node(wall.node)), is_find);
  }
  std::string reason_not_to_dig(const Collision& wall) const {
    if (!steady_[Key::dig]) return "";
    if (player().health() < health_ && !is_in_harm_) return "a wound";  // nobody gets away by digging
    // From what they open further on they run back, but not from where they stand.
    const bool has_way_back = distance(player().pos(), began_at_) > reach_of_lava;
    if (const ItemDef* lava = has_way_back || wall.with_object || is_in_harm_ ? nullptr : lava_behind(wall.node))
      return cat(called(lava->name), " behind ", called(wall));
    const std::string tool = wall.with_object ? "" : better_tool(player(), wall.node);
    if (!tool.empty()) return cat(called(wall), ", which would drop nothing: take ", tool, " into the hand first");
    const bool is_vain =
        !is_agreed_ && !wall.with_object && !is_weak_tool(player(), wall.node) &&
        !told_vain_work(player(), wall.node, true).empty();
    if (!is_vain) return "";
    player().set(told_vain_digging, player().pos());
    return cat(called(wall), ", which would drop nothing without a pickaxe or the like: type it again to dig it");
  }

  // Under a low ceiling there is room for who wades, not for who bobs on the water.
  bool is_low_ahead(Vec feet) const {
    constexpr double bobs = 0.3;
    const Vec ahead = way_ * 0.6, down{feet.x, node_at(feet).y - 0.5, feet.z};
    return !has_room(player(), feet + ahead + Vec{0, bobs, 0}) && has_room(player(), down) &&
           has_room(player(), down + ahead);
  }

  // Below a ceiling that reaches down to the water, where the way leads on under it.
  bool dives_towards(Vec feet, Vec goal) const {
    const Vec ahead = way_ * 0.6;
    return goal.y < feet.y - passes_at && !has_room(player(), feet + ahead) &&
           has_room(player(), Vec{feet.x, goal.y, feet.z} + ahead);
  }

  // Who is poisoned or has just been struck goes on, but not to their death, and looks up when somebody strikes them
  // whom they don't leave behind. Out of a swarm one only gets past a few little bites.
  bool has_enough_of_it() {
    constexpr double few = 3;
    const double health = player().health(), lost = std::exchange(health_before_, health) - health;
    const Object attacker = last_attacker(player());
    const bool is_bitten = attacker && (lost > little_bite || health < began_with_ - few);
    // Such as by poison, from one item to the next.
    const bool is_worn = is_worn_down(player()) && last_wound(player()).type != "fall";
    return !is_in_harm_ && ((is_bitten && !is_left_behind(attacker)) || health < least_ || is_worn);
  }

  // By who runs from them, and knew of them as the line began: who stopped for each of their blows would only get more.
  // A whole pack at their heels keeps up with them, as on stairs.
  bool is_left_behind(Object attacker) const {
    constexpr double ahead = 0.3, at_heels = 5;  // a cosine, and nodes
    constexpr auto pack = 3;
    if (!std::ranges::count(pursuers_, attacker)) return false;
    if (floats(player().pos())) return true;
    const auto is_at_heels = [&](Object other) { return distance(other.pos(), player().pos()) < at_heels; };
    return std::ranges::count_if(pursuers_, is_at_heels) < pack &&
           dot(way_, normalize(level(attacker.pos() - player().pos()))) < ahead;
  }

  // By who has just struck them: at a walk nobody gets away.
  bool is_pursued() const {
    constexpr double near = 8;
    const Object attacker = last_attacker(player());
    return attacker && distance(attacker.pos(), player().pos()) < near;
  }

  // Also who bobs on lava, or falls into it.
  bool is_harmed(const Course& at) const {
    const auto ground = at.on_ground ? std::nullopt : ground_under(at.pos, deepest_step);
    return !harm_at(player(), at.pos).empty() ||
           (ground && !harm_at(player(), {at.pos.x, ground->height, at.pos.z}).empty());
  }

  void press(Controls keys, double seconds) {
    Player walker = player();
    walker.set_look(yaw_, steady_[Key::dig] ? pitch_ : walker.look_pitch());  // else they would dig up their floor
    look_at_ground();
    if (keys[Key::dig] && looks_past_end()) keys.set(Key::dig, false);
    hand_.keys(keys);
    const int carried = times_carried(walker);
    hand_.wait(seconds, seconds);
    if (times_carried(walker) != carried) {  // how high they stood on the other side says nothing here
      stood_at_ = std::numeric_limits<double>::infinity();
      begin_leg();
    }
    stood_at_ = last_stand(course_of(walker), stood_at_);
    if (course_of(walker).on_ground) last_floor_ = walker.pos().y;
    health_ = std::max(health_, walker.health());
    gaps_.push_back(gap_to_fuse());
    fire_.look_out();
    const double breath = std::exchange(last_breath_, walker.breath());
    if (walker.breath() < breath) is_far_from_air_ = !comes_to_air_ && must_come_up(walker);
  }
  // What only somebody would touch who goes on from there.
  bool lies_past_end(Pos node) const {
    constexpr double body = 0.3, half = 0.5;
    return end_of_tunnel_ && dot(Vec(node) - *end_of_tunnel_, tunnel_) > body + half;
  }
  bool lies_past_end(const Collision& wall) const { return !wall.with_object && lies_past_end(wall.node); }
  bool looks_past_end() const {
    const Pointed what = end_of_tunnel_ ? hand_.target() : Pointed();
    return what.kind == Pointed::node && lies_past_end(what.under);
  }
  // Who has drunk a potion jumps high, and still falls no deeper than back to where they stood. Off the end of a ladder
  // it may be a node more.
  static double last_stand(const Course& at, double before) {
    if (at.on_ground || floats(at.pos)) return at.pos.y;
    return hangs(at.pos) ? at.pos.y - 1 : std::min(at.fall_top, before);
  }

  // What takes the speed out of a flight, also of one that still leads where the way led before.
  Controls against(const Course& at) const {
    return length(level(at.velocity)) > at_rest ? with(steady_, opposite(key_)) : steady_;
  }
  double yaw_against(const Course& at) const {
    const Vec flight = level(at.velocity);
    return length(flight) > at_rest ? yaw_of(normalize(flight)) - turn_of(key_) : yaw_;
  }
  // How far the ice carries who holds no key any more. Who didn't heed it would run round a hatch in it for long.
  Vec slide(const Course& at) const {
    const Vec speed = level(at.velocity);
    if (!at.on_ground || length(speed) < at_rest || !def_at(node_at(at.pos - little)).groups["slippery"]) return {};
    const double lost = length(speed) - length(level(foresee(player(), at, steady_, yaw_, step).velocity));
    return speed * (step * length(speed) / (2 * std::max(lost, exact)));
  }
  void brake(const Course& at) {
    yaw_ = yaw_against(at);
    press(against(at), step);
  }

  bool falls_off(double from, Vec feet) const { return falls_deep(from, feet) || (feet.y < lowest_ && !floats(feet)); }

  // What would happen to who holds no key any more, or the opposite one.
  std::string danger_while_stopping(Course at, bool brakes, double from) const {
    constexpr int longest = 30;  // steps
    for (int i = 0; i < longest; ++i) {
      if (const std::string harm = is_in_harm_ ? "" : harm_at(player(), at.pos); !harm.empty()) return harm;
      constexpr Vec into_it{0, -0.1, 0};  // who comes over lava from its bank sinks in
      const bool sinks = floats(at.pos) && !hangs(at.pos) && !at.on_ground && !is_in_harm_;
      if (const std::string harm = sinks ? harm_at(player(), at.pos + into_it) : ""; !harm.empty()) return harm;
      const bool stays_out = keeps_to_ground_ && !is_in_harm_ && !at.on_ground;
      if (stays_out && is_in_fall_below(at.pos, last_floor_ - deepest_step)) return deep_drop;
      const bool drifts = at.on_ground || is_in_fall(at.pos);
      if (has_hold(at) && (length(level(at.velocity)) < at_rest || !drifts))
        return stays_out && hangs_loose(player(), at.pos) ? deep_drop : "";
      from = last_stand(at, from);
      at = foresee(player(), at, brakes ? against(at) : steady_, brakes ? yaw_against(at) : yaw_, step);
      if (falls_off(from, at.pos)) return deep_drop;
      if (const std::string name = friend_met(at, way_); !name.empty()) return name;
    }
    return "";
  }
  // Of who has just landed, and lets go.
  std::optional<Vec> place_of_rest(Course at) const {
    constexpr int longest = 10;  // steps
    for (int i = 0; i < longest && length(level(at.velocity)) > at_rest; ++i)
      at = foresee(player(), at, steady_, yaw_, step);
    return at.on_ground || hangs(at.pos) ? std::optional(at.pos) : std::nullopt;
  }
  bool can_stop(const Course& at) const { return danger_while_stopping(at, false, stood_at_).empty(); }

  // So long in one step these keys are held.
  struct Stroke {
    Controls keys;
    double seconds;
  };

  std::string danger_of(const Course& now, const Stroke& stroke) const {
    Course next = stroke.seconds > 0 ? foresee(player(), now, stroke.keys, yaw_, stroke.seconds) : now;
    const double from = last_stand(next, last_stand(now, stood_at_));  // maybe the edge that they land on
    if (stroke.seconds < step) next = foresee(player(), next, steady_, yaw_, step - stroke.seconds);
    if (falls_off(from, next.pos)) return deep_drop;
    if (const std::string name = friend_met(next, way_); !name.empty()) return name;
    if (const std::string name = friend_on_ladder(next, stroke.keys); !name.empty()) return name;
    const std::string danger = danger_while_stopping(next, false, from);
    return danger.empty() || danger_while_stopping(next, true, from).empty() ? "" : danger;
  }

  // Out of lava: over the rim of the floor, and below the ceiling behind it.
  std::optional<int> strokes_up(const Course& now, Controls keys) const {
    constexpr int most = 8, longest = 20;  // steps
    constexpr double out = 0.6;
    keys.set(Key::jump, false);
    for (int strokes = 0; strokes <= most; ++strokes) {
      Course at = now;
      for (int i = 0; i < longest; ++i) {
        at = foresee(player(), at, i < strokes ? with(keys, Key::jump) : keys, yaw_, step);
        if (dot(at.pos - now.pos, way_) > out) return strokes;
      }
    }
    return {};
  }

  // Past an edge, below which the way leads on: nobody jumps there onto what hangs over it.
  bool falls_towards(const Course& now, Vec goal) const {
    return goal.y < now.pos.y - passes_at && !hangs(now.pos) && !floats(now.pos) &&
           !foresee(player(), now, steady_, yaw_, step).on_ground;
  }

  // Onto a step in full run, or only just onto it.
  bool jump_leads_over(const Course& now, Controls keys) const {
    return jump_leads_up(now, keys, false) || jump_leads_up(now, keys, true);
  }
  // Over a bank that is no higher than they bob just then.
  bool gets_ashore(Course at, Controls keys) const {
    constexpr int longest = 15;  // steps
    constexpr double onto = 0.3;
    if (!floats(at.pos)) return false;
    const Vec start = at.pos;
    for (int i = 0; i < longest && !at.on_ground; ++i) at = foresee(player(), at, with(keys, Key::jump), yaw_, step);
    return at.on_ground && dot(at.pos - start, way_) > onto;
  }
  bool jump_leads_up(const Course& now, Controls keys, bool stops_there) const {
    constexpr int longest = 60;  // steps; who has drunk a potion flies for long
    constexpr double onto = 0.3;
    const bool climbs = hangs(now.pos);
    Course at = foresee(player(), now, with(keys, Key::jump), yaw_, step);
    const auto catches_ladder = [&] { return !climbs && hangs(at.pos) && at.pos.y > now.pos.y + passes_at; };
    for (int i = 0; i < longest && !at.on_ground && !catches_ladder(); ++i) {
      const bool is_over = stops_there && dot(at.pos - now.pos, way_) > onto;
      at = foresee(player(), at, climbs ? with(keys, Key::jump) : is_over ? against(at) : keys, yaw_, step);
    }
    const bool leaves_ladder = climbs && at.on_ground && dot(at.pos - now.pos, way_) > onto;  // at its top
    return catches_ladder() || leaves_ladder || ((at.on_ground || climbs) && at.pos.y > now.pos.y + passes_at);
  }

  // Who holds the dig key goes on through what can be dug, and looks ahead again, or a good tool digs up the ground.
  // False when it stays in the way.
  bool dig_through(const Collision& wall) {
    is_spared_ = false;
    if (!steady_[Key::dig] || wall.with_object) return false;
    const Name name = node_name(wall.node);
    refuses([&] { hand_.aim(wall.node); });
    const auto time = hand_.target().under == wall.node ? hand_.dig_time() : std::nullopt;
    hand_.keys(steady_);
    const double health = player().health();
    const auto is_disturbed = [&] { return player().health() < health || is_startled() || is_carried(); };
    const auto is_there = [&] { return node_name(wall.node) == name; };
    for (double left = time ? *time + 2 * step : 0; left > 0 && is_there() && !is_disturbed() && !is_spared_;
         left -= step) {
      hand_.wait(step);
      is_spared_ = spares_ore(player());
    }
    const bool is_dug = !is_there();
    if (is_dug && !is_disturbed()) let_gravel_fall(hand_, wall.node);
    hand_.turn(yaw_ * degrees, pitch_ * degrees);
    return is_dug || is_disturbed();
  }

  // An open door may shut again before who catches on it has gone back to the middle.
  std::optional<double> yaw_past_leaf(const Course& now, Controls keys, const Collision& wall) const {
    constexpr double little = 0.05, most = 0.5;
    if (wall.with_object || !is_door(def_at(wall.node)) || !now.on_ground) return {};
    for (double turn = little; turn <= most; turn += little)
      for (const double yaw : {yaw_ + turn, yaw_ - turn})
        if (!wall_met(foresee(player(), now, keys, yaw, step))) return yaw;
    return {};
  }

  // A shoulder that hangs on the frame of a door gets through in the middle of its row, and so does who has jumped past
  // the corner of a stair.
  void go_into_row(Vec& goal, Vec feet) {
    double Vec::*const aside = std::abs(way_.x) > std::abs(way_.z) ? &Vec::z : &Vec::x;
    if (std::abs(goal.*aside - feet.*aside) < 1) {
      goal.*aside = std::round(goal.*aside);
      feet.*aside = goal.*aside;
    }
    const bool leans_out = course_of(player()).on_ground && !ground_under(node_at(feet) - Vec{0, 0.5, 0}, 1);
    Pos row = node_at(leans_out ? feet + way_ / 2 : feet);
    const bool is_hole = leans_out && !ground_under(row - Vec{0, 0.5, 0}, 1);  // past the rim of which they have run
    if (const auto rim = is_hole ? nearest_middle(feet) : std::nullopt) row = node_at(*rim);
    go_to_middle(row);
  }
  // An open door takes up a part of it.
  Vec middle_of_gap_ahead(Vec middle) const {
    constexpr double widest = 0.2, finely = 0.02;
    const bool is_along_x = std::abs(way_.x) > std::abs(way_.z);
    const Vec ahead = is_along_x ? Vec{std::copysign(1, way_.x), 0, 0} : Vec{0, 0, std::copysign(1, way_.z)},
              aside = is_along_x ? Vec{0, 0, 1} : Vec{1, 0, 0};
    double low = widest, high = -widest;
    for (double off = -widest; off < widest + finely / 2; off += finely) {
      if (!has_room(player(), middle + ahead + aside * off)) continue;
      low = std::min(low, off);
      high = std::max(high, off);
    }
    return low > high ? middle : middle + aside * ((low + high) / 2);
  }
  void go_to_middle(Pos node) {
    const Vec way = way_, middle{1.0 * node.x, player().pos().y, 1.0 * node.z};
    const double yaw = yaw_;
    Walker sidestep(hand_, key_, ends_);
    sidestep.is_straightened_ = true;
    sidestep.stays_below_ = stays_below_;
    sidestep.goes_on_ = goes_on_;
    sidestep.step_aside(middle_of_gap_ahead(middle));
    way_ = way;
    yaw_ = yaw;
  }

  // From a ladder into a low door: up to its floor first, and from there in at once, or the jump ends at the lintel.
  bool climbs_below_lintel(const Course& now, Controls keys, Vec goal) {
    constexpr double over_floor = 0.02, into_door = 0.05;  // nodes, and seconds
    const double left = goal.y - exact / 2 - now.pos.y,
                 rise = foresee(player(), now, keys, yaw_, step).pos.y - now.pos.y;
    if (!hangs(now.pos) || !keys[Key::jump] || left < -exact || rise <= left) return false;
    const Vec in_door = now.pos + way_ * 0.6;
    const auto is_free = [&](double height) { return has_room(player(), {in_door.x, height, in_door.z}); };
    if (is_free(now.pos.y + rise) || !is_free(goal.y)) return false;
    if (left > exact / 2) press(keys, step * left / rise);
    else {
      press(keys, step * (left + exact / 2 + over_floor) / rise);
      press(with(steady_, key_), into_door);
    }
    return true;
  }

  // Of an open hatch, on whose upright leaf they have come to stand, though they want down there.
  std::optional<Vec> hole_beside_leaf(Vec feet, Vec goal) const {
    constexpr double below = 0.3;
    const Pos hatch = node_at(feet - Vec{0, below, 0});
    if (goal.y > feet.y - below || !is_door(def_at(hatch))) return {};
    const auto middle = middle_of_room({1.0 * hatch.x, feet.y - below, 1.0 * hatch.z}, [&](Vec place) {
      return has_room(player(), place);
    });
    if (!middle || length(level(*middle - feet)) < exact) return {};
    return Vec{middle->x, goal.y, middle->z};
  }

  // Just as long as it takes to come to a stand there.
  Stroke stroke_to_end(const Course& now, Controls keys, double away) const {
    const auto beyond = [&](Controls pressed, double seconds) {
      constexpr int longest = 15;
      Course at = seconds > 0 ? foresee(player(), now, pressed, yaw_, seconds) : now;
      for (int i = 0; i < longest && !(at.on_ground && length(level(at.velocity)) < at_rest); ++i)
        at = foresee(player(), at, steady_, yaw_, step);
      return dot(at.pos - now.pos, way_) - away;
    };
    if (beyond(keys, step) <= 0) return {keys, step};
    if (beyond(keys, 0) > exact) return {now.on_ground ? steady_ : against(now), step};
    double enough = 0, too_long = step;
    for (int i = 0; i < 10; ++i) {
      const double middle = (enough + too_long) / 2;
      (beyond(keys, middle) > 0 ? too_long : enough) = middle;
    }
    if (enough > 1e-3) return {keys, enough};
    return {keys, hangs(now.pos) && away > passes_at ? step : 0};  // off a ladder one goes at once or not at all
  }

  Hand& hand_;
  const Key key_;
  const std::function<bool()> ends_;
  double health_;
  const double began_with_;  // of a way with more than one walk; a blow may fall between them
  const double least_;       // nobody runs on from wounds with less than the least
  double health_before_ = std::max(health_, began_with_ - little_bite);  // a step ago
  const int escapes_;
  Captions heard_;
  std::span<const Vec> rest_{};     // of the way, while they follow one
  bool leads_straight_on_ = false;  // past its next place
  Object quarry_{};
  const std::vector<Object> pursuers_ = pursuers_near(player());  // as they began
  UnderFire fire_{hand_.player()};
  const Name tool_;
  const bool is_agreed_ = [&] {
    const Vec* told = player()[told_vain_digging];
    return told && distance(*told, player().pos()) < 1;
  }();
  std::string body_met_;
  Lift lift_;
  Controls steady_{};  // what else is held
  const bool sneaks_as_diver_ = typed::sneaks_as_diver(player());
  bool uses_hand_ = false;  // also while they step aside, or they would dig up their floor then
  std::string hunters_;     // who keep them from going on
  std::string trap_;        // as does who would blow them up in a passage
  bool hides_ = false;
  Vec began_at_{0, 0, 0};
  bool digs_ = false, is_in_harm_ = false, runs_from_wounds_ = false, is_straightened_ = false;
  bool is_spared_ = false;      // what is in the way, as their tool would spoil it
  bool stays_below_ = false;    // under water
  bool is_beside_air_ = false;  // to which they don't have to come up
  bool follows_bottom_ = false;
  bool keeps_to_ground_ = false;
  bool is_way_open_ = false;
  std::optional<Pos> passed_lava_{};  // while it still ran
  bool comes_to_air_ = false;         // soon, and would have no more of it for stopping
  bool goes_on_ = false;              // from the end of this leg
  bool is_far_from_air_ = false;
  bool is_in_dry_tunnel_ = false;
  std::vector<double> gaps_;  // to what hissed beside them, after each step
  const int carried_before_ = times_carried(player());
  double last_floor_ = player().pos().y;
  double stood_at_ = last_stand(course_of(player()), std::numeric_limits<double>::infinity());
  double lowest_ = -std::numeric_limits<double>::infinity();
  Vec way_{0, 0, 1};
  std::optional<Vec> end_of_tunnel_{};
  Vec tunnel_{0, 0, 1};
  double yaw_ = 0;
  const double pitch_ = player().look_pitch(), breath_ = player().breath();
  double last_breath_ = breath_;
};

void look_again(Hand& hand, double yaw) {
  hand.turn(yaw * degrees, hand.player().look_pitch() * degrees);  // what was aimed at lies elsewhere now
}

}  // namespace

// What hurts there, or could soon, as lava runs on.
static std::string harm_near(Player player, Vec feet) {
  std::string harm = harm_at(player, feet);
  for (const Vec side : {Vec{1, 0, 0}, Vec{-1, 0, 0}, Vec{0, 0, 1}, Vec{0, 0, -1}})
    for (const double away : {1.0, 2.0})
      if (harm.empty()) harm = harm_at(player, feet + side * away);
  return harm;
}

// On the end of vines that hang down to lava one still bobs in it, and below a low ceiling one gets no higher.
static bool hangs_over_harm(Player player, Vec feet) {
  return hangs(feet) && !harm_at(player, feet - Vec{0, 0.5, 0}).empty();
}

// Who stands in lava or fire gets out of it where that is nearest, whichever way they go afterwards, and then a little
// away from it.
static std::string leave_harm(Hand& hand, Walker& walker, Vec goal) {
  constexpr double little_farther = 1;
  const Player player = hand.player();
  std::string stopped_by;
  if (is_beside_fuse(player)) walker.flee();  // out of the lava, too
  for (const auto harm : {harm_at, harm_near}) {
    if (!stopped_by.empty()) break;
    const auto is_out = [&](Vec feet) { return harm(player, feet).empty() && !hangs_over_harm(player, feet); };
    Way out = way_out_of_harm(player, player.pos(), is_out);
    // It runs after whom it drives into a dead end.
    const double away = distance(player.pos(), goal), shortest = length_of(out, player.pos());
    const Way ahead = way_out_of_harm(player, player.pos(), [&](Vec feet) {
      return is_out(feet) && distance(feet, goal) < away;
    });
    if (ahead.arrives && length_of(ahead, player.pos()) < shortest + little_farther) out = ahead;
    for (std::size_t i = 0; out.arrives && i < out.places.size() && stopped_by.empty(); ++i) {
      walker.begin_leg();
      stopped_by = walker.go(out.places[i], Walker::Until::passing);
    }
  }
  return stopped_by;
}

// Unless they have come for what hisses.
static bool is_beside_fuse(Player player, Vec goal, Object quarry) {
  constexpr double near = 5, beside = 1.5;
  const std::vector<Vec> fuses = fuses_but_of(quarry, player);
  return std::ranges::any_of(fuses, [&](Vec fuse) {
    return distance(fuse, player.pos()) < near;
  }) && std::ranges::none_of(fuses, [&](Vec fuse) { return distance(fuse, goal) < beside; });
}

bool get_breath(Hand& hand, const std::function<bool()>& ends) {
  constexpr double longest = 6;  // seconds
  const Player player = hand.player();
  const double most = player.properties().breath_max, health = player.health();
  if (player.breath() >= most || is_swum_in(def_at(node_at(player.eye_pos())))) return false;
  const bool swims = is_swum_in(def_at(node_at(player.pos()))) && !height_below_rung(player);
  if (swims) hand.keys({Key::jump});  // keeps their head up
  const auto breathes = [&] { return player.breath() < most && player.health() >= health && !(ends && ends()); };
  wait_a_moment(hand, longest, breathes);
  if (swims) hand.keys({});
  return true;
}

// Until it first comes to air.
struct Dive {
  double nodes = 0;
  bool ends_in_air = false;
};
static Dive first_dive(Vec feet, const std::vector<Vec>& places) {
  Dive dive;
  for (const Vec place : places) {
    const Vec before = std::exchange(feet, place);
    const bool is_wet = is_under_water(place);  // from the air of a door one swims straight up to the open
    if (is_wet || is_under_water(before) || is_under_water((before + place) * 0.5))
      dive.nodes += distance(before, place);
    if (!is_wet && dive.nodes > 0) return {dive.nodes, true};
  }
  return dive;
}

// One judgement for who sets out, who is on their way and who goes on: else they would turn back halfway, and set out
// again.
static bool lasts_for(double breath, double nodes) {
  constexpr double nodes_in_a_breath = 4;
  return nodes <= (breath - 1) * nodes_in_a_breath;
}

// Who has little air left breathes first. "" when they have it, else what stopped them: the next blow comes soon.
static std::string take_breath(Hand& hand, Walker& walker, Vec goal, const std::function<Way()>& find) {
  constexpr double longest = 10, there = 1.5;  // seconds, and nodes
  const Player player = hand.player();
  Controls dives;
  dives.set(Key::sneak, player.holds(Key::sneak));
  const bool is_short = is_swum_in(def_at(node_at(player.eye_pos()))) && is_short_of_air(player);
  if (!is_short || player.parent()) return "";
  constexpr const char* lacks_air = "lack of air";  // as something keeps them from it that they can open
  if (const auto opening = lid_to_open(player)) {
    if (!opening->way.places.empty()) swim_to_air(hand, {}, opening->way);
    hand.keys({Key::jump});
    double before = -1e9;
    wait_a_moment(hand, longest, [&] { return player.pos().y > std::exchange(before, player.pos().y); });
    return lacks_air;
  }
  const auto beside = way_beside_lid(player), ahead = beside ? way_to_air_near(player, goal) : std::nullopt;
  if (!beside) return "";
  const Dive dive = ahead ? Dive() : first_dive(player.pos(), find().places);
  if (dive.ends_in_air && lasts_for(player.breath(), dive.nodes)) return "";
  swim_to_air(hand, {}, ahead ? ahead : beside);
  if (walker.is_struck()) return "a wound";
  if (!has_air_at(player, player.pos())) return lacks_air;
  if (!get_breath(hand)) return "";
  hand.keys(length(level(goal - player.pos())) < there ? Controls() : dives);  // who is there stays in the air
  if (walker.is_struck()) return "a wound";
  walker.forget_wounds();
  return "";
}

bool is_dive(Player player, const Way& way) { return first_dive(player.pos(), way.places).nodes > 0; }
bool is_too_long_a_dive(Player player, const Way& way) {
  return !lasts_for(player.properties().breath_max, first_dive(player.pos(), way.places).nodes);
}

// Who has less breath than their way takes gets it first, where they stand or at air that is nearer than that at its
// end. False when they set out at once.
static bool breathe_for(Hand& hand, const Way& way) {
  constexpr double nodes_in_a_breath = 4, there_and_back = 2, considerable = 4;
  const Player player = hand.player();
  const double most = player.properties().breath_max;
  const Dive dive = first_dive(player.pos(), way.places);
  if (player.parent() || player.breath() >= most || dive.nodes == 0) return false;
  const Controls held = player.controls();
  const double breaths = dive.nodes / nodes_in_a_breath + 1;
  if (!is_swum_in(def_at(node_at(player.eye_pos())))) {
    if (player.breath() >= there_and_back * breaths) return false;
    hand.keys({});  // or they would climb down out of the air
    get_breath(hand);
    hand.keys(held);
    return true;
  }
  if (!dive.ends_in_air || player.breath() >= breaths) return false;
  const auto air = way_to_air(player);
  if (!air || air->nodes > dive.nodes - considerable) return false;
  swim_to_air(hand, {}, air);
  const bool breathes = get_breath(hand);
  hand.keys(held);
  return breathes;
}

// Who comes up from far below, or out of a long hall, gets their breath at doors and ladders that hold air, when one
// breath doesn't last for all of it. False when it does, or they find none.
static bool breathe_on_way(Hand& hand, const Way& way, const std::function<bool()>& ends) {
  constexpr double nodes_in_a_breath = 4;
  const Player player = hand.player();
  Vec end = player.pos();
  const bool is_below = is_under_water(end) || is_in_pocket(end);
  if (!is_below || player.parent() || is_guarded(end)) return false;  // nobody waits there for who would strike them
  double nodes = 0;
  for (const Vec place : way.places) {
    nodes += distance(std::exchange(end, place), place);
    if (!is_under_water(place) && !is_in_pocket(place)) break;
  }
  if (lasts_for(player.breath(), nodes) || is_under_water(end) || is_in_pocket(end)) return false;
  const LongDive dive = long_dive_to(player, end);
  if (dive.legs.size() < 2 || dive.legs.front().is_on_foot || is_guarded(dive.legs.front().way.places.back()))
    return false;
  // From the last air it may take all of their breath, but nobody goes to where they would have to stay.
  const auto last_air = std::ranges::find(dive.legs.rbegin(), dive.legs.rend(), false, [](const LongDive::Leg& leg) {
    return leg.way.ends_below_lid;
  });
  const double rest = distance(last_air->way.places.back(), end);
  if (!dive.arrives && rest > player.properties().breath_max * nodes_in_a_breath) return false;
  const Controls held = player.controls();
  swim_to_air(hand, ends, dive.legs.front().way);
  const bool breathes = !ends() && get_breath(hand, ends);
  hand.keys(held);
  return breathes;
}

// Straight ahead, and soon.
static bool leads_out_of_harm(Player player, Vec goal) {
  constexpr double farthest = 3, high = 1.2;
  const Vec start = player.pos(), left = level(goal - start);
  for (double away = 1; away <= farthest; ++away) {
    const Vec above = start + normalize(left) * std::min(away, length(left)) + Vec{0, high, 0};
    const auto ground = ground_under(above, high + deepest_step);
    const Vec feet{above.x, ground ? ground->height : start.y, above.z};
    if (!has_room(player, feet)) return false;
    if (harm_at(player, feet).empty()) return true;
  }
  return false;
}

// Whether the next step would end over one, whatever lies behind it. Who holds a block lays a bridge.
static bool lies_in_hole(Player player, Vec goal) {
  constexpr double jump = 1.5;  // onto a step, say
  const Course now = course_of(player);
  const auto ground = now.on_ground ? Ground{now.pos.y} : ground_under(now.pos, jump);
  if (length(level(goal - now.pos)) >= 1 || !ground || ground->is_held) return false;
  if (player.holds(Key::place) || player.holds(Key::sneak)) return false;
  const Vec end{goal.x, ground->height, goal.z};
  return has_room(player, end) && !ground_under(end, deepest_step);
}

// Of the water, there or a little higher or lower.
static Vec bottom_at(Player player, Vec place) {
  constexpr double farthest = 8;
  const double highest = place.y + farthest, lowest = place.y - farthest;
  place.y = std::round(place.y - 0.5) + 0.5;
  while (!has_room(player, place) && place.y < highest) place.y += 1;
  while (has_room(player, place - Vec{0, 1, 0}) && place.y > lowest) place.y -= 1;
  return place;
}

// Of two dangers the one that they can still do something about.
static void tell_danger_of_friends(Player player, Walk& walked) {
  if (walked.stopped_by.empty() || walked.stopped_by == "a wound") return;
  if (const std::string danger = hurt_of_friends(player); !danger.empty()) walked.stopped_by = danger;
}

// Whoever is with them in their tunnel would stay between them and the lava, as a dog does, and burn.
static bool shut_lava_out(Hand& hand, Walker& walker, Vec way) {
  constexpr double near = 16;
  const Player player = hand.player();
  const std::vector<Object> around = objects_near(player.pos(), near);
  const auto other = std::ranges::find_if(around, [&](Object object) {
    return object != player && (object.is_player() || is_companion(object));
  });
  if (other == around.end() || is_beside_fuse(player)) return false;
  walker.stand_in_middle();  // or their own shoulder would be in the way of the block
  hand.keys({});
  std::string block;
  for (const Pos ahead : ahead_of(player.pos(), way))
    if (lava_beside(ahead)) block = close_hole(hand, ahead);
  if (block.empty() || lava_ahead(player.pos(), way)) return false;
  notice(player, cat("you close the hole with ", block, ", as ", called(*other), " is near"));
  return true;
}

// At a run, and past whatever is heard there.
static void run_along(Hand& hand, const Way& way) {
  const Player player = hand.player();
  Walker walker(hand, Key::up);
  walker.hide();
  walker.go_by_open_way(true);
  for (const Vec& place : way.places) {
    const bool is_last = &place == &way.places.back();
    walker.begin_leg(std::min(player.pos().y, place.y) - deepest_step, !is_last);
    if (!way.arrives || !walker.go(place, is_last ? Walker::Until::exactly : Walker::Until::passing).empty()) break;
  }
  walker.stop();
  walker.let_go();
}

// From many monsters, of which they read then. The door through which they have come, or would have gone, they shut.
static void go_into_hiding(Hand& hand, Vec goal, std::string& stopped_by) {
  const Player player = hand.player();
  const std::optional<Vec> shelter = shelter_behind(player);
  remember_hunters(player);
  const auto tell = [&](bool is_shut) {
    if (stopped_by != "a wound") stopped_by += cat(": ", is_shut ? "open the door, and then " : "", past_hunters);
  };
  if (!shelter) return tell(false);
  const auto is_there = [&](Vec feet) { return distance(feet, *shelter) < 1; };
  const Way way = find_way(player, *shelter, is_there);
  if (leads_to_charge(player, way.places)) return tell(false);
  const Refuge house = door_ahead(player, way.places);
  const auto hears_fuse = [&] { return is_beside_fuse(player); };
  Walker walker(hand, Key::up, hears_fuse);
  walker.hide();
  walker.go_by_open_way(true);
  if (house.door && run_past_fuses(hand, house.places, house.entry)) {
    shut_behind(hand, *house.door);
    tell(is_shut(*house.door));
    return walker.let_go();
  }
  for (const Vec& place : way.places) {
    const bool is_last = &place == &way.places.back();
    walker.begin_leg(std::min(player.pos().y, place.y) - deepest_step, !is_last);
    if (!way.arrives || !walker.go(place, is_last ? Walker::Until::exactly : Walker::Until::passing).empty()) break;
    if (hears_fuse()) break;
  }
  if (hears_fuse()) walker.flee();
  walker.stop();
  const Way out = find_way(player, goal, [&](Vec feet) { return length(level(feet - goal)) < 1; });
  const auto doorway = doorway_on(player.pos(), out.places);
  if (doorway) shut_behind(hand, doorway->door);
  tell(doorway && is_shut(doorway->door));
  walker.let_go();
}

struct Halt {
  Vec place;
  Micros known_until;
  int in_vain = 0;  // waits
};
constexpr Field<std::optional<Halt>> halt_before_passage{"halt_before_passage"};

static std::vector<Vec> places_of_hissers(Player player) {
  constexpr double far = 20;
  std::vector<Vec> places;
  for (const Object creature : objects_near(player.pos(), far))
    if (creature[hisses] && health_of(creature) > 0) places.push_back(creature.pos());
  return places;
}
static bool stay_there(const std::vector<Vec>& before, const std::vector<Vec>& now) {
  constexpr double little_way = 0.5;
  return std::ranges::equal(before, now, [](Vec was, Vec is) { return distance(was, is) < little_way; });
}

// Who has read of what stands in their narrow way waits for it there by the same line: at its hiss they get past it.
static void let_it_come(Hand& hand, std::string& stopped_by) {
  constexpr double same = 1, longest = 5, soon = 60;  // nodes, and seconds
  constexpr int most_in_vain = 4;
  const Player player = hand.player();
  std::optional<Halt>& halt = player.get(halt_before_passage);
  const bool is_known = halt && distance(halt->place, player.pos()) < same && step_time() < halt->known_until;
  const std::vector<Vec> stood = places_of_hissers(player);
  Alarm alarm(player);
  std::string heard;
  if (is_known) wait_a_moment(hand, longest, [&] { return (heard = alarm.rings()).empty(); });
  if (is_known && heard.empty()) heard = alarm.rings();
  if (is_known && heard.empty() && is_beside_fuse(player)) heard = still_hisses;
  if (!heard.empty()) stopped_by = heard;
  const bool is_in_vain = is_known && heard.empty() && stay_there(stood, places_of_hissers(player));
  const int in_vain = is_in_vain ? halt->in_vain + 1 : 0;
  if (in_vain >= most_in_vain)  // as in a pit or a cart
    stopped_by = cat(stopped_by.substr(0, stopped_by.find(',')), ", which doesn't come out of ", passage_ahead,
        ": dig a way round it");
  halt = {player.pos(), step_time() + to_micros(soon), in_vain};
}

// Across the passage in which they stand, from its floor to its ceiling, as long as there is time for it: a wall is
// safer than to run past what hisses, above all for who has others behind them, or a dead end ahead. From the foot of
// stairs the hand doesn't get at the upper half of it.
static void tell_wall(Player player, std::span<const Vec> way, std::string& stopped_by) {
  constexpr double ahead = 1.5, far = 20, in_time = 3.9;
  constexpr int highest = 4;
  const auto place = std::ranges::find_if(way, [&](Vec feet) { return length(level(feet - player.pos())) > ahead; });
  if (place == way.end() || length(level(*place - player.pos())) > 2 * ahead) return;
  const Vec in = along_rows(level(*place - player.pos()));
  const Pos floor = node_at(*place + little), aside = node_at(Vec{in.z, 0, in.x});
  int height = 0, unseen = 0;
  for (Pos cell = floor; height < highest && !def_at(cell).walkable; cell = cell.above()) {
    unseen += lies_behind(player.eye_pos(), Vec(cell) - in * 0.5).has_value();
    const bool is_free = def_at(cell).buildable_to;  // no torch hangs there
    if (!is_free || !def_at(cell + aside).walkable || !def_at(cell - aside).walkable) return;
    ++height;
  }
  for (const Object creature : objects_near(player.pos(), far)) {
    if (!creature[hisses] || health_of(creature) <= 0) continue;
    if (distance(creature.pos(), player.pos()) < in_time || dot(creature.pos() - player.pos(), in) < 0) return;
  }
  const std::optional<Name> block = block_for_wall(player, height);
  constexpr int narrow_gap = 1;  // through which nothing comes that hisses
  if (height == 0 || unseen > narrow_gap || !block) return;
  const Pos top = floor.above(height - 1);
  stopped_by.resize(stopped_by.size() - std::string_view(past_passage).size());
  stopped_by += cat("place ", lower(called(*block)), " ", floor.x, " ", floor.y, " ", floor.z, " ", top.x, " ", top.y,
      " ", top.z,
      " shuts it out, and you can dig another way; the same walk again waits for it, and gets past it at its hiss, "
      "at a risk");
}

// Of a swimmer whose head or feet would hang at a lintel or sill: a little lower or higher they get through.
static double height_of_passage(Player player, Vec goal) {
  const Vec start = player.pos(), way = level(goal - start);
  const double floor = std::round(start.y) - 0.5;
  const auto is_free = [&](double y) {
    const int steps = static_cast<int>(std::ceil(2 * length(way)));
    for (int i = 1; i <= steps; ++i)
      if (const Vec at = start + way * (1.0 * i / steps); !has_room(player, {at.x, y, at.z})) return false;
    return true;
  };
  if (!is_under_water(start) || is_free(start.y)) return start.y;
  for (const double y : {floor, floor + 1})
    if (has_room(player, {start.x, y, start.z}) && is_free(y)) return y;
  return start.y;
}

Walk walk(Hand& hand, double nodes, Key key) {
  if (hand.player().parent()) return ride(hand, nodes, key);
  if (lies_in_bed(hand.player())) return {.stopped_by = own_bed};
  if (hand.player().holds(Key::dig)) dig_free(hand);
  const Vec start = hand.player().pos();
  const double look = hand.player().look_yaw(), yaw = look + turn_of(key);
  Vec goal = start + yaw_direction(yaw) * nodes;
  const bool is_whole = nodes == std::round(nodes);
  if (is_whole) goal = {std::round(goal.x), goal.y, std::round(goal.z)};
  goal.y = height_of_passage(hand.player(), goal);
  std::string drop;
  bool has_ended = false;
  const auto comes_to_drop = [&] {
    const Player player = hand.player();
    if (has_ended) return false;
    // Who digs a tunnel wants to come back through it, and may meet a cave.
    const Pos at = node_at(player.pos()), end = node_at(goal);
    const bool goes_on = at.x != end.x || at.z != end.z;
    drop = goes_on ? step_without_return(player, yaw, !player.holds(Key::dig)) : "";
    if ((key != Key::up || at == node_at(start)) && drop != deep_drop) drop.clear();  // "walk 1 takes it all the same"
    if (drop.empty() && lies_in_hole(player, goal)) drop = deep_drop;
    return !drop.empty();
  };
  Walker walker(hand, key, comes_to_drop);
  // Between two rows one would dig both, and open what lies beside the second one, too.
  const Vec row = along_rows(yaw_direction(yaw)), aside = level(goal - start) - row * dot(level(goal - start), row);
  const bool goes_by_row = dot(row, yaw_direction(yaw)) > 1 - exact;
  if (is_whole && goes_by_row && hand.player().holds(Key::dig) && length(aside) > passes_at) {
    walker.step_aside(start + aside);
    look_again(hand, look);  // and not at the friend beside them
  }
  walker.keep_to_ground();
  walker.dig_up_to(goal);
  const Vec bottom = bottom_at(hand.player(), goal);
  const bool dives =
      hand.player().holds(Key::sneak) && !hand.player().holds(Key::dig) &&
      (is_under_water(start) || has_water_beside(start)) && stays_below(hand.player(), bottom);
  if (dives) {
    goal = bottom;
    walker.follow_bottom();
  } else {
    walker.stay_below(stays_below(hand.player(), goal));
  }
  Walk result;
  const std::string harm = walker.is_in_harm() ? harm_near(hand.player(), start) : "";
  const bool flees = !harm.empty() && (is_beside_fuse(hand.player()) || !leads_out_of_harm(hand.player(), goal));
  if (flees) result.stopped_by = leave_harm(hand, walker, goal);
  const bool is_out = flees && harm_at(hand.player(), hand.player().pos()).empty();
  if (is_out && result.stopped_by.empty()) result.stopped_by = harm;
  if (result.stopped_by.empty() && !hand.player().holds(Key::dig) && is_held_up_beside_fuse(hand.player(), yaw)) {
    walker.flee();
    result.stopped_by = still_hisses;
  }
  if (result.stopped_by.empty()) result.stopped_by = walker.go(goal, Walker::Until::exactly);
  if (result.stopped_by.empty()) result.stopped_by = drop;
  has_ended = true;
  // Between lava or a wall and what hisses nobody stays. Of a new hiss they read first.
  const bool is_cornered =
      is_beside_fuse(hand.player()) && walker.body_met().empty() && !result.stopped_by.starts_with('"');
  if (!result.stopped_by.empty() && (walker.stays_beside_fuse() || is_cornered)) walker.flee();
  const Vec end = hand.player().pos(), way = yaw_direction(yaw);
  const ItemDef* lava = hand.player().holds(Key::dig) ? lava_ahead(end, way) : nullptr;
  if (result.stopped_by.empty() && lava) result.stopped_by = called(lava->name);  // their last blow may have opened it
  const bool is_shut_out = !result.stopped_by.empty() && lava && shut_lava_out(hand, walker, way);
  if (!result.stopped_by.empty() && lava && !is_shut_out && !lava_ahead(end, way * -1)) {
    const double out_of_its_way = lava->liquid_range + 2;
    Walker(hand, Key::up).step_aside(end - way * std::min(out_of_its_way, length(level(end - start))));
  }
  if (walker.is_driven_back(result.stopped_by)) go_into_hiding(hand, goal, result.stopped_by);
  if (!result.stopped_by.empty() && is_whole) walker.stand_in_middle();
  else walker.stop();
  walker.let_go();
  look_again(hand, look);
  result.nodes = length(level(hand.player().pos() - start));
  tell_danger_of_friends(hand.player(), result);
  return result;
}

// Who runs onto a narrow step would fly over it.
static bool ends_beyond(Player player, Vec from, Vec place) {
  constexpr double low = 0.6;
  const Vec beyond = place + normalize(level(place - from));
  return place.y > from.y + low && has_room(player, beyond) && !ground_under(beyond, low);
}

// Who turns round before they have fallen off the edge is back on it, and not below it.
static bool turns_under_edge(Vec from, Vec place, Vec next) {
  constexpr double high = 1;
  return place.y < from.y - high && dot(level(next - place), level(place - from)) <= exact;
}

static bool leads_straight_on(Vec from, Vec place, Vec next) {
  constexpr double straight = 0.95;
  return dot(normalize(level(place - from)), normalize(level(next - place))) > straight;
}

// Who runs down a step flies on for two nodes before they can turn. There may be a hole, or the wall beside the door
// into which they want.
static bool flies_past(Player player, Vec from, Vec place, Vec next) {
  constexpr double low = 0.5, straight = 0.9, deep = 1.3;
  const Vec before = normalize(level(place - from)), after = normalize(level(next - place));
  if (place.y > from.y - low || dot(before, after) > straight) return false;
  const Vec ahead = place + before, beside = ahead + after;
  if (has_room(player, ahead) && !has_room(player, {beside.x, std::max(place.y, next.y), beside.z})) return true;
  for (const double on : {1, 2})
    for (const double aside : {0, 1})
      if (const Vec there = place + before * on + after * aside; !ground_under(there, deep)) return true;
  return false;
}

// Who has jumped up and turns in the air flies about until they land, and comes over a fence that stands there.
static bool flies_over_fence(Vec from, Vec place, Vec next) {
  constexpr double high = 0.5, straight = 0.9;
  constexpr int about = 2;
  const Vec before = normalize(level(place - from)), after = normalize(level(next - place));
  if (place.y < from.y + high || dot(before, after) > straight) return false;
  const Pos middle = node_at(place + Vec{0, 0.1, 0});
  for (int x = -about; x <= about; ++x)
    for (int z = -about; z <= about; ++z)
      for (const int y : {-1, 0, 1})
        if (group(get_node(middle + Pos{x, y, z}), "fence")) return true;
  return false;
}

static Pos next_on_way(Vec feet, Vec place) {
  constexpr double far = 1.5;
  const Vec way = level(place - feet);
  return node_at((length(way) < far ? place : feet + normalize(way)) + Vec{0, 0.1, 0});
}

Doors doors_near(Vec feet) {
  Doors doors;
  for (const int x : {-1, 0, 1})
    for (const int y : {0, 1})
      for (const int z : {-1, 0, 1})
        if (const Pos pos = node_at(feet + little) + Pos{x, y, z}; is_door(def_at(pos))) doors[pos] = node_name(pos);
  return doors;
}
bool is_one_turned(Hand& hand, const Doors& doors) {
  constexpr int longest = 6;  // steps
  const auto is_turned = [](const auto& door) { return node_name(door.first) != door.second; };
  const bool stands_on_something = !doors.empty() && node_name(node_at(hand.player().pos() + little)) != "air";
  for (int i = 0; i < longest && stands_on_something && std::ranges::none_of(doors, is_turned); ++i)
    hand.wait(step, step);
  return std::ranges::any_of(doors, is_turned);
}

static Way way_onto(Player player, Vec place) {
  return find_way(player, place, [&](Vec feet) { return distance(feet, place) < 0.5; });
}
// Nobody goes a long way round a door that they could open, or that opens when they step before it.
static std::optional<DoorOnWay> door_on_shorter_way(
    Player player, const Way& way, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  constexpr double round_door = 12;
  const double longest = length_of(way, player.pos()) - round_door;
  if (!way.arrives || length(level(way.places.back() - player.pos())) >= longest) return {};
  return door_on_way(player, goal, will_do, longest);
}
static bool is_far_round(const DoorOnWay& door, double way_round) {
  constexpr double farther = 40, so_many_times = 1.5;
  return way_round > std::max(so_many_times * door.length, door.length + farther);
}

static bool leads_to_air(Player player, std::span<const Vec> places) {
  constexpr double near = 12;
  Vec feet = player.pos();
  double far = 0;
  for (const Vec place : places) {
    const Vec before = std::exchange(feet, place);
    const bool is_in_waterfall = std::abs(place.y - before.y) > near && length(level(place - before)) < 1.5;
    far += is_in_waterfall ? 0 : distance(before, place);  // there one has air for all of it
    if (!is_under_water(place)) return far < near || lasts_for(player.breath(), far);
  }
  return false;
}

// Where it leads next: behind a hill that may be elsewhere than its end.
static Vec place_on_way(Vec feet, std::span<const Vec> way) {
  constexpr double ahead = 12;
  double left = ahead;
  for (const Vec place : way) {
    const double far = distance(feet, place);
    if (far >= left) return feet + (place - feet) * (left / far);
    left -= far;
    feet = place;
  }
  return feet;
}

static bool reach_charges(Player player, Vec feet) {
  return std::ranges::any_of(charges_heard_by(player), [&](Vec charge) { return distance(feet, charge) <= blast; });
}
// Of who runs along this way at once: out of their reach before one of them blows up.
static bool passes_charges_in_time(Player player, std::span<const Vec> way) {
  constexpr double fuse_of_charge = 4, margin = 0.7, speed = 4;  // seconds, and nodes a second
  return std::ranges::all_of(fuses_heard_by(player), [&](const BurningFuse& fuse) {
    if (fuse.source && is_creature(fuse.source)) return true;
    double left = (fuse_of_charge - margin - fuse.seconds) * speed;
    Vec feet = player.pos();
    for (const Vec place : way) {
      const double far = distance(feet, place);
      if (far > left) return left > 0 && distance(feet + (place - feet) * (left / far), fuse.place) > blast;
      left -= far;
      feet = place;
    }
    return distance(feet, fuse.place) > blast;
  });
}

// A zombie's blow is better than the blast. Who waits for a stalker has both.
static bool waits_for_charges(Player player, const Way& way) {
  constexpr double near = 16;
  const std::vector<Object> around = objects_near(player.pos(), near);
  const auto is_hunter = [&](Object object) { return hunts(object, player); };
  const auto is_stalker = [&](Object object) { return object[hisses] && hunts(object, player); };
  if (std::ranges::none_of(around, is_hunter)) return true;
  return std::ranges::none_of(around, is_stalker) && !passes_charges_in_time(player, way.places);
}

// When the only way out leads past them, and there is no time for it, the farthest corner has to do.
static void get_away_from_charges(Hand& hand) {
  const Player player = hand.player();
  const auto is_safe = [&](Vec feet) { return !reach_charges(player, feet); };
  const Way out = find_way(player, player.pos(), is_safe);
  const bool gets_out =
      out.arrives && (!leads_past_charge(player, out.places) || passes_charges_in_time(player, out.places));
  if (gets_out) run_along(hand, out);
  else run_from_fuses(hand);
}

// Meanwhile lava may run towards them.
static void let_charges_blow_up(Hand& hand, Walker& walker, std::span<const Vec> way, Vec goal) {
  constexpr double longest_fuse = 5, moment = 0.2;  // seconds
  constexpr int most_times = 9;
  const Player player = hand.player();
  for (int i = 0; i < most_times; ++i) {
    const auto is_calm = [&] { return harm_near(player, player.pos()).empty(); };
    wait_while(hand, longest_fuse, [&] { return is_calm() && leads_past_charge(player, way); });
    if (is_calm() || !leave_harm(hand, walker, goal).empty()) break;
    walker.stop();
    walker.let_go();
  }
  wait_while(hand, moment, [] { return true; });
}

// Nothing when it is far longer: then one waits.
static std::optional<Way> way_round_charges(
    Player player, const Way& way, const std::function<Way(const std::set<Pos>& shut)>& find, std::set<Pos> shut) {
  constexpr int reach = static_cast<int>(blast);
  constexpr double longer = 24;
  for (const Vec charge : charges_heard_by(player))
    for (int x = -reach; x <= reach; ++x)
      for (int y = -reach; y <= reach; ++y)
        for (int z = -reach; z <= reach; ++z)
          if (length({1.0 * x, 1.0 * y, 1.0 * z}) <= blast) shut.insert(node_at(charge) + Pos{x, y, z});
  const Way round = find(shut);
  const bool is_short = length_of(round, player.pos()) < length_of(way, player.pos()) + longer;
  return round.arrives && is_short ? std::optional(round) : std::nullopt;
}

// Whoever can't leap over a hole there, below a lintel, say, may come to its other side next to it.
static Pos bar_of_leap(Vec from, Vec to) {
  const bool is_over_corner = std::abs(to.x - from.x) > exact && std::abs(to.z - from.z) > exact;
  return node_at((is_over_corner ? to : (from + to) / 2) + little);
}

Walk walk_to(Hand& hand, Vec goal, const std::function<bool(Vec feet)>& will_do, const std::function<bool()>& ends,
    double began_with, bool stays_out, double longest, Object quarry) {
  if (hand.player().parent()) return ride_to(hand, goal, will_do, stays_out, longest);
  if (lies_in_bed(hand.player())) return {.stopped_by = own_bed};
  constexpr int tries = 5, most_ways = 12;
  const Vec start = hand.player().pos();
  double nearest = 1e9;
  bool is_shut_in = false;  // as no door has opened on the plate before it
  Walker walker(hand, Key::up, ends, began_with);
  Walk result;
  std::set<Pos> shut;       // there it didn't go on, whatever it looked like
  std::string body;         // such as a cart in a narrow tunnel
  Object in_the_way;        // with its fuse
  const auto go_on = [&] {  // as if they began now
    walker.let_go();
    Walk rest = walk_to(hand, goal, will_do, ends, began_with, stays_out, longest, quarry);
    rest.nodes = length(level(hand.player().pos() - start));
    return rest;
  };
  const auto flee = [&](const Way& way) {
    const bool is_trap = !met_in_passage(hand.player(), way.places).empty();
    walker.flee(is_trap ? std::nullopt : std::optional(place_on_way(hand.player().pos(), way.places)));
  };
  const bool flees = walker.is_in_harm();
  if (flees) result.stopped_by = leave_harm(hand, walker, goal);
  else if (const std::string reason =
               take_breath(hand, walker, goal, [&] { return find_way(hand.player(), goal, will_do, stays_out); });
           !reason.empty())
    return {length(level(hand.player().pos() - start)), reason};
  for (int i = 0, in_vain = 0; i < most_ways && result.stopped_by != "a wound"; ++i) {
    walker.stay_below(stays_below(hand.player(), goal));
    const auto find_past = [&](const std::set<Pos>& closed) {
      return find_way(hand.player(), goal, will_do, stays_out, closed);
    };
    const auto find = [&] {
      const Way straight = find_past(shut);
      if (walker.is_in_harm() || !leads_past_charge(hand.player(), straight.places)) return straight;
      return way_round_charges(hand.player(), straight, find_past, shut).value_or(straight);
    };
    Way way = find();
    if (i == 0 && !flees && breathe_for(hand, way)) {
      walker.stay_below(stays_below(hand.player(), goal));
      way = find();
    }
    constexpr int most_doors = 9;
    const Friends friends(hand.player());
    const auto is_needed = [&] { return (ends && ends()) || !friends.hurt().empty(); };
    for (int door = 0; i == 0 && !flees && door < most_doors && breathe_on_way(hand, way, is_needed); ++door)
      way = find();
    if (const std::string reason = i == 0 ? friends.hurt() : ""; !reason.empty()) {
      result.stopped_by = reason;
      break;
    }
    if (i == 0 && !is_struck_in_time(hand.player(), quarry, length_of(way, hand.player().pos()))) quarry = {};
    walker.go_after(quarry);
    if (!walker.is_in_harm() && reach_charges(hand.player(), hand.player().pos())) {
      walker.let_go();
      get_away_from_charges(hand);
      walker.forget_sounds();
      way = find();
    }
    if (!flees && is_crept_up_on(hand.player()) && walker.take_refuge(find)) return go_on();
    if (i == 0 && !flees && is_held_up_by_fuse(hand.player(), way.places, quarry)) {
      in_the_way = fuse_on_way(hand.player(), way.places);
      if (clear_way(hand, in_the_way)) return go_on();
      flee(way);
      way = find();
      if (walker.take_refuge(find)) return go_on();
    }
    if (!walker.is_in_harm() && leads_past_charge(hand.player(), way.places) && waits_for_charges(hand.player(), way)) {
      walker.let_go();
      let_charges_blow_up(hand, walker, way.places, goal);
      walker.forget_sounds();
      way = find();
    }
    const auto door = is_shut_in ? std::nullopt : door_on_shorter_way(hand.player(), way, goal, will_do);
    const auto plate = door ? door->plate : std::nullopt;
    if (plate) way = {way_onto(hand.player(), *plate).places, false};
    if (flees && !way.arrives) result.stopped_by = harm_near(hand.player(), way.places.back());
    if (flees && !way.arrives && !result.stopped_by.empty()) break;  // nobody goes back to it
    double left =
        length_of(way, hand.player().pos()) +
        length(level(goal - way.places.back()));  // a long way round leads away from it at first
    // Nobody goes round a friend through caves and over hills.
    constexpr double round_friend = 20;
    const double shorter = way.arrives ? left - round_friend : std::numeric_limits<double>::infinity();
    const auto through_friend = shorter > 0 ? way_through_friend(hand.player(), goal, will_do, shorter) : std::nullopt;
    if (through_friend) {
      way = *through_friend;
      left = length_of(way, hand.player().pos());
    }
    // Nor does anybody set out on a long way round because a gate has closed before them.
    constexpr double farther = 40, so_many_times = 2;
    const bool is_new_round = i > 0 && !flees && left > so_many_times * nearest + farther;
    if (is_new_round && longest < any_height && way.arrives) result.way_round = left;
    if (is_new_round && !result.stopped_by.empty()) break;
    in_vain = left < nearest - 1 ? 0 : in_vain + 1;
    nearest = std::min(nearest, left);
    if (in_vain == tries) break;
    if (door && !plate && !flees && longest < any_height && is_far_round(*door, left)) {
      result.way_round = left;
      result.door = door->node;
      result.stopped_by.clear();
      break;
    }
    if (way.arrives && left > longest) {
      result.way_round = left;
      result.stopped_by.clear();
      break;
    }
    if (!way.arrives && length_of(way, hand.player().pos()) > longest) {
      result.leads_astray = true;
      result.stopped_by.clear();
      break;
    }
    if (way.ends_in_pit && !flees && goal.y == any_height && longest < any_height) {
      result.leads_into_pit = true;
      result.stopped_by.clear();
      break;
    }
    result.stopped_by.clear();
    walker.go_by_open_way(way.arrives);
    const Doors doors = way.arrives ? Doors() : doors_near(way.places.back());
    for (const Vec& place : way.places) {
      // Who has missed a step goes on more carefully.
      const bool is_last = &place == &way.places.back(), is_before_leap = !is_last && is_leap(place, *(&place + 1));
      const bool is_leapt = &place != &way.places.front() && is_leap(*(&place - 1), place);
      const Vec from = hand.player().pos();
      const bool stands =
          i > 0 || is_last || is_before_leap || is_beside_trap(place) || ends_beyond(hand.player(), from, place) ||
          turns_under_edge(from, place, *(&place + 1)) || flies_past(hand.player(), from, place, *(&place + 1)) ||
          flies_over_fence(&place == &way.places.front() ? from : *(&place - 1), place, *(&place + 1));
      constexpr double jumped_up = 1.3;
      const double next = is_last ? place.y : (&place + 1)->y, low = std::min({from.y, place.y, next});
      walker.begin_leg(low - jumped_up, !is_last);
      walker.follow({&place, way.places.data() + way.places.size()},
          !is_last && leads_straight_on(&place == &way.places.front() ? from : *(&place - 1), place, *(&place + 1)));
      walker.come_to_air(leads_to_air(hand.player(), {&place, way.places.data() + way.places.size()}));
      if (is_leapt) result.stopped_by = walker.jump_to(place);
      if (result.stopped_by.empty())
        result.stopped_by = walker.go(place, stands ? Walker::Until::exactly : Walker::Until::passing);
      if (i > 0 && !result.stopped_by.empty())
        shut.insert(is_leapt ? bar_of_leap(*(&place - 1), place) : next_on_way(hand.player().pos(), place));
      if (!result.stopped_by.empty() || (ends && ends())) break;
    }
    walker.follow({});
    const bool is_chased =
        result.stopped_by == "a wound" || result.stopped_by == still_hisses || result.stopped_by.starts_with('"') ||
        walker.is_driven_back(result.stopped_by) || contains(result.stopped_by, passage_ahead);
    if (is_chased && hurt_of_friends(hand.player()).empty() && walker.take_refuge(find)) return go_on();
    if (!result.stopped_by.empty() && is_beside_fuse(hand.player(), goal, quarry)) {
      const Way on = find();
      in_the_way = fuse_on_way(hand.player(), on.places);
      if (clear_way(hand, in_the_way)) return go_on();
      flee(on);
      if (walker.take_refuge(find)) return go_on();
      break;
    }
    if (!result.stopped_by.empty()) body = walker.body_met();
    const bool is_through = result.stopped_by.empty() && !(ends && ends());
    const bool is_let_out = is_through && !walker.is_startled() && is_one_turned(hand, doors);
    is_shut_in = plate && !is_let_out;
    if (is_let_out || (is_through && is_shut_in)) continue;
    if (result.stopped_by.empty() || result.stopped_by == "a wound" || walker.is_startled()) break;
    if (result.stopped_by == edge_of_sneaker) break;  // other ways lead over edges, too
    walker.stand_in_middle();
    if (through_friend) body = result.stopped_by;
    if (through_friend) break;
  }
  if (!result.stopped_by.empty() && clear_way(hand, in_the_way)) return go_on();
  if (!result.stopped_by.empty()) tell_defence(hand.player(), in_the_way);
  if (contains(result.stopped_by, passage_ahead))
    for (const Object creature : objects_near(hand.player().pos(), near_refuge))
      if (creature[hisses]) tell_defence(hand.player(), creature);
  if (walker.is_driven_back(result.stopped_by)) go_into_hiding(hand, goal, result.stopped_by);
  if (result.stopped_by.ends_with(past_passage)) let_it_come(hand, result.stopped_by);
  if (result.stopped_by.ends_with(past_passage))
    tell_wall(hand.player(), find_way(hand.player(), goal, will_do, stays_out).places, result.stopped_by);
  const bool is_held_up = result.stopped_by.empty() && !result.way_round && !body.empty();
  if (is_held_up && !walker.is_startled() && !will_do(hand.player().pos())) result.stopped_by = body;
  result.is_before_body = !body.empty() && result.stopped_by == body;
  walker.stop();
  walker.let_go();
  look_again(hand, hand.player().look_yaw());
  result.nodes = length(level(hand.player().pos() - start));
  result.is_carried = walker.is_carried();
  tell_danger_of_friends(hand.player(), result);
  return result;
}

namespace {

bool is_in_air(Player player) {
  const Course now = course_of(player);
  const ItemDef& there = def_at(node_at(now.pos));
  return !player.parent() && !now.on_ground && !there.climbable && !is_swum_in(there);
}

// As the ice has just melted on which they stood.
bool has_lost_floor(Player player) {
  constexpr double below = 0.1;
  return !player.parent() && course_of(player).on_ground && has_room(player, player.pos() - Vec{0, below, 0});
}

}  // namespace

double speed_on_foot(Player player) { return player.parent() ? 0 : length(level(player.velocity())); }
bool glides(Player player) { return is_in_air(player) && player.physics().gravity < 1; }

bool lands_soon(Player player) {
  constexpr int longest = 20, fastest = 10;  // steps, and nodes in one
  Course at = course_of(player);
  for (int i = 0; i < longest && !has_hold(at); ++i) {
    force_node(node_at(at.pos).below(fastest));  // what isn't there yet would hold them
    at = foresee(player, at, {}, player.look_yaw(), step);
  }
  return has_hold(at);
}

// By somebody at their heels, before whom nobody stands and waits.
static bool is_being_struck(Player player) {
  constexpr double near = 4, lately = 2;  // nodes, and seconds
  const Object attacker = last_attacker(player);
  const auto wound = since_wound(player);
  return attacker && wound && *wound < lately && distance(attacker.pos(), player.pos()) < near;
}

bool come_down(Hand& hand, bool builds) {
  constexpr int longest = 20;  // steps
  if (glides(hand.player()) && is_high_up(hand.player())) return false;
  if (has_lost_floor(hand.player())) hand.wait(step);
  Lift lift;
  const bool knows_fuse = is_beside_fuse(hand.player());
  // Beside a fuse one gets off from where one is, but the roof over one's head is closed from the ground.
  const auto falls = [&] {
    const Player player = hand.player();
    return is_in_air(player) &&
           ((builds && (knows_fuse || !is_beside_fuse(player))) || is_high_up(player) ||
               !(is_beside_fuse(player) || is_being_struck(player))) &&
           !lift.carries(course_of(player));
  };
  double before = 0;
  const auto bounces = [&] {  // on a bed, say: it has held them once
    const double now = hand.player().velocity().y;
    return std::exchange(before, now) < 0 && now > 0;
  };
  for (int i = 0; i < longest && falls() && !bounces(); ++i) hand.wait(step);
  return !lift.carries() && !is_high_up(hand.player());
}

bool is_high_up(Player player) {
  constexpr double jump = 3;
  return is_in_air(player) && !ground_under(player.pos(), jump);
}

Walk walk_onto(Hand& hand, Vec goal) {
  Walker walker(hand, Key::up);
  walker.stay_below(stays_below(hand.player(), goal));
  Walk result{0, walker.go(goal, Walker::Until::exactly)};
  walker.stop();
  walker.let_go();
  return result;
}

}  // namespace engine
