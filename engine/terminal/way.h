// Ways over land as somebody sees them who watches the ground: where one can stand, what would hurt, how to get there.
#pragma once
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>
#include "engine/objects/player.h"

namespace engine {

// Nodes that are deeper don't let one get back up.
inline constexpr double deepest_step = 3.5;
inline constexpr const char* deep_drop = "a deep drop";
inline constexpr const char* no_way_back = ", from which no way leads back up";

// What would hurt a player whose feet are there, such as "Lava Source"; "" when nothing would.
std::string harm_at(Player player, Vec feet);

// Whether something that goes off under one's feet, or carries them away, lies close beside them, or under them.
bool is_beside_trap(Vec feet);

bool is_portal(Pos pos);
bool sees_daylight(Pos head);  // by day
bool is_ceiling(Pos pos);      // and not the crown of a tree
bool has_roof(Vec feet);

bool is_web(const ItemDef& def);  // in which one sinks slowly, and has air
bool is_under_water(Vec feet);    // also the head
bool has_water_beside(Vec feet);  // over their head, as in an open door on the bottom of the sea
// Who has dived goes on under water to a place close by that lies there, too, as long as they have the air. Who sneaks
// also goes far.
bool stays_below(Player player, Vec goal);

bool has_room(Player player, Vec feet);  // between the nodes there; others step aside
bool has_room(const Box& body);
std::optional<Pos> node_before(Player player, Vec feet);  // the lowest that leaves them no room there

// Whether a door or gate stands across the gap between two walls, so that one passes beside it while it is closed.
bool leaves_gap(Pos door);

// Before a doorway two high, such as snow or a slab on its step: over that nobody gets through below the lintel.
std::optional<Pos> thing_before_door(Pos door);

struct Ground {
  double height = 0;
  bool is_held = false;  // by water, a ladder or the like
};
// What a player comes to stand on who is there, at most `deep` nodes below; nothing when there is none.
std::optional<Ground> ground_under(Vec feet, double deep);
bool is_dry_room_in_sea(Player player, Vec feet);  // such as a house of glass on the bottom

// Whether one runs or jumps from there to there: over a hole that is one wide, or past a corner on a steep slope.
bool is_leap(Vec from, Vec to);

struct Way {
  std::vector<Vec> places;   // of the feet, one after the other; straight ahead from each to the next
  bool arrives = false;      // else it ends where it comes nearest to the goal
  bool ends_in_pit = false;  // out of which no way leads back
  std::optional<Pos> door;   // a closed one, before which it ends
  double beyond = 0;         // how far it would be from its end to the goal, through the door or unknown land
  bool is_new = false;       // as the one by which players have come through the dark doesn't lead there any more
};
double length_of(const Way& way, Vec from);
inline constexpr double any_height = std::numeric_limits<double>::infinity();  // of a goal on the map
// From where the player stands to the first place that will do. It keeps away from what hurts, from pits that lead no
// nearer, and from portals that aren't the goal. Who stays out may pass through a cave or go into a house, but ends in
// no cave.
Way find_way(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, bool stays_out = false,
    const std::set<Pos>& shut = {});  // no way leads there

// As long as somebody thinks about one line, they don't look again for a way that they haven't found from where they
// still stand.
class Thinking {
 public:
  struct Searches;
  Thinking();
  ~Thinking();
  Thinking(const Thinking&) = delete;
  Thinking& operator=(const Thinking&) = delete;

 private:
  const std::unique_ptr<Searches> searches_;
  Searches* const before_;
};

// The nearest one, also into a dead end: there one isn't hurt any more.
Way way_out_of_harm(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do);

bool has_air_at(Player player, Vec feet);  // also where they only have their head in it

// For who stays out: the best way through all the land that is known, and where that ends, as if it led straight on.
// No places when there is none. Who looks on all sides sees more of the land that nobody knows yet.
Way find_way_over_land(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do,
    const std::set<Pos>& shut = {}, bool looks_on_all_sides = false);

// Whether such a way leads on for a rider who gets off their animal; to a place in known land, all the way there.
bool leads_on_foot(Player rider, Vec goal, const std::function<bool(Vec feet)>& will_do, bool is_known);

// The whole way to a place with a height: over the land, into the mine, or in by the door, also a closed one.
std::optional<Way> find_whole_way(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, const std::set<Pos>& shut = {});

// The way on which a friend stands, as in a narrow tunnel; nothing when it is longer than `longest`.
std::optional<Way> way_through_friend(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest);

// Whether the player would go there and never come out again, such as a pen, a ledge or a hole, or for who stays out a
// hollow from which only caves lead on.
bool is_pit(Player player, Vec feet, bool stays_out = false);

// To how many places one comes from there, also through closed doors; where they are many, or the player is at one of
// them, the most that there can be.
std::size_t room_around(Player player, Vec feet);

// Whether it leads down a ledge, and no way leads from its end back to where the player is.
bool leads_down_for_good(Player player, const Way& way);

// Whether one comes to few places, and none of them will do.
bool is_kept_from_all(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, const std::set<Pos>& shut = {});

// Whether a way leads out into the daylight from there, or from beside what stands there.
bool leads_into_daylight(Player player, Vec place);
bool is_in_rock(Player player, Vec place);  // nobody can stand there, nor beside it
// Where who stays in their mine comes nearest to that place.
Vec nearest_in_mine(Player player, Vec goal);

// Lava, fire or the like in the end of a tunnel, and where one stands before it.
struct HarmInTunnel {
  Pos node;
  Vec before;
};
std::optional<HarmInTunnel> harm_in_tunnel(Player player, Vec place);

// Where who goes to a place in a cave stands close above it, at an edge: below the drop the way goes on to it.
std::optional<Vec> edge_above(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do);

// "a step 3 deep, from which no way leads back up", when the next step that way is one; else "". Over the land there
// may be a long way round: only a pit has none for sure.
std::string step_without_return(Player player, double yaw, bool only_into_pits = false);

struct Fall {
  Vec from;  // where one stands before it
  double deep = 0;
};
// The least of those through leaves, once they are dug, for who stands on a tree from which no way leads down.
std::optional<Fall> least_fall_off_tree(Player player);

// The door, gate or trapdoor that keeps the player from there, or from a place nearer to it, and would no longer when
// it is opened.
std::optional<Pos> door_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do);
// The same of lava, fire and the like.
std::optional<Pos> harm_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do);
struct DoorOnWay {
  Pos node;
  std::optional<Vec> plate;  // where one stands on one that may open it
  double length = 0;         // of the way through it
};
// Such a door when the way through it is shorter than `longest`.
std::optional<DoorOnWay> door_on_way(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest);
// The same of a fence, a chest or the like, and of sand or gravel, which may have come down into a tunnel, but only
// when the way then leads there.
std::optional<Pos> rubble_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do);
std::optional<Pos> leaves_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do);
// The same of whatever one would dig away on the shortest way through.
std::optional<Pos> wall_before(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do);
// The same when it is at or over their head, and keeps them from the very next step.
std::optional<Pos> block_at_head(Player player, Vec goal, const std::function<bool(Vec feet)>& will_do);
struct HighStep {
  Vec before;  // where one stands who can't jump onto it
  Pos node;
  double length = 0;     // of the way over it
  Way way{};             // up to it
  bool is_free = false;  // there is no such step after all: `way` leads all the way
};
// The step that is too high, as the one before it has fallen or was dug away; nothing when the way over it is longer
// than `longest`.
std::optional<HighStep> high_step_before(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest, int highest = 20);
// The same of a hole in the floor that is too deep to get out of again.
std::optional<HighStep> hole_before(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest);
// Where the only way is shut by a few blocks: the first of them, or what keeps one from reaching up to it.
struct Plug {
  Pos node;
  Vec before;
  std::optional<HighStep> step;
  double length = 0;  // of the way through it
  int nodes = 0;      // that shut this way
};
std::optional<Plug> plug_before(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, bool comes_back);  // up the same way
// The same of what `rubble_before` finds, anywhere on the way that they once came in the dark. Where no way leads round
// it, with `longest` any_height, steps may be missing behind it.
std::optional<Plug> rubble_in_tunnel(
    Player player, Vec goal, const std::function<bool(Vec feet)>& will_do, double longest);

}  // namespace engine
