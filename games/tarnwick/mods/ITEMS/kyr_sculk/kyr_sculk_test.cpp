#include "engine/testing/check.h"
#include "engine/testing/hand.h"
#include "kyr_sculk/kyr_sculk.h"

namespace tarnwick::kyr_sculk {
namespace {

const Test spread{"a death near a catalyst turns the ground into sculk that keeps all of its experience", [] {
  Game game("tarnwick");
  const Pos death{0, 9, 0};
  force_node(death);
  CHECK(!handle_death(death, 5));
  set_node({0, 9, 7}, {"kyr_sculk:catalyst"});
  CHECK(handle_death(death, 7));
  const auto blocks = find_nodes({-9, 0, -9}, {9, 18, 9}, {"kyr_sculk:sculk"});
  int xp = 0;
  for (const Pos pos : blocks) xp += static_cast<int>(meta(pos).whole("xp"));
  CHECK(!blocks.empty() && blocks.size() <= 7);
  SAME(xp, 7);
  CHECK(!handle_death(death, 0));
}};

}  // namespace
}  // namespace tarnwick::kyr_sculk
