/*
 * Sets single nodes in a small world and checks which of them the searches return and in what
 * order. One case covers the searches in a box, one the nearest node with its edge cases, and the
 * last compares find_node_near with a plain ranking of everything find_nodes returns. Positions
 * are compared as text, so a wrong order fails just like a wrong node.
 */
#include "engine/base/random.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

std::string positions(const std::vector<Pos>& all) {
  std::string text;
  for (Pos pos : all) text += cat(pos);
  return text;
}

// Ore is in both groups and stone in one, which lets "group:stone,ore" tell them apart.
void define() {
  register_node("a:stone", ItemDef{.groups = {{"stone", 1}}});
  register_node("a:ore", ItemDef{.groups = {{"stone", 2}, {"ore", 1}}});
  register_node("a:lamp", ItemDef{});
}

const Test boxes{
    "a box is searched by z, then y, then x, across blocks and with any order of corners", [] {
      SmallWorld world(define);
      // The nodes lie in several blocks, also on negative sides; (3,2,3) and (17,2,3) share a line
      // that crosses a block border.
      for (Pos pos : {Pos{15, 15, 16}, {17, 2, 3}, {3, 2, 3}, {3, 16, 3}, {-3, 2, -16}, {3, 2, 2}})
        set_node(pos, {"a:stone"});
      set_node({3, 3, 3}, {"a:ore"});
      SAME(positions(find_nodes({17, 16, 16}, {-3, 0, -16}, {"group:stone"})),
          "(-3,2,-16)(3,2,2)(3,2,3)(17,2,3)(3,3,3)(3,16,3)(15,15,16)");
      SAME(positions(find_nodes({16, 16, 15}, {-2, 2, -16}, {"group:stone,ore", "a:lamp"})), "(3,3,3)");
      // (3,2,3) is absent because the ore stands right above it.
      SAME(positions(find_nodes_under_air({17, 16, 16}, {-3, 0, -16}, {"group:stone"})),
          "(-3,2,-16)(3,2,2)(17,2,3)(3,3,3)(3,16,3)(15,15,16)");
      SAME(count_nodes({0, 0, 0}, {3, 3, 3}, {"a:stone", "a:ore"}), 3);
      const auto by_name = find_nodes_by_name({0, 0, 0}, {9, 9, 9}, {"group:stone", "a:lamp"});
      // No lamp was placed, so there are two groups. Stone comes first, as (3,2,2) is met before
      // the ore.
      SAME(by_name.size(), 2);
      SAME(by_name[0].first, "a:stone");
      SAME(positions(by_name[1].second), "(3,3,3)");
      // Six stones and the ore, in a box of far more blocks than a small world is expected to
      // load.
      SAME(count_nodes({-20000, -20000, -20000}, {20000, 20000, 20000}, {"group:stone"}), 7);
      // The loaded part ends at x 31, so only 32 and 33 count as "ignore".
      SAME(count_nodes({31, 0, 0}, {33, 0, 0}, {"ignore"}), 2);
    }};

struct Near {
  Vec middle;
  double radius;
  bool with_middle;
  // Empty if nothing may be found.
  const char* found;
};
const Test near{
    "the nearest node is found by shells of a cube, then by distance", [] {
      SmallWorld world(define);
      for (Pos pos : {Pos{0, 0, 0}, {3, 0, 0}, {-2, 2, 2}, {0, 0, 5}, {-5, 0, 0}, {0, 0, -5}, {30, 0, 0}})
        set_node(pos, {"a:lamp"});
      // The pair around (5,0,0) tests the edge: radius 1.9 starts the box at x 4, radius 2 at x 3,
      // where a lamp stands. A negative radius finds nothing, even with a lamp in the middle.
      constexpr Near cases[] = {
          {{0, 0, 0}, 1, false, ""},
          {{0, 0, 0}, 1, true, "(0,0,0)"},
          {{0, 0, 0}, 4, false, "(-2,2,2)"},         // the nearer shell, although (3,0,0) lies closer
          {{0.4, 0.4, -0.4}, 0.4, true, "(0,0,0)"},  // whose cube holds the point
          {{5, 0, 0}, 1.9, false, ""},
          {{5, 0, 0}, 2, false, "(3,0,0)"},
          {{-20, 0, 0}, 100, false, "(-5,0,0)"},
          {{0, 0, 0}, 1e9, false, "(-2,2,2)"},
          {{0, -1, 0}, 0, true, ""},
          {{0, 0, 0}, -1, true, ""},
      };
      for (const Near& c : cases) {
        const std::optional<Pos> found = find_node_near(c.middle, c.radius, {"a:lamp"}, c.with_middle);
        SAME(found ? cat(*found) : "", c.found);
      }
      // Height 31 is the last one loaded, so the nearest "ignore" is straight up at 32.
      SAME(*find_node_near({0, 30, 0}, 3, {"ignore"}), Pos{0, 32, 0});
    }};

const Test alike{
    "the search by blocks finds what a look at every node finds", [] {
      SmallWorld world(define);
      // The fixed seed repeats the same nodes and searches in each run.
      Random random(1);
      for (int i = 0; i < 300; ++i) {
        const auto any = [&] { return static_cast<int>(random.next(-16, 31)); };
        // Every third node is ore, the one searched for. The world fills up round by round, so
        // both empty and found results can occur.
        set_node({any(), any(), any()}, {i % 3 ? Name("a:stone") : Name("a:ore")});
        const Pos middle{any(), any(), any()};
        const int radius = static_cast<int>(random.next(1, 20));
        std::optional<Pos> best;
        // Ranks as Nearest does: shell, squared distance, then z, y, x. The middle is a whole
        // position, so whole numbers are enough here.
        const auto rank = [&](Pos p) {
          const Pos d = p - middle;
          return std::tuple(std::max({std::abs(d.x), std::abs(d.y), std::abs(d.z)}), d.x * d.x + d.y * d.y + d.z * d.z,
              p.z, p.y, p.x);
        };
        for (Pos p : find_nodes(middle - Pos{radius, radius, radius}, middle + Pos{radius, radius, radius}, {"a:ore"}))
          if (p != middle && (!best || rank(p) < rank(*best))) best = p;
        // Also holds when no ore is in reach, as both sides are then empty.
        CHECK(find_node_near(middle, radius, {"a:ore"}) == best);
      }
    }};

}  // namespace
}  // namespace engine
