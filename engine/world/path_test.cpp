/*
 * Builds a course of stone one node wide and compares the ways found along it, written as text,
 * with the expected ones. Later cases alter the same course, so their order matters.
 */
#include "engine/testing/small_world.h"

namespace engine {
namespace {

std::string way(Pos from, Pos to, int distance, int climb, int drop) {
  const auto path = find_path(from, to, distance, climb, drop);
  std::string text;
  if (path)
    for (Pos pos : *path) text += cat(pos);
  return path ? text : "none";
}

void floor(int from, int to, int y) {
  for (int x = from; x <= to; ++x) set_node({x, y, 0}, {"a:stone"});
}

const Test ways{
    "a path climbs, drops and goes round as far as it may", [] {
      SmallWorld world([] { register_node("a:stone", ItemDef{}); });
      floor(0, 3, 0);
      floor(3, 5, 1);
      floor(6, 8, -2);
      const Pos start{1, 1, 0}, goal{7, -1, 0};
      SAME(way(start, {3, 2, 0}, 4, 1, 0), "(1,1,0)(2,1,0)(3,2,0)");
      SAME(way(start, {3, 2, 0}, 4, 0, 3), "none");
      SAME(way(start, goal, 4, 1, 3), "(1,1,0)(2,1,0)(3,2,0)(4,2,0)(5,2,0)(6,-1,0)(7,-1,0)");
      // The fall from (5,2,0) to (6,-1,0) is three nodes deep, so a drop of two isn't enough.
      SAME(way(start, goal, 4, 1, 2), "none");
      SAME(way(start, {1, 0, 0}, 4, 1, 2), "none");
      SAME(way(start, start, 4, 1, 2), "(1,1,0)");
      SAME(way({1, 2, 0}, {2, 3, 0}, 4, 0, 2), "(1,2,0)(1,1,0)(2,1,0)(2,3,0)");  // both in the air

      set_node({2, 3, 0}, {"a:stone"});  // no room to climb
      SAME(way(start, {3, 2, 0}, 4, 1, 0), "(1,1,0)(2,1,0)(3,2,0)");
      // Climbing from (2,1,0) needs (2,2,0) free. The stone at y 3 didn't stand in the way, this
      // one does.
      set_node({2, 2, 0}, {"a:stone"});
      SAME(way(start, {3, 2, 0}, 4, 1, 0), "none");

      for (int z = 1; z <= 6; ++z) {
        set_node({1, 0, z}, {"a:stone"});
        set_node({3, 0, z}, {"a:stone"});
      }
      set_node({2, 0, 6}, {"a:stone"});
      set_node({2, 1, 0}, {"a:stone"});
      remove_node({3, 1, 0});
      SAME(way(start, {3, 1, 0}, 5, 0, 0), "none");  // the way round lies outside the search
      // Seven nodes out along x 1, one across at z 6 and seven back along x 3 make 15.
      SAME(find_path(start, {3, 1, 0}, 6, 0, 0)->size(), 15);
    }};

}  // namespace
}  // namespace engine
