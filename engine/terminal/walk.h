// Walking, as somebody does who watches the path.
#pragma once
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include "engine/terminal/hand.h"

namespace engine {

struct Way;

struct Walk {
  double nodes = 0;
  std::string stopped_by;       // "" when it went all the way
  bool is_before_body = false;  // by a cart, a creature or the like
  bool is_under_fire = false;   // a ball of fire flies at them, or has burst beside them
  bool is_carried = false;      // a portal was on the way, and who walked stands at its other end
  double way_round = 0;         // how long the only way is, when it was too long to be taken
  std::optional<Pos> door;      // a closed one, on a way that is far shorter than that
  bool leads_into_pit = false;  // nor was one taken from which there is no way back
  bool leads_astray = false;    // nor such a long one that only comes nearer
};
// What stops whoever lies in bed.
inline constexpr const char* own_bed = "your bed; place gets you up";
// Holds the key, jumps at steps, swims, and stops before deep drops, fire and walls. Whole nodes end in the middle of
// one.
Walk walk(Hand& hand, double nodes, Key key = Key::up);
double turn_of(Key key);  // radians, from where they look to where it leads
// Round what stands in the way, until `will_do` says yes to where the feet are; to the nearest place when there is
// none. `ends`, when given, is asked on the way as well. Who walks by several of these says with which health they
// began: nobody loses more than half of it on the way. Who stays out goes round caves, as in `find_way`.
// Ways beyond `longest` aren't taken, and when there is such a limit, none to a place on the map that lies in a pit.
// Nobody runs from the hiss of their quarry while they can still strike it.
Walk walk_to(Hand& hand, Vec goal, const std::function<bool(Vec feet)>& will_do, const std::function<bool()>& ends = {},
    double began_with = 0, bool stays_out = false, double longest = std::numeric_limits<double>::infinity(),
    Object quarry = {});
// Doors beside somebody, as they are now. A plate on which one comes to stand turns its door a moment later: waits so
// long, and tells whether one has turned.
using Doors = std::map<Pos, Name>;
Doors doors_near(Vec feet);
bool is_one_turned(Hand& hand, const Doors& doors);
// Whether somebody whose eyes are a step in from a door would see a monster there.
bool is_held_by_monster(Player player, Vec eyes, Vec in);
void shut_behind(Hand& hand, Pos door);  // unless somebody who is with them is still outside
// To the very point, as long as it is near and the ground between is level.
Walk walk_onto(Hand& hand, Vec goal);
// After a dive, with their head in the air. False when they have all of it, or none comes there.
bool get_breath(Hand& hand, const std::function<bool()>& ends = {});
bool is_dive(Player player, const Way& way);             // a part of it leads through water
bool is_too_long_a_dive(Player player, const Way& way);  // also with all their breath
double speed_on_foot(Player player);                     // over the land; who has just landed with wings slides on
constexpr double rushing = 10;                           // nodes a second: nobody runs so fast
bool glides(Player player);  // with wings, say; then no line waits for their landing, as they can still look up
// Of who is in the air: whether they would fall onto something in two seconds.
bool lands_soon(Player player);
// Who is in the midst of a jump; false when something carries them up instead.
bool come_down(Hand& hand, bool builds = false);
bool is_high_up(Player player);  // in the air, and more than a jump above the ground
inline constexpr const char *lift_into_air = "what lifts you into the air", *edge_of_sneaker = "the edge, as you sneak";

}  // namespace engine
