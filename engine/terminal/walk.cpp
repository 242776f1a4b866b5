#include "engine/terminal/walk.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include "engine/terminal/called.h"
#include "engine/terminal/look.h"
#include "engine/world/world.h"

namespace engine {
namespace {

constexpr double step = 0.1, foot = 0.1;  // seconds; how far above the feet the node lies in which they stand

Vec way_of(Player player, Key key) {
  const double quarter = std::numbers::pi / 2;
  const double turn = key == Key::left ? quarter : key == Key::right ? -quarter : key == Key::down ? 2 * quarter : 0;
  const double yaw = player.look_yaw() + turn;
  return {-std::sin(yaw), 0, std::cos(yaw)};
}

// What would hurt in that node; "" when it is safe.
std::string danger_in(Pos next) {
  constexpr int harmless_drop = 3;
  for (const Pos pos : {next, next.above(), next.below()})
    if (def_at(pos).damage_per_second > 0) return called(node_name(pos));
  for (int down = 0; down <= harmless_drop + 1; ++down) {
    const ItemDef& def = def_at(next.below(down));
    if (def.walkable || def.climbable || def.liquid != Liquid::none) return "";
  }
  return "a deep drop";
}

// A slanting way also leads through the corner of the node between.
std::string danger(Vec feet, Vec way) {
  for (const double ahead : {0.5, 0.9})
    if (const std::string found = danger_in(node_at(feet + Vec{0, foot, 0} + way * ahead)); !found.empty())
      return found;
  return "";
}

std::string obstacle(Vec feet, Vec way) {
  const Pos next = node_at(feet + Vec{0, foot, 0} + way * 0.8);
  for (const Pos pos : {next.above(), next})
    if (def_at(pos).walkable) return called(node_name(pos));
  return "something";
}

// A person is two nodes tall, and needs a third one to jump up or step down.
bool has_headroom(const std::vector<Pos>& way) {
  for (std::size_t i = 0; i < way.size(); ++i) {
    const int top = std::max({way[i].y, i ? way[i - 1].y : way[i].y, i + 1 < way.size() ? way[i + 1].y : way[i].y}) + 1;
    for (Pos pos = way[i]; pos.y <= top; ++pos.y)
      if (def_at(pos).walkable) return false;
  }
  return true;
}

// From where the player stands; nothing when there is none.
std::optional<std::vector<Pos>> way_to(Player player, Vec goal) {
  constexpr int far = 12, climb = 1, drop = 3;
  constexpr Pos beside[] = {{0, 0, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const Pos feet = node_at(player.pos() + Vec{0, foot, 0});
  std::vector<Pos> ends;
  for (const int down : {0, 1, 2})
    for (const Pos side : beside) ends.push_back((node_at(goal) + side).below(down));
  std::ranges::stable_sort(ends, {}, [&](Pos end) { return distance(Vec(end), player.pos()); });
  for (const Pos end : ends) {
    if (!def_at(end.below()).walkable) continue;
    auto way = find_path(feet, end, far, climb, drop);
    if (way && has_headroom(*way)) return way;
  }
  return {};
}

double level_distance(Vec a, Vec b) { return std::hypot(a.x - b.x, a.z - b.z); }

}  // namespace

Walk walk(Hand& hand, double nodes, Key key) {
  constexpr int patience = 12;  // steps without getting on
  constexpr double near_nothing = 0.05;
  const Vec start = hand.player().pos(), way = way_of(hand.player(), key);
  const double health = hand.player().health();
  double highest = start.y;
  Walk result;
  for (int stuck = 0; result.nodes < nodes - 0.2;) {
    const Player player = hand.player();
    const Vec before = player.pos();
    const Pos feet = node_at(before + Vec{0, foot, 0});
    const bool swims = def_at(feet).liquid != Liquid::none, stands = std::abs(player.velocity().y) < 0.01;
    if (stands || swims) result.stopped_by = danger(before, way);
    if (player.health() < health) result.stopped_by = "a wound";
    if (stuck > patience) result.stopped_by = obstacle(before, way);
    if (!result.stopped_by.empty()) break;
    if (stuck || swims) hand.keys({key, Key::jump});
    else hand.keys({key});
    hand.wait(step);
    // Who rises in front of a wall, as out of the water, gets on, too.
    const Vec now = hand.player().pos();
    const bool moves = level_distance(before, now) >= near_nothing, rises = now.y > highest + near_nothing;
    if (moves || rises) highest = now.y;
    stuck = moves || rises ? 0 : stuck + 1;
    result.nodes = level_distance(start, now);
  }
  const Player player = hand.player();
  if (def_at(node_at(player.pos())).liquid != Liquid::none) hand.keys({Key::jump});  // keeps afloat
  else hand.keys({});
  hand.wait(step);
  hand.turn(player.look_yaw() * degrees, player.look_pitch() * degrees);  // what was aimed at lies elsewhere now
  return result;
}

Walk walk_to(Hand& hand, Vec goal) {
  constexpr double near_enough = 0.3, arm = 2;
  Walk all;
  const auto go_on = [&](Vec next, double short_of) {
    const Vec here = hand.player().pos(), to = next - here;
    const double nodes = level_distance(next, here) - short_of;
    if (nodes < near_enough) return;
    hand.turn(yaw_of(to) * degrees, 0);
    const Walk part = walk(hand, nodes);
    all.nodes += part.nodes;
    all.stopped_by = part.stopped_by;
  };
  const auto way = way_to(hand.player(), goal);
  if (!way) go_on(goal, arm);
  else
    for (const Pos next : *way)
      if (all.stopped_by.empty()) go_on(next, 0);
  return all;
}

}  // namespace engine
