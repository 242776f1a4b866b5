/*
 * Checks that flammable items burn up in lava and flames, and that others stay. The first test
 * counts the stacks left after a given time in a prepared meadow; the second runs a game of its
 * own in a temporary folder, so that it can restart it with the item still lying in the lava.
 */
#include "testing/meadow.h"
#include "engine/testing/test_folder.h"

namespace brenmoor::default_ {
namespace {

constexpr Pos at = Meadow::at;

// How many of 40 are left after so many seconds.
int left_of(Name item, const Node& in, double seconds) {
  Meadow meadow;
  meadow.anna.go(at + Pos{6, 0, 6});
  set_node(at, in);
  for (int i = 0; i < 40; ++i) {
    // Each of the 40 is a full stack, or 64 where the item sets no limit; the division by 64 at
    // the end turns the items left back into stacks.
    const Object lying = add_item(at, ItemStack(item, item_def(item).stack_max ? int(item_def(item).stack_max) : 64));
    lying.fields().set("age", 1.0);
  }
  meadow.anna.wait(seconds);
  return meadow.lying(item) / 64;
}

const Test burning{
    "what can burn goes up in smoke in lava, and by chance in flames", [] {
      // The times lie on both sides of the ten-second check: nothing has burnt after 9 seconds,
      // everything after 11. The 21 seconds below cover two checks.
      SAME(left_of("default:stick", {"default:lava_source"}, 9), 40);
      SAME(left_of("default:stick", {"default:lava_source"}, 11), 0);
      SAME(left_of("default:cobble", {"default:lava_source"}, 21), 40);
      SAME(left_of("default:paper", {"default:meselamp"}, 21), 40);
      // About 13 of 40 should be left; the wide bounds allow for chance.
      const int left = left_of("default:coal_lump", {"fire:permanent_flame"}, 11);  // two of three burn
      CHECK(left > 3 && left < 25);
    }};

const Test smoke{
    "a burnt item leaves a sound and three puffs of smoke, also after its block has slept", [] {
      const TestFolder folder;
      Game game{GameOptions{
          .game = "brenmoor",
          .world = folder,
          .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}},
      }};
      Hand anna(game, "anna");
      anna.go(at + Pos{3, 0, 3});
      force_node(at);
      Meadow::cover(at.below(), at + Pos{3, -1, 3}, "default:stone");
      set_node(at, {"default:lava_source"});
      add_item(at, "default:stick 5");
      // Six seconds before the restart and eight after it make 14, yet the item is still there, as
      // the count begins again with the restart. Four more seconds take it past ten.
      anna.wait(6);
      SAME(Meadow::lying("default:stick"), 5);
      anna.restart();
      anna.join("anna");
      anna.go(at + Pos{3, 0, 3}).wait(8);
      SAME(Meadow::lying("default:stick"), 5);
      // What was heard so far is thrown away, so that the check below sees only what the burning
      // caused.
      anna.heard();
      anna.wait(4);
      SAME(Meadow::lying("default:stick"), 0);
      const std::string heard = join(anna.heard(), "\n");
      CHECK(contains(heard, "default_item_smoke") && contains(heard, "default_item_smoke.png"));
    }};

}  // namespace
}  // namespace brenmoor::default_
