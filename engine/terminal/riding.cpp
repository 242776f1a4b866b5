#include "engine/terminal/riding.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include "engine/base/text.h"
#include "engine/client/effects.h"
#include "engine/client/seen.h"
#include "engine/defs/harm.h"
#include "engine/objects/body.h"
#include "engine/server/clicks.h"
#include "engine/terminal/alarm.h"
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/moment.h"
#include "engine/terminal/flight.h"
#include "engine/terminal/sailing.h"
#include "engine/terminal/trail.h"

namespace engine {

Vec velocity_of(Object seat) {
  const Vec* rolling = seat[rolls];
  return rolling ? *rolling : seat.velocity();
}

namespace {

constexpr double tick = 0.1;  // seconds

constexpr int hesitation = 2, setting_out = 3, patience = 12;  // steps without getting on; a jump may help

Vec flat(Vec v) { return {v.x, 0, v.z}; }
double speed_of(Object seat) { return length(flat(velocity_of(seat))); }
double speed_ahead(Object seat) { return dot(velocity_of(seat), yaw_direction(seat.yaw())); }
Object seat_of(Hand& hand) { return hand.player().parent(); }
bool is_on_rails(Object seat) { return seat[rolls] || def_at(node_at(seat.pos())).groups["rail"]; }

// Down a steep slope a galloping animal would fly on over the next ledge, and its fall would get too deep.
bool flies_on(Object seat) {
  constexpr double sinks = -3, slow = 1, step = 0.05;  // seconds
  const double pull = seat.acceleration().y;
  Vec speed = seat.velocity(), pos = seat.pos();
  if (!is_creature(seat) || pull >= 0 || speed.y > sinks || std::abs(speed_ahead(seat)) < slow) return false;
  const double fallen = speed.y * speed.y / (-2 * pull), deepest = pos.y + fallen - deepest_step;
  while (pos.y > deepest && !def_at(node_at(pos)).walkable) {
    speed.y += pull * step;
    pos += speed * step;
  }
  return pos.y <= deepest;
}

// What keeps a mount or boat from getting on.
std::string before_seat(Object seat) {
  constexpr double near = 1.2, half_width = 0.6;
  const bool is_derailed = seat.def() && seat.def()->fields[needs_rails] && !is_on_rails(seat);
  if (is_derailed) return cat(called(seat), ", which runs on rails only: get off first");
  const Vec ahead = yaw_direction(seat.yaw()) * near, side = yaw_direction(seat.yaw() + std::numbers::pi / 2);
  Vec feet = seat.pos();
  std::array heights{-0.1, 0.6};  // a bank holds a boat
  if (is_creature(seat)) {        // it leaps at a fence, and may meet leaves with its back
    constexpr double highest_leap = 2;
    if (const auto ground = ground_under(feet, highest_leap)) feet.y = ground->height;
    heights = {0.6, seat.collision_box().y1 - 0.1};
  }
  for (const double up : heights)
    for (const double aside : {0.0, half_width, -half_width})
      if (const ItemDef& def = def_at(node_at(feet + ahead + side * aside + Vec{0, up, 0})); def.walkable)
        return called(def.name);
  for (const Object other : objects_near(seat.pos() + ahead, near))
    if (other != seat && !other.parent() && (is_creature(other) || is_obstacle(other))) return called(other);
  return "something";
}

// No boat or cart falls into a hole that is narrower than itself.
bool is_over_drop(Object seat, Vec feet) {
  const Box box = seat.collision_box();
  for (const double x : {box.x0, 0.0, box.x1})
    for (const double z : {box.z0, 0.0, box.z1})
      if (ground_under(feet + Vec{x, 1, z}, deepest_step + 1)) return false;
  return true;
}

// Whether it has to brake now to stand so far on.
bool is_ending(Object seat, double left) {
  const bool rolls_far = is_on_rails(seat);
  const double speed = speed_of(seat), braking = rolls_far ? 2.5 : 4, reaction = rolls_far ? 0.5 : 0;
  return speed * speed > braking * (left - reaction * speed);
}

// It stops slowly, and would sink or fall there. A bank holds it up, and the water that falls over an edge doesn't.
bool glides_into_danger(Object boat) {
  constexpr double braking = 5, over_edge = 2;
  const double speed = speed_of(boat), stops_within = 2 + speed * speed / braking;
  const Vec course = normalize(flat(velocity_of(boat)));
  for (double ahead = 1; ahead < stops_within && !is_on_rails(boat); ++ahead) {
    const Vec there = boat.pos() + course * ahead;
    if (is_below_water(boat, there) || is_over_fall(there) || is_over_drop(boat, there + course * over_edge))
      return true;
    if (def_at(node_at(there)).walkable) return false;
  }
  return false;
}

// What it would come to before it can be stopped.
std::string danger_ahead(Player rider, Object seat, Vec way) {
  if (is_creature(seat)) {
    constexpr double reaction = 0.2, still = 0.25;  // seconds
    const double speed = speed_of(seat), stops_within = speed < still ? 0 : reaction * (1 + speed);
    for (const double ahead : {stops_within / 2, stops_within})
      if (const std::string danger = danger_on_mount(rider, seat.pos() + way * ahead); !danger.empty()) return danger;
    return "";
  }
  if (is_below_water(seat, seat.pos())) return "a waterfall";
  for (const double ahead : {1.0, 2.0})
    if (const std::string harm = harm_at(rider, rider.pos() + way * ahead); !harm.empty()) return harm;
  constexpr double stops_within = 2;
  return is_over_fall(seat.pos() + way) || is_over_drop(seat, seat.pos() + way * stops_within) ? deep_drop : "";
}

// At each stop an animal glides on a little: from an edge it doesn't set out towards it. In the midst of danger it may.
std::string danger_at_edge(Player rider, Object mount, Vec way) {
  constexpr double glides = 0.7, out_of_it = 2;
  const auto danger = [&](double ahead) { return danger_on_mount(rider, mount.pos() + way * ahead); };
  if (danger(0).empty()) return danger(glides);
  return danger(-out_of_it).empty() ? danger(out_of_it) : "";
}

// Or its first steps would lead where it looked before.
void turn_round(Hand& hand) {
  constexpr int longest = 20;  // steps
  constexpr double little = 0.1;
  double before = seat_of(hand).yaw() + std::numbers::pi;
  const auto turns = [&] {
    const double yaw = seat_of(hand) ? seat_of(hand).yaw() : before;
    return std::abs(std::remainder(yaw - std::exchange(before, yaw), 2 * std::numbers::pi)) > little;
  };
  hand.keys({});
  for (int i = 0; i < longest && turns(); ++i) hand.wait(tick);
}

// There it goes slowly, or a wide turn would lead into it.
bool is_beside_danger(Player rider, Object mount) {
  constexpr double near = 1.2, until_slow = 0.35;  // seconds
  const auto is_danger = [&](Vec off) { return !danger_on_mount(rider, mount.pos() + off).empty(); };
  for (const double x : {-near, 0.0, near})
    for (const double z : {-near, 0.0, near})
      if ((x != 0 || z != 0) && is_danger({x, 0, z})) return true;
  return is_danger(flat(velocity_of(mount)) * until_slow);
}

// Who paddles gathers way slowly.
Vec way_during_fuse(Player rider) {
  constexpr double push = 1.5;  // nodes a second, each second
  const Object seat = rider.parent();
  const Vec gliding = flat(velocity_of(seat)) * fuse_of_creature;
  if (is_creature(seat) || is_on_rails(seat)) return gliding;
  const int paddles = static_cast<int>(rider.holds(Key::up)) - static_cast<int>(rider.holds(Key::down));
  return gliding + yaw_direction(seat.yaw()) * (paddles * push * fuse_of_creature * fuse_of_creature / 2);
}

// What hisses so near that its fuse would burn down before they are away; "" when nothing does.
std::string hiss_beside(Player rider) {
  constexpr double near = 6;
  if (!rider.parent()) return "";
  const double safe = is_creature(rider.parent()) ? 4 : 6;  // no boat outruns who comes after it
  const Vec then = rider.pos() + way_during_fuse(rider);
  const std::vector<Vec> fuses = burning_fuses(rider);
  if (std::ranges::none_of(fuses, [&](Vec place) {
        return distance(place, rider.pos()) < near && distance(place, then) < safe;
      }))
    return "";
  const std::string heard = newly_hissing(rider, {});
  return heard.empty() ? still_hisses : heard;  // since an earlier line
}

// Until it stands still, or something startles its rider.
template <class Startled> void rein_in(Hand& hand, Key brake, Startled is_startled) {
  constexpr int longest_braking = 50;
  const double slow = seat_of(hand) && is_on_rails(seat_of(hand)) ? 0.05 : 0.6;  // a cart would roll on for long
  if (const Object seat = seat_of(hand); seat && is_creature(seat)) brake = speed_ahead(seat) > 0 ? Key::down : Key::up;
  hand.keys({brake});
  const auto speed = [&] { return flat(velocity_of(seat_of(hand))); };
  const Vec course = seat_of(hand) ? normalize(speed()) : Vec();
  const auto glides = [&] { return dot(speed(), course) > slow; };  // a strong one would soon go backwards
  for (int i = 0; i < longest_braking && seat_of(hand) && glides() && !is_startled(); ++i) hand.wait(tick);
  // It would glide on for seconds, and out of a portal. A strong one needs no more than a touch of the reins.
  constexpr int most_touches = 10;
  constexpr double touch = 0.02, still = 0.25;
  const auto ahead = [&] { return seat_of(hand) && is_creature(seat_of(hand)) ? speed_ahead(seat_of(hand)) : 0; };
  for (int i = 0; i < most_touches && std::abs(ahead()) > still && !is_startled(); ++i) {
    hand.keys({ahead() > 0 ? Key::down : Key::up});
    hand.wait(touch, touch);
  }
  hand.keys({});
  hand.wait(tick);
}

// A cart keeps to its rails, or waits for a push.
std::string what_stops(Object seat) {
  return is_on_rails(seat) ? cat(called(seat), ", which doesn't go there") : before_seat(seat);
}

// A mount or boat goes where it wants; its rider holds the keys and looks ahead. The keys are asked for with how many
// steps it hasn't got on.
template <class Ends, class Keys> Walk ride_on(Hand& hand, Key brake, double length_of_way, Ends ends, Keys keys) {
  const Vec start = hand.player().pos();
  const double breath = hand.player().breath();
  Wounds wounds(hand.player());
  const Captions heard = captions_of(hand.player());
  UnderFire fire(hand.player());
  const std::string ridden = called(seat_of(hand));
  // Who rides away from what has just struck their mount gets nowhere when each blow stops them; nor does who is struck
  // again and again in one place. A mount that is almost dead has only the way ahead.
  constexpr double recently = 8, enough = 0.5, weak = 8, far = 12;  // seconds; health; nodes
  const Object mount = seat_of(hand);
  const auto hurt = since_wound_of_mount(hand.player());
  const bool flees = hurt && *hurt < recently && is_creature(mount) && length_of_way > far;
  const double health = flees ? health_of(mount) : 0, least = health > weak ? health * enough : 0,
               least_of_rider = hand.player().health() * enough;
  // Nor does a boat or cart get away from an archer. At each blow only the weak look up.
  constexpr double safe = 0.67, few = 4;
  const auto wound = since_wound(hand.player());
  const bool is_shot_at = !is_creature(mount) && wound && *wound < recently && last_attacker(hand.player());
  const double least_under_fire = std::max(few, hand.player().health() * safe);
  std::array<Vec, 5> passed;  // where they were in the last moments: before a wall a mount only jumps
  passed.fill(start);
  const auto flees_on = [&](Player rider) {
    constexpr double little = 0.6;
    if (is_shot_at && rider.parent() == mount && last_attacker(rider))
      return rider.health() > least_under_fire && !is_worn_down(rider);
    return flees && rider.parent() == mount && length(flat(rider.pos() - passed.front())) > little &&
           health_of(mount) > least && rider.health() > least_of_rider;
  };
  Walk result;
  const auto look_out_for_fire = [&] {
    fire.look_out();
    const std::string danger = fire.danger();
    if (danger.empty()) return;
    result.stopped_by = danger;
    result.is_under_fire = true;
  };
  if (ends(result)) return result;  // the brake would drive off whoever stands there
  // From where there is danger anyway it may go on.
  bool is_in_danger = !danger_ahead(hand.player(), seat_of(hand), {0, 0, 0}).empty();
  Vec rested = start;  // a boat on land creeps off slowly
  for (int stuck = 0, still = 0; result.stopped_by.empty() && !ends(result);) {
    const Object seat = seat_of(hand);
    const Controls wanted = keys(stuck);
    if (flies_on(seat)) hand.keys({speed_ahead(seat) > 0 ? Key::down : Key::up});
    else hand.keys(wanted);
    hand.wait(tick);
    const Player rider = hand.player();
    const Vec now = rider.pos();
    std::ranges::rotate(passed, passed.begin() + 1);
    passed.back() = now;
    const bool turns = !rider.holds(Key::up) && !rider.holds(Key::down);
    still = distance(rested, now) < 0.05 ? still + 1 : 0;
    stuck = still && !turns ? stuck + 1 : 0;
    if (!stuck) rested = now;
    result.nodes = length(flat(now - start));
    if (rider.parent() == seat) {
      is_in_danger = is_in_danger && !danger_ahead(rider, seat, {0, 0, 0}).empty();
      if (!is_in_danger) result.stopped_by = danger_ahead(rider, seat, normalize(flat(velocity_of(seat))));
    }
    if (stuck > patience) result.stopped_by = rider.parent() ? what_stops(rider.parent()) : "something";
    if (!rider.parent() && result.stopped_by.empty()) {
      result.stopped_by = cat("the loss of your ", ridden);
      hand.keys({});  // or they would swim on, and sail off in the next boat into which they get
    }
    if (lacks_air(rider, breath)) result.stopped_by = "lack of air";
    if (const std::string danger = danger_of_friends(rider); !danger.empty()) result.stopped_by = danger;
    if (const std::string hiss = hiss_beside(rider);
        !hiss.empty() && (is_creature(rider.parent()) || still > setting_out || !newly_hissing(rider, heard).empty()))
      result.stopped_by = hiss;
    look_out_for_fire();
    const std::string wound = wounds.told();
    if (!wound.empty() && !flees_on(rider) && (!is_in_danger || rider.health() <= 0)) result.stopped_by = wound;
  }
  const auto is_beside_fuse = [&] { return !hiss_beside(hand.player()).empty(); };
  // Under fire nobody takes the speed from their boat or mount, with which the next line gets them away.
  const auto glides_on = [&](Object seat) {
    if (is_creature(seat)) return result.is_under_fire && !is_beside_fuse() && !is_beside_danger(hand.player(), seat);
    const bool flees = result.is_under_fire || result.stopped_by == "a wound";
    return flees && is_afloat(seat.pos()) && !glides_into_danger(seat);
  };
  if (const Object seat = seat_of(hand); seat && glides_on(seat)) {
    hand.keys({});
    return result;
  }
  if (is_beside_fuse()) {
    run_from_fuses(hand);
    if (const std::string hurt = hurt_of_friends(hand.player()); !hurt.empty()) result.stopped_by = hurt;
  }
  if (!seat_of(hand)) return result;
  rein_in(hand, brake, is_beside_fuse);
  if (result.stopped_by.empty()) look_out_for_fire();  // what came meanwhile is no news to the next leg
  return result;
}

// Leads an animal from place to place: it goes where its rider looks.
class Reins {
 public:
  Reins(Hand& hand, std::vector<Vec> places) : hand_(hand), places_(std::move(places)), from_(seat_of(hand).pos()) {}

  Controls keys(int stuck) {
    constexpr double ahead = 1, askew = 0.6, straight = 0.15, slow = 1, careful = 2, surplus = 0.7;
    const Object mount = seat_of(hand_);
    const double passed = std::max(0.0, passed_of_leg());
    const Vec towards = from_ + way_of_leg() * std::min(passed + ahead, length_of_leg());
    const double yaw = yaw_of(flat(towards - mount.pos()));
    hand_.turn(yaw * degrees, hand_.player().look_pitch() * degrees);
    const double off = std::abs(std::remainder(yaw - mount.yaw(), 2 * std::numbers::pi));
    const bool is_careful = is_beside_danger(hand_.player(), mount);
    const double speed = speed_ahead(mount), most = is_careful ? careful : most_speed(length_of_leg() - passed);
    Controls keys;
    if (speed > slow && (off > askew || speed > most + surplus)) keys.set(Key::down);
    else if (off < (is_careful && speed < slow ? straight : askew)) keys.set(Key::up);
    const bool is_below = places_[next_].y > mount.pos().y + 0.5;
    if (stuck > hesitation && is_below) keys.set(Key::jump);
    return keys;
  }

  bool is_there() {
    constexpr double near = 0.3;
    while (length_of_leg() - passed_of_leg() < near) {
      if (is_last()) return true;
      from_ = places_[next_++];
    }
    return false;
  }
  Vec next_step() const { return seat_of(hand_).pos() + way_of_leg(); }
  // It runs to and fro before something.
  bool is_in_vain() {
    constexpr int patience = 30;
    constexpr double onwards = 0.3;
    const double passed = passed_of_leg();
    const bool gets_on = next_ > farthest_ || passed > most_passed_ + onwards;
    if (gets_on) {
      farthest_ = next_;
      most_passed_ = passed;
    }
    waited_ = gets_on ? 0 : waited_ + 1;
    return waited_ > patience;
  }
  // It was pushed away, or has fallen.
  bool is_off_trail() const {
    constexpr double far = 1.5;
    const Vec here = seat_of(hand_).pos();
    return distance(flat(here), flat(from_ + way_of_leg() * std::clamp(passed_of_leg(), 0.0, length_of_leg()))) > far;
  }

 private:
  Vec leg() const { return flat(places_[next_] - from_); }
  double length_of_leg() const { return length(leg()); }
  Vec way_of_leg() const { return normalize(leg()); }
  double passed_of_leg() const { return dot(flat(seat_of(hand_).pos() - from_), way_of_leg()); }
  bool is_last() const { return next_ + 1 == places_.size(); }

  // Slowly round a corner: between trunks there is no room to cut it.
  double most_speed(double left) const {
    constexpr double at_corner = 2, straight_on = 0.9, braking = 12, reaction = 0.3;
    const double turn = is_last() ? -1 : dot(way_of_leg(), normalize(flat(places_[next_ + 1] - places_[next_])));
    if (turn > straight_on) return 1e9;
    const double then = is_last() ? 0 : at_corner * (1 + std::max(0.0, turn));
    return std::sqrt(then * then + 2 * braking * std::max(0.0, left - reaction));
  }

  Hand& hand_;
  const std::vector<Vec> places_;
  std::size_t next_ = 0, farthest_ = 0;
  double most_passed_ = 0;
  int waited_ = 0;
  Vec from_;
};

// From place to place. Boats are turned by the keys and glide on for long.
class Steering {
 public:
  Steering(Hand& hand, std::vector<Vec> places, double there = near)
      : hand_(hand), places_(std::move(places)), there_(there), nearest_(away()) {}

  static constexpr double near = 1.5;

  Controls keys() {
    constexpr double askew = 0.1, far_askew = 0.6, slow = 1;
    const Object seat = seat_of(hand_);
    const double yaw = yaw_of(way()), speed = speed_of(seat);
    hand_.turn(yaw * degrees, hand_.player().look_pitch() * degrees);
    const double off = std::remainder(yaw - seat.yaw(), 2 * std::numbers::pi);
    off_course_ = std::abs(off);
    if (is_on_rails(seat)) return keys_on_rails(seat);
    Controls keys;
    if (off > askew) keys.set(Key::left);
    if (off < -askew) keys.set(Key::right);
    const bool is_turning = std::abs(off) > far_askew;
    if (speed > slow && (is_turning || is_ending(seat, left_to_stop()) || glides_into_danger(seat)))
      keys.set(speed_ahead(seat) > 0 ? Key::down : Key::up);
    else if (!is_turning || speed_ahead(seat) < 0) keys.set(Key::up);  // going back it turns the other way
    return keys;
  }
  bool is_there() {
    // Who is fast would turn back, or circle round the place.
    while (!is_last() && (away() < near_next() || length(way_to(next_ + 1)) < away() || has_missed())) {
      ++next_;
      nearest_ = away();
      least_off_course_ = std::numbers::pi;
      waited_ = 0;
    }
    return is_last() && away() < there_;
  }
  // Such as a cart, which keeps to its rails. A boat on land turns slowly.
  bool is_in_vain() {
    constexpr int patience = 80;
    constexpr double turned = 0.3;
    const bool gets_on = away() < nearest_ - near || off_course_ < least_off_course_ - turned;
    waited_ = gets_on ? 0 : waited_ + 1;
    if (gets_on) {
      nearest_ = std::min(nearest_, away());
      least_off_course_ = std::min(least_off_course_, off_course_);
    }
    return waited_ > patience;
  }

 private:
  Vec way() const { return way_to(next_); }
  Vec way_to(std::size_t place) const { return flat(places_[place] - seat_of(hand_).pos()); }
  double away() const { return length(way()); }
  bool is_last() const { return next_ + 1 == places_.size(); }
  // A fast boat takes a bend so wide that it would turn back, perhaps to where it can't stop.
  bool has_missed() const {
    constexpr double wide = 12;
    return away() < wide && is_open_water(seat_of(hand_), places_[next_ + 1]);
  }
  // In a canal there is no room to cut a corner.
  double near_next() const { return is_in_canal(places_[next_]) ? 0.3 : near; }
  bool is_bend(std::size_t place) const {
    constexpr double straight_on = 0.9;
    const Vec before = place ? places_[place - 1] : seat_of(hand_).pos();
    const Vec to = flat(places_[place] - before), on = flat(places_[place + 1] - places_[place]);
    return is_in_canal(places_[place]) && dot(normalize(to), normalize(on)) < straight_on;
  }
  double left_to_stop() const {
    double way = away();
    for (std::size_t i = next_; i + 1 < places_.size() && !is_bend(i); ++i)
      way += length(flat(places_[i + 1] - places_[i]));
    return way;
  }
  // A cart sets out to where its driver looks, once it stands.
  Controls keys_on_rails(Object cart) const {
    constexpr double slow = 1;
    const bool is_leaving = dot(velocity_of(cart), way()) < 0;
    const bool brakes = is_leaving || (speed_of(cart) > slow && is_ending(cart, left_to_stop()));
    Controls keys;
    keys.set(brakes ? Key::down : Key::up);
    return keys;
  }

  Hand& hand_;
  const std::vector<Vec> places_;
  const double there_;  // how near to the last place one ends
  std::size_t next_ = 0;
  double nearest_, off_course_ = std::numbers::pi, least_off_course_ = off_course_;
  int waited_ = 0;
};

// Their cart would only be thrown back.
std::string friend_on_rails(Object cart, Vec goal) {
  constexpr double close = 2, high = 1.5;
  for (const Player& other : players()) {
    const Vec off = other.pos() - cart.pos();
    const bool is_ahead =
        length(flat(off)) < close && std::abs(off.y) < high && dot(flat(off), flat(goal - cart.pos())) > 0;
    if (is_ahead && !other.parent() && def_at(node_at(other.pos() + Vec{0, 0.1, 0})).groups["rail"])
      return called(other);
  }
  return "";
}

Walk sail_once(Hand& hand, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  constexpr double off_bank = 2;  // where it would glide past a place and turn back
  constexpr double under_way = 24;
  std::optional<Vec> stage;  // on the way round an island: one looks for the next before the boat would brake there
  std::optional<Steering> steering;
  bool follows_bank = false;
  const auto set_out = [&] {
    stage = next_at_sea(seat_of(hand), goal);
    const std::vector<Vec> places = way_over_water(seat_of(hand), stage.value_or(goal));
    follows_bank = places.back() != stage.value_or(goal);
    steering.emplace(hand, places, follows_bank ? off_bank : Steering::near);
  };
  set_out();
  const auto ends = [&](Walk& result) {
    const Object seat = seat_of(hand);
    if (seat && stage && length(flat(*stage - seat.pos())) < under_way) set_out();
    if (!seat || steering->is_there()) return true;
    if (follows_bank && will_do(hand.player().pos())) return true;
    if (is_on_rails(seat)) result.stopped_by = friend_on_rails(seat, goal);
    if (!result.stopped_by.empty()) return true;
    if (!steering->is_in_vain()) return false;
    const std::string before = what_stops(seat);
    result.stopped_by = before == "something" ? cat(called(seat), ", which doesn't go there") : before;
    return !result.stopped_by.empty();
  };
  return ride_on(hand, Key::down, 0, ends, [&](int) { return steering->keys(); });
}

// Nothing has befallen the rider since.
class Calm {
 public:
  explicit Calm(Player rider) : rider_(rider) {}
  bool lasts() const {
    return rider_.parent() && wounds_.told().empty() && !lacks_air(rider_, breath_) &&
           danger_of_friends(rider_).empty() && hiss_beside(rider_).empty();
  }

 private:
  const Player rider_;
  const double breath_ = rider_.breath();
  mutable Wounds wounds_{rider_};
};

// A boat goes where it points, and its rider means where they look.
Walk turn_boat(Hand& hand) {
  constexpr int longest = 150;  // steps
  constexpr double askew = 0.05, slow = 0.3;
  const double yaw = hand.player().look_yaw();
  const auto off = [&] { return std::remainder(yaw - seat_of(hand).yaw(), 2 * std::numbers::pi); };
  int steps = 0;
  const auto ends = [&](Walk&) { return !seat_of(hand) || std::abs(off()) < askew || ++steps > longest; };
  return ride_on(hand, Key::down, 0, ends, [&](int) {
    const double speed = speed_ahead(seat_of(hand));
    Controls keys;
    keys.set((off() > 0) == (speed >= 0) ? Key::left : Key::right);  // going back it turns the other way
    if (std::abs(speed) > slow) keys.set(speed > 0 ? Key::down : Key::up);
    return keys;
  });
}

// From a corner of the bank, as long as nothing is behind it.
void paddle_back(Hand& hand) {
  constexpr int longest = 20;  // steps
  const auto is_safe = [&] { return seat_of(hand) && !glides_into_danger(seat_of(hand)); };
  hand.keys({Key::down});
  for (int i = 0; i < longest && is_safe(); ++i) hand.wait(tick);
}

constexpr const char* get_off = ": get off first";
// "the shore: get off first" where there is land beside the boat, "Ice: get off first" on a frozen river or sea.
std::string shore_beside(Object boat) {
  constexpr int near = 2;
  const Pos water = node_at(boat.pos());
  std::string beside;
  for (int x = -near; x <= near; ++x)
    for (int z = -near; z <= near; ++z)
      for (const int y : {-1, 0}) {
        const Pos land = water + Pos{x, y, z};
        if (!def_at(land).walkable || def_at(land.above()).walkable || def_at(land.above(2)).walkable) continue;
        if (def_at(land).groups["ice"]) return cat(called_at(land), get_off, "; a boat placed on it glides there, too");
        const bool is_floe = def_at(land.below()).liquid != Liquid::none;
        if (beside.empty() || !is_floe) beside = cat(is_floe ? called_at(land) : "the shore", get_off);
      }
  return beside;
}

// A place on a lake above the waterfall is no land, either.
bool is_over_water(Vec place, double height) {
  constexpr int far = 8;
  for (int up = -far; up <= far; ++up)
    if (is_swum_in(def_at(node_at({place.x, height + up, place.z})))) return true;
  return false;
}

// It doesn't come up again, and would sail on along the bottom until its riders drown.
bool is_sunken(Object boat) { return !boat[rises_in_water] && !is_on_rails(boat) && is_below_water(boat, boat.pos()); }

Walk sail_to(Hand& hand, Vec goal, const std::function<bool(Vec feet)>& will_do) {
  constexpr int tries = 4;
  const Vec start = hand.player().pos();
  const Calm calm(hand.player());
  Walk result = sail_once(hand, goal, will_do);
  const auto leads_on = [&] {  // on the ice only round what stands there
    if (is_sunken(seat_of(hand))) return false;
    return is_afloat(seat_of(hand).pos()) || way_over_water(seat_of(hand), goal).size() > 1;
  };
  for (int i = 1; i < tries && !result.stopped_by.empty() && !result.is_under_fire && calm.lasts() && leads_on(); ++i) {
    paddle_back(hand);
    result = sail_once(hand, goal, will_do);
  }
  result.nodes = length(flat(hand.player().pos() - start));
  const Object boat = seat_of(hand);
  const double nearer = length(flat(goal - start)) - length(flat(goal - hand.player().pos()));
  const bool goes_no_nearer = boat && nearer < 1 && result.stopped_by.empty() && !will_do(hand.player().pos());
  if (goes_no_nearer && is_afloat(boat.pos()) && !is_over_water(goal, boat.pos().y))
    result.stopped_by = shore_beside(boat);
  const bool is_before_wall = boat && !is_on_rails(boat) && result.stopped_by == before_seat(boat);
  if (is_before_wall && !contains(result.stopped_by, get_off)) result.stopped_by += get_off;
  return result;
}

bool has_head_in_water(Player rider) { return def_at(node_at(rider.eye_pos())).drowning > 0; }
// Who sits behind is taken along, and a boat at the bottom of a lake would only take them further from the air.
std::string reason_to_stay(Player rider) {
  const Object seat = rider.parent(), *other = seat[steered_by];
  if (other && *other && *other != rider) return cat(called(*other), ", who steers");
  const bool is_sunken = !is_creature(seat) && !is_on_rails(seat) && !seat[rises_in_water] && has_head_in_water(rider);
  return is_sunken ? cat(called(seat), sunken_seat) : "";
}

std::string told_after_flight(Player rider) {
  const std::string hurt = hurt_of_friends(rider);
  return hurt.empty() ? still_hisses : hurt;
}

// A boat or cart gathers way too slowly, also for who only sits behind.
bool gets_off_to_run(Hand& hand) {
  if (is_creature(seat_of(hand)) || hiss_beside(hand.player()).empty()) return false;
  run_from_fuses(hand);
  return true;
}

}  // namespace

Wounds::Wounds(Player rider) : rider_(rider) { told(); }

std::string Wounds::told() {
  const Object seat = rider_.parent(), before = std::exchange(mount_, seat && is_creature(seat) ? seat : Object());
  const double had = std::exchange(health_, rider_.health()),
               mount_had = std::exchange(health_of_mount_, mount_ ? health_of(mount_) : 0);
  if (health_ < had) return "a wound";
  return mount_ && mount_ == before && health_of_mount_ < mount_had ? cat("a wound of your ", called(mount_)) : "";
}

Walk ride(Hand& hand, double nodes, Key key) {
  if (gets_off_to_run(hand)) return {.stopped_by = told_after_flight(hand.player())};
  if (const std::string reason = reason_to_stay(hand.player()); !reason.empty()) return {.stopped_by = reason};
  if (is_creature(seat_of(hand)) && (key == Key::up || key == Key::down)) {
    if (hiss_beside(hand.player()).empty()) turn_round(hand);
    const Player rider = hand.player();
    const Vec way = yaw_direction(rider.look_yaw()) * (key == Key::up ? 1 : -1);
    const std::string danger = rider.parent() ? danger_at_edge(rider, rider.parent(), way) : "";
    if (!danger.empty() && !hiss_beside(rider).empty()) run_from_fuses(hand);
    if (!danger.empty()) return {.stopped_by = danger};
  }
  const bool is_boat = !is_creature(seat_of(hand)) && !is_on_rails(seat_of(hand));
  if (is_boat && (key == Key::up || key == Key::down))
    if (const Walk turned = turn_boat(hand); !turned.stopped_by.empty()) return turned;
  constexpr int patience = 60;  // steps: a horse jumps for ever at what it can't get over
  constexpr double little = 0.2;
  const Vec start = hand.player().pos();
  double farthest = 0;
  int waited = 0;
  const auto ends = [&](Walk& ridden) {
    waited = ridden.nodes > farthest + little ? 0 : waited + 1;
    if (!waited) farthest = ridden.nodes;
    const Object seat = seat_of(hand);
    if (waited > patience) ridden.stopped_by = seat ? before_seat(seat) : "something";
    return ridden.nodes >= nodes || waited > patience;
  };
  const Key brake = key == Key::up ? Key::down : key == Key::down ? Key::up : key == Key::left ? Key::right : Key::left;
  Walk ridden = ride_on(hand, brake, nodes, ends, [=, &hand](int stuck) {
    constexpr double slow = 1;
    const Object seat = seat_of(hand);
    const double left = nodes - length(flat(hand.player().pos() - start));
    const bool brakes =
        !is_creature(seat) && speed_of(seat) > slow && (is_ending(seat, left) || glides_into_danger(seat));
    Controls keys;
    keys.set(brakes ? brake : key);
    if (stuck > hesitation) keys.set(Key::jump);
    return keys;
  });
  const Object seat = seat_of(hand);
  const std::string shore = seat && is_afloat(seat.pos()) ? shore_beside(seat) : "";
  if (ridden.stopped_by == "something" && !shore.empty()) ridden.stopped_by = shore;
  return ridden;
}

Walk ride_to(Hand& hand, Vec goal, const std::function<bool(Vec feet)>& will_do, bool stays_out, double longest) {
  if (gets_off_to_run(hand)) return {.stopped_by = told_after_flight(hand.player())};
  if (const std::string reason = reason_to_stay(hand.player()); !reason.empty()) return {.stopped_by = reason};
  if (!is_creature(seat_of(hand))) return sail_to(hand, goal, will_do);
  constexpr int tries = 5, most_ways = 40;  // down a cliff it stops at each ledge
  const Vec start = hand.player().pos();
  if (!hiss_beside(hand.player()).empty()) run_from_fuses(hand);
  if (!seat_of(hand)) return {.stopped_by = told_after_flight(hand.player())};
  const Calm calm(hand.player());
  // Among several that hiss, each time they turn back they are driven farther off.
  const auto is_driven_off = [&] {
    constexpr double far = 16;
    return length(flat(goal - hand.player().pos())) > length(flat(goal - start)) + far;
  };
  const bool is_evening = time_of_day() >= evening;
  std::vector<Vec> shut;  // there it didn't go on, whatever it looked like
  Walk result;
  double nearest = any_height;
  for (int i = 0, in_vain = 0; i < most_ways && (!i || calm.lasts()) && seat_of(hand); ++i) {
    const double height = seat_of(hand).pos().y;
    const Way trail = find_trail(hand.player(), goal, will_do, stays_out, shut);
    const double long_way = length_of(trail, seat_of(hand).pos());
    if (trail.arrives && long_way > longest) {
      result = {.way_round = long_way};
      break;
    }
    const double left = long_way + length(flat(goal - trail.places.back()));
    in_vain = left < nearest - 1 ? 0 : in_vain + 1;
    nearest = std::min(nearest, left);
    if (in_vain == tries) break;
    Reins reins(hand, trail.places);
    bool is_lost = false;
    const auto ends = [&](Walk& ridden) {
      if (!seat_of(hand) || reins.is_there() || (!is_evening && time_of_day() >= evening)) return true;
      is_lost = reins.is_off_trail();
      if (!is_lost && reins.is_in_vain()) ridden.stopped_by = before_seat(seat_of(hand));
      return is_lost || !ridden.stopped_by.empty();
    };
    result = ride_on(hand, Key::down, left, ends, [&](int stuck) { return reins.keys(stuck); });
    if (result.is_under_fire) break;
    // Out of a hole it may come with a jump, and sees the way only then.
    const bool has_come_up = !i && seat_of(hand) && seat_of(hand).pos().y > height + 1 && !will_do(seat_of(hand).pos());
    if (has_come_up && result.stopped_by.empty() && result.nodes < 2) continue;
    if (!is_lost && result.stopped_by.empty()) break;
    const bool has_fled = result.stopped_by.starts_with('"') || result.stopped_by == still_hisses;
    if (has_fled && is_driven_off()) break;
    const bool is_on_ledge = result.stopped_by == deep_drop && result.nodes > 0.5;  // from where it can go on
    if (!is_lost && !has_fled && !is_on_ledge && seat_of(hand)) shut.push_back(reins.next_step());
  }
  if (!result.stopped_by.empty() && seat_of(hand) && !burning_fuses(hand.player()).empty()) {
    const std::vector<Vec> way = find_trail(hand.player(), goal, will_do, stays_out, shut).places;
    tell_defence(hand.player(), fuse_on_way(hand.player(), way));
  }
  result.nodes = length(flat(hand.player().pos() - start));
  return result;
}

}  // namespace engine
