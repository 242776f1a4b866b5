#include "engine/terminal/journey.h"
#include <algorithm>
#include <cmath>
#include <set>
#include "engine/client/seen.h"
#include "engine/defs/entity_def.h"
#include "engine/defs/harm.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/approach.h"
#include "engine/terminal/building.h"
#include "engine/terminal/called.h"
#include "engine/terminal/diving.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/flight.h"
#include "engine/terminal/footprints.h"
#include "engine/terminal/holding.h"
#include "engine/terminal/look.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/riding.h"
#include "engine/terminal/sailing.h"
#include "engine/terminal/trail.h"
#include "engine/terminal/typed.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/way.h"

namespace engine {

constexpr Field<Vec> long_way_told{"long_way_told"};

void ask_about(Player player, Vec place) { player.set(long_way_told, place); }
Vec place_asked_about(Player player) { return player.get(long_way_told); }
bool is_asked_about(Player player, Vec place) {
  constexpr double little = 4;
  const Vec* told = player[long_way_told];
  return told && std::hypot(told->x - place.x, told->z - place.z) < little;
}
void forget_question(Player player, std::optional<Vec> place) {
  constexpr Vec nowhere{any_height, any_height, any_height};
  if (!(place && is_asked_about(player, *place))) player.set(long_way_told, nowhere);
}

std::string told_way_past(Player player, std::string_view told) {
  constexpr double near = 3;
  for (const Object thing : objects_near(player.pos(), near)) {
    if (!is_obstacle(thing) || player.parent() || !contains(told, cat("stopped by ", called(thing)))) continue;
    const std::string name = lower(called(thing));
    const bool is_cart = thing.def() && thing.def()->fields[needs_rails];
    return cat(is_cart ? cat("; keys sneak; hit ", name, "; keys") : cat("; 9 hit ", name), " takes it out of the way");
  }
  return "";
}

std::string told_way_round(double length) {
  return cat("; the only way there is about ", std::lround(length), " long: type it again to take it");
}

namespace {

// Of the way to a place on the map, on which something has stopped them.
struct Stretch {
  Vec place{any_height, any_height, any_height};
  Vec begin, stopped_at;
};
constexpr Field<Stretch> last_stretch{"last_stretch"};
constexpr Field<std::set<Pos>> rubble_told{"rubble_told"};  // who leaves it there lives with the way round

// One falls there on the way to a place.
bool is_before_drop(Player player, Vec place) {
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Vec here = player.parent() ? player.parent().pos() : player.pos(), way = place - here;
  return std::ranges::any_of(sides, [&](Pos side) {
    const Vec beside = here + Vec(side);
    force_node(node_at(beside).below(static_cast<int>(deepest_step)));
    return way.x * side.x + way.z * side.z > 0 && has_room(player, beside) && !ground_under(beside, deepest_step);
  });
}

// Who joins a friend there stands beside them: at an edge, two who stand too close push each other over it. Riders
// don't, and have friends in their boat.
std::string who_stands_at(Player player, Vec feet) {
  constexpr double too_close = 0.9, storey = 2;
  double nearest = too_close;
  std::string name;
  if (player.parent()) return name;
  for (const Player& other : players()) {
    const Vec off = other.pos() - feet;
    const double away = std::hypot(off.x, off.z);
    if (other == player || away >= nearest || std::abs(off.y) >= storey) continue;
    nearest = away;
    name = other.name();
  }
  return name;
}

constexpr double beside_friend = 1.5;
bool is_at_place(Player player, Vec feet, Vec place) {
  constexpr double there = 0.51;
  const bool is_taken = !who_stands_at(player, {place.x, feet.y, place.z}).empty();
  const double off = std::hypot(feet.x - place.x, feet.z - place.z);
  return off < (is_taken ? beside_friend : there) && who_stands_at(player, feet).empty();
}

// A world that is all halls has no land, though a little daylight may fall into them.
bool is_in_halls() { return map_setting("mg_name") == "singlenode"; }

// Below the land or the sea, or above it, as on a tower.
double depth_of(Vec feet) {
  const Pos head = node_at(feet + Vec{0, 1.1, 0});
  const double sea = is_in_halls() ? head.y : read_number(map_setting("water_level")).value_or(head.y);
  return spawn_height(head.x, head.z).value_or(sea) - feet.y;
}
constexpr double same_realm = 20'000;  // in another one there is no land above

double longest_way(Player player, Vec place, bool has_height) {
  constexpr double long_way = 100, long_way_to_next = 50, long_way_in_fight = 12, so_many_times = 3, close = 4,
                   near = 8, much = 500;
  const Vec left = place - player.pos();
  const double depth = depth_of(player.pos());
  // Who names a place ahead may mean the floor of their mine, and not the land that lies even farther above it.
  const bool means_land =
      !has_height && std::abs(depth) < same_realm && std::hypot(left.x, left.z) > std::max(close, depth);
  const double climb = means_land ? std::abs(depth) : 0;
  const Vec* told = player[long_way_told];
  const bool is_agreed = told && told->x == place.x && told->z == place.z;
  // As up a steep hillside. Before monsters nobody goes round the house because a stone lies behind its door.
  const double away = std::hypot(left.x, left.z);
  const double least =
      away > near ? long_way
      : away <= close && is_hunted(player)
          ? long_way_in_fight
          : long_way_to_next;
  const double straight = std::hypot(distance(player.pos(), place), climb);
  return is_agreed ? any_height : std::max(least, std::min(so_many_times * straight, straight + much));
}

// Up the stairs, down into the mine or in by the door, where such a way is found.
// Where there is none, `nearest` is as near as one gets.
Walk walk_to_storey(Hand& hand, Vec place, double longest, std::optional<Vec>& nearest) {
  const Player player = hand.player();
  const Vec floor = place - Vec{0, 0.5, 0};
  const struct {
    double aside, up;
  } near_enough[] = {{0.5, 0.8}, {0.5, 2}, {1.5, 0.6}, {1.5, 2}};  // or beside what stands there, such as a furnace
  const auto within = [&player, floor](const auto& near) {
    return [=](Vec feet) {
      return std::hypot(feet.x - floor.x, feet.z - floor.z) <= near.aside && std::abs(feet.y - floor.y) < near.up &&
             who_stands_at(player, feet).empty();
    };
  };
  // Most places in the air or in the rock are out of reach for all of them.
  if (player.parent()) return {};
  const Way any = find_way(player, floor, within(std::end(near_enough)[-1]));
  if (!any.arrives) nearest = any.places.back();
  if (!any.arrives) return {};
  for (const auto& near : near_enough) {
    const auto is_there = within(near);
    if (is_there(player.pos())) return {};
    const Way way = find_way(player, floor, is_there);
    if (!way.arrives) continue;
    // Behind a wall one isn't there yet, when a door leads to the very place.
    const bool is_beside = &near != near_enough && has_room(player, floor);
    const auto door =
        is_beside ? door_on_way(player, floor, within(near_enough[0]), length_of(way, player.pos())) : std::nullopt;
    if (door) return {.door = door->node};
    return walk_to(hand, floor, is_there, {}, 0, false, longest);
  }
  return {};
}

constexpr double cellar = 8;
// Not in a house: there the land lies no higher. In another realm there is no land above.
bool is_in_cave(Vec feet) {
  constexpr double abyss = 60;  // whatever daylight still falls down there
  const double depth = depth_of(feet);
  return (!sees_daylight(node_at(feet + Vec{0, 1.1, 0})) || depth > abyss) && depth > cellar && depth < same_realm;
}

// Also in a hall into which some daylight falls down a shaft.
bool lies_deep(Vec feet) {
  const double depth = depth_of(feet);
  return depth > cellar && depth < same_realm;
}

bool is_in_daylight(Vec feet) {
  return sees_daylight(node_at(feet + Vec{0, 1.1, 0})) && !is_in_cave(feet) && !is_under_water(feet);
}
constexpr double one_step = 1.5;  // so deep one still gets out
// Where who is under the ground gets out on the way to a place: under the open sky, also when a house stands there.
Vec land_above(Player player, Vec place) {
  constexpr int widest = 16, every = 4;
  const auto land_at = [&](int x, int z) {
    const Vec column{place.x + x, place.y, place.z + z};
    return column + Vec{0, depth_of(column), 0};
  };
  load_land(node_at(land_at(0, 0)), widest);
  for (int away = 0; away <= widest; away += every)
    for (int x = -away; x <= away; x += every)
      for (int z = -away; z <= away; z += every) {
        if (std::max(std::abs(x), std::abs(z)) != away) continue;
        const Vec feet = land_at(x, z);
        if (has_room(player, feet) && ground_under(feet, 1) && is_in_daylight(feet)) return feet;
      }
  return land_at(0, 0);
}

// Who names a place in the air of a cave, with nothing beside it to stand on, means the floor below it. Close by they
// may lay one there.
Vec floor_of_cave(Player player, Vec place) {
  constexpr double close = 8, little = 3;
  const Vec feet = place - Vec{0, 0.5, 0};
  if (distance(player.pos(), feet) <= close || !lies_deep(feet) || !is_in_rock(player, feet)) return place;
  const auto ground = has_room(player, feet) ? ground_under(feet, little) : std::nullopt;
  const Vec floor{place.x, ground ? ground->height : feet.y, place.z};
  return harm_at(player, floor).empty() ? floor + Vec{0, 0.5, 0} : place;
}

// Who names the place of a portal on the map means that, and not the top of its frame: in another realm there is no
// land on which it would stand.
std::optional<Vec> portal_at(Player player, Vec place) {
  constexpr int high = 16;
  if (is_in_halls() || std::abs(depth_of(player.pos())) < same_realm) return {};
  const Pos feet = node_at({place.x, player.pos().y + 0.1, place.z});
  force_node(feet);
  for (int off = 0; off <= high; ++off)
    for (Pos pos : {feet.above(off), feet.below(off)}) {
      if (!is_portal(pos)) continue;
      while (is_portal(pos.below())) pos = pos.below();
      if (is_portal(pos.above())) return pos;  // and it doesn't lie in the floor
    }
  return {};
}

constexpr const char *no_way_nearer = "you see no way that leads nearer",
                     *ice_under_them = " under you is in the way: dig ";
constexpr Field<int> night_told{"night_told"};  // of which they have read on a far way: the day on which it ends

// To a place on the map, or to one at a certain height.
class Journey {
 public:
  Journey(Hand& hand, Vec place, bool has_height)
      : hand_(hand),
        player_(hand.player()),
        place_(place),
        way_(place - player_.pos()),
        has_height_(has_height),
        longest_(longest_way(player_, place, has_height)),
        health_(player_.health()) {
    is_level_ = has_height && left() < hard_by && std::abs(way_.y) < storey;
    // Over the land one stays on it: from cave to cave one comes to where no way leads out.
    is_in_halls_ = is_in_halls();
    builds_ = !is_in_halls_ || is_creative(player_.name());
    has_land_ = !is_in_halls_ && std::abs(depth_of(player_.pos())) < same_realm;
    stays_out_ = has_land_ && sees_daylight(node_at(player_.eye_pos())) && !is_in_cave(player_.pos());
    has_set_out_by_day_ = daylight_left().value_or(0) == 0;
    rides_on_land_ = stays_out_ && !has_height_ && player_.parent() && !sails() && !has_land_over(player_.pos());
  }

  std::string go() {
    const Vec start = player_.pos();
    constexpr double farthest = 1000, stage = 900;
    if (left() > farthest) {
      const Pos there = node_at(player_.pos() + way_ * (stage / left()));
      refuse(cat("that is ", std::lround(left()), " nodes to the ", compass_text(yaw_of(way_)), ", more than ",
          farthest, "; walk ", there.x, " ", there.z, " leads a part of the way"));
    }
    const std::string region = region_called(place_);
    if (has_height_ && std::abs(place_.y - player_.pos().y) > same_realm && region != region_called(player_.pos()))
      refuse(cat("that place is ", region));
    ask_before_night();
    if (!player_.holds(Key::dig) && !player_.holds(Key::place))  // who travels looks ahead
      hand_.turn(player_.look_yaw() * degrees, 0);
    // Nobody thinks about their way while they burn.
    const auto is_unharmed = [&](Vec feet) { return harm_at(player_, feet).empty(); };
    const Vec ahead{place_.x, has_height_ ? place_.y - 0.5 : start.y, place_.z};
    if (!player_.parent() && !is_unharmed(start)) walk_to(hand_, ahead, is_unharmed, {}, health_);
    // Far over the land or the sea one looks for the way in once one is near.
    constexpr double far = 250;
    const bool goes_far = stays_out_ && left() > far && !is_in_cave(place_);
    has_seen_place_ = !goes_far && is_generated(node_at(place_));
    if (is_on_foot_only()) return told_way_on_foot();
    if (dive_along_bottom()) return told();
    if (lies_before_tunnel()) return holds_dig() ? told_tunnel() : told_rock();
    if (get_into_hole()) return told();
    if (go_to_edge()) {
      look_up_shaft();
      return told();
    }
    if (lies_in_open_water()) {
      const Controls held = player_.controls();
      go_over_land();
      // Who has come to the water above it with the sneak key held dives.
      const bool dives = held[Key::sneak] && goes_on() && distance(player_.pos(), start) > near;
      if (dives) hand_.keys(held);
      return dives && !lies_in_open_water() ? Journey(hand_, place_, has_height_).go() : told();
    }
    if (has_height_ && !player_.parent()) dive_from_air_to_air();
    if (!goes_on()) return told();
    if (has_height_ && !goes_far && !player_.parent() && go_whole_way(place_ - Vec{0, 0.5, 0})) {
      if (goes_on()) see(walk_to_storey(hand_, place_, longest_, nearest_));
      go_into_middle();
      return told();
    }
    const bool is_near_way = has_height_ && !goes_far && !player_.parent();
    if (is_near_way && is_in_cave(player_.pos()) && is_at_lava(place_ - Vec{0, 0.5, 0})) return told();
    if (is_near_way && is_in_cave(player_.pos()) && go_to_edge_above()) return told();
    if (is_near_way && !is_in_cave(player_.pos()) && go_before_harm()) return told();
    if (is_near_way && go_before_what_is_missing(place_ - Vec{0, 0.5, 0})) return told();
    // Over the map one would leave the mine, or come to stand on the roof.
    const bool stays_below = lies_deep(player_.pos()) && is_in_cave(place_);
    if (has_height_ && (left() < in_sight || stays_below) && goes_on()) go_to_storey();
    if (is_beside_place()) {
      go_into_middle();
      return told();
    }
    if (high_step_) return told();
    if (go_through_own_room()) {
      look_up_shaft();
      return told();
    }
    if (go_in_by_door()) return told();
    const bool leaves_cave = !has_height_ && !is_in_halls_ && !player_.parent() && is_in_cave(player_.pos());
    if (leaves_cave) {
      Vec land = land_above(player_, place_);
      const bool is_unseen = !is_generated(node_at(land));
      if (is_unseen) land = land_above(player_, next_stretch());
      if (go_whole_way(land)) stays_out_ = !is_in_cave(player_.pos());
      else if (is_at_lava(land)) return told();
      else if (!is_unseen && go_to_step_before(land, any_height)) return told();
      else if (!is_unseen && !lies_in_own_mine() && go_to_plug(land)) return told();
      if (!goes_on()) return told();
    }
    const bool is_as_near = goes_on() && (go_as_near_as_one_gets() || lies_too_deep() || lies_far_below_mine());
    if (!is_as_near) go_over_land();
    if (!is_as_near && go_by_trodden_way() && goes_on() && !high_step_ && !plug_) go_over_land();
    if (stays_before_rock(start)) return told_tunnel();
    if (is_as_near && sees_way_on(start)) go_into_middle();
    if (is_as_near) return told();
    if (finds_way_in(start)) {
      go_into_middle();
      return told();
    }
    if (goes_on() && left() > near) go_round_cliff();
    // Who comes over the land looks for the way into the cave, too, in which the place lies.
    const bool is_told =
        high_step_ || player_.parent() || left() <= near || is_at_place(player_, player_.pos(), place_) ||
        (is_taken_up() && is_beside_on_land(player_.pos())) || (!has_height_ && !has_land_);
    // Out of a pit one comes the same way, however far one goes then.
    const Vec goal = has_height_ ? place_ - Vec{0, 0.5, 0} : land_above(player_, next_stretch());
    const bool lies_higher = !is_in_halls_ && goal.y > player_.pos().y + near;
    const bool is_kept = left() > in_sight && distance(player_.pos(), start) < near;
    const bool is_up_slope = lies_higher && means_land() && left() <= stretch;  // perhaps from its other side
    if (goes_on() && !is_told && (lies_higher || is_below_ground() || is_kept)) {
      const bool is_led_out = (is_up_slope && go_whole_way(goal)) || go_before_what_is_missing(goal);
      const bool is_out = is_led_out && distance(player_.pos(), goal) < near && left() > near;
      if (is_out && means_land() && goes_on() && !high_step_ && !plug_) go_over_land();  // and on, beside the place
    }
    if (goes_on() && !is_told && !high_step_ && !plug_ && means_land() && left() <= stretch)
      go_to_hole_before(goal, 2 * left() + hard_by);
    // Up to the land before their house, at least, when that is shut on all sides.
    const bool is_below_house = has_height_ && is_in_shaft() && depth_of(place_) < one_step;
    if (goes_on() && !is_told && !high_step_ && !plug_ && is_below_house)
      go_to_step_before(land_above(player_, place_), any_height);
    look_up_shaft();
    return told();
  }

  // By the key that they hold. In a mine or the Nether only: above ground it may be the wall of a house.
  bool digs_on() const {
    const bool is_below = has_land_ ? is_in_cave(player_.pos()) : !is_in_halls_;
    const bool has_time = stopped_by_.empty() && player_.health() > 0 && !is_hunted(player_);  // nobody flees so
    return holds_dig() && builds_ && is_below && !player_.parent() && has_time;
  }
  // What alone is in the way, or hides that.
  std::optional<Pos> bar() const {
    return told_bar_ ? std::optional(lies_behind(player_.eye_pos(), Vec(*told_bar_)).value_or(*told_bar_)) : told_bar_;
  }

 private:
  static constexpr double near = 1, hard_by = 8, in_sight = 100, storey = 5;
  static constexpr double deepest = 200;  // to which one digs from the land
  static constexpr double about_land = 3;
  static constexpr double stretch = 40, about = 8;  // one sees no farther over the land, and goes about there first

  Vec next_stretch() const {
    return left() > in_sight ? player_.pos() + normalize({way_.x, 0, way_.z}) * stretch : place_;
  }
  double away_on_map(Vec feet) const { return std::hypot(place_.x - feet.x, place_.z - feet.z); }
  double left() const { return away_on_map(player_.pos()); }
  // In the same storey; over the land one would come to stand above it.
  bool is_beside_place() const {
    constexpr double beside = 1.5, above = 2;
    return has_height_ && !player_.parent() && left() <= beside && std::abs(player_.pos().y + 0.5 - place_.y) < above;
  }
  void go_into_middle() {
    const Vec there{place_.x, player_.pos().y, place_.z};
    const bool is_aside = node_at(there) == node_at(player_.pos()) && left() > 0.1 && has_room(player_, there);
    if (is_beside_place() && is_aside && goes_on() && who_stands_at(player_, there).empty()) walk_onto(hand_, there);
  }
  bool goes_on() const { return stopped_by_.empty() && !way_round_ && !leads_into_pit_ && !door_; }
  // A river may lead away from what one sees of the way, and yet to the place.
  bool sails() const { return player_.parent() && !is_creature(player_.parent()); }
  bool is_at_shore() const { return sails() && is_afloat(player_.parent().pos()); }  // or as near as water leads
  Vec next_goal() const {
    const Vec here = begin_of_stretch(), way = normalize({place_.x - here.x, 0, place_.z - here.z});
    Vec goal = away_on_map(here) > stretch && !sails() ? here + way * stretch : place_;
    // To a place in the wall of a mine no way leads, and not to that on the hill above it either.
    goal.y = is_level_ ? place_.y - 0.5 : any_height;
    return goal;
  }

  Vec begin_of_stretch() const { return begin_of_stretch_.value_or(player_.pos()); }
  // Who types the same line again goes on along the way that was chosen: from a few steps further another one may look
  // better, and from there the first one again.
  void take_up_last_stretch() {
    constexpr double close = 16;
    const Stretch last = player_.get(last_stretch);
    const bool is_on_it = away_on_map(last.place) == 0 && distance(last.stopped_at, player_.pos()) < close;
    if (is_on_it) begin_of_stretch_ = last.begin;
  }
  void see_stretch(const Walk& walked, Vec begin) {
    see(walked);
    begin_of_stretch_.reset();
    const bool is_alarmed = !stopped_by_.empty() && !is_obstacle(stopped_by_);
    player_.set(last_stretch, is_alarmed ? Stretch{place_, begin, player_.pos()} : Stretch());
  }
  bool leads_on(Vec goal, const std::function<bool(Vec feet)>& will_do) const {
    const Way way =
        player_.parent()
            ? find_trail(player_, goal, will_do, stays_out_, {})
            : find_way(player_, goal, will_do, stays_out_);
    return way.arrives;
  }

  // From not too far a rider looks for the whole way: the next stretch may end below the cliff on which the place lies.
  bool has_trail_to_place() const {
    if (!player_.parent() || sails() || left() > 2 * stretch) return false;
    const auto is_there = [&](Vec feet) { return is_at_place(player_, feet, place_) && !is_below_land(feet); };
    const Way trail = find_trail(player_, {place_.x, any_height, place_.z}, is_there, stays_out_, {});
    return trail.arrives && length_of(trail, player_.pos()) < longest_from_here();
  }

  // Who stays out means the land, not the cave under it, even when a little daylight falls in there.
  bool is_below_land(Vec feet) const {
    const Vec way = player_.pos() - feet;
    const bool is_far_below = way.y > cellar + std::hypot(way.x, way.z) / 4 && depth_of(feet) > cellar;
    return stays_out_ && (is_in_cave(feet) || is_far_below || is_under_land(feet));
  }
  // As in a cave close below the grass, into which daylight falls.
  bool is_under_land(Vec feet) const { return (means_land() || rides_on_land_) && has_land_over(feet); }
  static bool has_land_over(Vec feet) {
    const double depth = depth_of(feet);
    const Pos head = node_at(feet + Vec{0, 1.1, 0});
    if (depth > about_land)
      for (int up = 1; up < depth; ++up)
        if (is_ceiling(head.above(up))) return true;
    return false;
  }

  // From the top of a tree there is often no way down.
  bool is_on_crown(Vec feet) const {
    return def_at(node_at(feet - Vec{0, 0.1, 0})).draw == Draw::allfaces && depth_of(feet) < -about_land;
  }

  // By a tree or a rock: who stays out means the land beside it, not the cave under it.
  double land_at_place() const { return place_.y + depth_of(place_); }
  bool means_land() const { return stays_out_ && !has_height_ && !player_.parent(); }
  bool is_taken_up() const {
    if (!means_land()) return false;
    const Vec above{place_.x, land_at_place() + one_step, place_.z};
    const auto ground = ground_under(above, 2 * one_step);
    return !ground || !has_room(player_, {above.x, ground->height, above.z});
  }
  bool is_beside_on_land(Vec feet) const {
    constexpr double beside = 1.5;
    return std::hypot(place_.x - feet.x, place_.z - feet.z) <= beside &&
           std::abs(feet.y - land_at_place()) <= about_land && who_stands_at(player_, feet).empty();
  }

  bool is_above_cellar(Vec feet) const { return away_on_map(feet) < near && !is_below_land(feet); }
  // As through a gate one wide, for who sits on a horse.
  bool is_on_foot_only() const {
    const Object mount = player_.parent();
    if (!mount || !is_creature(mount) || left() > stretch) return false;
    const auto is_there = [this](Vec feet) { return is_above_cellar(feet); };
    const Vec goal{place_.x, has_height_ ? place_.y - 0.5 : any_height, place_.z};
    if (find_trail(player_, goal, is_there, false, {}).arrives) return false;
    const Way way = find_way(player_, goal, is_there);
    const bool is_out_of_hole = way.places.front().y >= mount.pos().y + 1;  // it may come with a jump
    return way.arrives && !way.ends_in_pit && !is_out_of_hole;
  }
  // Up to where the animal gets no farther.
  std::string told_way_on_foot() {
    const Vec goal{place_.x, has_height_ ? place_.y - 0.5 : any_height, place_.z};
    const Way way = find_way(player_, goal, [this](Vec feet) { return is_above_cellar(feet); });
    Vec from = player_.parent().pos();
    std::optional<Vec> farthest;
    const auto is_beside = [](Vec place) { return [=](Vec feet) { return distance(feet, place) < near; }; };
    const auto leads_on = [&](Vec place) {
      if (find_trail(player_, place, is_beside(place), false, {}).arrives) farthest = place;
      return farthest == place;
    };
    for (bool goes_on = true; const Vec& place : way.places) {
      const double far = distance(from, place);
      for (double at = 2 * near; goes_on && at < far; at += near)
        goes_on = leads_on(from + (place - from) * (at / far));
      goes_on = goes_on && leads_on(place);
      from = place;
    }
    if (farthest) stopped_by_ = what_stopped(walk_to(hand_, *farthest, is_beside(*farthest), {}, health_));
    if (!stopped_by_.empty() || !player_.parent()) return told();
    return told_to_get_off();
  }
  std::string told_to_get_off() const {
    const Pos feet = node_at(player_.parent().pos() + Vec{0, 0.1, 0});
    const bool is_covered =
        is_swum_in(def_at(feet)) && is_swum_in(def_at(feet.above())) &&
        def_at(feet.above(2)).draw != Draw::airlike;  // as in a waterfall
    const Vec goal{place_.x, has_height_ ? place_.y - 0.5 : any_height, place_.z};
    const bool is_low = left() <= stretch && is_low_for_rider(player_, goal, [this](Vec at) {
      return is_above_cellar(at);
    });
    return cat(where_words(player_), "; ", std::lround(left()), " left: ", called(player_.parent()),
        is_low ? " fits through, but its rider doesn't, and on foot a way leads there: "
               : " gets no farther, and on foot a way leads there: ",
        is_covered ? "ride out of the water, where it would drown, and get off there" : "get off first",
        left() > stretch && rides_on() ? "; a long ride round by another place may lead there, too" : "");
  }
  // Not penned in, or in a hole.
  bool rides_on() const {
    constexpr double far = 24;
    const Vec here = player_.pos();
    const auto is_far = [&](Vec feet) { return std::hypot(feet.x - here.x, feet.z - here.z) > far; };
    return find_trail(player_, {place_.x, any_height, place_.z}, is_far, false, {}).arrives;
  }
  // As on a steep mountain, also when the way is long or begins by leading away.
  bool has_way_on_foot() const {
    constexpr int far = 112;
    const Object mount = player_.parent();
    if (!mount || !is_creature(mount) || mount[floats_on] || !has_land_) return false;
    load_land(node_at(mount.pos()), far);
    const bool is_beside = left() < 3 * near;  // as before a tree, to which nobody comes nearer on foot
    const double close = left() > stretch ? about : is_beside ? near : 2 * near;
    const auto is_there = [&](Vec feet) {
      return away_on_map(feet) < close && sees_daylight(node_at(feet + Vec{0, 1.1, 0})) && !is_on_crown(feet) &&
             !is_pit(player_, feet, stays_out_);
    };
    const bool is_known = is_generated(node_at({place_.x, land_at_place(), place_.z}));
    return leads_on_foot(player_, {place_.x, any_height, place_.z}, is_there, is_known);
  }

  bool holds_dig() const { return player_.holds(Key::dig) && !player_.holds(Key::place); }
  // Whether who is below ground names a place in the rock at their own height, to which only a new tunnel leads.
  bool lies_before_tunnel() const {
    constexpr double as_high = 1.2, beside = 1.5, a_few_steps = 16, so_many_times = 3, detour = 1.5;
    const Vec here = player_.pos(), floor{place_.x, has_height_ ? place_.y - 0.5 : here.y, place_.z};
    const bool is_ahead = left() > beside && left() <= in_sight && std::abs(floor.y - here.y) < as_high;
    const bool is_in_nether = !has_land_ && !is_in_halls_;  // where all lies below a ceiling
    const bool is_below = is_in_nether ? holds_dig() : is_in_cave(here) || (holds_dig() && has_height_);
    if (player_.parent() || !builds_ || !is_ahead || !is_below) return false;
    constexpr Vec layer{0, 0.2, 0};  // such as a rail or a carpet, on which one stands
    const bool is_solid = !has_room(player_, floor) && !has_room(player_, floor + layer);
    if (!is_solid && !holds_dig()) return false;
    const auto is_beside = [&](Vec feet) {
      return std::hypot(feet.x - floor.x, feet.z - floor.z) <= beside && std::abs(feet.y - floor.y) < as_high;
    };
    if (has_height_ || !is_solid) return !find_whole_way(player_, floor, is_beside);  // such as into a cave
    const Way open = way_through_mine();                                              // at another height
    if (open.arrives && (!is_in_nether || length_of(open, here) < detour * left())) return false;
    if (is_in_nether) return true;
    // They may mean the land above it, and know a way out.
    const Vec land = land_above(player_, place_);
    const auto is_there = [&](Vec feet) { return distance(feet, land) < about; };
    const auto way = find_whole_way(player_, land, is_there);
    if (holds_dig()) return !way || length_of(*way, here) + way->beyond > so_many_times * left();
    constexpr double close = 4;  // there a shaft leads up, say
    return !way && left() > close && left() <= std::min(a_few_steps, depth_of(here));
  }
  // Of a place that lies farther off: whether they are at the end of their tunnel, and no other way leads nearer.
  bool stays_before_rock(Vec start) const { return is_before_rock() && distance(player_.pos(), start) < near; }
  // Who is led to the end of a tunnel may stop a step before it.
  bool is_before_rock() const {
    const bool is_below = has_land_ ? is_in_cave(player_.pos()) : !is_in_halls_;
    if (!holds_dig() || !builds_ || !is_below || player_.parent() || left() <= in_sight) return false;
    const Vec here = player_.pos(), ahead = along_rows(place_ - here);
    return goes_on() && !high_step_ && !plug_ &&
           !(has_room(player_, here + ahead) && has_room(player_, here + ahead * 2));
  }
  static Vec along_rows(Vec way) {
    return std::abs(way.x) > std::abs(way.z) ? Vec{std::copysign(1, way.x), 0, 0} : Vec{0, 0, std::copysign(1, way.z)};
  }
  // Along the rows of nodes, so that it is one wide.
  std::string told_tunnel() {
    for (int leg = 0; leg < 2 && stopped_by_.empty(); ++leg) {
      const Vec off = place_ - player_.pos(), ahead = along_rows(off);
      const double nodes = std::round(off.x * ahead.x + off.z * ahead.z);
      if (nodes == 0) break;
      hand_.turn(yaw_of(ahead) * degrees, 0);
      stopped_by_ = what_stopped(walk(hand_, std::min(nodes, in_sight)));
      if (nodes > in_sight) break;
    }
    const std::string told = cat(where_words(player_), stopped_by_.empty() ? "" : cat("; stopped by ", stopped_by_));
    return left() < near ? told : cat(told, "; ", std::lround(left()), " left");
  }
  // From where their tunnels come nearest to it.
  std::string told_rock() {
    go_near_in_mine();
    if (!goes_on()) return told();
    hand_.turn(yaw_of(place_ - player_.pos()) * degrees, 0);
    const Pos place = node_at(place_);
    const std::string height = has_height_ ? cat(place.y, " ") : "";
    return cat(where_words(player_), "; ", std::lround(left()), " left: it lies in the rock; keys dig; walk ", place.x,
        " ", height, place.z, " digs there", told_land_above());
  }
  // Which they may mean who name no height.
  std::string told_land_above() const {
    const Pos land = node_at(land_above(player_, place_) + Vec{0, 0.1, 0});
    if (has_height_ || !has_land_ || land.y <= player_.pos().y + storey) return "";
    return cat(", and walk ", land.x, " ", land.y, " ", land.z, " leads to the land above it");
  }

  // Who leans out over the water in a hole isn't in it yet.
  bool get_into_hole() {
    const Vec here = player_.pos();
    const auto ground = ground_under(here, one_step);
    const bool leans_out =
        !player_.parent() && course_of(player_).on_ground && ground &&
        is_swum_in(def_at(node_at({here.x, ground->height + 0.1, here.z}))) && here.y > ground->height + 0.5;
    if (has_height_ || player_.holds(Key::sneak) || left() >= near / 2 || !leans_out) return false;
    const Vec there{place_.x, here.y, place_.z};
    if (!has_room(player_, there) || !harm_at(player_, {there.x, ground->height, there.z}).empty()) return false;
    stopped_by_ = what_stopped(walk_onto(hand_, there));
    return true;
  }

  // Close to a place in the air, to which one may lay a floor. False when it is no such.
  bool go_to_edge() {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    if (!has_height_ || player_.parent() || distance(player_.pos(), floor) > hard_by || !is_in_air(place_))
      return false;
    const Way way = find_way(player_, floor, [](Vec) { return false; });
    const auto is_there = [end = way.places.back()](Vec feet) { return distance(feet, end) < near; };
    if (length_of(way, player_.pos()) < 2 * hard_by && !is_there(player_.pos()))
      stopped_by_ = what_stopped(walk_to(hand_, way.places.back(), is_there, {}, health_));
    return true;
  }

  // Nobody leaves their stairs, to dig a way in from elsewhere, when the place lies in the cave right below them.
  bool go_to_edge_above() {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    const auto is_there = [&](Vec feet) {
      return std::hypot(feet.x - floor.x, feet.z - floor.z) <= 1.5 && std::abs(feet.y - floor.y) < 2;
    };
    const auto edge = edge_above(player_, floor, is_there);
    if (!edge) return false;
    go_before({*edge, {}});
    if (stopped_by_.empty()) stopped_by_ = "a deep drop";
    return true;
  }

  // Who doesn't dive comes to swim above it.
  bool lies_in_open_water() const {
    Vec feet = place_ - Vec{0, 0.5, 0};
    if (!has_height_ || player_.parent() || !is_under_water(feet) || stays_below(player_, feet)) return false;
    if (def_at(node_at(place_)).liquid == Liquid::flowing) return false;  // who names the foot of a fall means that
    while (is_under_water(feet)) {
      feet.y += 1;
      load_block(block_of(node_at(feet + Vec{0, 2, 0})));
    }
    return sees_daylight(node_at(feet + Vec{0, 1.1, 0}));
  }

  // Also in a dry room.
  bool lies_below_sea() const {
    const Pos place = node_at(place_);
    return has_land_ && depth_of(place_) > one_step && !spawn_height(place.x, place.z);
  }

  // With no more than its roof between it and the water in which they swim.
  bool lies_in_room_in_sea() const {
    constexpr int thickest = 2;
    if (!has_height_ || player_.parent() || !swims(player_) || !lies_below_sea()) return false;
    int roof = 0;
    for (Pos pos = node_at(place_); pos.y < player_.pos().y; pos = pos.above()) roof += def_at(pos).walkable;
    return roof <= thickest;
  }

  // Nobody digs down to it from the top of the sea, nor from the land when it lies as deep as that.
  bool lies_too_deep() const {
    constexpr double deepest_sea = 60;
    const Pos place = node_at(place_);
    const double depth = depth_of(place_);
    const bool is_below_sea = !spawn_height(place.x, place.z);
    return has_height_ && stays_out_ && depth > (is_below_sea ? deepest_sea : deepest) && depth < same_realm;
  }
  // Nor does anybody leave their mine for it, to come to stand on the land high above.
  bool lies_far_below_mine() const {
    const double depth = depth_of(place_);
    return has_height_ && !player_.parent() && is_in_cave(player_.pos()) && depth > deepest && depth < same_realm;
  }

  // Down into their mine, when lava has run into its end, and not onto the land above that.
  bool go_before_harm() {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    const auto harm = lies_deep(floor) ? harm_in_tunnel(player_, floor) : std::nullopt;
    if (!harm || !go_whole_way(harm->before)) return false;
    if (goes_on()) plug_ = harm->node;
    return true;
  }

  // A place in the rock, or in a cave without a way out, isn't reached over the land either.
  bool is_shut_in() const {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    return has_height_ && is_in_cave(place_) &&
           (is_in_rock(player_, floor) || (left() < in_sight && !leads_into_daylight(player_, floor)));
  }
  bool lies_in_rock() const {
    const bool is_seen_from_mine = has_height_ && left() < in_sight && is_in_cave(player_.pos());
    return is_seen_from_mine && is_in_rock(player_, place_ - Vec{0, 0.5, 0});
  }
  void go_near_in_mine() {
    const Vec end = nearest_in_mine(player_, place_ - Vec{0, 0.5, 0});
    const auto is_there = [end](Vec feet) { return distance(feet, end) < near; };
    if (!is_there(player_.pos())) see(walk_to(hand_, end, is_there, {}, health_, false, longest_));
    digs_on_it_ = way_round_ > 0;
    if (goes_on()) door_ = door_to_place();
  }

  // With which one has closed one's mine for the night, and daylight lies behind it.
  std::optional<Pos> plug_beside(Vec feet) const {
    constexpr Vec ways[] = {
        {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {1, 1, 0}, {-1, 1, 0}, {0, 1, 1}, {0, 1, -1}};
    for (const Vec way : ways) {
      if (has_room(player_, feet + way) || !is_in_daylight(feet + way * 2)) continue;
      return node_before(player_, feet + way);
    }
    return {};
  }

  // Before what bars the way to a place in a mine or on a tower, and not onto the land above or below it.
  bool go_as_near_as_one_gets() {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    const double off_land = std::abs(depth_of(floor));
    const bool is_in_other_realm = std::abs(player_.pos().y - floor.y) > same_realm;
    const bool is_in_known_halls = is_in_halls_ && has_seen_place_;
    if (!nearest_ || is_in_other_realm || (off_land < storey && !is_in_known_halls)) return false;
    const auto is_level = [&](Vec feet) { return std::abs(feet.y - floor.y) < storey; };
    const bool stays_level = is_level(player_.pos()) && is_level(*nearest_);
    if (distance(*nearest_, floor) > off_land - near && !stays_level && !is_in_known_halls) return false;
    // From the land one digs down to what lies in the rock, and doesn't go through caves to come a little nearer.
    const bool is_on_land = stays_out_ && !lies_deep(player_.pos());
    if (is_on_land && distance(*nearest_, floor) > storey && is_in_rock(player_, floor)) return false;
    if (is_in_cave(player_.pos()) && is_in_rock(player_, floor)) {
      go_near_in_mine();
      return true;
    }
    const auto is_there = [end = *nearest_](Vec feet) { return distance(feet, end) < near; };
    leads_into_pit_ = longest_ < any_height && leads_down_for_good(player_, find_way(player_, *nearest_, is_there));
    if (leads_into_pit_) ends_short_ = distance(*nearest_, floor);
    if (leads_into_pit_) return true;
    if (!is_there(player_.pos())) stopped_by_ = what_stopped(walk_to(hand_, *nearest_, is_there, {}, health_));
    return true;
  }
  // Up one's own stairs, of which the last step is closed.
  void go_before_shut_house() {
    constexpr double beside = 16;
    const Vec floor = place_ - Vec{0, 0.5, 0};
    if (!nearest_ || distance(*nearest_, floor) > std::min(beside, distance(player_.pos(), floor) / 2)) return;
    const HighStep end{*nearest_, {}};
    const double length = length_of(way_before(end), player_.pos());
    if (is_far_round(end.before, length)) {  // as out through the mine, when their own door is shut
      way_round_ = length;
      if (const auto door = door_on_way(player_, end.before, is_before(end), length / 2)) door_ = door->node;
      return;
    }
    go_before(end);
  }
  // Where a portal has brought them one looks round first.
  static constexpr const char* by_portal = "a journey";
  // With time left to dig in or to build a shelter.
  static constexpr const char *dusk = "dusk, an hour before it gets dark", *nightfall = "dusk: it is dark already";
  static std::string what_stopped(const Walk& walked) { return walked.is_carried ? by_portal : walked.stopped_by; }
  void see(const Walk& walked) {
    stopped_by_ = what_stopped(walked);
    way_round_ = walked.way_round;
    leads_into_pit_ = walked.leads_into_pit;
    door_ = walked.door;
  }
  void go_to_storey() {
    nearest_.reset();
    see(walk_to_storey(hand_, place_, longest_, nearest_));
    if (nearest_ && goes_on()) go_to_door();
    else if (door_ && !way_round_ && opens_before_them()) go_to_storey();
  }
  // Over the land, into or out of the mine, or in by the door. False when none is known.
  bool go_whole_way(Vec goal) {
    constexpr int most = 12;
    constexpr double as_high = 2;
    double gone = 0;
    const auto ground = ground_under(goal + Vec{0, as_high / 2, 0}, as_high);
    const bool dives = ground && ground->is_held && stays_below(player_, goal),
               lacks_air = ground && is_under_water({goal.x, ground->height, goal.z}) && !dives;
    const bool is_free =
        ground && has_room(player_, {goal.x, ground->height, goal.z}) && who_stands_at(player_, goal).empty() &&
        !lacks_air;
    const double beside = is_free ? 0.5 : 1.5,           // what lies beside may be another cave
        off = is_free && dives ? as_high / 4 : as_high;  // the air is where they name it, and not below that
    const auto is_there = [&](Vec feet) {
      return std::hypot(feet.x - goal.x, feet.z - goal.z) < beside && std::abs(feet.y - goal.y) < off &&
             who_stands_at(player_, feet).empty();
    };
    for (int i = 0; i < most && !is_there(player_.pos()); ++i) {
      const Vec start = player_.pos();
      const auto look = [&] { return find_whole_way(player_, goal, is_there, shut_); };
      auto way = look();
      if (!way && i == 0 && !player_.holds(Key::sneak) && get_breath(hand_)) way = look();  // down a waterfall, say
      if (!way) return false;
      const double length = length_of(*way, start) + way->beyond;
      const bool needs_air = is_under_water(start) && !stays_below(player_, start);  // wherever that is
      leads_into_pit_ = i == 0 && longest_ < any_height && !needs_air && leads_down_for_good(player_, *way);
      if (i == 0 && leads_round_tunnel(goal, length) && go_to_rubble(goal, is_there, length)) return true;
      constexpr double roughly = 1.25;  // nobody is asked halfway, as they have taken a few more steps than it looked
      const bool is_too_long = gone + length > (i > 0 ? roughly : 1) * longest_;
      if ((i > 0 && length > longest_from_here()) || (i == 0 && leads_off_to_door(*way))) {
        way_round_ = length;
        return true;
      }
      // Nor through strange caves, as their own way lacks one.
      const bool is_strange = i == 0 && longest_ < any_height && way->is_new;
      const double longest = is_strange ? length * 2 / 3 : length / 2;
      if (is_too_long || is_strange || (i == 0 && is_far_round(goal, length))) {
        way_round_ = length;
        auto step = builds_ ? high_step_before(player_, goal, is_there, longest) : std::nullopt;
        if (step && !is_strange && !is_worth_going(way_before(*step))) step.reset();
        const bool lacks_one_block = step && step->node.y < step->before.y + 2;  // nobody digs past that
        if (!lacks_one_block && go_to_plug(goal, longest)) return true;
        high_step_ = step;
        if (high_step_) go_before(*high_step_);
        if (is_too_long || high_step_) return true;
        way_round_ = 0;
      }
      if (leads_into_pit_) return true;
      const Doors shut = way->door ? Doors{{*way->door, node_name(*way->door)}} : Doors();
      const bool is_at_end = follow_stages(*way);
      gone += length - distance(player_.pos(), way->places.back());
      if (!is_at_end && distance(player_.pos(), start) < near) return !stopped_by_.empty();
      if (!stopped_by_.empty() || (is_at_end && !way->door)) return true;
      if (is_one_turned(hand_, shut)) continue;
      if (is_at_end) door_ = way->door;
      if (door_ && !opens_before_them() && !goes_round_iron_door(goal, is_there)) return true;
    }
    return true;
  }
  // Through other caves.
  bool leads_round_tunnel(Vec goal, double length) const {
    constexpr double so_many_times = 1.3, little = 40;
    return longest_ < any_height && is_in_cave(player_.pos()) &&
           length > so_many_times * distance(player_.pos(), goal) + little;
  }
  // Up to the gravel that has come down into their own tunnel, say. False when none keeps them from a far shorter way.
  bool go_to_rubble(Vec goal, const std::function<bool(Vec feet)>& is_there, double round) {
    constexpr double so_much_shorter = 0.75;
    const auto rubble = rubble_in_tunnel(player_, goal, is_there, so_much_shorter * round);
    if (!rubble) return false;
    constexpr double one_heap = 3;
    const bool is_known = std::ranges::any_of(player_.get(rubble_told), [&](Pos told) {
      return distance(Vec(told), Vec(rubble->node)) < one_heap;
    });
    if (is_known && (round < any_height || way_round_ > 0)) return false;
    if (round < any_height) way_round_ = round + distance(player_.pos(), rubble->before);
    go_before({rubble->before, {}});
    plug_ = rubble->node;
    return true;
  }
  // Which no hand opens: then another way out will do, such as over the roof. False when none is known close by.
  bool goes_round_iron_door(Vec goal, const std::function<bool(Vec feet)>& is_there) {
    if (is_clicked(*door_)) return false;
    std::set<Pos> shut = shut_;
    shut.insert({*door_, door_->below()});
    const auto round = find_whole_way(player_, goal, is_there, shut);
    if (!round || round->door || is_far_round(goal, length_of(*round, player_.pos()))) return false;
    shut_ = std::move(shut);
    door_.reset();
    hand_.turn(player_.look_yaw() * degrees, 0);
    return true;
  }
  // Who names a place ahead in their mine may not mean the land above it, and their house may stand on the other side.
  bool leads_off_to_door(const Way& way) const {
    constexpr double much = 16;
    const bool is_asked = longest_ < any_height && !has_height_ && is_in_cave(player_.pos());
    return is_asked && way.door && away_on_map(way.places.back()) > left() + much;
  }
  // Nobody goes so far for want of a block, as through deep caves because one step of their stairs is missing.
  bool is_far_round(Vec goal, double length) const {
    constexpr double so_many_times = 1.5, little = 60;
    return longest_ < any_height && length > so_many_times * distance(player_.pos(), goal) + little;
  }
  // Where the land isn't as it looked, as a gate has closed before them, nobody sets out on a long way round unasked.
  double longest_from_here() const {
    constexpr double so_many_times = 2, little = 40;
    return longest_ < any_height ? std::min(longest_, so_many_times * planned_ + little) : longest_;
  }
  // Such as a stem, and not what somebody has to know of.
  bool is_obstacle(const std::string& stopped_by) const {
    constexpr const char* alarms[] = {"\"", "hisses", "flies towards", "comes near", "death of", "wound", "lack of air",
        "no room for", "sneak", by_portal, lift_into_air, dusk, nightfall, past_hunters, passage_ahead};
    const auto is_told = [&](const char* words) { return contains(stopped_by, words); };
    return std::ranges::none_of(alarms, is_told) && player_.health() >= health_;
  }
  // Also where it leads straight over the sea for long.
  static std::vector<Vec> with_rests(Vec from, const std::vector<Vec>& places, double stage) {
    std::vector<Vec> all;
    for (const Vec& place : places) {
      const double far = distance(from, place);
      const bool is_level = std::abs(from.y - place.y) < one_step;  // or one bobs on the water
      for (double at = stage; is_level && at < far - stage / 2; at += stage) {
        const Vec rest = from + (place - from) * (at / far);
        all.push_back({std::round(rest.x), place.y, std::round(rest.z)});
      }
      all.push_back(from = place);
    }
    return all;
  }
  // Under the ice, say.
  bool is_below_lid() const {
    Pos pos = node_at(player_.eye_pos());
    const auto is_wet = [](Pos at) { return is_swum_in(def_at(at)) || is_swum_in(def_at(at.above())); };
    while (is_wet(pos) || def_at(pos).climbable) pos = pos.above();
    return def_at(pos).walkable;
  }
  std::optional<Way> whole_way() const {
    constexpr double beside = 1.5, as_high = 2;
    const Vec goal = place_ - Vec{0, 0.5, 0};
    return find_whole_way(player_, goal, [&](Vec feet) {
      return std::hypot(feet.x - goal.x, feet.z - goal.z) < beside && std::abs(feet.y - goal.y) < as_high;
    });
  }
  // As out of a flooded tunnel; or over the ice, when a hole in it is near enough.
  bool has_breath_for_whole_way() const {
    const auto way = whole_way();
    return way && !is_too_long_a_dive(player_, *way);
  }
  // From room to room of a house on the bottom of the sea.
  bool has_dry_way() const {
    const auto way = whole_way();
    return way && !is_dive(player_, *way);
  }
  // Or in a room on its bottom, or in the ground there.
  static bool lies_below_water(Vec feet, int deepest) {
    constexpr int thickest = 4;
    constexpr Pos columns[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};  // beside a ladder, too
    const Pos cell = node_at(feet + Vec{0, 0.1, 0});
    load_land(cell.above(deepest / 2), deepest / 2);
    const bool is_ground = def_at(cell).walkable && !def_at(cell).climbable && !is_door(def_at(cell));
    return std::ranges::any_of(columns, [&](Pos column) {
      for (int up = 1; up <= (is_ground ? thickest : deepest); ++up)
        if (is_swum_in(def_at(cell.above(up) + column))) return true;
      return false;
    });
  }
  // Or in the air of a door that stands there: who names it doesn't mean the top of the water above it.
  static bool lies_below_ice(Vec feet) {
    const Pos cell = node_at(feet + Vec{0, 0.1, 0});
    if (!is_swum_in(def_at(cell))) return has_water_over(cell.above());
    Pos top = cell;
    while (is_swum_in(def_at(top)) || def_at(top).climbable) top = top.above();
    return def_at(top).walkable;
  }
  // Over the ice, now or within the hour, and monsters come there.
  bool is_dark_above() const {
    constexpr double hour = 1.0 / 24, in_the_open = 3;
    constexpr int dark = 8, full = 15;
    const Pos top = node_at(player_.pos() + Vec{0, std::max(0.0, depth_of(player_.pos())) + in_the_open, 0});
    load_block(block_of(top));
    const auto is_dark = [&](double time) { return natural_light_at(top, std::fmod(time, 1)).value_or(full) < dark; };
    return has_land_ && (is_dark(time_of_day()) || is_dark(time_of_day() + hour)) &&
           std::ranges::any_of(all_entity_defs(), [](const EntityDef* def) { return def->fields[minds_looks]; });
  }
  bool is_close_dive(Vec goal) const { return distance(player_.pos(), goal) < hard_by && !is_short_of_air(player_); }
  // Whether they are below the water and go to a place there, and not over the land.
  bool stays_on_bottom(Vec goal) const {
    constexpr double farthest = 200;
    constexpr int deep = 64, high_room = 5;
    const Pos head = node_at(player_.eye_pos());
    const bool sneaks = player_.holds(Key::sneak), dives = is_swum_in(def_at(head)) || has_water_over(head);
    const double far = distance(player_.pos(), goal);
    if (!has_height_ || player_.parent() || holds_dig() || far > farthest) return false;
    const bool is_close = is_close_dive(goal);
    if (def_at(head).liquid == Liquid::flowing || (is_close && is_swum_in(def_at(head)))) return false;
    const bool is_beside_shaft = sneaks && dives && goal.y < player_.pos().y && lies_deep(goal);  // in the rock there
    if (!lies_below_water(player_.pos(), deep) ||
        !(is_beside_shaft || lies_below_water(goal, dives ? deep : high_room)))
      return false;
    // From air to air one may have to go round a pane, by a door on the other side of the house.
    const bool has_air = has_air_at(player_, goal) && has_room(player_, goal);
    if (is_close && !dives && (!lies_below_ice(goal) || !(sneaks || has_air))) return false;
    if (is_close && (dives || !sneaks) && has_breath_for_whole_way()) return false;
    if (!dives && has_air && has_dry_way()) return false;
    return sneaks ||
           (dives ? is_below_lid() && (is_dark_above() || !has_breath_for_whole_way()) : lies_below_ice(goal));
  }
  // From one air to the next, as far as they lead. False when they go another way, or on foot from there.
  bool dive_along_bottom() {
    constexpr int tries = 3;  // something may have come in the way
    const Vec goal = place_ - Vec{0, 0.5, 0};
    if (!stays_on_bottom(goal)) return false;
    const bool is_in_water = is_swum_in(def_at(node_at(player_.eye_pos()))), is_close = is_close_dive(goal);
    bool ends_in_air = false;
    const Controls held = player_.controls();
    for (int i = 0; i < tries && goes_on(); ++i) {
      const LongDive dive = long_dive_to(player_, goal);
      ends_in_air = dive.ends_in_air;
      if (std::ranges::all_of(dive.legs, &LongDive::Leg::is_on_foot) && (ends_in_air || !is_in_water)) return false;
      if (!dive.arrives && (ends_in_air || is_close)) return false;
      Controls shield;
      shield.set(Key::place, held[Key::place] && raises_shield(player_));
      hand_.keys(shield);
      const bool is_at_end = std::ranges::all_of(dive.legs, [&](const LongDive::Leg& leg) { return follow(leg); });
      hand_.keys(held);
      if (is_at_end && !dive.arrives && needs_no_air(dive)) return false;
      if (is_at_end && !dive.arrives) stopped_by_ = "lack of air";
      if (is_at_end) break;
    }
    return !goes_on() || !ends_in_air;
  }
  // As by a potion: their breath is full still at the end of it.
  bool needs_no_air(const LongDive& dive) const {
    constexpr double far = 8;
    const bool is_full = player_.breath() >= player_.properties().breath_max;
    return !dive.legs.empty() && dive.legs.back().way.nodes >= far && is_full &&
           def_at(node_at(player_.eye_pos())).drowning > 0;
  }
  bool follow(const LongDive::Leg& leg) {
    const auto is_there = [end = leg.way.places.back()](Vec feet) { return distance(feet, end) < near; };
    if (!leg.is_on_foot) get_breath(hand_);
    const Walk gone =
        leg.is_on_foot ? walk_to(hand_, leg.way.places.back(), is_there, {}, health_) : swim_to_air(hand_, {}, leg.way);
    const bool is_at_end = is_there(player_.pos());
    if (!is_at_end && gone.stopped_by != "lack of air") see(gone);
    return is_at_end;
  }
  // Along the bottom of the sea, from one door or ladder that holds air to the next, as far as they lead.
  void dive_from_air_to_air() {
    constexpr double one_breath = 30, close = 8;  // nodes
    constexpr int most = 20;
    const Controls held = player_.controls();
    const auto is_below = [&] {
      const Pos head = node_at(player_.eye_pos());
      return is_swum_in(def_at(head)) || has_water_over(head);
    };
    if (!is_below() || !(held[Key::sneak] || is_below_lid()) || has_breath_for_whole_way()) return;
    const double near = held[Key::sneak] ? one_breath : close;
    for (int i = 0; i < most && goes_on() && is_below() && distance(player_.pos(), place_) > near; ++i) {
      get_breath(hand_);
      const auto way = way_to_air_towards(player_, place_);
      if (!way) break;
      const Walk swum = swim_to_air(hand_, {}, way);
      if (!swum.stopped_by.empty()) see(swum);
    }
    hand_.keys(held);
  }
  // Hours, under the open sky, where creatures come by night: 0 by night, and nothing when it is more than one.
  std::optional<double> daylight_left() const {
    constexpr double hour = 1.0 / 24, noon = 0.5;
    constexpr int dark = 8, full = 15, highest_crown = 48, parts = 6;
    const auto comes_by_night = [](const EntityDef* def) { return def->fields[minds_looks]; };
    constexpr double shallow = 2;
    const bool is_below = !sees_daylight(node_at(player_.eye_pos())) && depth_of(player_.pos()) > shallow;
    if (!has_land_ || is_below || is_creative(player_.name()) ||
        std::ranges::none_of(all_entity_defs(), comes_by_night))
      return {};
    Pos sky = node_at(player_.pos() + Vec{0, 1.1, 0});  // above the wood through which they go
    const auto is_open = [&] { return natural_light_at(sky, noon).value_or(full) >= full; };
    for (int up = 0; up < highest_crown && !is_open(); ++up) sky = sky.above();
    if (!is_open()) return {};  // at the bottom of a deep shaft it is dark at noon, too
    for (int part = 0; part <= parts; ++part)
      if (natural_light_at(sky, std::fmod(time_of_day() + part * hour / parts, 1)).value_or(0) < dark)
        return 1.0 * part / parts;
    return {};
  }
  bool is_almost_home() const {
    constexpr double close = 50, in_an_hour = 150;
    const auto home = home_of(player_);
    return home && away_on_map(*home) < close && left() < in_an_hour;
  }
  static constexpr double close_by_dusk = 50;  // there one still comes by daylight
  static int this_night() { return day_count() + (time_of_day() > 0.5 ? 1 : 0); }
  // Who is on a far way looks up at the sky. Who is almost home only hurries, and so does who types the line again.
  void see_dusk() {
    const bool hurries = !has_set_out_by_day_ || left() <= close_by_dusk || is_almost_home();
    const auto daylight = hurries || !goes_on() || sails() ? std::nullopt : daylight_left();
    if (!daylight || (*daylight == 0 && !sets_out_by_sun_)) return;
    stopped_by_ = *daylight > 0 ? dusk : nightfall;  // on a long way round a mountain
    player_.set(night_told, this_night());
  }
  // Who sets out in the evening, or by night, reads of it once. Who is hunted has no time for that.
  void ask_before_night() {
    constexpr double in_an_hour = 130, long_by_night = 200, near = 24;  // nodes; over hills and rivers
    const auto daylight = daylight_left();
    if (!daylight || sails() || is_almost_home() || player_[night_told] == this_night()) return;
    const bool is_night = *daylight == 0;
    if (left() <= (is_night ? long_by_night : std::max(close_by_dusk, *daylight * in_an_hour))) return;
    const auto is_hunter = [&](Object object) { return hunts(object, player_); };
    if (std::ranges::any_of(objects_near(player_.pos(), near), is_hunter)) return;
    player_.set(night_told, this_night());
    const std::string why =
        is_night ? cat("it is night, and the way is ", std::lround(left()), " long")
                 : cat("it gets dark in ", std::lround(*daylight * 60), " minutes, and the way takes longer");
    refuse(cat(why, ": type it again to take it"));
  }

  // False when something has stopped them, or the land isn't as it was.
  bool follow_stages(const Way& way) {
    constexpr int most_misses = 3;
    constexpr double stage = 30;
    double gone = 0;
    Vec from = player_.pos();
    const std::vector<Vec> places = with_rests(from, way.places, stage);
    const Vec* begin = places.data();
    const bool dives =
        player_.holds(Key::sneak) && is_under_water(places.back());  // who rests at the top lets go of it
    for (const Vec& place : places) {
      gone += distance(std::exchange(from, place), place);
      const bool is_taken = !who_stands_at(player_, place).empty();
      const bool is_wet = is_under_water(place) || (dives && is_swum_in(def_at(node_at(place + Vec{0, 0.1, 0}))));
      if ((gone < stage || is_wet || is_taken) && &place != &places.back()) continue;  // no rest there
      gone = 0;
      if (see_dusk(); !stopped_by_.empty()) return false;
      const bool comes_to_air = is_swum_in(def_at(node_at(place + Vec{0, 0.1, 0}))) && has_air_at(player_, place);
      const auto is_there = [&](Vec feet) {  // leaves may have fallen under it
        const double close = is_taken ? beside_friend : near, low = comes_to_air ? 0.5 : one_step;
        return std::hypot(feet.x - place.x, feet.z - place.z) < close && feet.y < place.y + one_step &&
               feet.y > place.y - low;
      };
      const Walk walked = walk_to(hand_, place, is_there, {}, health_);
      stopped_by_ = what_stopped(walked);
      const bool is_stopped = !stopped_by_.empty();
      const bool flees = contains(stopped_by_, "what hisses") && player_.health() >= health_;  // and bars no way
      const bool gets_past = !walked.is_before_body && (flees || is_obstacle(stopped_by_)) && misses_++ < most_misses;
      if (is_stopped && !gets_past) return false;
      stopped_by_.clear();
      if (is_stopped || !is_there(player_.pos())) {
        const auto off = [&](Vec feet) { return distance(feet, player_.pos()); };
        const Vec* next = std::min_element(begin, &place, [&](Vec a, Vec b) { return off(a) < off(b); });
        const Vec* const end = places.data() + places.size();
        planned_ = length_of({.places = {next, end}}, player_.pos()) + way.beyond;
        if (flees) return false;
        const Vec ahead = player_.pos() + normalize((next < &place ? next[1] : place) - player_.pos());
        shut_.insert(node_at(ahead + Vec{0, 0.1, 0}));
        while (next < &place && next + 1 < end - 1) shut_.insert(node_at(*++next + Vec{0, 0.1, 0}));
        return false;
      }
      begin = &place + 1;
    }
    return true;
  }
  // Which bars the way there, and may open when one steps onto its plate.
  void go_to_door() {
    const auto is_there = [this](Vec feet) {
      return std::hypot(feet.x - place_.x, feet.z - place_.z) < 1.5 && std::abs(feet.y + 0.5 - place_.y) < 2;
    };
    const auto door = door_on_way(player_, place_ - Vec{0, 0.5, 0}, is_there, longest_);
    if (!door) return;
    door_ = door->node;
    if (opens_before_them()) go_to_storey();
  }
  bool opens_before_them() {
    if (player_.parent() || !tried_doors_.insert(*door_).second) return false;
    const Doors shut{{*door_, node_name(*door_)}};
    if (see_door(); !is_one_turned(hand_, shut)) return false;
    door_.reset();
    return true;
  }
  // It may be a long way round the house, on which they are attacked.
  void see_door() {
    if (is_startled_) return;
    const Approach there = approach(hand_, pointed_node(*door_, *door_));
    is_startled_ = !there.stopped_by.empty() && !is_obstacle(there.stopped_by);
    if (is_startled_) stopped_by_ = there.stopped_by;
  }

  // With walls close by on all sides, above the tunnels that begin there.
  bool is_in_shaft() const {
    constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    const Pos above = node_at(player_.eye_pos()).above(2);
    return lies_deep(player_.pos()) && std::ranges::all_of(sides, [&](Pos side) {
      return is_ceiling(above + side) || is_ceiling(above + side + side);
    });
  }
  // Who names a place on the floor on which they stand, under a roof or at the bottom of their shaft, doesn't mean the
  // roof or the land. False when it is no such.
  bool go_through_own_room() {
    constexpr double little = 8;
    const bool is_inside = is_in_cave(player_.pos()) || is_in_shaft() || has_roof(player_.pos());
    const bool is_below = is_inside && lies_deep(player_.pos());  // there few floors are level
    const double so_many_times = is_below ? 1.5 : 2;
    const double as_high = is_below ? std::clamp(left(), 1.5, 4.0) : 1.5;
    const double by_stairs = is_below ? std::clamp(left() + 0.5, 1.5, 8.0) : 1.5;
    if (!is_inside || has_height_ || player_.parent()) return false;
    const Vec start = player_.pos(), there{place_.x, start.y, place_.z};
    if (left() > in_sight) {  // through their own gallery, at least
      const Pos feet = node_at(there + Vec{0, 0.1, 0});
      return is_below && trodden_between(start, there).contains(room_of(feet)) && go_whole_way(there);
    }
    const bool is_hole = has_room(player_, there) && !ground_under(there + Vec{0, as_high, 0}, as_high + deepest_step);
    const auto go_to = [&](Vec floor, const std::function<bool(Vec feet)>& is_there) {
      const Way way = find_way(player_, floor, is_there);
      // The way up to the land would be no shorter.
      const double longest = std::max(so_many_times * left() + little, is_below ? left() + depth_of(start) : 0);
      const double length = length_of(way, start);
      if (!way.arrives || length > longest) return false;
      if (length > longest_way(player_, place_, true)) {  // through strange caves, say, and the land may be meant
        way_round_ = length;
        stays_below_ = true;
        return true;
      }
      leads_into_pit_ =
          longest_ < any_height && (way.ends_in_pit || (floor.y == any_height && leads_down_for_good(player_, way)));
      if (!leads_into_pit_) see(walk_to(hand_, floor, is_there, {}, health_));
      return true;
    };
    if (is_hole && has_land_ && !lies_deep(start)) return false;  // outside of the house, on lower land
    const Vec floor = is_hole ? floor_about(there) : there;
    const double short_of_it = std::hypot(floor.x - there.x, floor.z - there.z);
    const bool means_below =
        is_hole && !is_in_halls_ && (lies_deep(start) || !has_land_) &&
        (short_of_it == 0 || short_of_it > beside_friend);
    const auto is_below_it = [&](Vec feet) { return is_at_place(player_, feet, place_) && feet.y < start.y; };
    if (means_below && go_to({place_.x, any_height, place_.z}, is_below_it)) return true;
    return go_to(floor, [&](Vec feet) {
      return is_at_place(player_, feet, floor) && std::abs(feet.y - start.y) < by_stairs;
    });
  }
  // Into a house that is dug into a slope: nobody means the grass on its roof. False when no such room lies there.
  bool go_in_by_door() {
    if (!means_land() || left() > stretch) return false;
    load_land(node_at({place_.x, land_at_place(), place_.z}), static_cast<int>(cellar));
    const double here = player_.pos().y, land = land_at_place();
    std::optional<Vec> floor;
    constexpr double above_floor = 0.05;  // many rooms are just high enough
    for (Vec feet{place_.x, land - 2.5 + above_floor, place_.z}; feet.y > land - cellar; feet.y -= 1) {
      const auto ground = has_room(player_, feet) ? ground_under(feet, 0.5) : std::nullopt;
      if (!ground || is_swum_in(def_at(node_at({feet.x, ground->height + 0.1, feet.z})))) continue;
      const bool is_nearer = !floor || std::abs(feet.y - here) < std::abs(floor->y - here);
      if (is_nearer) floor = Vec{feet.x, ground->height, feet.z};
    }
    const bool is_on_its_level = floor && std::abs(floor->y - here) < std::abs(land - here);
    if (!is_on_its_level || !is_under_land(*floor)) return false;
    const auto is_there = [&](Vec feet) {
      return is_at_place(player_, feet, place_) && std::abs(feet.y - floor->y) < one_step;
    };
    const Way way = find_way(player_, *floor, is_there);
    constexpr double a_few_steps = 4;
    const double length = length_of(way, player_.pos());
    const bool is_straight_ahead = left() <= a_few_steps && length <= left() + 1;  // as in a niche before them
    if (!way.arrives || length > 2 * left() + hard_by || !(is_straight_ahead || leads_through_door(way))) return false;
    see(walk_to(hand_, *floor, is_there, {}, health_));
    return true;
  }
  bool leads_through_door(const Way& way) const {
    Vec from = player_.pos() + Vec{0, 0.1, 0};
    for (const Vec& place : way.places) {
      const Vec to = place + Vec{0, 0.1, 0};
      const double far = distance(from, to);
      for (double at = 0; at < far; at += 0.5)
        if (is_door(def_at(node_at(from + (to - from) * (at / far))))) return true;
      from = to;
    }
    return false;
  }

  // From the end of their mine, to a cave far below it: a way that was too long to be found from where they set out.
  bool sees_way_on(Vec start) {
    const bool has_come_far = distance(start, player_.pos()) > in_sight;
    return has_height_ && !player_.parent() && has_come_far && goes_on() && !high_step_ && !plug_ &&
           go_whole_way(place_ - Vec{0, 0.5, 0});
  }

  // What couldn't be known from afar shows once one is there.
  bool finds_way_in(Vec start) {
    const bool is_there = left() <= near && std::abs(player_.pos().y + 0.5 - place_.y) < 2;
    const bool comes_from_afar = distance(start, player_.pos()) > in_sight && left() < in_sight;
    if (!has_height_ || player_.parent() || !comes_from_afar || is_there || !goes_on() || high_step_ || plug_)
      return false;
    force_node(node_at(place_));
    return go_whole_way(place_ - Vec{0, 0.5, 0});
  }

  // As by the roof of a house, onto which one would come, or by its floor.
  static bool is_parted(Vec feet, Vec place) {
    const double low = std::min(feet.y, place.y), high = std::max(feet.y, place.y);
    for (Pos pos = node_at({place.x, low + 0.6, place.z}); pos.y + 1 < high; pos = pos.above())
      if (!def_at(pos).walkable && !is_swum_in(def_at(pos)) && is_ceiling(pos.above())) return true;
    return false;
  }

  // Below the land that is meant, and not along the cutting in which one stands, or far round onto a roof.
  bool leads_off_land(const Way& way) const {
    const Vec end = way.places.back(), land{place_.x, land_at_place(), place_.z};
    const bool goes_round = length_of(way, player_.pos()) > 2 * left();
    if (goes_round && end.y > land.y + one_step && is_parted(end, land)) return true;
    const bool stays_level = way.arrives && is_below_ground() && std::abs(end.y - player_.pos().y) < one_step;
    return is_under_land(end) || (depth_of(end) > storey && !stays_level);
  }

  std::optional<Vec> floor_in_room(Pos room) const {
    constexpr int wide = 4;
    const Pos corner = room * wide;
    load_land(corner, 2 * wide);
    for (int cell = 0; cell < wide * wide * wide; ++cell) {
      const Vec place = corner + Pos{cell % wide, cell / wide / wide, cell / wide % wide};
      const auto ground = ground_under(place, 0.7);  // also soul sand, which is a little lower
      const Vec feet{place.x, ground ? ground->height : place.y, place.z};
      if (ground && has_room(player_, feet) && harm_at(player_, feet).empty()) return feet;
    }
    return {};
  }
  // Over a sea of lava in another realm a bridge may lead, far aside, over which somebody went before.
  bool go_by_trodden_way() {
    constexpr double far = 16;
    if (has_land_ || is_in_halls_ || has_height_ || player_.parent() || !goes_on() || left() < far) return false;
    for (const Pos room : trodden_towards(player_.pos(), place_))
      if (const auto floor = floor_in_room(room)) return away_on_map(*floor) < left() / 2 && go_whole_way(*floor);
    return false;
  }

  // As far as the land between is known when one comes there; on from there to what shows next.
  // Out of a cave to the land nobody rides by its deepest halls.
  bool leads_down_in_dark(Vec feet) const {
    constexpr double deep = 8;
    return has_land_ && !has_height_ && feet.y < began_at_ - deep && !sees_daylight(node_at(feet + Vec{0, 1.1, 0}));
  }
  void go_over_land() {
    take_up_last_stretch();
    for (double before = left() + 2 * near; left() > near / 2 && left() < before - near && goes_on();) {
      if (see_dusk(); !goes_on()) break;
      before = left();
      if (has_height_ && !player_.parent() && before < in_sight && !std::exchange(has_seen_place_, true)) {
        force_node(node_at(place_));
        if (go_whole_way(place_ - Vec{0, 0.5, 0})) return;
      }
      const bool goes_far = stays_out_ && before > stretch && !player_.parent();
      const Vec from = player_.pos();
      if (goes_far && go_through_known_land()) {
        begin_of_stretch_.reset();
        if (high_step_) break;
        if (distance(player_.pos(), from) > near) plug_.reset();  // they have gone round it
        before = left() + 2 * near;
        continue;
      }
      if (!stopped_by_.empty() && !is_obstacle(stopped_by_)) break;
      double away = away_on_map(begin_of_stretch());
      const bool rides = player_.parent() && !sails(), sees_trail = before > stretch && has_trail_to_place();
      Vec goal = sees_trail ? Vec{place_.x, any_height, place_.z} : next_goal();
      const auto will_do = [&](Vec feet) {
        if (is_level_ && (std::abs(feet.y - goal.y) > storey || is_parted(feet, goal))) return false;
        if (away <= stretch || sails() || sees_trail)
          return is_at_place(player_, feet, goal) && !is_below_land(feet) && !(means_land() && is_on_crown(feet));
        if (stays_out_ && !sees_daylight(node_at(feet + Vec{0, 1.1, 0}))) return false;
        // Past a hill that is too steep for an animal any place will do that is as much nearer.
        const bool is_there =
            rides ? away_on_map(feet) < away - stretch + about : std::hypot(feet.x - goal.x, feet.z - goal.z) < about;
        if (!is_there || (rides && stays_out_ && lies_deep(feet))) return false;  // such as in a cave by its mouth
        if (rides && leads_down_in_dark(feet)) return false;
        return !is_pit(player_, feet, stays_out_);
      };
      if (begin_of_stretch_ && (will_do(player_.pos()) || !leads_on(goal, will_do))) {
        begin_of_stretch_.reset();
        away = left();
        if (!sees_trail) goal = next_goal();
      }
      if (begin_of_stretch_) before = any_height;  // its rest may be short, or lead away from the place
      const Vec begin = begin_of_stretch();
      const bool is_in_mine = is_in_cave(player_.pos());
      if (!stays_out_ && !is_level_ && !player_.parent() && (is_in_mine || is_close_below_grass())) {
        if (is_in_mine && is_shut_in()) {
          go_near_in_mine();
          break;
        }
        const Way way = find_way(player_, goal, will_do);
        const bool leaves_mine = is_in_mine && has_height_ && !is_in_cave(place_);  // and doesn't go below the house
        const bool has_way = way.arrives || (!is_in_mine && door_before(player_, goal, will_do));
        if ((leaves_mine || !has_way) && !plug_beside(way.places.back())) {
          go_before_shut_house();
          break;
        }
      }
      const bool is_close = away <= stretch && means_land();
      const bool looks_ahead = is_close || (stays_out_ && is_below_ground());
      const Way ahead = looks_ahead ? find_way(player_, goal, will_do, true) : Way();
      if (looks_ahead && ends_far_below(ahead)) {
        if (is_below_ground()) go_to_step_before(land_above(player_, place_), any_height);
        go_round_cliff();
        if (high_step_ || !goes_on() || left() < near) break;
      }
      if (is_in_halls_ && !has_height_ && !sails() && go_on_own_floor(goal, away, will_do)) continue;
      const bool ends_off_land = is_close && leads_off_land(ahead);
      const bool goes_beside = is_taken_up() || (ends_off_land && !ahead.arrives);
      const Vec land{place_.x, land_at_place(), place_.z};
      const std::function<bool(Vec)> is_on_land = [&](Vec feet) {
        if (is_parted(feet, land)) return false;
        return goes_beside ? is_beside_on_land(feet) : will_do(feet) && std::abs(feet.y - land.y) <= about_land;
      };
      const auto leads_there = [&] {  // also by a door that is closed
        return find_way(player_, land, is_on_land, true).arrives || door_before(player_, land, is_on_land);
      };
      // As near as one gets may be behind the wall of a house, or above a cliff.
      const bool misses_it =
          is_close && is_taken_up() && !ahead.arrives && away_on_map(ahead.places.back()) > beside_friend &&
          find_way(player_, land, is_on_land, true).arrives;
      const bool stays_on_land = misses_it || (ends_off_land && (goes_beside || leads_there()));
      const std::function<bool(Vec)> ends_there = stays_on_land ? is_on_land : will_do;
      leads_into_pit_ = stays_on_land && longest_ < any_height && find_way(player_, land, is_on_land, true).ends_in_pit;
      const bool has_ledges =
          !has_land_ && !is_in_halls_ && longest_ < any_height && !player_.parent();  // as the Nether
      if (has_ledges) leads_into_pit_ = leads_down_for_good(player_, find_way(player_, goal, ends_there));
      if (leads_into_pit_) break;
      const Vec end = stays_on_land ? land : goal;
      // Nobody goes round a house only to come back to its door.
      const bool ends_before_house = looks_ahead && !stays_on_land && !ahead.arrives;
      const auto door =
          ends_before_house ? door_on_way(player_, end, ends_there, length_of(ahead, player_.pos())) : std::nullopt;
      if (door) {
        door_ = door->node;
        if (opens_before_them()) before = left() + 2 * near;
        continue;
      }
      // Who finds no way up to the land doesn't go as far for a place in the same cave.
      const bool stays_in_cave = !has_height_ && is_in_cave(player_.pos());
      const double longest = stays_in_cave ? longest_way(player_, place_, true) : longest_from_here();
      const Walk walked = walk_to(hand_, end, ends_there, {}, health_, stays_out_, longest);
      see_stretch(walked, begin);
      const bool is_evening = rides && time_of_day() >= evening;
      if (is_evening && has_set_out_before_evening_) before = any_height;  // the ride has only been broken off
      if (is_evening && std::exchange(has_set_out_before_evening_, false)) see_dusk();
      if (way_round_) way_round_ += away_on_map(end);  // and on from there
      if (walked.leads_astray) {
        if (!has_land_) return;  // the land of another realm lies above it
        const Vec land = land_above(player_, place_);
        if (!go_whole_way(land) && goes_on()) go_before_what_is_missing(land);
        return;
      }
      const bool is_kept_away = !ends_there(player_.pos()) && (stopped_by_.empty() || stopped_by_ == "something");
      if (is_kept_away && !door_ && !is_at_shore()) door_ = door_before(player_, end, ends_there);
      if (!door_ || !opens_before_them()) continue;
      stopped_by_.clear();
      way_round_ = 0;
      before = left() + 2 * near;
    }
  }

  // Nobody looks everywhere for a way up to where there is nothing to stand on, but goes to the land below.
  bool hangs_in_air(double as_high) const {
    if (!is_generated(node_at(place_))) return false;
    constexpr int around = static_cast<int>(about);
    load_land(node_at(place_), around);
    for (int x = -around; x <= around; ++x)
      for (int z = -around; z <= around; ++z) {
        const auto ground = ground_under(place_ + Vec{x, as_high, z}, 2 * as_high);
        if (ground && !is_on_crown({place_.x + x, ground->height, place_.z + z})) return false;
      }
    return true;
  }

  // By the best way through all the land that is known, and on from where that ends. False when there is none.
  bool go_through_known_land() {
    constexpr int far = 112;
    constexpr double as_high = 5, so_many_times = 2.5, little = 60;
    constexpr double third_of_a_day = 1500;
    const Vec start = player_.pos();
    if (left() > looks_again_at_) return false;
    load_land(node_at(start), far);
    const bool is_on_bridge =
        has_height_ && !has_sought_bridge_ && !is_in_cave(place_) && !lies_below_sea() && !hangs_in_air(as_high);
    const double land = is_on_bridge ? place_.y : land_at_place();
    const auto is_there = [&](Vec feet) {
      return std::hypot(feet.x - place_.x, feet.z - place_.z) < about && std::abs(feet.y - land) < as_high &&
             sees_daylight(node_at(feet + Vec{0, 1.1, 0})) && !is_pit(player_, feet, stays_out_);
    };
    const auto look = [&](bool on_all_sides) {
      return find_way_over_land(player_, {place_.x, any_height, place_.z}, is_there, shut_, on_all_sides);
    };
    // Round a steep mountain one would go to and fro from where one guess ends to where the next one does.
    const auto leads_about = [&](const Way& way) {
      return gone_ > 0 && !way.arrives && gone_ + length_of(way, start) + way.beyond > third_of_a_day;
    };
    Way way = look(false);
    if (leads_about(way)) way = look(true);
    const bool is_asked = leads_about(way) && longest_ < any_height;
    const Vec above = land_above(player_, place_);
    const bool is_seen = is_generated(node_at(above));
    const double open = way.places.empty() ? any_height : length_of(way, start) + way.beyond;
    if (!way.arrives && is_seen && means_land() && !std::exchange(has_sought_gate_, true) && go_to_gate(above, open))
      return true;
    if (way.places.empty()) {  // it may be too far to be seen from here
      constexpr double nearer = 0.75;
      looks_again_at_ = nearer * left();
      has_sought_bridge_ |= is_on_bridge;  // then they go on to the land below it
      return is_seen && !std::exchange(has_sought_step_, true) && go_to_step_before(above, any_height);
    }
    const double length = length_of(way, start) + way.beyond;
    if (most_ == 0) most_ = so_many_times * length;
    gone_ += length_of(way, start);
    if (gone_ > most_) return false;
    // Nobody goes far round for want of a block, as on a steep mountain or at the shore of an island.
    const bool is_long = length > longest_ || (!way.arrives && length > so_many_times * left() + little);
    const bool looks_for_step = is_long && longest_ < any_height && is_seen && !std::exchange(has_sought_step_, true);
    if (looks_for_step) go_to_step_before(above, length / 2);
    if (length > longest_from_here() || is_asked || high_step_) {
      way_round_ = length;
      missing_ = 0;
      is_guessed_ = !way.arrives;
      return true;
    }
    follow_stages(way);
    return distance(player_.pos(), start) > about;
  }

  // Into a walled yard, say. False when it isn't far shorter than the open way through unknown land.
  bool go_to_gate(Vec goal, double open) {
    constexpr double so_many_times = 1.5;
    const auto way = find_whole_way(
        player_, goal, [&](Vec feet) { return distance(feet, goal) < about && is_in_daylight(feet); }, shut_);
    if (!way || !way->door || so_many_times * (length_of(*way, player_.pos()) + way->beyond) > open) return false;
    const Doors shut{{*way->door, node_name(*way->door)}};
    if (!follow_stages(*way)) return true;
    if (is_one_turned(hand_, shut)) {
      has_sought_gate_ = !tried_doors_.insert(*way->door).second;  // there may be another behind it
      return true;
    }
    door_ = way->door;
    opens_before_them();
    return true;
  }

  // Where no way leads on but over a step that is too high. What lies before that is dug away first.
  bool go_to_step_before(Vec goal, double longest) {
    const auto is_there = [&](Vec feet) { return distance(feet, goal) < 2; };
    if (!builds_) return false;
    constexpr int shaft = 1000, ledge = 20;  // who names a place below ground doesn't mean the land above their shaft
    high_step_ =
        high_step_before(player_, goal, is_there, longest, has_height_ || is_in_cave(player_.pos()) ? shaft : ledge);
    // From far away nobody goes there only to read of it, and loses sight of the way round.
    const bool is_choice = high_step_ && stays_out_ && !has_height_ && longest < any_height;
    if (is_choice && distance(player_.pos(), high_step_->before) > stretch) high_step_.reset();
    if (!high_step_) return false;
    if (high_step_->is_free) {
      const HighStep all = *std::exchange(high_step_, std::nullopt);
      if (has_height_) return false;  // then only a friend is in the way
      if (all.length > longest_) way_round_ = all.length;
      else follow_stages(all.way);
      return true;
    }
    const auto rubble = rubble_before(player_, goal, is_there);
    if (rubble && distance(player_.pos(), *rubble) < distance(player_.pos(), high_step_->before) - near)
      high_step_.reset();
    if (!high_step_) return false;
    if (def_at(high_step_->node).draw == Draw::allfaces) plug_ = leaves_before(player_, goal, is_there);
    if (plug_) {  // nobody builds their way over a branch
      high_step_.reset();
      return true;
    }
    // Nobody leaves the upper floor of a tower to build up to its roof from outside.
    constexpr double little = 20, so_many_times = 4;
    const double far = has_height_ ? so_many_times * distance(player_.pos(), goal) + little : any_height;
    const bool stands_there = distance(player_.pos(), high_step_->before) < near;  // and reads what is missing at once
    if (!stands_there && high_step_->length > (longest_ < any_height ? std::min(longest_, far) : any_height)) {
      way_round_ = high_step_->length;
      missing_ = blocks_missing_before(*high_step_);
      high_step_.reset();
      return true;
    }
    leads_into_pit_ = longest_ < any_height && leads_down_for_good(player_, way_before(*high_step_));
    if (leads_into_pit_ && go_to_hole_before(goal, any_height)) return true;
    if (!leads_into_pit_) go_before(*high_step_);
    const bool is_pillar = !leads_into_pit_ && stopped_by_.empty() && blocks_missing_before(*high_step_) > 1;
    plug_ = is_pillar ? earth_behind_door(high_step_->before) : std::nullopt;
    if (plug_) high_step_.reset();
    return true;
  }
  // In the floor, as before their own door: nobody climbs down there to build their way up again, or digs through the
  // wall beside it.
  bool go_to_hole_before(Vec goal, double longest) {
    const auto is_there = [&](Vec feet) { return distance(feet, goal) < 2; };
    const auto hole = builds_ ? hole_before(player_, goal, is_there, longest) : std::nullopt;
    if (!hole) return false;
    leads_into_pit_ = false;
    high_step_ = hole;
    go_before(*high_step_);
    return true;
  }
  // Nobody shuts their own door by a pillar, to leave through the roof, when one dig before it lets them out.
  static std::optional<Pos> earth_behind_door(Vec feet) {
    constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    const Pos cell = node_at(feet + Vec{0, 0.1, 0});
    for (const Pos side : sides) {
      const Pos earth = cell + side + side;
      const bool lets_out = !def_at(earth.above()).walkable && sees_daylight(earth.above());
      if (is_door(def_at(cell + side)) && def_at(earth).walkable && lets_out) return earth;
    }
    return {};
  }

  // Or too much: a block that shuts the way.
  bool go_before_what_is_missing(Vec goal) {
    constexpr double so_much_shorter = 0.5;  // rather one digs than to build somewhere else
    const auto is_there = [&](Vec feet) { return distance(feet, goal) < 2; };
    if (is_in_cave(player_.pos()) && go_to_rubble(goal, is_there, any_height)) return true;
    if (!go_to_step_before(goal, any_height)) return go_to_plug(goal);
    const double round = std::exchange(way_round_, 0);
    if (round == 0 || go_to_plug(goal, so_much_shorter * round)) return true;
    way_round_ = round;
    return true;
  }
  Way way_through_mine() const {
    const Vec goal{place_.x, any_height, place_.z};
    return find_way(player_, goal, [&](Vec feet) { return is_at_place(player_, feet, place_); });
  }
  bool lies_in_own_mine() const { return way_through_mine().arrives; }
  // Such as the last stone before daylight. False when more than a few are in the way.
  bool go_to_plug(Vec goal, double longest = any_height) {
    const auto is_there = [goal](Vec feet) { return distance(feet, goal) < 2; };
    const bool is_in_hole = is_below_ground() && !sees_daylight(node_at(player_.eye_pos()));
    const bool is_below = !has_land_ || is_in_hole || is_in_cave(player_.pos()) || is_in_cave(goal);
    if (!builds_ || !is_below) return false;
    constexpr int quickly_dug = 3;
    const auto begin_of = [](const Plug& plug) { return plug.step.value_or(HighStep{plug.before, {}}); };
    std::optional<Plug> plug, for_good;            // down a ledge
    for (const bool comes_back : {false, true}) {  // else it may lead down into a crater beside the stairs
      plug = plug_before(player_, goal, is_there, comes_back);
      if (!plug || longest < any_height || !leads_down_for_good(player_, way_before(begin_of(*plug)))) break;
      for_good = std::exchange(plug, std::nullopt);
    }
    if (!plug && for_good && has_height_ && for_good->nodes <= quickly_dug) {
      if (longest_ < any_height) return leads_into_pit_ = true;
      plug = for_good;
    }
    if (!plug || plug->length > longest) return false;
    const HighStep next = begin_of(*plug);
    if (longest < any_height && !is_worth_going(way_before(next))) return false;
    // Nobody goes all the way back through their tunnel for a place a few steps ahead, unless they say so once more.
    constexpr double little = 20;
    if (plug->length > longest_ && length_of(way_before(next), player_.pos()) > left() + little) {
      way_round_ = plug->length;
      digs_on_it_ = true;
      return true;
    }
    // Else one would be led down again from stairs that one has begun.
    if (plug->nodes > quickly_dug && !told_stairs().empty()) return cuts_stairs_ = true;
    const Doors shut = is_door(def_at(plug->node)) ? Doors{{plug->node, node_name(plug->node)}} : Doors();
    high_step_ = plug->step;
    go_before(next);
    if (high_step_ || !stopped_by_.empty()) return true;
    std::optional<Pos>& barrier = shut.empty() ? plug_ : door_;
    barrier = plug->node;
    const bool is_untried = door_ && !leads_back_ && !tried_doors_.contains(*door_);
    if (!is_untried || !(is_one_turned(hand_, shut) || opens_before_them())) return true;
    tried_doors_.insert(plug->node);
    door_.reset();
    return go_to_plug(goal, longest);
  }

  // Who has built their way up a shaft doesn't jump back down it, only as it is nearer there by air.
  bool ends_far_below(const Way& way) const { return !way.arrives && way.places.back().y < player_.pos().y - storey; }

  // There, or where one stands as near as can be, when it lies in a wall or over a courtyard.
  Vec floor_about(Vec place) const {
    constexpr double step = 1;
    load_land(node_at(place), static_cast<int>(about));
    Vec nearest = place;
    double least = about;
    for (double x = -about; x <= about; ++x)
      for (double z = -about; z <= about; ++z) {
        const Vec above = place + Vec{x, step, z};
        const auto ground = std::hypot(x, z) < least ? ground_under(above, 3 * step) : std::nullopt;
        if (!ground || !has_room(player_, {above.x, ground->height, above.z})) continue;
        least = std::hypot(x, z);
        nearest = {above.x, place.y, above.z};
      }
    return nearest;
  }

  // Where all is halls, a place on the map is the one on the same floor, or beside what stands there, and not that on
  // the roof or in the basement. False when there is no such choice.
  bool go_on_own_floor(Vec goal, double away, const std::function<bool(Vec feet)>& will_do) {
    constexpr double as_high = 3, beside = 1.5;
    const double floor = place_.y - way_.y;  // on which one has begun
    const Way usual = find_way(player_, goal, will_do);
    const Vec there = away > stretch ? Vec{goal.x, floor, goal.z} : floor_about({goal.x, floor, goal.z});
    if (usual.arrives && std::abs(usual.places.back().y - floor) < storey) return false;
    const auto within = [&](double near) {
      return [=, this](Vec feet) {
        return std::abs(feet.y - floor) < as_high && std::hypot(feet.x - there.x, feet.z - there.z) <= near &&
               who_stands_at(player_, feet).empty();
      };
    };
    const Vec begin = begin_of_stretch();
    const double nearest = away > stretch ? about : near / 2, farthest = away > stretch ? about : beside;
    if (!find_way(player_, there, within(farthest)).arrives) return false;
    const bool is_free = find_way(player_, there, within(nearest)).arrives;
    const Walk walked = walk_to(hand_, there, within(is_free ? nearest : farthest), {}, health_, stays_out_, longest_);
    see_stretch(walked, begin);
    return true;
  }

  // Who comes to stand at the bottom of their own shaft, below the place, still has to build their way up.
  void look_up_shaft() {
    const Vec here = player_.pos();
    const double depth = depth_of(here);
    const bool means_top = !has_height_ || place_.y > here.y + one_step;
    if (!means_top || !has_land_ || player_.parent() || left() >= near) return;
    if (high_step_ || !goes_on() || depth < one_step || !is_in_daylight(here)) return;
    if (is_parted(here, here + Vec{0, depth, 0})) return;  // beside the shaft, in their tunnel
    const Vec land = land_above(player_, place_);
    const auto is_up = [&](Vec feet) { return feet.y > here.y + depth - one_step; };
    if (is_kept_from_all(player_, land, is_up)) high_step_ = high_step_before(player_, land, is_up, any_height);
  }

  // To the top of a cliff a way may lead up from the other side, and else a step may be missing.
  void go_round_cliff() {
    Vec land{place_.x, land_at_place(), place_.z};
    if (!means_land() || high_step_ || left() > stretch || is_in_halls_ || land.y < player_.pos().y + storey) return;
    load_land(node_at(land), 2);
    if (const auto ground = ground_under(land + Vec{0, about_land, 0}, 2 * about_land)) land.y = ground->height;
    const auto is_there = [&](Vec feet) {
      return is_taken_up() ? is_beside_on_land(feet)
                           : is_at_place(player_, feet, place_) && std::abs(feet.y - land.y) <= about_land;
    };
    if (const Way way = find_way(player_, land, is_there); way.arrives) {
      leads_into_pit_ = way.ends_in_pit && longest_ < any_height;
      if (!leads_into_pit_) see(walk_to(hand_, land, is_there, {}, health_, false, longest_));
      return;
    }
    high_step_ = high_step_before(player_, land, is_there, any_height);
    if (high_step_) go_before(*high_step_);
    if (high_step_ && high_step_->is_free) high_step_.reset();
  }

  // At the top of their mine, where a little earth is left over them. Nobody goes back down for being nearer there.
  bool is_close_below_grass() const {
    return is_below_ground() && !sees_daylight(node_at(player_.eye_pos())) && !is_in_cave(player_.pos());
  }
  bool is_below_ground() const {
    const double depth = depth_of(player_.pos());
    return !is_in_halls_ && depth > one_step && depth < same_realm && !(has_height_ && is_in_cave(place_));
  }
  static std::function<bool(Vec feet)> is_before(const HighStep& step) {
    return [before = step.before](Vec feet) { return distance(feet, before) < 0.5; };
  }
  // Only to read that a block is missing there.
  bool is_worth_going(const Way& way) const {
    constexpr double little = 20, so_many_times = 2;
    const double longest = so_many_times * distance(player_.pos(), place_) + little;
    return length_of(way, player_.pos()) <= longest && !leads_down_for_good(player_, way);
  }
  Way way_before(const HighStep& step) const { return find_way(player_, step.before, is_before(step)); }
  // Nobody is led away from a place only to read there what keeps them from it, unless they say so once more.
  double back_to(Vec end) const {
    const Vec goal{place_.x, has_land_ && !has_height_ ? land_at_place() : place_.y, place_.z};
    return distance(end, goal) - distance(player_.pos(), goal);
  }
  // For who stands in their house.
  bool is_out_in_night(Vec feet) const {
    constexpr int dark = 8;
    constexpr double noon = 0.5;
    const auto is_dark = [&](double time) {
      return natural_light_at(node_at(feet + Vec{0, 1.1, 0}), time).value_or(dark) < dark;
    };
    const bool is_night = is_dark(time_of_day()) && !is_dark(noon);  // deep under water it is never light
    return is_night && !has_roof(feet) && has_roof(player_.pos()) && !is_below_ground();
  }
  // Nor far through caves that hardly lead nearer, when they are asked about the way round it all the same.
  bool leads_aside(const HighStep& step) const {
    constexpr double little = 20, so_many_times = 4;
    const double length = way_round_ ? length_of(way_before(step), player_.pos()) : 0;
    return length > little && length > -so_many_times * back_to(step.before);
  }
  void go_before(const HighStep& step) {
    constexpr double much = 16;
    leads_into_night_ = longest_ < any_height && is_out_in_night(step.before);
    if (longest_ < any_height && (leads_into_night_ || back_to(step.before) > much || leads_aside(step))) {
      leads_back_ = std::max(near, back_to(step.before));
      return;
    }
    const auto is_there = is_before(step);
    const auto way =
        is_there(player_.pos()) ? std::nullopt
        : step.way.arrives
            ? std::optional(step.way)
            : find_whole_way(player_, step.before, is_there);
    if (way && !way->door) follow_stages(*way);  // it may be far
    if (stopped_by_.empty()) stopped_by_ = what_stopped(walk_to(hand_, step.before, is_there, {}, health_));
  }

  bool is_floor(Vec place) const {
    const Vec feet = place - Vec{0, 0.5, 0};
    const auto ground = ground_under(feet, 0.1);
    return has_room(player_, feet) && ground && !ground->is_held;
  }

  bool is_in_air(Vec place) const {
    constexpr double step_down = 1.2;
    const Vec feet = place - Vec{0, 0.5, 0};
    load_land(node_at(place), 2);
    const auto ground = ground_under(feet, step_down);
    const bool is_over_water =
        ground && ground->is_held && ground->height < feet.y - 0.5 &&
        harm_at(player_, {feet.x, ground->height, feet.z}).empty();
    return is_generated(node_at(place)) && has_room(player_, feet) && (!ground || is_over_water);
  }

  std::optional<Pos> door_to_place() const {
    const Vec floor = place_ - Vec{0, 0.5, 0};
    if (is_in_cave(player_.pos()) && is_in_rock(player_, floor)) return {};  // no door leads there
    return door_before(player_, floor, [&](Vec feet) {
      return std::hypot(feet.x - floor.x, feet.z - floor.z) < 1.5 && std::abs(feet.y - floor.y) < 2;
    });
  }

  // Whoever goes to a place steps into no portal that lies there in the floor, and it may be walled in.
  std::optional<Pos> portal_in_floor() const {
    constexpr double across = 3;
    const Pos feet = node_at({place_.x, has_height_ ? place_.y : player_.pos().y + 0.1, place_.z});
    for (const Pos pos : {feet, feet.below()})
      if (left() < across && is_portal(pos)) return leads_into(pos) ? std::optional(pos) : std::nullopt;
    return {};
  }

  bool leads_into(Pos portal) const {
    const auto is_in_it = [](Vec feet) { return is_portal(node_at(feet + Vec{0, 0.1, 0})); };
    const bool lies_in_floor = !is_portal(portal.above()) && has_room(player_, Vec(portal) + Vec{0, 0.5, 0});
    return lies_in_floor || player_.parent() || find_way(player_, Vec(portal) - Vec{0, 0.5, 0}, is_in_it).arrives;
  }

  std::string told_obstacle(Pos pos) const {
    const bool is_under_feet = pos == node_at(player_.pos() - Vec{0, 0.1, 0});  // as on one's own pillar
    return is_door(def_at(pos))
               ? told_door(pos)
               : cat(called_at(pos), " at ", pos, " is in the way", is_under_feet ? ", under you" : "");
  }

  std::string told() {
    // Who has come there short of air wasn't stopped by that.
    const bool is_there = has_height_ && distance(player_.pos(), place_ - Vec{0, 0.5, 0}) < near / 2;
    if (is_there && stopped_by_ == "lack of air") stopped_by_.clear();
    if (door_ && !leads_back_) see_door();
    if (is_startled_) door_.reset();
    const std::string friend_there =
        left() < beside_friend ? who_stands_at(player_, {place_.x, player_.pos().y, place_.z}) : "";
    const bool is_beside = stopped_by_.empty() && !friend_there.empty();
    const double there = player_.parent() ? 2 * near : near;  // no mount or boat stops on the spot
    const bool is_away = goes_on() && !high_step_ && !plug_ && !is_beside && left() > there - 0.1;
    const bool is_in_vain = left() > std::hypot(way_.x, way_.z) - near;
    if ((is_away || (is_in_vain && stopped_by_ == deep_drop)) && has_way_on_foot()) return told_to_get_off();
    // Who hangs below a closed hatch wants up to the land. In the Nether there is none.
    const bool leads_up = ceiling() && (has_land_ || is_in_halls_);
    if (is_away && !leads_up && !cuts_stairs_ && is_before_drop(player_, place_)) {
      plug_ = low_block();
      if (!plug_) stopped_by_ = deep_drop;
    }
    // The last steps may lead back: "walk 20" goes on from there.
    const bool is_led = is_look_led(player_);
    if (!door_ && stopped_by_.empty() && !player_.parent() && std::hypot(way_.x, way_.z) > near)
      hand_.turn(yaw_of(way_) * degrees, player_.look_pitch() * degrees);
    if (is_led) remember_led_look(player_);
    if (high_step_) force_node(high_step_->node);  // far up the shaft
    const bool is_gap = high_step_ && !def_at(high_step_->node).walkable && !def_at(high_step_->node).climbable;
    if (is_gap) hand_.turn(yaw_of(normalize(Vec(high_step_->node) - high_step_->before)) * degrees, 0);
    const double off = std::abs(player_.pos().y + 0.5 - place_.y);
    const bool is_off = has_height_ && !player_.parent() && (off > 2 || (off > 0.8 && is_floor(place_)));
    const bool is_kept_away = goes_on() && !is_beside && (left() > there - 0.1 || is_off);
    const bool is_over_hole = is_kept_away && has_height_ && is_in_air(place_);
    const bool is_wet = def_at(node_at(place_)).liquid != Liquid::none;  // and no cobweb
    const bool is_above_floor =
        left() <= 2 * near && course_of(player_).on_ground && !swims(player_) &&
        def_at(node_at(place_)).damage_per_second == 0;
    const bool is_sunken =
        is_kept_away && has_height_ && !is_above_floor &&
        ((is_wet && is_under_water(place_ - Vec{0, 0.5, 0})) || lies_in_room_in_sea());
    const std::optional<Pos> portal = is_kept_away && !door_ ? portal_in_floor() : std::nullopt;
    constexpr double close = 16;
    constexpr double deepest_pit = 60;
    const Vec over{place_.x, player_.pos().y, place_.z};
    const auto bottom = has_room(player_, over) ? ground_under(over, deepest_pit) : std::nullopt;
    const double down = bottom ? player_.pos().y - bottom->height : 0;
    const bool is_in_pit =
        is_kept_away && !door_ && !high_step_ && means_land() && left() < close && down > deepest_step;
    const bool has_reason = portal || is_in_pit || high_step_ || is_over_hole || is_sunken || is_at_shore();
    std::optional<Pos> barrier = door_ ? door_ : plug_;
    if (!barrier && is_kept_away && !has_reason && !cuts_stairs_ && !lies_too_deep()) barrier = obstacle();
    const std::string why =
        door_           ? told_door(*door_)
        : portal        ? cat(called_at(*portal), " lies there; walk ", lower(called_at(*portal)), " goes into it")
        : high_step_    ? told_high_step()
        : barrier       ? told_obstacle(*barrier)
        : is_in_pit     ? cat("it lies ", std::lround(down), " below you, and no way leads down")
        : is_sunken     ? told_liquid()
        : is_over_hole  ? "there is nothing to stand on"
        : is_at_shore() ? "no water in sight leads nearer, so get off first"
        : !told_ice().empty()
            ? told_ice()
            : told_end_of_ladder();
    // To open it next, or to dig it.
    const auto shows = [&] { return !player_.parent() && look_at(hand_, pointed_node(*barrier, *barrier)); };
    if (barrier && !leads_back_ && !door_ && shows()) approach(hand_, pointed_node(*barrier, *barrier));
    if (!door_ && !portal && !high_step_ && !leads_back_) told_bar_ = plug_;
    const std::string told = cat(where_words(player_), stopped_by_.empty() ? "" : cat("; stopped by ", stopped_by_));
    if (stopped_by_ == by_portal) return told;
    if (is_beside) return cat(told, "; ", friend_there, " stands there");
    const std::string key = door_ ? told_key(hand_, *door_) : "";
    if (way_round_ && !door_ && !high_step_ && !plug_) {
      ask_about(player_, place_);
      if (stays_below_)
        return cat(told, "; the way there below ground is about ", std::lround(way_round_),
            " long: type it again to take it", told_land_above());
      const double land = has_land_ && !has_height_ && is_in_cave(player_.pos()) ? depth_of(player_.pos()) : 0;
      const std::string above = land > storey ? cat("; the land there lies ", std::lround(land), " above you") : "";
      return cat(told, above, "; the only way there ", is_guessed_ ? "may be" : "is", " about ",
          std::lround(way_round_), " long",
          missing_ == 0   ? ""
          : missing_ == 1 ? ", and at least one block is missing on it"
                          : cat(", and at least ", missing_, " blocks are missing on it"),
          digs_on_it_ ? ", and you have to dig on it" : "", leads_into_pit_ ? ", and none leads back" : "",
          ": type it again to take it");
    }
    if (leads_into_pit_ && !way_round_) {
      ask_about(player_, place_);
      return cat(told, ends_short_ > near ? cat("; the only way ends ", std::lround(ends_short_), " short of it") : "",
          told_pit);
    }
    if (way_round_) {
      ask_about(player_, place_);
      if (plug_) player_.get(rubble_told).insert(*plug_);
      return cat(told, "; ", why, key, "; the way round it ", is_guessed_ ? "may be" : "is", " about ",
          std::lround(way_round_), " long", leads_into_pit_ ? ", and none leads back" : "",
          ": type it again to take it");
    }
    if (leads_back_) {
      ask_about(player_, place_);
      const std::string there =
          leads_into_night_
              ? "that is out in the night"
              : cat("from there it is ", std::lround(leads_back_), " farther");
      return cat(told, "; ", std::lround(left()), " left: ", why, key, "; ", there, ": type it again to go there");
    }
    const double depth = depth_of(player_.pos());  // of who stands in a cave or on a tree
    const bool is_off_land =
        !has_height_ && !is_in_halls_ && std::abs(depth) > cellar && std::abs(depth) < same_realm &&
        (depth < 0 ? !is_on_earth() : is_in_cave(player_.pos()));
    if (left() <= there - 0.1 && stopped_by_.empty() && is_off_land && !player_.parent())
      return cat(told, "; the land lies ", std::lround(std::abs(depth - 0.5)),
          depth > 0 ? cat(" above you, at ", node_at(land_above(player_, place_) + Vec{0, 0.1, 0})) : " below you");
    const bool is_short_of_it = door_ || high_step_ || (is_off && stopped_by_.empty());
    if (left() <= there - 0.1) return is_short_of_it ? cat(told, "; ", why, key) : told;
    const bool is_overhead = barrier && !plug_ && barrier == node_at(player_.pos() + Vec{0, 2.1, 0});
    const std::string stairs = is_overhead && !door_ && !high_step_ ? told_stairs() : "";
    return cat(told, "; ", std::lround(left()), " left", is_led_away() ? ", more than before" : "",
        door_ || stopped_by_.empty() ? cat(": ", why, stairs, key) : "");
  }

  // On their level: up or down one's stairs one has got on.
  bool is_led_away() const {
    constexpr double little = 2;
    const bool is_level = std::abs(player_.pos().y - (place_ - way_).y) < little;
    return is_level && left() > std::hypot(way_.x, way_.z) + little;
  }
  // Also where a ruin has brought some with it.
  bool is_on_earth() const {
    constexpr int thick = 5;
    const Pos top = node_at(player_.pos() - Vec{0, 0.1, 0});
    for (int deep = 0; deep < thick; ++deep)
      if (!def_at(top.below(deep)).walkable) return false;
    return group(get_node(top), "soil") || group(get_node(top), "sand");
  }
  std::string told_liquid() const {
    const Pos place = node_at(place_);
    const bool has_breath = player_.breath() > player_.properties().breath_max / 2.0;
    return def_at(place).damage_per_second > 0
               ? cat(called_at(place), " is there")
               : cat("it lies under water, and ", has_breath ? "keys sneak dives" : "you are short of air");
  }

  // Such as the plug with which one has closed a tunnel for the night, the fence of a yard, or a step without the one
  // before it.
  std::optional<Pos> thin_wall_ahead() const {
    constexpr int farthest = 8, thickest = 3;
    const Vec here = player_.pos(), left = place_ - here, step{0, 1, 0};
    const Vec ahead =
        std::abs(left.x) > std::abs(left.z) ? Vec{std::copysign(1, left.x), 0, 0} : Vec{0, 0, std::copysign(1, left.z)};
    const Vec feet{std::round(here.x), here.y, std::round(here.z)};
    const auto is_room = [&](double up) { return has_room(player_, feet + ahead + step * up); };
    // Onto a little snow, say, but not where one's head would be in the lintel.
    const auto leads_up = [&](Vec next) {
      const auto top = ground_under(next + step, 1);
      return top && has_room(player_, {next.x, top->height, next.z}) &&
             has_room(player_, {next.x - ahead.x, top->height, next.z - ahead.z});
    };
    const bool is_high_step = !is_room(0) && !is_room(1) && (is_room(2) || is_room(3));
    if (is_high_step && std::hypot(left.x, left.z) >= 2) {
      const Pos second = node_at(feet + ahead + Vec{0, 1.1, 0});
      for (const Pos node : {second, second.above()})  // some of it may be dug away already
        if (def_at(node).walkable) return node;
      return second.below();  // a fence
    }
    for (const Vec way : {ahead, ahead + step}) {  // or up the stairs
      std::optional<Pos> wall;
      for (int i = 1, thick = 0; i <= farthest && thick <= thickest; ++i) {
        const Vec next = feet + way * i;
        const bool is_open = has_room(player_, next) || leads_up(next);
        if (is_open && wall) return wall;
        if (is_open) continue;
        if (!wall) wall = node_before(player_, next);
        ++thick;
      }
      if (!leads_higher()) break;
    }
    return {};
  }
  bool leads_higher() const {
    const Vec here = player_.pos();
    return has_height_ ? place_.y > here.y + 1 : depth_of(here) > 2;
  }
  // Who can't step up, or in, as it is too low there, isn't kept from it by the drop beside that step.
  std::optional<Pos> low_block() const {
    constexpr double few_steps = 8;
    if (left() > few_steps) return {};
    return block_at_head(player_, next_goal(), [&](Vec feet) {
      return away_on_map(feet) < near && std::abs(feet.y - player_.pos().y) < storey;
    });
  }

  // Who stands on a little snow before their doorway can't pass under the lintel.
  std::optional<Pos> layer_under_feet() const {
    constexpr Vec sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    constexpr double thickest = 0.9;
    const Vec here = player_.pos();
    const Pos layer = node_at(here - Vec{0, 0.1, 0});
    const Vec ground = Vec(layer) - Vec{0, 0.5, 0}, feet{ground.x, here.y, ground.z};
    const bool is_layer =
        def_at(layer).draw != Draw::cube && def_at(layer).walkable && def_at(layer.below()).walkable &&
        here.y - ground.y < thickest;
    const auto hits_head = [&](Vec side) {
      const bool leads_nearer = away_on_map(feet + side) < left();
      return leads_nearer && !has_room(player_, feet + side) && has_room(player_, ground + side);
    };
    return is_layer && std::ranges::any_of(sides, hits_head) ? std::optional(layer) : std::nullopt;
  }
  // Over a ladder, where the way goes on above or beside it.
  std::optional<Pos> ceiling() const {
    constexpr int thickest = 3;
    constexpr Vec ways[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    const Vec here = player_.pos(), feet{std::round(here.x), std::floor(here.y) + 0.5, std::round(here.z)};
    const bool climbs = def_at(node_at(here + Vec{0, 0.1, 0})).climbable && (!has_height_ || leads_higher());
    if (!climbs || has_room(player_, feet + Vec{0, 1, 0})) return {};
    for (int up = 1; up <= thickest; ++up)
      for (const Vec way : ways)
        if (has_room(player_, feet + way + Vec{0, up, 0})) return node_before(player_, feet + Vec{0, 1, 0});
    return {};
  }

  // One jumps up the last one.
  static long blocks_missing_before(const HighStep& step) {
    return std::max(1L, std::lround(step.node.y + 0.5 - step.before.y) - 1);
  }
  // Nothing holds a pillar at the top of deep water, so it begins at the bottom. Nothing when that is out of reach.
  static std::optional<Pos> foot_of_pillar(Pos feet) {
    constexpr int deepest = 16;  // there and back one has the air
    Pos foot = feet;
    while (is_swum_in(def_at(foot.below())) && feet.y - foot.y < deepest) foot = foot.below();
    return is_swum_in(def_at(foot.below())) ? std::nullopt : std::optional(foot);
  }
  static bool is_whole_block(Pos pos) {
    const ItemDef& def = def_at(pos);
    return def.walkable && def.collision_box.kind == Boxes::regular && def.draw != Draw::boxes;
  }
  // Not on soul sand, say, which is a little lower than a block.
  static bool has_wall_for_ladder(Pos pos) {
    constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    return std::ranges::any_of(sides, [&](Pos side) { return is_whole_block(pos + side); });
  }
  // In a shaft so wide that stairs would have room in it, each step would only be followed by the next one to lay.
  bool lacks_all_steps() const {
    constexpr Vec sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    const Vec before = high_step_->before, on_it = Vec(high_step_->node) + Vec{0, 0.5, 0};
    const bool leads_on = std::ranges::any_of(sides, [&](Vec side) {
      const auto next = ground_under(on_it + side + Vec{0, 1, 0}, one_step);
      return next && has_room(player_, {on_it.x + side.x, next->height, on_it.z + side.z});
    });
    if (leads_on || !is_in_shaft()) return false;
    const double depth = depth_of(before);
    for (int up = 0; up < depth; ++up)
      if (def_at(node_at(before + Vec{0, up + 0.1, 0})).walkable) return false;
    return true;
  }
  std::string told_high_step() const {
    const Vec before = high_step_->before;
    const Pos under_feet = node_at(before + Vec{0, 0.1, 0});
    const bool is_high = before.y > under_feet.y;  // and not as thin as a rail
    const bool is_on_mud = is_high && def_at(under_feet).walkable && !def_at(under_feet).climbable;
    const Pos feet = is_on_mud ? under_feet.above() : under_feet;
    const bool is_rung = def_at(high_step_->node).climbable;
    const auto once_free = [](Pos pos) {
      return def_at(pos).buildable_to ? "" : cat(", once ", called_at(pos), " is gone from there");
    };
    if (!is_rung && !def_at(high_step_->node).walkable && high_step_->node.y > before.y)
      return cat("a step is missing, at ", high_step_->node, once_free(high_step_->node),
          ": place NAME with these numbers lays it",
          lacks_all_steps()
              ? "; all others up this shaft are, too: turn down 90, and keys jump place builds under you"
              : "");
    if (!is_rung && !def_at(high_step_->node).walkable)
      return cat("a block is missing in the floor, at ", high_step_->node, once_free(high_step_->node),
          def_at(feet).climbable ? ": " : ": keys sneak up; wait 1 leans out, and ",  // off a ladder one would fall
          "place NAME with these numbers lays it");
    const long up = is_rung ? high_step_->node.y - feet.y : std::lround(high_step_->node.y + 0.5 - before.y);
    const long missing = std::max(1L, up - 1);  // one jumps up the last one
    if (def_at(feet).climbable) return cat("the ladder ends at ", feet, ", ", missing, " too low");
    // There a block only makes the step below it too high.
    const Vec step = Vec(high_step_->node) - before,
              back = std::abs(step.x) > std::abs(step.z)
                         ? Vec{std::copysign(1, step.x), 0, 0}
                         : Vec{0, 0, std::copysign(1, step.z)};
    const auto is_step_down = [&](Vec behind) {
      const auto lower = has_room(player_, behind) ? ground_under(behind, one_step) : std::nullopt;
      return lower && !lower->is_held && lower->height < behind.y - 0.9;
    };
    // Of a pillar that they have begun, the floor lies behind it.
    const bool is_on_stairs = is_step_down(before - back) && is_step_down(before - back * 2 - Vec{0, 1, 0});
    if (missing == 1 && is_on_stairs && has_wall_for_ladder(feet))
      return cat("the step onto ", called_at(high_step_->node), " at ", high_step_->node,
          " is too high: place a ladder before it, at ", feet, once_free(feet),
          "; on stairs a block there makes the next one too high");
    const std::string too_high =
        cat("the step onto ", called_at(high_step_->node), " at ", high_step_->node, " is too high");
    const auto foot = is_swum_in(def_at(feet)) ? foot_of_pillar(feet) : feet;
    if (!foot) return cat(too_high, ", and the water before it too deep to build in");
    if (*foot != feet)
      return cat(too_high, "; place ", missing + feet.y - foot->y, " blocks before it, from the bottom at ", *foot,
          ": keys sneak; wait ", (feet.y - foot->y) / 2 + 1,  // one sinks two nodes a second
          " dives there; then turn down 90, and keys jump place builds under you");
    return cat(too_high, "; place ", missing > 1 ? cat(missing, " blocks") : "a block", " before it, at ", feet,
        once_free(feet), ": turn down 90, and keys jump place builds under you",
        missing > deepest_step ? "; digging them away leads down again" : "");
  }

  // Deep in a mine whose shaft is filled, say: a line that cuts stairs up, in a direction where nothing is dug yet.
  std::string told_stairs() const {
    constexpr struct {
      const char* name;
      Pos way;
    } sides[] = {{"north", {0, 0, 1}}, {"south", {0, 0, -1}}, {"east", {1, 0, 0}}, {"west", {-1, 0, 0}}};
    const Vec here = player_.pos();
    const bool lies_above = (has_height_ ? place_.y - here.y : depth_of(here)) > storey;
    if (player_.parent() || !builds_ || !has_land_ || !lies_above || !is_in_cave(here) || !course_of(player_).on_ground)
      return "";
    const Pos feet = node_at(here + Vec{0, 0.1, 0});
    for (const auto& [name, way] : sides) {
      bool is_solid = true;
      for (int step = 1; step <= 3; ++step) {
        const Pos stair = feet + way * step + Pos{0, step - 1, 0};
        is_solid &= is_whole_block(stair);  // nobody jumps onto the post of a fence
        for (int up = 1; up <= 3; ++up) is_solid &= def_at(stair.above(up)).walkable;
      }
      if (is_solid)
        return cat("; 9 turn up 90; dig; turn ", name, "; dig; turn up 45; dig; walk 1 cuts stairs up from here");
    }
    return "";
  }

  // On which they stand, above a place in the water or the air under it.
  std::string told_ice() const {
    constexpr int thickest = 3;
    const Pos top = node_at(player_.pos() - Vec{0, 0.1, 0});
    Pos lowest = top;
    while (top.y - lowest.y < thickest && def_at(lowest.below()).walkable) lowest = lowest.below();
    const bool is_above_it = has_height_ && stays_out_ && !player_.parent() && place_.y < lowest.y && left() < near;
    if (!is_above_it || !def_at(top).walkable || !is_swum_in(def_at(lowest.below())) ||
        !lies_below_ice(place_ - Vec{0, 0.5, 0}))
      return "";
    const std::string last = top == lowest ? "" : cat(" ", lowest.x, " ", lowest.y, " ", lowest.z);
    return cat(called_at(top), ice_under_them, top.x, " ", top.y, " ", top.z, last, " opens it");
  }

  // Down which one hangs over a cave, say.
  std::string told_end_of_ladder() const {
    constexpr int deepest = 99;
    Pos rung = node_at(player_.pos() + Vec{0, 0.1, 0});
    const bool is_end = def_at(rung).climbable && !def_at(rung.below(2)).climbable;
    if (def_at(rung.below()).climbable) rung = rung.below();
    int down = 0;
    const auto is_open = [&](Pos pos) { return !def_at(pos).walkable && !is_swum_in(def_at(pos)); };
    while (down < deepest && is_open(rung.below(down + 1))) ++down;
    if (!is_end || down < deepest_step || !has_height_ || place_.y > player_.pos().y)
      return cat(lies_in_rock() ? "it lies in the rock" : no_way_nearer,
          is_before_rock() ? "; type it again to dig on" : told_stairs());
    return cat("the ladder ends at ", rung, ", ", down, " above the ground");
  }

  // Which one has laid open in the floor of one's tunnel, say.
  bool is_at_lava(Vec goal) {
    constexpr double at_feet = 3;
    const Vec here = player_.pos();
    const auto is_there = [&](Vec feet) {
      return is_at_place(player_, feet, place_) && std::abs(feet.y - here.y) < storey;
    };
    auto harm = harm_ahead({place_.x, here.y, place_.z}, is_there);
    if (!harm) harm = harm_ahead(goal, is_in_daylight);
    if (!harm || distance(*harm, player_.pos()) > at_feet) return false;
    plug_ = harm;
    return true;
  }
  // One has come up to it: other lava bars no way.
  std::optional<Pos> harm_ahead(Vec goal, const std::function<bool(Vec feet)>& is_there) const {
    constexpr double close = 5;
    const auto harm = harm_before(player_, goal, is_there);
    return harm && distance(*harm, player_.pos()) < close ? harm : std::nullopt;
  }
  std::optional<Pos> obstacle() const {
    constexpr double in_view = 16;  // what has come down in some cave bars no tunnel
    constexpr double arm = 5;       // nor does a wall that is further away
    // Who stands beside the place seeks no way that leads over or below it.
    constexpr double beside = 2, as_high = 1.5;
    const Vec here = player_.pos();
    Vec goal = next_goal();
    const double close = left() > stretch ? about : near;
    const bool is_beside_place = left() < beside, lies_in_rock = has_height_ && is_in_cave(place_) && left() < in_view,
               is_before_floor = lies_in_rock || (is_beside_place && has_height_ && is_floor(place_));
    if (is_before_floor) goal.y = place_.y - 0.5;
    const Vec floor{place_.x, is_level_ ? goal.y : land_at_place(), place_.z};
    const bool is_on_its_floor = (is_level_ || means_land()) && !is_parted(here, floor);  // and not on the roof, say
    const auto is_there = [&](Vec feet) {
      if (is_before_floor && std::abs(feet.y - goal.y) > 0.5) return false;
      if (is_on_its_floor && is_parted(feet, floor)) return false;
      const bool stays_on_floor = is_beside_place || (is_in_halls_ && !has_height_);
      if (stays_on_floor && std::abs(feet.y - here.y) > as_high) return false;
      return std::hypot(feet.x - goal.x, feet.z - goal.z) < close && !is_below_land(feet);
    };
    std::optional<Pos> obstacle = ceiling();
    if (!obstacle) obstacle = harm_ahead(goal, is_there);
    if (!obstacle) obstacle = rubble_before(player_, goal, is_there);
    const bool is_underfoot = obstacle == node_at(here - Vec{0, 0.05, 0});  // such as the rail on which they stand
    if (!obstacle || is_underfoot) obstacle = layer_under_feet();
    if (!obstacle) obstacle = leaves_before(player_, goal, is_there);
    if (obstacle && distance(*obstacle, here) > in_view) obstacle.reset();
    const bool leaves_mine = depth_of(here) > 2 && !(has_height_ && is_in_cave(place_));
    if (!obstacle && leaves_mine && !is_in_daylight(here)) obstacle = harm_ahead(goal, is_in_daylight);
    if (!obstacle && leaves_mine && !is_in_daylight(here)) obstacle = plug_beside(here);
    if (!obstacle && !is_beside_place) obstacle = thin_wall_ahead();
    if (!obstacle && left() < in_view) {
      obstacle = wall_before(player_, goal, is_there);
      if (obstacle && distance(*obstacle, player_.eye_pos()) > arm) obstacle.reset();
    }
    // Such as one's own pillar, or a branch. Nobody breaks the lintel of their door to get onto the snow before it.
    const auto there = is_beside_place ? node_before(player_, {place_.x, here.y, place_.z}) : std::nullopt;
    const bool is_over_it = obstacle && there && obstacle->y > there->y + 1 && !leads_higher();
    if (!obstacle || is_over_it) obstacle = there;
    return obstacle;
  }

  Hand& hand_;
  const Player player_;
  const Vec place_, way_;
  const bool has_height_;
  const double longest_, health_;
  bool is_level_, is_in_halls_, builds_, has_land_, stays_out_, rides_on_land_,
      has_seen_place_ = false, has_sought_step_ = false, has_sought_gate_ = false, has_sought_bridge_ = false;
  std::string stopped_by_;
  double way_round_ = 0;   // how long the only way is, when it was too long to be taken
  double ends_short_ = 0;  // so far from the place, when it leads into a pit
  long missing_ = 0;       // blocks on it
  bool digs_on_it_ = false;
  double leads_back_ = 0;  // so much farther from the place one reads of what is in the way
  bool leads_into_night_ = false;
  bool has_set_out_by_day_ = false;
  const bool sets_out_by_sun_ = time_of_day() > 1 - evening&& time_of_day() < evening;  // wherever they are
  bool has_set_out_before_evening_ = sets_out_by_sun_;
  bool leads_into_pit_ = false;
  bool is_startled_ = false;  // on the way to the door
  bool stays_below_ = false;  // on that way round, for a place at their own height
  const double began_at_ = player_.pos().y;
  std::optional<Pos> door_, plug_, told_bar_;
  std::set<Pos> tried_doors_;  // one house may have several, one behind the other
  bool cuts_stairs_ = false;   // rather than to dig through to some cave
  std::optional<HighStep> high_step_;
  std::optional<Vec> nearest_;
  double gone_ = 0, most_ = 0;           // over the land
  double planned_ = any_height;          // so long was the rest of the way on which something has stopped them
  std::optional<Vec> begin_of_stretch_;  // when they go on along it
  double looks_again_at_ = std::numeric_limits<double>::infinity();
  bool is_guessed_ = false;  // the way round leads through unknown land
  int misses_ = 0;
  std::set<Pos> shut_;  // where a way didn't lead on, whatever it looked like
};

}  // namespace

// Off their way to a place, by what hisses.
struct Flight {
  Vec goal;
  double left = 0;
};
constexpr Field<Flight> last_flight{"last_flight"};

// Whoever runs from several to and fro, and comes no nearer, reads how they get on.
static std::string told_pack(Player player, Vec goal, std::string_view told) {
  constexpr double headway = 12;
  const std::string pack = contains(told, "hisses") ? pack_near(player) : "";
  const Flight before = player.get(last_flight),
               now{goal, std::hypot(goal.x - player.pos().x, goal.z - player.pos().z)};
  player.set(last_flight, pack.empty() ? Flight() : now);
  const bool gets_on = before.goal != goal || now.left < before.left - headway;
  if (pack.empty() || gets_on) return "";
  return cat("; you run from ", pack, ": type it again to run on; hit strikes one that comes alone");
}

static std::string told_roof(Player rider) {
  const auto roof =
      rider.parent() && is_creature(rider.parent()) ? roof_at_head(rider.pos(), rider.eye_pos()) : std::nullopt;
  return roof ? cat("; you see little here, with your head in ", called_at(*roof), ": ride on or get off") : "";
}

// Or the key that they hold would open it as they walk on.
static void look_off_danger(Hand& hand) {
  const Player player = hand.player();
  const bool is_dry = !is_under_water(player.pos());
  const auto is_at_danger = [&] {
    const Pointed what = hand.target();
    return what.kind == Pointed::node &&
           (!typed::danger_of_digging(player, what.under).empty() || (is_dry && water_behind(what.under)));
  };
  if (!player.holds(Key::dig) || player.parent() || !is_at_danger()) return;
  const double yaw = player.look_yaw() * degrees;
  for (const double turned : {180, 90, 270, 0}) {
    hand.turn(yaw + turned, 0);
    if (!is_at_danger()) return;
  }
}

// Answers what keeps them from it; "" once it is gone.
static std::string dig_away(Hand& hand, Pos pos) {
  const Player player = hand.player();
  const ItemDef& def = def_at(pos);
  const std::string in_the_way = cat(called_at(pos), " at ", pos);
  const bool is_earth = def.draw == Draw::cube && !def.light_passes && !is_clicked(pos) && !def.groups["wood"];
  if (!is_earth || !told_vain_work(player, pos, true).empty() || !look_at(hand, pointed_node(pos, pos)))
    return in_the_way;
  if (const std::string danger = typed::danger_of_digging(player, pos); !danger.empty()) {
    look_off_danger(hand);
    return danger.substr(0, danger.find(digs_it_anyway));
  }
  if (const ItemDef* water = is_under_water(player.pos()) ? nullptr : water_behind(pos)) {
    look_off_danger(hand);
    return called(water->name);
  }
  if (!hand.dig()) return in_the_way;
  let_gravel_fall(hand, pos);
  return def_at(pos).walkable ? in_the_way : "";
}

// Who holds the dig key goes on through what would be in the way, as long as that leads on.
static std::string go_and_dig(Hand& hand, Vec goal, bool has_height) {
  constexpr int most = 30;  // nodes
  const Player player = hand.player();
  if (!player.holds(Key::dig)) return Journey(hand, goal, has_height).go();
  const Vec agreed = place_asked_about(player);
  look_off_danger(hand);
  Alarm alarm(player);
  const auto away = [&] {
    const Vec left = goal - player.pos();
    return std::hypot(left.x, left.z);
  };
  double nearest = away() + 1;
  for (int dug = 0;; ++dug) {
    Journey journey(hand, goal, has_height);
    const std::string told = journey.go();
    const std::optional<Pos> bar = journey.bar();
    if (dug == most || !bar || !journey.digs_on() || away() > nearest) return told;
    nearest = away();
    std::string stopped;
    try {
      stopped = dig_away(hand, *bar);
    } catch (const std::runtime_error& error) {  // such as by a hiss
      return cat(where_words(player), "; ", error.what());
    }
    if (stopped == cat(called_at(*bar), " at ", *bar)) return told;
    if (stopped.empty()) stopped = alarm.rings();
    if (!stopped.empty()) return cat(where_words(player), "; stopped by ", stopped);
    ask_about(player, agreed);  // and not about the way round it
  }
}

std::string travel(Hand& hand, Vec place, bool has_height) {
  come_down(hand);
  if (const auto portal = has_height || hand.player().parent() ? std::nullopt : portal_at(hand.player(), place))
    return travel(hand, *portal, true);
  const Vec start = hand.player().pos(),
            goal = has_height ? floor_of_cave(hand.player(), air_in_door(place).value_or(place)) : place;
  const auto dives = [&] { return has_height && stays_below(hand.player(), goal - Vec{0, 0.5, 0}); };
  const Controls held = hand.player().controls();
  const bool is_ashore = held[Key::sneak] && !dives();
  std::string told = go_and_dig(hand, goal, has_height);
  // Who has come over the ice to the hole beside the place dives there.
  constexpr double far = 2;
  const Vec end = hand.player().pos();
  const bool has_no_way = contains(told, no_way_nearer) || contains(told, ice_under_them),
             is_at_edge = held[Key::sneak] && contains(told, edge_of_sneaker);  // they have stepped over the hole
  if (((is_ashore && has_no_way) || is_at_edge) && distance(end, start) > 1 && distance(end, goal) > far) {
    const Controls now = hand.player().controls();  // at the top of the water they let go of the key
    hand.keys(held);
    if (dives()) told = Journey(hand, goal, has_height).go();
    else hand.keys(now);
  }
  // Who wants to wall themselves in there stands in the middle.
  constexpr double little = 0.15;
  const Vec feet = hand.player().pos(), off = feet - Vec(node_at(feet));
  const bool is_there =
      !has_height && told == where_words(hand.player()) && node_at(feet).x == std::round(place.x) &&
      node_at(feet).z == std::round(place.z);
  if (is_there && std::hypot(off.x, off.z) > little && !hand.player().parent())
    return travel(hand, node_at(feet + Vec{0, 0.1, 0}), true);
  return cat(told, told_way_past(hand.player(), told), told_pack(hand.player(), place, told), told_roof(hand.player()));
}

}  // namespace engine
