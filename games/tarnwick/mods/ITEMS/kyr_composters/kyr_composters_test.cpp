/*
 * Tests a composter that is fed by hand, by hoppers, and again right after it was emptied. Each
 * test puts one at the meadow's spot, feeds it pumpkin pies and compares the node's name, which
 * tells the fill level, and the bone meal that comes out.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_composters {
namespace {

const Test compost{
    "seven layers ripen to bone meal", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_composters:composter"});
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_farming:pumpkin_pie 20").aim(at);
      for (int level = 1; level <= 7; ++level) {
        anna.place();
        // After the seventh pie the name isn't compared, as that layer still has to ripen; the
        // wait below gives it time.
        if (level < 7) SAME(node_name(at).str(), cat("kyr_composters:composter_", level));
      }
      SAME(anna.player().wielded().count, 13);
      meadow.wait(2);
      SAME(node_name(at).text(), "kyr_composters:composter_ready");
      anna.place();
      SAME(node_name(at).text(), "kyr_composters:composter");
      SAME(meadow.lying("kyr_bone_meal:bone_meal"), 1);
    }};

const Test automatic{
    "hoppers fill a composter with what rots, and take the bone meal", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at, above = at.above(), below = at.below();
      set_node(at, {"kyr_composters:composter"});
      for (const Pos hopper : {above, below}) set_node(hopper, {"kyr_hoppers:hopper"});
      inventory(above).set("main", 1, "kyr_core:stone");
      // The stone in the slot before must not hold up the pies. Eight are one more than the seven
      // layers, and the slot must still end empty.
      inventory(above).set("main", 2, "kyr_farming:pumpkin_pie 8");
      meadow.wait(14, 0.1);
      SAME(inventory(above).at("main", 1).to_text(), "kyr_core:stone");
      CHECK(inventory(above).at("main", 2).empty());
      SAME(inventory(below).at("main", 1).to_text(), "kyr_bone_meal:bone_meal");
    }};

const Test in_a_hurry{
    "a composter that was filled and emptied in a second begins anew with one layer", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      set_node(at, {"kyr_composters:composter"});
      meadow.anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_farming:pumpkin_pie 20").aim(at);
      for (int pie = 1; pie <= 8; ++pie) meadow.anna.place();
      SAME(node_name(at), "kyr_composters:composter_ready");
      meadow.anna.place();
      meadow.anna.place();
      // Longer than the wait in which the first test sees a full composter ripen, so a ripening
      // left over from the first filling would show here as a wrong name.
      meadow.wait(3);
      SAME(node_name(at), "kyr_composters:composter_1");
      SAME(meadow.lying("kyr_bone_meal:bone_meal"), 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_composters
