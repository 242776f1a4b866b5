/*
 * Tries buckets in a small world, by hand, by typed commands and through a dispenser, and checks
 * both sides of every exchange: the node that changed and the bucket that is left. Some tests
 * drive the player directly with aim and place; others type lines and read the answers, so the
 * wording of those answers is part of what they check. The trickier ones are about which place is
 * meant when several lie along the line of sight, and about what a bucket has to remember, such as
 * a name or the look of a fish.
 */
#include "testing/dispenser.h"
#include "testing/meadow.h"
#include "testing/typist.h"
#include "kyr_buckets/kyr_buckets.h"

namespace tarnwick::kyr_buckets {
namespace {

using kyr_core::Meadow;

const Test looking{
    "whoever looks for water with an empty bucket in the hand fills it", [] {
      Meadow meadow;
      // The water lies level with the ground, two nodes ahead of where the player stands.
      set_node(meadow.at + Pos{0, -1, 3}, {"kyr_core:water_source"});
      meadow.anna.go(Vec(meadow.at) + Vec{0, -0.5, 1}).slot(1).holds("kyr_buckets:bucket_empty");
      CHECK(contains(meadow.anna.line("aim water"), "looks at Water Source"));
      meadow.anna.line("place");
      SAME(meadow.anna.player().wielded().name, "kyr_buckets:bucket_water");
    }};

const Test named{
    "a bucket with a name keeps it when its milk goes into a cake", [] {
      Meadow meadow;
      set_node(meadow.at, {"kyr_crafting_table:crafting_table"});
      ItemStack milk = "kyr_mobitems:milk_bucket";
      milk.meta().set("name", "Daisy");
      meadow.anna.go(Vec(meadow.at) + Vec{0, -0.5, -2});
      for (const ItemStack& stack : {milk, milk, milk, ItemStack("kyr_core:sugar 2"), ItemStack("kyr_throwing:egg"),
               ItemStack("kyr_farming:wheat_item 3")})
        meadow.anna.give(stack);
      // The cake takes milk in the top row, sugar on both sides of the egg, and wheat below. The
      // last move clears the grid, which brings the three emptied buckets back to the pockets
      // where they are counted.
      for (const char* line : {"aim crafting table", "place", "move milk craft 1-3", "move sugar craft 4 6",
               "move egg craft 5", "move wheat craft 7-9", "move result", "move all"})
        meadow.anna.line(line);
      const Inventory& pockets = meadow.anna.player().inventory();
      int cakes = 0, buckets = 0;
      for (const ItemStack& stack : pockets.list("main")) {
        cakes += stack.name == "kyr_cake:cake";
        // Adds up the counts instead of the slots, as buckets with the same name may share one. An
        // empty bucket that lost its name isn't counted, so the sum would fall short of 3.
        if (stack.name == bucket_empty && stack.meta().text("name") == "Daisy") buckets += stack.count;
      }
      SAME(values(cakes, buckets), values(1, 3));
    }};

const Test poured{
    "whoever pours water at two places does so at the first, and doesn't take it back", [] {
      Meadow meadow;
      const Pos there = meadow.at, beside = there + Pos{0, 0, 1};
      // After the first place the hand holds an empty bucket, and a click at the second, right
      // beside the new source, could scoop it up again. So one place must be reported as left.
      const std::string told =
          meadow.anna.holds("kyr_buckets:bucket_water")
              .line(cat(
                  "place water ", there.x, " ", there.y, " ", there.z, " ", beside.x, " ", beside.y, " ", beside.z));
      CHECK(contains(told, "placed 1 Water Source; 1 left") && contains(told, "you hold Empty Bucket"));
      SAME(meadow.anna.player().wielded().name, "kyr_buckets:bucket_empty");
    }};

const Test far{
    "water goes onto ground that one just reaches, too", [] {
      Meadow meadow;
      // Sideways the player is 3.4 off in both directions, which makes 4.81. With eyes more than
      // about 1.37 above the feet, the middle of the ground's top is farther than the 5 that the
      // bucket's own ray reaches, so the aim of the engine has to count.
      meadow.anna.go(Vec(meadow.at) + Vec{3.4, -0.5, 3.4}).holds("kyr_buckets:bucket_water");
      meadow.anna.aim(meadow.at.below(), {0, 1, 0}).place();
      SAME(node_name(meadow.at).text(), "kyr_core:water_source");
    }};

const Test shaft{
    "water goes into the shaft that is named, and not onto the grass before it", [] {
      Meadow meadow;
      const Pos shaft = meadow.at.below(), edge = meadow.at - Pos{0, 0, 1};
      // Opens four nodes downward, from the ground level on.
      for (int depth = 0; depth < 4; ++depth) set_node(shaft.below(depth), {"air"});
      // The grass stands between the player and the shaft. It can be replaced, so a click that met
      // it would put the water there.
      set_node(edge, {"kyr_flowers:tallgrass"});
      meadow.anna.go(Vec(edge) - Vec{0, 0.5, 1}).holds("kyr_buckets:bucket_water");
      meadow.anna.line(cat("place water ", shaft.x, " ", shaft.y, " ", shaft.z));
      SAME(node_name(shaft).text(), "kyr_core:water_source");
      SAME(node_name(edge).text(), "kyr_flowers:tallgrass");
    }};

const Test over_own_feet{
    "who would pour lava over their own feet, or a friend's, is asked first", [] {
      Typist anna;
      // Hands out a fresh bucket for each try, since one that was poured is empty.
      const auto pour = [&](const std::string& line) {
        anna.line("give kyr_buckets:bucket_lava");
        return anna.line(cat("slot lava bucket; ", line));
      };
      // Out of reach, so that the click meets the snow in which they stand.
      for (int y = 6; y <= 8; ++y) set_node({0, y, 1}, {"air"});
      set_node({0, 9, 0}, {"kyr_core:snow"});
      struct Way {
        const char *place, *line;
      };
      // Four ways to say the same thing: aim and place, look down, press the key, or name the
      // place. They lie 16 apart, so each has ground of its own.
      for (const auto& [place, line] : {Way{"0 0", "aim 0 5 1; place"}, {"16 0", "turn down 90; place"},
               {"32 0", "turn down 90; keys place"}, {"48 0", "place 48 9 1"}}) {
        anna.line(cat("go ", place));
        const std::string told = pour(line);
        // Compares with an empty string, so that a failure shows the line typed and the answer to
        // it, and not merely that something was false.
        SAME(
            contains(told, "Lava Source would run to where you stand: type it again") ? "" : cat(line, ": ", told), "");
      }
      // Four nodes away from the player, the lava goes out without a question.
      CHECK(contains(pour("aim 48 8 4; place"), "Lava Source at (48,9,4)"));
      anna.line("join ben");
      // The first line still moves ben, who has just joined; then it is anna's turn again. He ends
      // at -16 and she at -20, so lava at -17 is right beside him and three nodes from her.
      for (const char* line : {"go 0 -16", "as anna", "go 0 -20"}) anna.line(line);
      CHECK(contains(pour("aim 0 8 -17; place"), "would run to where ben stands"));
      // The same line typed again counts as the answer, and the lava is poured from the bucket
      // still in hand.
      CHECK(contains(anna.line("aim 0 8 -17; place"), "Lava Source at (0,9,-17)"));
    }};

const Test buckets{
    "buckets take sources and put them back; a stack of empty ones goes on", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos pool = meadow.at.below();
      // Two buckets, so that one is left in the hand and the filled one has to go elsewhere in the
      // inventory.
      anna.go(Vec(pool) + Vec{0, 1, -0.9}).holds("kyr_buckets:bucket_empty 2");
      set_node(pool, {"kyr_core:water_source"});
      // Aims at the floor under the water, so the source is found on the way there and not by the
      // aim itself.
      anna.aim(pool.below(), {0, 1, 0}).place();
      SAME(node_name(pool).text(), "air");
      SAME(anna.player().wielded().to_text(), "kyr_buckets:bucket_empty");
      CHECK(anna.player().inventory().contains("main", "kyr_buckets:bucket_water"));
      anna.holds("kyr_buckets:bucket_lava").place();
      SAME(node_name(pool).text(), "kyr_core:lava_source");
      SAME(anna.player().wielded().to_text(), "kyr_buckets:bucket_empty");
      // From here on every place is protected. The hand holds an empty bucket, so this click would
      // otherwise take the lava back.
      is_protected.replace([](Pos, const std::string&) { return true; });
      anna.place();
      SAME(node_name(pool).text(), "kyr_core:lava_source");
    }};

const Test cauldron{
    "lava comes out of a cauldron, too", [] {
      Meadow meadow;
      set_node(meadow.at, {"kyr_cauldrons:cauldron_3_lava"});
      meadow.anna.holds("kyr_buckets:bucket_empty").aim(meadow.at).place();
      SAME(meadow.anna.player().wielded().name, "kyr_buckets:bucket_lava");
      // The achievement hangs on the lava source, which isn't in the world here; the cauldron's
      // entry has to lead to it.
      CHECK(has_achievement("anna", "kyr:hotStuff"));
    }};

const Test dispensing{
    "dispensers fill and empty buckets, and spare what is solid", [] {
      kyr_dispensers::Device device;
      const Pos front = device.front;
      // Walls on three sides keep what is poured from running off.
      for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}}) set_node(front + side, {"kyr_core:glass"});
      // Sets what is in front, loads a single bucket and gives one signal. The answer joins the
      // node now in front and what the device holds, as in "air kyr_buckets:bucket_lava, ".
      const auto dispense = [&](const char* bucket, Name there) {
        set_node(front, {there});
        device.fill({bucket});
        device.signal();
        return cat(node_name(front), " ", device.contents());
      };
      SAME(dispense("kyr_buckets:bucket_empty", "kyr_core:lava_source"), "air kyr_buckets:bucket_lava, ");
      SAME(dispense("kyr_buckets:bucket_water", "air"), "kyr_core:water_source kyr_buckets:bucket_empty, ");
      // Stone can't be filled, so the bucket stays full inside, and the next line makes sure that
      // it wasn't thrown out either.
      SAME(dispense("kyr_buckets:bucket_water", "kyr_core:stone"), "kyr_core:stone kyr_buckets:bucket_water, ");
      SAME(device.thrown(), "");
      // Nothing to scoop up: the device ends empty and the bucket lies outside.
      SAME(dispense("kyr_buckets:bucket_empty", "air"), "air ");
      SAME(device.thrown(), "kyr_buckets:bucket_empty, ");
    }};

const Test fish{
    "a fish keeps its colours in a bucket, and while nobody is near", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      const Object caught = add_entity(Vec(at), "mobs_yrm:tropical_fish");
      // Noted before the catch, because the creature is gone afterwards.
      const std::string colours = caught.properties().textures[0].str();
      // Searches anew each time, as the fish that comes out is another object than the one caught.
      // An empty string means that none is about.
      const auto released = [] {
        for (const Object object : all_entities())
          if (object.is("mobs_yrm:tropical_fish")) return object.properties().textures[0].str();
        return std::string();
      };
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_buckets:bucket_water").aim(caught).place();
      SAME(anna.player().wielded().name, "kyr_buckets:bucket_tropical_fish");
      SAME(released(), "");
      anna.aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(at).text(), "kyr_core:water_source");
      SAME(released(), colours);
      const Vec here = anna.player().pos();
      // At 300 nodes away the fish is no longer among the active objects. On the way back it is
      // made again from what was saved, so its colours must have been saved with it, and not only
      // worn since the release.
      anna.go(here + Vec{300, 0, 0}).wait(0.5);
      SAME(released(), "");
      anna.go(here).wait(0.5);
      SAME(released(), colours);
    }};

}  // namespace
}  // namespace tarnwick::kyr_buckets
