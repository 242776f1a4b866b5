/*
 * Plays fishing through in a running game, from the throw to the catch. The tests share no state:
 * each sets up its own world and player, throws with a place action, lets game time pass and then
 * looks at the bobber, the rod's wear, the inventory or the typed line's answer.
 */
#include "testing/meadow.h"
#include "testing/typist.h"

namespace tarnwick::kyr_fishing {
namespace {

// Searches all entities anew on each call and gives an empty Object when none matches, so
// CHECK(bobber()) asks whether there is a bobber at all, whoever threw it.
Object bobber() {
  for (const Object object : all_entities())
    if (object.is("kyr_fishing:bobber_entity")) return object;
  return {};
}

const Test fishing{
    "the bobber dips when something bites, and only then there is a catch", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      // Both corners have the height at.y - 1, so this is a single layer of water.
      meadow.cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
      set_node(at + Pos{0, -1, -6}, {"kyr_core:stone"});
      anna.go(Vec(at) + Vec{0, -0.5, -6}).turn(0, 30).slot(1).holds("kyr_fishing:fishing_rod").aim_at_nothing().place();
      meadow.wait(2, 0.05);
      CHECK(bobber());
      anna.place();
      // Pulling in before a bite removes the bobber but must not wear the rod.
      CHECK(!bobber() && !anna.player().wielded().wear);
      // The water is one node deep.
      for (const double pitch : {10, 20, 30, 40, 50, 60}) {
        anna.turn(0, pitch).aim_at_nothing().place();
        meadow.wait(2, 0.1);
        // A bobber afloat sits on the upper face of the water node at at.y - 1. A missing one
        // counts as 0 and fails the comparison.
        SAME(bobber() ? bobber().pos().y : 0, at.y - 0.5);
        anna.place();
      }
      anna.turn(0, 30).aim_at_nothing();

      anna.place();
      const Field<bool> dips{"_dive"};
      // Looks after every 0.05 of game time, so that a short dive isn't missed, and gives up after
      // 700 * 0.05 = 35.
      for (int i = 0; i < 700 && !(bobber() && bobber()[dips]); ++i) meadow.wait(0.05, 0.05);
      CHECK(bobber()[dips]);
      anna.place();
      CHECK(anna.player().wielded().wear > 0);
      int caught = 0;
      // Slot 1 holds the rod, so the count starts behind it. It counts filled slots, not items.
      for (int slot = 2; slot <= 36; ++slot) caught += !anna.player().inventory().at("main", slot).empty();
      SAME(caught, 1);
    }};

const Test ashore{
    "who throws the bobber onto the ground, or has left one behind, reads it", [] {
      Typist anna;
      for (const char* line : {"go 0 0", "give kyr_fishing:fishing_rod", "turn 0 40"}) anna.line(line);
      SAME(anna.line("place"), "Flying bobber appears");
      const double thrown_at = exact_world_age();
      CHECK(contains(anna.line("wait 60"), "; stopped by \"Your bobber lies on the ground: pull it in.\""));
      // Proves that the message cut the wait of 60 short.
      CHECK(exact_world_age() < thrown_at + 5);
      anna.line("go 12 0");
      CHECK(contains(anna.line("place"), "You pull in your old bobber."));
    }};

const Test pond{
    "a fish before the angler doesn't keep them from reeling in", [] {
      Typist anna;
      for (const char* line : {"go 0 0", "clock 0.4"}) anna.line(line);
      for (int x = -2; x <= 2; ++x)
        for (int z = 1; z <= 5; ++z) set_node({x, 8, z}, {"kyr_core:water_source"});
      // After the throw the aim moves to the cod, so the next place points at an entity instead of
      // at nothing.
      for (const char* line :
          {"give kyr_fishing:fishing_rod", "turn 0 40", "place", "wait 2", "say /summon mobs_yrm:cod 0,8,2", "aim cod"})
        anna.line(line);
      CHECK(bobber());
      anna.line("place");
      CHECK(!bobber());
    }};

const Test together{
    "who fishes goes on when a friend beside them dies or leaves", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      meadow.cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
      set_node(at + Pos{0, -1, -6}, {"kyr_core:stone"});
      meadow.anna.go(Vec(at) + Vec{0, -0.5, -6}).turn(0, 30).slot(1).holds("kyr_fishing:fishing_rod");
      meadow.anna.aim_at_nothing().place();
      Hand bert(meadow.game, "bert");
      bert.go(Vec(at) + Vec{0, -0.5, -12});
      meadow.wait(2);
      bert.say("/kill");
      meadow.wait(0.5);
      // Checked once after the death and again after the leaving, so a failure shows which of the
      // two took Anna's bobber.
      CHECK(bobber());
      bert.leave();
      meadow.wait(0.5);
      CHECK(bobber());
    }};

}  // namespace
}  // namespace tarnwick::kyr_fishing
