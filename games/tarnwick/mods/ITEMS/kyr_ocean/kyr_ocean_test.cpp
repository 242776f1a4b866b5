/*
 * Plays through the plants of the ocean in a running game and checks nodes, bytes, stacks and
 * dropped items. Each test makes its own Game, so nothing carries over, and most begin with pour,
 * which builds a floor at the fixed position ground with water on it. A Hand then plants or digs
 * like a player, while time is run on for the periodic actions. Items on the ground are counted by
 * lying, which is how double drops are found.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_ocean/kyr_ocean.h"

namespace tarnwick::kyr_ocean {
namespace {

constexpr Pos ground{0, 20, 0};

// A column of floor, water and air.
void pour(Name floor, int depth) {
  force_node(ground);
  force_node(ground.above(24));
  set_node(ground.below(), {"kyr_core:stone"});
  set_node(ground, {floor});
  for (int i = 1; i <= depth; ++i) set_node(ground.above(i), {"kyr_core:water_source"});
}
// Adds up the counts in the stacks, not the number of objects, so items that have merged into one
// stack are still counted right.
int lying(Name item) {
  int count = 0;
  for (const Object object : objects_near(ground, 40))
    if (const std::string* text = object[item_entity::itemstring]; text && ItemStack::read(*text).name == item)
      count += ItemStack::read(*text).count;
  return count;
}

const Test kelp{
    "kelp grows where it is planted, is cut where the water ends, and drops once when it is dug", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      pour("kyr_core:sand", 6);
      anna.go({3, 21, 0});
      anna.holds(ItemStack("kyr_ocean:kelp 10"));
      // Each placing adds 16 to the byte, so four give 64 and leave 6 of the 10 pieces.
      for (int i = 0; i < 4; ++i) anna.aim(ground, {0, 1, 0}).place();
      SAME(node_name(ground), "kyr_ocean:kelp_sand");
      SAME(int(get_node(ground).byte), 64);
      SAME(anna.player().wielded().count, 6);
      // All water from the third node up goes, so the lowest dry piece is the third of four. The
      // cut drops 4 - 3 + 1 = 2 items and leaves 2 * 16 = 32.
      remove_node(ground.above(3));
      remove_node(ground.above(4));
      remove_node(ground.above(5));
      remove_node(ground.above(6));
      anna.go({14, 9, 0});
      // Long enough for one round of the kelp drop action, whose interval is 1.
      game.run(1.2);
      SAME(int(get_node(ground).byte), 32);
      SAME(lying("kyr_ocean:kelp"), 2);
      dig_at(ground);
      SAME(node_name(ground), "kyr_core:sand");
      // The two pieces still standing join the two from the cut. A second drop on destruction
      // would make 6.
      SAME(lying("kyr_ocean:kelp"), 4);
    }};

const Test taken{
    "who plants kelp where seagrass grows reads that this hinders it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      pour("kyr_ocean:seagrass_sand", 3);
      anna.go({0, 22, 0});
      anna.holds(ItemStack("kyr_ocean:kelp")).aim(ground, {0, 1, 0});
      SAME(anna.line("place"), "nothing changes; what grows there is in the way: dig it first");
      // Grassy dirt is solid but isn't among the floors, so the answer changes from the plant in
      // the way to the wrong ground.
      set_node(ground, {"kyr_core:dirt_with_grass"});
      for (const char* plant : {"kyr_ocean:kelp", "kyr_ocean:seagrass"}) {
        anna.holds(ItemStack(plant)).aim(ground, {0, 1, 0});
        SAME(anna.line("place"), "nothing changes; it takes root in water, and only on dirt, sand and gravel");
      }
    }};

const Test coral{
    "coral stands on its own kind, and dies without water", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      pour("kyr_ocean:tube_coral_block", 2);
      anna.go({3, 21, 0});
      // Brain coral has species 2 and the block species 1, so the ground must stay as it was.
      anna.holds(ItemStack("kyr_ocean:brain_coral 2")).aim(ground, {0, 1, 0}).place();
      SAME(node_name(ground), "kyr_ocean:tube_coral_block");
      anna.holds(ItemStack("kyr_ocean:tube_coral 2")).aim(ground, {0, 1, 0}).place();
      SAME(node_name(ground), "kyr_ocean:tube_coral");
      remove_node(ground.above());
      remove_node(ground.above(2));
      // In 600 seconds there are about 35 rounds of 17. At one chance in five per round, coral
      // survives them all with 0.8 to the power of 35, or about 0.04 percent.
      game.run(600, 1);
      SAME(node_name(ground), "kyr_ocean:dead_tube_coral");
      dig_at(ground);
      // The block under a dead plant comes back dead, although a living one was there at planting.
      SAME(node_name(ground), "kyr_ocean:dead_tube_coral_block");
    }};

const Test falling_kelp{
    "kelp drops once when its sand falls", [] {
      Game game("tarnwick");
      pour("kyr_core:sand", 3);
      // A byte of 32 is two pieces high, hence two items. They come from surface_on_destruct,
      // since nobody digs here.
      set_node(ground, {"kyr_ocean:kelp_sand", 32});
      remove_node(ground.below());
      CHECK(check_falling(ground));
      SAME(lying("kyr_ocean:kelp"), 2);
    }};

const Test pickles{
    "up to four sea pickles share a block, and glow only under water", [] {
      constexpr Name pickle = "kyr_ocean:sea_pickle_1_dead_brain_coral_block";
      Game game("tarnwick");
      Hand anna(game, "anna");
      pour("kyr_ocean:dead_brain_coral_block", 1);
      anna.holds(ItemStack(pickle, 6));
      // Only four of the five attempts count. The last finds the block full and takes nothing,
      // which leaves 2 of the 6.
      for (int i = 0; i < 5; ++i) anna.go({3, 21, 0}).aim(ground, {0, 1, 0}).place();
      SAME(node_name(ground), "kyr_ocean:sea_pickle_4_dead_brain_coral_block");
      SAME(anna.player().wielded().count, 2);
      remove_node(ground.above());
      game.run(600, 1);
      SAME(node_name(ground), "kyr_ocean:sea_pickle_4_off_dead_brain_coral_block");
      dig_at(ground);
      SAME(node_name(ground), "kyr_ocean:dead_brain_coral_block");
      SAME(lying(pickle), 4);
    }};

const Test seagrass{
    "seagrass takes root under still water only, and only shears bring it back", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      pour("kyr_core:sand", 1);
      const auto plant = [&] { anna.holds("kyr_ocean:seagrass").go({3, 21, 0}).aim(ground, {0, 1, 0}).place(); };
      // Flowing water must be refused, so the sand stays bare.
      set_node(ground.above(), {"kyr_core:water_flowing", 7});
      plant();
      SAME(node_name(ground), "kyr_core:sand");
      // The pick comes first and must leave no item. If it did, the count after the shears would
      // be too high as well. Water and plant are set anew for each tool.
      for (const Name tool : {Name("kyr_tools:pick_iron"), Name("kyr_tools:shears")}) {
        set_node(ground.above(), {"kyr_core:water_source"});
        plant();
        SAME(node_name(ground), "kyr_ocean:seagrass_sand");
        anna.holds(tool).go({3, 21, 0}).aim(ground).dig();
        SAME(node_name(ground), "kyr_core:sand");
        SAME(lying("kyr_ocean:seagrass"), tool == "kyr_tools:shears" ? 1 : 0);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_ocean
