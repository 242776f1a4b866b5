/*
 * Builds one dungeon inside solid stone, where the checked path would refuse it for lack of
 * openings, and looks at what it holds.
 */
#include "testing/meadow.h"
#include "kyr_dungeons/kyr_dungeons.h"

namespace tarnwick::kyr_dungeons {
namespace {

const Test dungeons{
    "a dungeon holds a spawner and up to two chests with something in them", [] {
      kyr_core::Meadow meadow;
      Random random{5};
      // Even the largest room, from 3 to 11 across and up to 8 high, stays within these bounds.
      const Pos low = meadow.at - Pos{8, 12, 8}, high = low + Pos{16, 12, 16};
      meadow.cover(low, high, "kyr_core:stone");
      CHECK(spawn_dungeon(low + Pos{3, 3, 3}, random));
      meadow.wait(2);
      SAME(count_nodes(low, high, {"kyr_mobspawners:spawner"}), 1);
      const std::vector<Pos> chests = find_nodes(low, high, {"kyr_chests:chest_small"});
      CHECK(chests.size() >= 1 && chests.size() <= 2);
      for (const Pos chest : chests) CHECK(!inventory(chest).empty("main"));
    }};

}  // namespace
}  // namespace tarnwick::kyr_dungeons
