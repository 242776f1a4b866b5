/*
 * Each scenario builds a small scene in a test meadow, lets game time pass and then compares
 * inventories, node names and items on the ground. The first follows items through a chain of two
 * hoppers and stops it with a signal block. The others drop loose items in, above or beside a
 * single hopper and check which of them it takes. No scenario relies on what another has left
 * behind.
 */
#include "testing/meadow.h"
#include "kyr_item_entity/kyr_item_entity.h"

namespace tarnwick::kyr_hoppers {
namespace {

const Test flow{
    "hoppers carry one item a second, from above and to where they point", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      // The chain runs along x: the barrel at "from" stands above "at", which points to "side",
      // which points to the chest at "to".
      const Pos at = meadow.at, side = at + Pos{1, 0, 0}, from = at.above(), to = side + Pos{1, 0, 0};
      set_node(to, {"kyr_chests:chest"});
      anna.go(Vec(at) + Vec{-2, 0, -2}).keys({Key::sneak});
      anna.slot(1).holds("kyr_hoppers:hopper").aim(to, {-1, 0, 0}).place();
      // Both hoppers are placed against a face that looks to -x, so both point to +x and get the
      // same byte, 2.
      SAME(cat(node_name(side), " ", int(get_node(side).byte)), "kyr_hoppers:hopper_side 2");
      anna.holds("kyr_hoppers:hopper").aim(side, {-1, 0, 0}).place();
      SAME(cat(node_name(at), " ", int(get_node(at).byte)), "kyr_hoppers:hopper_side 2");
      set_node(from, {"kyr_barrels:barrel_closed"});
      inventory(from).set("main", 1, "kyr_core:cobble 64");
      meadow.wait(12.2, 0.1);
      const int arrived = inventory(to).at("main", 1).count;
      // At one item a second, 12.2 seconds allow at most 12. The lower bound of 9 leaves time for
      // the first item to pass through both hoppers.
      CHECK(arrived >= 9 && arrived <= 12);

      const Pos signal = at - Pos{0, 0, 1};
      anna.holds("corvels_torch:redstoneblock").aim(at, {0, 0, -1}).place();
      meadow.wait(5);
      SAME(cat(node_name(signal), " ", node_name(at)), "corvels_torch:redstoneblock kyr_hoppers:hopper_side_disabled");
      // Counted after five seconds with the signal in place, so that items moved before it took
      // effect don't disturb the comparison.
      const int left = inventory(from).at("main", 1).count;
      meadow.wait(5);
      SAME(inventory(from).at("main", 1).count, left);
      anna.aim(signal).dig_now();
      meadow.wait(5);
      CHECK(inventory(from).at("main", 1).count < left);
    }};

const Test pickup{
    "a hopper takes in what lies in it or on half a block above it", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      set_node(at, {"kyr_hoppers:hopper"});
      set_node(at.above(), {"kyr_stairs:slab_stone"});
      meadow.anna.go(Vec(at) + Vec{7, 0, 7});
      // The stick starts 0.3 above the top of the slab, while the flint lies one node to the side
      // at the height of the hopper and must stay there.
      add_item(Vec(at) + Vec{0.1, 1.3, 0}, "kyr_core:stick 5");
      add_item(Vec(at) + Vec{1, 0, 0}, "kyr_core:flint 5");
      meadow.wait(4);
      SAME(inventory(at).at("main", 1).to_text(), "kyr_core:stick 5");
      SAME(meadow.lying("kyr_core:flint"), 5);
    }};

const Test hole{
    "a hopper that is set into the hole that one has just dug takes in the earth that lies there", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at.below();
      meadow.anna.go(Vec(at) + Vec{1.5, 0.5, 1.5}).aim(at).dig();
      meadow.anna.wait(0.2);
      // Aiming at the top face of the node below puts the hopper into the hole, where the dug
      // earth is still lying.
      meadow.anna.holds("kyr_hoppers:hopper").aim(at.below(), {0, 1, 0}).place();
      meadow.wait(4, 0.1);
      SAME(values(node_name(at), inventory(at).at("main", 1).to_text()), "kyr_hoppers:hopper kyr_core:dirt");
    }};

const Test rim{
    "a hopper takes in the harvest of the field beside it that hangs on its rim, not what lies on the floor", [] {
      for (const auto& [beside, taken] : {std::pair("kyr_farming:soil_wet", 1), {"air", 1}, {"kyr_core:stone", 0}}) {
        kyr_core::Meadow meadow;
        const Pos at = meadow.at.below();
        set_node(at, {"kyr_hoppers:hopper"});
        set_node(at + Pos{1, 0, 0}, {Name(beside)});
        // The item's centre is 0.6 from the hopper's, so 0.1 beyond its edge and over the
        // neighbour. Without its random velocity it comes down at the same place in each row, and
        // just the neighbour makes the difference.
        add_item(Vec(at) + Vec{0.6, 1, 0.2}, "kyr_farming:wheat_item").set(kyr_item_entity::random_velocity, 0);
        meadow.wait(4, 0.1);
        SAME(values(beside, inventory(at).at("main", 1).count), values(beside, taken));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_hoppers
