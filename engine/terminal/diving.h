// The air of who dives. Short of it, one swims to the air that is reached soonest, up, down or sideways. What shuts the
// way up is opened instead when breath and health don't reach so far.
#pragma once
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <vector>
#include "engine/terminal/walk.h"

namespace engine {

// The middle of the room that a body has around the middle of a node: the leaf of an open hatch or door takes a part of
// it.
std::optional<Vec> middle_of_room(Vec feet, const std::function<bool(Vec feet)>& fits, double widest = 0.2);

// Such as a gate or hatch in the water, open or shut: there nobody swims, and so nobody rises through it.
bool is_gap(Pos pos);

// Past the rungs of a ladder, up which a swimmer would rise on.
bool has_water_over(Pos head);

// Monsters that swim near it strike whoever comes there for breath.
bool is_guarded(Vec air);

struct WayToAir {
  std::vector<Vec> places;  // of the feet, one after the other
  double nodes = 0;         // straight up they would take as long: one rises and swims ahead at once
  bool only_rises = false;
  bool ends_below_lid = false;  // that they can break
  bool passes_air = false;      // and only ends where it ends
};
// Where one breathes in a door that stands in the water there: on a ladder or afloat right below it, say.
std::optional<Vec> air_in_door(Vec place);
// Round ice, decks and boats, as far as breath and health reach. Straight up also from farther below.
std::optional<WayToAir> way_to_air(Player player);
// To that beside their goal, as far as their breath lasts.
std::optional<WayToAir> way_to_air_near(Player player, Vec goal);
// To that from which it is least far to their goal, as far as their breath lasts; nothing when none lies nearer to it.
std::optional<WayToAir> way_to_air_towards(Player player, Vec goal);
// To that which they have named with its height, as an answer does.
std::optional<WayToAir> way_to_named_air(Player player, Vec place);

// From one air to the next, such as doors and ladders on the bottom, and on foot through the dry rooms between. It ends
// under water only where they still come back from.
struct LongDive {
  struct Leg {
    WayToAir way;
    bool is_on_foot = false;
  };
  std::vector<Leg> legs;
  bool arrives = false;      // else as near as they get
  bool ends_in_air = false;  // where they want to
};
LongDive long_dive_to(Player player, Vec goal);

// As in a tunnel under the sea: who digs there wants to know when that comes in.
bool is_dry_in_dark(Player player);
std::string water_come_in(Player player);  // "Flowing Water", or "", also for who has gone to a pond

// What a diver who rises from there meets before they have air, such as a deck, the ice or their own boat.
std::optional<Collision> lid_over(Player player, Vec feet);
// What can be broken or opened before they would be at other air, for which their breath doesn't last.
struct Opening {
  Collision lid;
  double seconds = 0;  // also for the way there
  std::string tool{};  // to take into the hand first, or ""
  WayToAir way{};      // no places when they only have to rise
};
std::optional<Opening> lid_to_open(Player player);

// Whether a diver has to set out for the air now, as it is so far away that a breath later they would run out of
// theirs.
bool must_come_up(Player player);
bool must_rise(Player player);  // that, straight up, and they don't yet
// That, once they have begun to breathe out, or no more than half of their breath left.
bool is_short_of_air(Player player);
bool gets_up_in_time(Player player);     // who rises already
bool breathes_on_ladder(Player player);  // also under water, where they hang as long as they press no key
// At which whoever floats below the rung in a hole keeps their head in its air; higher they would climb on into the
// water above it. Nothing for who doesn't float there.
std::optional<double> height_below_rung(Player player);

// Where whoever floats above a diver who is short of air lets them up.
std::optional<Vec> place_to_make_room(Player player);

// Leads a diver along such a way, a step after the other.
class Diver {
 public:
  Diver(Player player, WayToAir way) : player_(player), way_(std::move(way)) {}
  // The keys for the next step, after a turn to where it leads. Nothing once they have air, or get no farther.
  std::optional<Controls> next();
  Pos next_node() const { return node_at(way_.places[passed_] + Vec{0, 0.1, 0}); }
  std::optional<double> yaw_towards(Vec place, Controls keys) const;  // nothing once they are there
  double left() const;                                                // nodes

 private:
  std::optional<double> yaw_to_let_past() const;

  Player player_;
  WayToAir way_;
  std::size_t passed_ = 0;
  double nearest_ = std::numeric_limits<double>::infinity();
  int held_up_ = 0, lets_past_ = 0;  // steps
  int times_let_past_ = 0;
};
// Of who is short of air and wouldn't get it by rising, nor by what they can open. Whom nobody plays opens nothing.
std::optional<WayToAir> way_beside_lid(Player player, bool opens = true);
// That way, or such a one.
Walk swim_to_air(Hand& hand, const std::function<bool()>& ends = {}, std::optional<WayToAir> way = {});

}  // namespace engine
