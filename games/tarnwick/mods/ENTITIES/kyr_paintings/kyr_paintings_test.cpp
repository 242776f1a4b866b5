/*
 * Plays a game in which Anna hangs paintings on stone walls of various shapes, then compares the
 * size that the entity shows with the size expected. The three tests cover plain rectangles, walls
 * with one hole, and a wall where another picture hangs already. Sizes are read from
 * `visual_size`, which is a hair under whole nodes, so they are rounded up first.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_paintings {
namespace {

Object find(Name entity) {
  for (const Object object : all_entities())
    if (object.is(entity)) return object;
  return {};
}

const Test paintings{
    "a painting takes the free wall, and comes down with a punch", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      struct Row {
        Pos far_corner;
        const char* size;
      };
      // The wall faces +z here, so right is -x and the far corners are negative. The first wall is
      // 3 by 3, for which there is no picture, and gets 2 by 2.
      for (const Row& row : {Row{{-2, 2, 0}, "2 2"}, Row{{-3, 2, 0}, "4 3"}, Row{{0, 0, 0}, "1 1"}}) {
        meadow.cover(at - Pos{4, 0, 0}, at + Pos{1, 4, 0}, "air");
        meadow.cover(at, at + row.far_corner, "kyr_core:stone");
        meadow.cover(at + row.far_corner, at, "kyr_core:stone");
        for (int x = row.far_corner.x; x <= 0; ++x)
          for (int y = 0; y <= row.far_corner.y; ++y) set_node(at + Pos{x, y, 0}, {"kyr_core:stone"});
        anna.go(Vec(at) + Vec{0, -0.5, 2}).slot(1).holds("kyr_paintings:painting").aim(at, {0, 0, 1}).place();
        Object painting = find("kyr_paintings:painting");
        const Vec size = *painting.properties().visual_size;
        SAME(cat(std::ceil(size.x), " ", std::ceil(size.y)), row.size);
        anna.aim(painting).hit();
        CHECK(!find("kyr_paintings:painting"));
      }
      // One from each round: every punch dropped the painting as an item.
      SAME(meadow.lying("kyr_paintings:painting"), 3);
    }};

const Test doorway{
    "a painting hangs over no hole in the wall", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      struct Row {
        Pos hole;
        const char* size;
      };
      // With the hole at {1, 0} the lowest row is one wide, which holds the rows above to that
      // width too. With {3, 3} three full rows give 4 by 3, and the fourth adds nothing larger.
      for (const Row& row :
          {Row{{1, 0, 0}, "1 2"}, Row{{2, 1, 0}, "2 2"}, Row{{0, 1, 0}, "2 1"}, Row{{3, 3, 0}, "4 3"}}) {
        meadow.cover(at, at + Pos{3, 3, 0}, "kyr_core:stone");
        remove_node(at + row.hole);
        anna.go(Vec(at) + Vec{0, -0.5, -2}).slot(1).holds("kyr_paintings:painting").aim(at, {0, 0, -1}).place();
        Object painting = find("kyr_paintings:painting");
        const Vec size = *painting.properties().visual_size;
        SAME(cat(std::ceil(size.x), " ", std::ceil(size.y)), row.size);
        anna.aim(painting).hit();
      }
    }};

const Test gallery{
    "a painting leaves the others on the wall as they are", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.cover(at - Pos{1, 0, 0}, at + Pos{0, 1, 0}, "kyr_core:stone");
      anna.go(Vec(at) + Vec{1, -0.5, 2}).slot(1).holds("kyr_paintings:painting 2").aim(at, {0, 0, 1}).place();
      // The new column lies left of the first picture. From there the next node to the right is
      // covered, so the second painting stays one wide although the stone goes on.
      meadow.cover(at + Pos{1, 0, 0}, at + Pos{1, 1, 0}, "kyr_core:stone");
      anna.aim(at + Pos{1, 0, 0}, {0, 0, 1}).place();
      std::string widths;
      for (const Object object : all_entities())
        if (object.is("kyr_paintings:painting")) widths += cat(std::ceil(object.properties().visual_size->x), " ");
      SAME(widths, "2 1 ");
    }};

}  // namespace
}  // namespace tarnwick::kyr_paintings
