/*
 * Three tests follow experience through sculk as a plain number. What goes in with a death must
 * turn up in the metadata of the sculk or come back from take_experience when a block is broken.
 * The first two call handle_death themselves; the third has a player place and dig the blocks.
 */
#include "testing/meadow.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_sculk/kyr_sculk.h"

namespace tarnwick::kyr_sculk {
namespace {

const Test spread{
    "a death near a catalyst turns the ground into sculk that keeps all of its experience", [] {
      Game game("tarnwick");
      const Pos death{0, 9, 0};
      force_node(death);
      // Refused while there is no catalyst, so that the success at the same spot below is due to
      // the one set 7 nodes away.
      CHECK(!handle_death(death, 5));
      set_node({0, 9, 7}, {"kyr_sculk:catalyst"});
      CHECK(handle_death(death, 7));
      const auto blocks = find_nodes({-9, 0, -9}, {9, 18, 9}, {"kyr_sculk:sculk"});
      int xp = 0;
      for (const Pos pos : blocks) xp += static_cast<int>(meta(pos).whole("xp"));
      // There are 7 points to share out, so at most one block for each point.
      CHECK(!blocks.empty() && blocks.size() <= 7);
      SAME(xp, 7);
      CHECK(!handle_death(death, 0));
    }};

const Test veins{
    "veins creep over what can be built over and spare the rest; broken sculk gives its experience back", [] {
      Game game("tarnwick");
      constexpr Pos stone{8, 40, 8}, beside = stone + Pos{1, 0, 0};
      force_node(stone);
      set_node(stone - Pos{1, 0, 0}, {"kyr_sculk:catalyst"});
      set_node(beside, {"kyr_core:obsidian"});
      const struct {
        Name above, after;
      } cases[] = {
          {"kyr_core:glass", "kyr_core:glass"}, {"air", "kyr_sculk:vein"}, {"kyr_core:water_source", "kyr_sculk:vein"}};
      for (const auto& c : cases) {
        set_node(stone, {"kyr_core:stone"});
        set_node(beside.above(), {c.above});
        CHECK(handle_death(stone.above(), 5));
        SAME(node_name(stone), "kyr_sculk:sculk");
        SAME(node_name(beside.above()), c.after);
        // Until the block is dug, the 5 points lie in it. From the second round on, the 0 also
        // shows that the last round's points were taken.
        SAME(kyr_core::take_experience(), 0);
        dig_at(stone);
        SAME(kyr_core::take_experience(), 5);
      }
      // The last round dug the stone away, so this death has no ground beneath it, though the
      // catalyst still stands.
      CHECK(!handle_death(stone.above(), 5));
    }};

const Test again{
    "a placed block gives experience or, dug with silk touch, itself", [] {
      kyr_core::Meadow meadow;
      const Pos ground = kyr_core::Meadow::at.below(), block = ground.above();
      for (const Name kind : {Name("kyr_sculk:sculk"), Name("kyr_sculk:catalyst")})
        for (const bool silk : {true, false}) {
          meadow.anna.holds(kind).aim(ground, {0, 1, 0}).place();
          SAME(node_name(block), kind);
          ItemStack hoe("kyr_farming:hoe_diamond");
          if (silk) kyr_enchanting::set_enchantments(hoe, {{"silk_touch", 1}});
          CHECK(meadow.anna.holds(hoe).aim(block).dig());
          SAME(kyr_core::take_experience(), silk ? 0 : 1);
        }
    }};

}  // namespace
}  // namespace tarnwick::kyr_sculk
