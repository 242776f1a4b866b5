/*
 * Throws pearls, snowballs and eggs in small built scenes and looks at where things end up. Four
 * tests use a player's hand on the meadow: against a wall, under a low ceiling, into water above a
 * cave, and in free fall. The last one fires eggs from a dispenser. As the flight takes time, each
 * throw by hand is followed by a wait before the result is read.
 */
#include "testing/dispenser.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_throwing {
namespace {

const Test thrown{
    "a snowball breaks on a wall, and an ender pearl takes its thrower along", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.cover(at + Pos{-2, 0, 6}, at + Pos{2, 4, 6}, "kyr_core:wood");
      anna.go(Vec(at) + Vec{0, -0.5, -6}).turn(0, 0);
      for (const Name item : {Name("kyr_throwing:snowball"), Name("kyr_throwing:ender_pearl")}) {
        anna.slot(1).holds(ItemStack(item, 2)).aim_at_nothing();
        // Throwables act on the use key alone, so placing must leave both of them in the hand.
        SAME(anna.line("place"), "nothing changes; try use");
        anna.use();
        SAME(anna.player().wielded().count, 1);
        meadow.wait(2, 0.1);
        // Neither projectile may outlive its impact.
        for (const Object object : all_entities()) CHECK(!object.is(cat(item, "_entity")));
      }
      // From 6 before the middle to near the wall 6 behind it, a way only the pearl can have
      // carried her.
      CHECK(anna.player().pos().z > at.z + 3);
    }};

const Test low_room{
    "an ender pearl thrown at the ceiling of a low room leaves the head of its thrower free", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.cover(at + Pos{-3, 0, -3}, at + Pos{3, 2, 3}, "kyr_core:stone");
      // Hollows the stone out to a room two nodes high, hardly more than a player needs.
      meadow.cover(at + Pos{-2, 0, -2}, at + Pos{2, 1, 2}, "air");
      for (const Pos ceiling : {Pos{0, 2, 2}, Pos{2, 2, 1}, Pos{-2, 2, 2}}) {
        anna.go(Vec(at) + Vec{-1, -0.5, -2}).holds("kyr_throwing:ender_pearl").aim(at + ceiling).use();
        // Checked every 0.1 seconds, so that being stuck for a moment is noticed too.
        for (int i = 0; i < 20; ++i) {
          meadow.wait(0.1, 0.1);
          CHECK(has_place(anna.player().pos()));
        }
        CHECK(anna.player().pos().z > at.z);
      }
    }};

const Test into_the_sea{
    "who throws an ender pearl into deep water comes up there, not in a cave below", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.cover(at + Pos{-5, -12, -1}, at + Pos{5, -1, 9}, "kyr_core:stone");
      meadow.cover(at + Pos{-4, -6, 0}, at + Pos{4, -1, 8}, "kyr_core:water_source");
      // An air pocket two nodes high in the rock below the water, which a search for free room
      // could wrongly choose.
      meadow.cover(at + Pos{0, -10, 4}, at + Pos{0, -9, 4}, "air");
      anna.go(Vec(at) + Vec{0, -0.5, -0.8}).holds("kyr_throwing:ender_pearl").turn(0, 40).use();
      anna.keys({Key::jump}).wait(5);  // keeps afloat
      SAME(cat(anna.player().pos().z > at.z ? "there, " : "here, ", anna.player().pos().y > at.y - 2 ? "up" : "below"),
          "there, up");
    }};

const Test in_the_air{
    "who throws an ender pearl down while they fall lands unhurt by the fall where it bursts", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(Vec(meadow.at) + Vec{0, 60, 0}).holds("kyr_throwing:ender_pearl").turn(0, 79);
      anna.wait(0.7);
      anna.use();
      // Long enough for the throw, but far too short to reach the ground from 60 up.
      anna.wait(0.3);
      SAME(anna.player().health(), 20);
      anna.wait(4);
      // The pearl's own cost is 5 of 20, so 15 or more means that the long fall itself did no
      // harm.
      CHECK(anna.player().pos().z > meadow.at.z + 4 && anna.player().health() >= 15);
    }};

const Test before_a_dispenser{
    "an egg that breaks right before its dispenser hatches there, and not within", [] {
      kyr_dispensers::Device device;
      device.fill({ItemStack("kyr_throwing:egg", 64)});
      // The cow stands right before the dispenser, so that eggs burst as soon as they leave it.
      add_entity(Vec(device.front) + Vec{0, -0.5, 0}, "mobs_yrm:cow");
      int chicks = 0;
      // With one egg in 8 hatching, 64 eggs without a chick are very unlikely, about 1 in 5000.
      for (int egg = 0; egg < 64; ++egg) {
        device.signal();
        for (Object object : all_entities())
          if (object.is("mobs_yrm:chicken")) {
            ++chicks;
            // The dispenser's own node ends 0.5 from its centre.
            CHECK(object.pos().z > device.at.z + 0.5);
            // Removed at once, so it isn't counted again after the next egg.
            object.remove();
          }
      }
      CHECK(chicks > 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_throwing
