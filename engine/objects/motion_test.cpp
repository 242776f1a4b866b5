/*
 * Checks how move_box carries a body through a world of nodes: falling, sliding, climbing, coming
 * out of overlaps and staying inside rooms. Each test builds a Place of its own, puts nodes on its
 * floor where it needs them, and where it takes several moves, feeds the position and velocity of
 * one Motion into the next call. The expected numbers come from nodes being centred on whole
 * coordinates: the node at y = 20 ends at 20.5, so a cube that reaches 0.3 down rests at 20.8. The
 * two tests with random input use fixed seeds, so a failure comes back on the next run.
 */
#include <cmath>
#include "engine/base/random.h"
#include "engine/objects/body.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

constexpr Box cube{-0.3, -0.3, -0.3, 0.3, 0.3, 0.3};
constexpr Vec pull{0, -9.81, 0}, none{0, 0, 0};

// An empty place with a floor, its top at y = 20.5.
struct Place {
  // Members are built before the constructor's body runs, so the names are registered by the time
  // put asks for their ids.
  SmallWorld world{
      [] {
        register_node("a:stone", {});
        register_node("a:slab", {.draw = Draw::boxes, .node_box = {{-0.5, -0.5, -0.5, 0.5, 0, 0.5}}});
        register_entity("a:sheep", {.properties = {.physical = true, .collision_box = cube, .step_height = 0.6}});
        // Reaches 0.6 past its own node along x: put at x = 2 it fills 1.5 to 3.1.
        register_node("a:buffer", {.collision_box = {{-0.5, -0.5, -0.5, 1.1, 0.5, 0.5}}});
        register_node("a:stair", {.collision_box = {{-0.5, -0.5, -0.5, 0.5, 0, 0.5}, {-0.5, 0, 0, 0.5, 0.5, 0.5}}});
        register_node("a:post", {.collision_box = {{-0.1, -0.5, -0.1, 0.1, 1, 0.1}}});
      },
      2};
  Place() {
    for (int x = -8; x <= 8; ++x)
      for (int z = -8; z <= 8; ++z) put({x, 20, z});
  }
  // The block is used without a check, so p has to lie in one that the world holds.
  static void put(Pos p, Name name = "a:stone") { find_block(block_of(p))->ids[cell_of(p)] = id_of(name); }
};

// Takes each walkable node for a full cube, so it suits places built of whole nodes. The limit of
// 0.499 instead of 0.5 lets a body touch a node, or overlap it by less than a thousandth, without
// counting as stuck.
bool stuck(const Box& box, Vec pos) {
  for (int x = -6; x <= 6; ++x)
    for (int y = 18; y <= 28; ++y)
      for (int z = -6; z <= 6; ++z)
        if (def_at({x, y, z}).walkable && pos.x + box.x0 < x + 0.499 && pos.x + box.x1 > x - 0.499 &&
            pos.y + box.y0 < y + 0.499 && pos.y + box.y1 > y - 0.499 && pos.z + box.z0 < z + 0.499 &&
            pos.z + box.z1 > z - 0.499)
          return true;
  return false;
}

const Test falling{
    "a falling body comes to rest exactly on the ground, however long the steps are", [] {
      Place place;
      // The fall of 6.2 nodes takes about 1.12 seconds, so with a step of 5 a single call has to
      // do all of it.
      for (const double step : {0.01, 0.05, 0.1, 0.33, 1.0, 5.0}) {
        Motion m{{0.4, 27, 0}, none, {}};
        for (double t = 0; t < 5; t += step) m = move_box(cube, m.pos, m.velocity, pull, step, 0, {}, false);
        SAME(m.pos, Vec(0.4, 20.8, 0));
        for (int i = 0; i < 5; ++i) {
          m = move_box(cube, m.pos, m.velocity, pull, step, 0, {}, false);
          // The cube spans x = 0.1 to 0.7 and so lies over the nodes 0 and 1, yet one collision is
          // expected, with the node under its middle.
          CHECK(m.velocity == none && m.moved.touches_ground && m.moved.collisions.size() == 1);
          SAME(m.moved.collisions[0].node, Pos{0, 20, 0});
        }
      }
    }};

const Test numbers{
    "no number of a rule takes a body out of the world or holds up the game", [] {
      Place place;
      for (const Vec v : {Vec{1e300, 0, 0}, Vec{0, -1e300, 1e9}, Vec{NAN, 0, 0}, Vec{0, INFINITY, 0}})
        for (const Vec a : {none, pull, Vec{0, 1e300, -1e300}, Vec{0, NAN, 0}}) {
          const Motion m = move_box(cube, {0, 22, 0}, v, a, 0.1, 0.6, {}, false);
          // Being finite isn't enough: 1e300 nodes a second over 0.1 seconds is finite too, so the
          // distance shows that speed is limited.
          CHECK(is_finite(m.pos) && is_finite(m.velocity) && distance(m.pos, {0, 22, 0}) < 1000);
        }
    }};

const Test walls{
    "nothing passes through a wall", [] {
      Place place;
      for (int y = 21; y <= 24; ++y)
        for (int z = -6; z <= 6; ++z) place.put({4, y, z});
      for (const double speed : {3.0, 40.0, 1000.0})
        for (const double step : {0.05, 1.0}) {
          // The small sideways speed has to survive the hit, since a wall takes just the part of
          // the velocity that runs into it.
          Vec pos{-2, 22, 0}, v{speed, 0, speed / 100};
          // The slowest case moves 0.15 a call and needs 35 calls for the 5.2 nodes to the wall;
          // the fastest would cover 1000 nodes in one.
          for (int i = 0; i < 60 && v.x > 0; ++i) {
            const Motion m = move_box(cube, pos, v, none, step, 0, {}, false);
            pos = m.pos;
            v = m.velocity;
          }
          // The wall's face is at 4 - 0.5 = 3.5, and the cube stops 0.3 before it.
          SAME(pos.x, 3.2);
          CHECK(v.x == 0 && v.z == speed / 100);
        }
    }};

const Test flight{
    "a long step follows the curve of a throw over a wall", [] {
      Place place;
      place.put({3, 21, 0});
      place.put({3, 22, 0});
      // The cube must be above 22.8 to clear the wall, which it reaches at x = 2.2, after 0.44
      // seconds. On the curve it is then at 21 + 3.52 - 0.95 = 23.57. A straight line to the end
      // of the step, at y = 24.1, would be at 22.36 there and hit.
      const Motion m = move_box(cube, {0, 21, 0}, {5, 8, 0}, pull, 1, 0, {}, false);
      CHECK(m.pos.x > 4);
    }};

const Test steps{
    "a body climbs what is as low as its step height, and only from the ground", [] {
      Place place;
      place.put({2, 21, 0});
      const auto walk = [](double step_height, Vec pos, Vec gravity) {
        Vec v{2, 0, 0};
        for (int i = 0; i < 20; ++i) {
          // The speed along x is renewed on each call, so a blocked body keeps pushing; the
          // vertical speed is carried over, so that gravity adds up.
          const Motion m = move_box(cube, pos, {2, v.y, 0}, gravity, 0.1, step_height, {}, false);
          pos = m.pos;
          v = m.velocity;
        }
        return pos;
      };
      SAME(walk(0.6, {0, 20.8, 0}, pull), Vec(1.2, 20.8, 0));
      // 20 calls of 0.1 seconds at speed 2 make 4 nodes, so reaching x = 4 means that the climb
      // cost no way.
      SAME(walk(1.1, {0, 20.8, 0}, pull).x, 4);
      // The cube's bottom floats at 20.9, just 0.6 below the node's top. It would be low enough
      // for 1.1, but there is no ground to step from.
      SAME(walk(1.1, {0, 21.2, 0}, none).x, 1.2);
      place.put({2, 22, 0});
      SAME(walk(1.1, {0, 20.8, 0}, pull).x, 1.2);
    }};

const Test corners{
    "who passes the corner of a cliff so closely that they graze it stays on the ground", [] {
      Place place;
      for (int y = 21; y <= 26; ++y) place.put({2, y, 0});
      // The cube touches the column's face at x = 1.5 and overlaps it along z by the graze alone.
      // Moving off at 2 nodes a second it is clear within 0.0025 seconds, so it must not be lifted
      // by its step height.
      for (const double grazes : {0.001, 0.003, 0.005})
        SAME(move_box(cube, {1.2, 20.8, 0.8 - grazes}, {2, 0, 2}, pull, 0.1, 1.1, {}, false).pos.y, 20.8);
    }};

const Test leaps{
    "a creature's jump leads up a whole node, at any length of the steps, but not over a fence", [] {
      Place place;
      const Object sheep = add_entity({0, 21, 0}, "a:sheep");
      const auto leap = [&](double step) {
        // The jump rises 4.3 * 4.3 / (2 * 14.715) = 0.63, too little for a node of 1, and so is
        // the step height of 0.6. Together they give 1.23, which is enough for the node but not
        // for the post, whose top is 1.5 above the floor.
        Motion m{{1, 20.8, 0}, {1.5, 4.3, 0}, {}};
        for (double t = 0; t < 1; t += step)
          m = move_box(cube, m.pos, {1.5, m.velocity.y, 0}, {0, -14.715, 0}, step, 0.6, sheep, false);
        return m.pos;
      };
      for (const double step : {0.02, 0.05, 0.1}) {
        // The post of the last round still stands here, so the node is put again.
        place.put({2, 21, 0});
        place.put({3, 21, 0});
        CHECK(leap(step).x > 2 && leap(step).y == 21.8);
        place.put({2, 21, 0}, "a:post");
        SAME(leap(step), Vec(1.6, 20.8, 0));
      }
    }};

const Test shapes{
    "bodies rest on what a node's boxes fill, also where they leave the node", [] {
      Place place;
      place.put({0, 21, 0}, "a:slab");
      place.put({3, 21, 0}, "a:post");
      const auto fall = [](Vec pos) { return move_box(cube, pos, none, pull, 5, 0, {}, false).pos.y; };
      SAME(fall({0.2, 24, 0}), 21.3);
      // The post ends at 22, half a node above its own node, and at x = 3.1. A cube at 3.3 still
      // lies over it by 0.1; at 3.41 it misses it by 0.01 and falls to the floor.
      SAME(fall({3.3, 24, 0}), 22.3);
      SAME(fall({3.41, 24, 0}), 20.8);
    }};

const Test overlaps{
    "what comes into being a little inside the ground rises out of it, what is buried may leave", [] {
      Place place;
      SAME(move_box(cube, {0, 20.7, 0}, none, pull, 0.1, 0, {}, false).pos, Vec(0, 20.8, 0));
      place.put({0, 21, 0});
      // The cube's middle is inside the node, so no side is the way out; it moves the full 5 * 0.1
      // as if the node weren't there, while the floor still carries it.
      const Motion m = move_box(cube, {0, 20.8, 0}, {5, 0, 0}, pull, 0.1, 0, {}, false);
      SAME(m.pos, Vec(0.5, 20.8, 0));
    }};

const Test beside{
    "who has a wall in their side comes out of it and falls, instead of hanging there", [] {
      Place place;
      for (int y = 21; y <= 26; ++y) place.put({1, y, 0});
      for (const double half : {0.3, 0.45, 0.7}) {  // a player, a cow, a horse
        // How deep the body's side is in the column. The first limit keeps its middle at least
        // 0.01 outside: with a half width of 0.3 it starts at x = 0.49, its side at 0.79.
        const double inside = std::min(half - 0.01, 0.45);
        Motion m{{0.5 - half + inside, 24.2, 0}, none, {}};
        for (int i = 0; i < 20; ++i)
          m = move_box({-half, 0, -half, half, 1.4, half}, m.pos, m.velocity, pull, 0.1, 0.6, {}, false);
        SAME(m.pos, Vec(0.5 - half, 20.5, 0));
      }
    }};

const Test pressed{
    "what is a little inside a wall doesn't go through it, whatever presses it there", [] {
      struct Row {
        Vec start;
        Name behind, below;
        bool in_queue;
      };
      // The first two start 0.05 inside the wall's face at 3.5, with a sheep 0.01 behind or a
      // buffer that overlaps them by 0.15. The third starts inside a stair, short of the wall.
      for (const Row& row : {Row{{3.25, 20.8, 0}, "air", "air", true}, Row{{3.25, 20.8, 0}, "a:buffer", "air", false},
               Row{{2.9, 20.8, 0}, "air", "a:stair", false}}) {
        Place place;
        for (int y = 21; y <= 24; ++y)
          for (int z = -1; z <= 1; ++z) place.put({4, y, z});
        place.put({2, 21, 0}, row.behind);
        place.put({3, 21, 0}, row.below);
        if (row.in_queue) add_entity({2.64, 20.8, 0}, "a:sheep");
        Motion m{row.start, none, {}};
        for (int i = 0; i < 20; ++i) m = move_box(cube, m.pos, {9, 0, 0}, pull, 0.1, 0, {}, true);
        CHECK(m.pos.x < (row.in_queue ? 3.21 : 3.3));  // who stands behind them doesn't hold them there
      }
    }};

// A room of which nothing may ever get out.
const Test room{
    "bodies of any speed stay in a closed room", [] {
      Place place;
      for (int x = -4; x <= 4; ++x)
        for (int y = 21; y <= 26; ++y)
          for (int z = -4; z <= 4; ++z) {
            // Besides the shell there is a pillar and a low sill, so that bodies also meet edges
            // and steps.
            const bool wall =
                std::abs(x) == 4 || std::abs(z) == 4 || y == 26 || (x == 2 && z == 1) || (x == -2 && y == 21);
            if (wall) place.put({x, y, z});
          }
      Random random(7);
      const auto draw = [&](double most) { return (random.real() * 2 - 1) * most; };
      Vec pos{0, 23, 0}, v = none;
      for (int i = 0; i < 3000; ++i) {
        if (i % 10 == 0) v = {draw(60), draw(60), draw(60)};
        // Every seventh step may last up to 2.01 seconds, the others up to 0.11, and every third
        // move has no step height.
        const Motion m =
            move_box(cube, pos, v, pull, 0.01 + random.real() * (i % 7 ? 0.1 : 2), i % 3 ? 0.6 : 0, {}, false);
        pos = m.pos;
        v = m.velocity;
        // The test ends at the first bad place, as all later ones follow from it. The check of x
        // finds a body that is beyond the side walls and so no longer stuck in them.
        if (stuck(cube, pos) || !is_finite(pos) || std::abs(pos.x) > 4) return SAME(pos, "inside the room");
      }
    }};

// Pistons push bodies to where they can't fit, as far as their middle finds room.
const Test narrow{
    "what can't fit where it is doesn't leave through the wall of a room", [] {
      constexpr Box bodies[] = {cube, {-0.625, -0.5, -0.625, 0.625, 0.25, 0.625}, {-0.3, 0, -0.3, 0.3, 1.8, 0.3}};
      constexpr Name things[] = {"air", "air", "air", "a:stone", "a:slab", "a:post", "a:stair"};
      constexpr Pos pushes[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}};
      Random random(3);
      const auto draw = [&](double most) { return (random.real() * 2 - 1) * most; };
      for (int round = 0; round < 300; ++round) {
        Place place;
        for (int x = -3; x <= 3; ++x)
          for (int y = 21; y <= 24; ++y)
            for (int z = -3; z <= 3; ++z) {
              const bool wall = std::abs(x) == 3 || std::abs(z) == 3 || y == 24;
              place.put({x, y, z}, wall ? Name("a:stone") : things[random.next(0, 6)]);
            }
        const Box& box = bodies[round % 3];
        // The third body is 1.8 high with its position at the feet: at y = 22 its feet are in node
        // 22 and its middle, at 22.9, in node 23. So a push has to look at both.
        const Vec middle{0, (box.y0 + box.y1) / 2, 0};
        Vec pos{0, 22, 0}, v = none;
        for (int i = 0; i < 200; ++i) {
          if (i % 10 == 0) v = {draw(10), draw(10), draw(10)};
          const Vec pushed = pos + pushes[random.next(0, 5)];
          const bool has_room = !def_at(node_at(pushed)).walkable && !def_at(node_at(pushed + middle)).walkable;
          if (i % 15 == 0 && has_room) pos = pushed;
          const Motion m = move_box(box, pos, v, pull, 0.1, i % 3 ? 0.6 : 0, {}, false);
          pos = m.pos;
          v = m.velocity;
          // The position may enter the outer nodes up to their middle along x and z, since bodies
          // here may be wider than the gap they are in.
          if (std::abs(pos.x) > 3 || std::abs(pos.z) > 3 || std::abs(pos.y - 22.25) > 2.25)
            return SAME(pos, "inside the room");
        }
      }
    }};

}  // namespace
}  // namespace engine
