/*
 * Walks a player by holding keys, in steps of 0.1 s, until the distance is covered or something is
 * in the way. Each round looks ahead first, then sets the keys, lets time pass and measures. The
 * result tells how far it went and, when it ended early, what stopped it.
 */
#include "engine/testing/walk.h"
#include <cmath>
#include <numbers>
#include "engine/testing/called.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr double step = 0.1, foot = 0.1;  // seconds; how far above the feet the node lies in which they stand

// Yaw 0 looks along +z and grows to the left: with the left key it becomes a quarter turn, which
// gives -x.
Vec way_of(Player player, Key key) {
  const double quarter = std::numbers::pi / 2;
  const double turn = key == Key::left ? quarter : key == Key::right ? -quarter : key == Key::down ? 2 * quarter : 0;
  const double yaw = player.look_yaw() + turn;
  return {-std::sin(yaw), 0, std::cos(yaw)};
}

// What would hurt on the next node of the way; "" when it is safe.
std::string danger(Vec feet, Vec way) {
  constexpr int harmless_drop = 3;
  const Pos next = node_at(feet + Vec{0, foot, 0} + way * 0.9);
  for (const Pos pos : {next, next.above(), next.below()})
    if (def_at(pos).damage_per_second > 0) return called(node_name(pos));
  // One below is level ground and four below is a drop of 3, the deepest allowed. Liquid and
  // things to climb count as a floor.
  for (int down = 0; down <= harmless_drop + 1; ++down) {
    const ItemDef& def = def_at(next.below(down));
    if (def.walkable || def.climbable || def.liquid != Liquid::none) return "";
  }
  return "a deep drop";
}

std::string obstacle(Vec feet, Vec way) {
  const Pos next = node_at(feet + Vec{0, foot, 0} + way * 0.8);
  // The upper node is asked first, so a block at head height is named before one at the feet.
  for (const Pos pos : {next.above(), next})
    if (def_at(pos).walkable) return called(node_name(pos));
  return "something";
}

double level_distance(Vec a, Vec b) { return std::hypot(a.x - b.x, a.z - b.z); }

}  // namespace

Walk walk(Hand& hand, double nodes, Key key) {
  constexpr int patience = 12;  // steps without getting on
  const Vec start = hand.player().pos(), way = way_of(hand.player(), key);
  const double health = hand.player().health();
  Walk result;
  // Being within 0.2 of the goal counts as arrived.
  for (int stuck = 0; result.nodes < nodes - 0.2;) {
    const Player player = hand.player();
    const Vec before = player.pos();
    const Pos feet = node_at(before + Vec{0, foot, 0});
    const bool swims = def_at(feet).liquid != Liquid::none, stands = std::abs(player.velocity().y) < 0.01;
    // Not asked in mid-air, where a jump would make an ordinary floor look like a deep drop.
    if (stands || swims) result.stopped_by = danger(before, way);
    if (player.health() < health) result.stopped_by = "a wound";
    if (stuck > patience) result.stopped_by = obstacle(before, way);
    if (!result.stopped_by.empty()) break;
    if (stuck || swims) hand.keys({key, Key::jump});
    else hand.keys({key});
    hand.wait(step);
    // Less than 0.05 in a step counts as stuck. The next step then jumps as well, and after more
    // than 12 in a row the walk gives up.
    stuck = level_distance(before, hand.player().pos()) < 0.05 ? stuck + 1 : 0;
    result.nodes = level_distance(start, hand.player().pos());
  }
  // The keys stay held until told otherwise, so they are released and given one step to take
  // effect.
  hand.keys({});
  hand.wait(step);
  return result;
}

}  // namespace engine
