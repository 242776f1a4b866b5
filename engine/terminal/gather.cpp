/*
 * Walks up to what a word names, digs it or picks it up, and digs passages, all through a Hand.
 * approach and gather find a thing in sight and leave walking and aiming to approach_thing; gather
 * then digs with dig_out and collects with pick_up. dig_way clears the cells ahead, tests them for
 * liquids and lets step_to walk in. What ends the work early travels up as text in stopped_by,
 * while refuse throws when the wanted thing isn't there or can't be dug.
 */
#include "engine/terminal/gather.h"
#include <cmath>
#include "engine/terminal/called.h"
#include "engine/terminal/finding.h"
#include "engine/terminal/look.h"
#include "engine/terminal/walk.h"
#include "engine/terminal/words.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr double until_it_lies = 0.8;  // seconds

// What lies there to be picked up comes by itself once somebody stands beside it.
Approach approach_thing(Hand& hand, const Pointed& thing) {
  constexpr int patience = 8;
  constexpr double arm = 3;  // creatures aren't hit from further away
  const bool moves = thing.kind == Pointed::object;
  const auto needs_no_aim = [&] { return moves && (!thing.target() || can_be_picked_up(hand.player(), thing)); };
  Approach result{.is_too_far = true};
  for (int tries = 0; result.is_too_far && tries < (moves ? patience : 1); ++tries) {
    result.stopped_by = walk_to(hand, moves ? thing.target().pos() : Vec(thing.under)).stopped_by;
    const bool is_near = !moves || !thing.target() || distance(thing.target().pos(), hand.player().pos()) < arm;
    // A creature is walked after again each round. One that is gone meanwhile counts as reached,
    // which ends the loop before its place would be asked for again.
    result.is_too_far = !needs_no_aim() && (!look_at(hand, thing) || !is_near);
    if (!result.stopped_by.empty()) break;
  }
  return result;
}

std::string liquid_beside(Pos pos) {
  // The cell itself comes first, since a liquid may have run into it once it was dug open.
  constexpr Pos beside[] = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}};
  for (const Pos side : beside)
    if (const ItemDef& def = def_at(pos + side); def.liquid != Liquid::none) return called(def.name);
  return "";
}

// Why it can't be dug on with; "" when all is well.
std::string dig_out(Hand& hand, Pos pos) {
  // Both names are taken before the dig, as node and tool may be gone after it; another name in
  // the hand then means that the tool broke.
  const std::string name = called(node_name(pos));
  const Name tool = hand.player().wielded().name;
  try {
    hand.aim(pos);
    if (!hand.dig()) return name;
  } catch (const std::runtime_error&) {  // protected, or out of reach
    return name;
  }
  return tool.empty() || hand.player().wielded().name == tool ? "" : "a worn-out tool";
}

// Gravel may fall into it, again and again.
std::string clear(Hand& hand, Pos pos) {
  constexpr int patience = 8;
  std::string stopped_by;
  for (int i = 0; i < patience && stopped_by.empty() && def_at(pos).walkable; ++i) stopped_by = dig_out(hand, pos);
  return stopped_by;
}

// The direction of the compass that is nearest to the look.
Pos straight_on(Player player) {
  const Vec look = yaw_direction(player.look_yaw());
  // A look of x 0.8 and z -0.6 goes along x; when both are equal, z wins.
  if (std::abs(look.x) > std::abs(look.z)) return {look.x > 0 ? 1 : -1, 0, 0};
  return {0, 0, look.z > 0 ? 1 : -1};
}

// What has just fallen down.
void pick_up(Hand& hand) {
  constexpr double near = 5;
  hand.wait(until_it_lies);
  // One walk may pick up several things, so each is tested again when its turn comes.
  for (const Object object : objects_near(hand.player().pos(), near)) {
    const Pointed thing = pointed_object(object);
    if (object && can_be_picked_up(hand.player(), thing) && can_see(hand.player(), thing)) approach_thing(hand, thing);
  }
}

// Who goes along the wall would slide aside.
void come_to_the_middle(Hand& hand, Vec middle, Vec ahead) {
  constexpr double near_enough = 0.12, speed = 4;
  constexpr int patience = 5;
  for (int i = 0; i < patience; ++i) {
    const Vec to = middle - hand.player().pos(), aside{ahead.x ? 0 : to.x, 0, ahead.z ? 0 : to.z};
    const double apart = std::hypot(aside.x, aside.z);
    if (apart < near_enough) return;
    hand.turn(yaw_of(aside) * degrees, 0).keys({Key::up});
    // One step as long as the whole wait, because wait rounds to whole steps: 0.16 nodes take 0.04
    // s, which in steps of 0.1 s would round to none.
    hand.wait(apart / speed, apart / speed);
    hand.keys({});
    hand.wait(0.1);
  }
}

void step_to(Hand& hand, Pos next, Vec ahead, Way& way) {
  constexpr double past_the_edge = 0.1;
  constexpr int longest_fall = 20;  // steps
  come_to_the_middle(hand, Vec(next), ahead);
  const Vec to = Vec(next) - hand.player().pos();
  hand.turn(yaw_of(ahead) * degrees, 0);
  way.stopped_by = walk(hand, std::abs(ahead.x ? to.x : to.z) + past_the_edge).stopped_by;
  // Feet on the floor of node 9 are at 8.5, so this ends at 8.6 or below, or after about two
  // seconds.
  for (int i = 0; i < longest_fall && hand.player().pos().y > next.y - 0.4; ++i) hand.wait(0.1);
  if (way.stopped_by.empty()) ++way.nodes;
}

}  // namespace

bool look_at(Hand& hand, const Pointed& wanted) try {
  if (!can_see(hand.player(), wanted)) return false;
  if (wanted.kind == Pointed::object) hand.aim(wanted.target());
  else hand.aim(wanted.under);
  return true;
} catch (const std::runtime_error&) {
  return false;
}

Approach approach(Hand& hand, const std::string& wanted) {
  const std::optional<Pointed> thing = find_in_sight(hand.player(), wanted);
  if (!thing) refuse(cat("no ", wanted, " can be seen from here"));
  return approach_thing(hand, *thing);
}

Way dig_way(Hand& hand, int nodes, int slope) {
  constexpr double foot = 0.1;  // how far above the feet the node lies in which they stand
  // Fixed once for the whole way: aiming at the cells turns the look, and a direction taken anew
  // could bend the passage.
  const Pos ahead = straight_on(hand.player());
  Way way;
  while (way.nodes < nodes && way.stopped_by.empty()) {
    const double health = hand.player().health();
    // Feet at 8.5 lie on the border of nodes 8 and 9; with 0.1 more they count as in 9.
    const Pos here = node_at(hand.player().pos() + Vec{0, foot, 0}), next = here + ahead + Pos{0, slope, 0};
    // On stairs there must be room for the head on both steps.
    std::vector<Pos> cells{next.above(), next};
    // From node 10 with slope -1, next is 9 and the head comes in at 11, next.above(2). With slope
    // 1 the head must first rise to 12, here.above(2). The cells run from the top down.
    if (slope < 0) cells.insert(cells.begin(), next.above(2));
    if (slope > 0) cells.insert(cells.begin(), here.above(2));
    for (const Pos cell : cells) {
      if (way.stopped_by.empty()) way.stopped_by = clear(hand, cell);
      if (way.stopped_by.empty()) way.stopped_by = liquid_beside(cell);
      if (hand.player().health() < health) way.stopped_by = "a wound";
    }
    if (way.stopped_by.empty() && !def_at(next.below()).walkable) way.stopped_by = "a hole";
    if (way.stopped_by.empty()) step_to(hand, next, Vec(ahead), way);
    if (hand.player().health() < health) way.stopped_by = "a wound";
  }
  hand.turn(yaw_of(Vec(ahead)) * degrees, 0);
  return way;
}

Way gather(Hand& hand, const std::string& wanted, int count) {
  Way way;
  // Measured once for the whole work, while dig_way measures anew before each node.
  const double health = hand.player().health();
  while (way.nodes < count && way.stopped_by.empty()) {
    const std::optional<Pointed> thing = find_in_sight(hand.player(), wanted);
    if (!thing && !way.nodes) refuse(cat("no ", wanted, " can be seen from here"));
    if (!thing) return {way.nodes, "no more can be seen"};
    const Approach done = approach_thing(hand, *thing);
    way.stopped_by = done.stopped_by;
    // What is only picked up doesn't add to way.nodes; count is for dug nodes.
    if (thing->kind == Pointed::object) {
      if (!can_be_picked_up(hand.player(), *thing)) refuse(cat(called(thing->target()), " can't be dug; try hit"));
      hand.wait(until_it_lies);
      continue;
    }
    // What stopped the walk is the better reason and isn't overwritten.
    if (way.stopped_by.empty() && done.is_too_far) way.stopped_by = cat("the next ", wanted, " is out of reach");
    if (way.stopped_by.empty()) way.stopped_by = dig_out(hand, thing->under);
    if (!way.stopped_by.empty()) break;
    ++way.nodes;
    pick_up(hand);
    if (hand.player().health() < health) way.stopped_by = "a wound";
  }
  return way;
}

}  // namespace engine
