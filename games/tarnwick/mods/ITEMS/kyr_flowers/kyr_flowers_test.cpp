/*
 * Plays through the life of the small plants in a test meadow: placing, digging, feeding with bone
 * meal and popping out. Each test builds its own Meadow and lets its player, anna, act on the spot
 * "at" or near it, then compares the nodes and the items lying about with what is expected. Inside
 * a test the meadow is shared from step to step, so nodes are cleared between rows and dropped
 * items add up. Tables of rows hold the cases, and a row that fails is reported by its plant and
 * ground where the test calls check_failed.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_flowers {
namespace {

using kyr_core::Meadow;
// Where the plants stand; at.below() is the ground under them.
constexpr Pos at = Meadow::at;

// Shuts the column over "at" off from light: 9 stones as a lid three nodes up, and 4 at each of
// the heights 0 to 2. The three nodes inside stay free, so even a double plant has room.
void roof(Meadow& meadow) {
  for (int x : {-1, 0, 1})
    for (int z : {-1, 0, 1}) set_node(at + Pos{x, 3, z}, {"kyr_core:stone"});
  for (int y : {0, 1, 2})
    for (Pos side : {Pos{-1, y, 0}, Pos{1, y, 0}, Pos{0, y, -1}, Pos{0, y, 1}}) set_node(at + side, {"kyr_core:stone"});
}

const Test placing{
    "each plant has its soils, and needs light", [] {
      Meadow meadow;
      struct Row {
        Name plant, soil;
        bool dark, stands;
      };
      // The rows on podzol show both sides of the soil rule: the poppy and the sunflower are
      // refused, tall grass and the double fern are not. The dark rows use dirt, which fits the
      // poppy by itself, so only the light can make the difference; the wither rose stands there
      // all the same.
      for (const Row& row :
          {Row{"kyr_flowers:poppy", "kyr_core:dirt", false, true}, Row{"kyr_flowers:poppy", "kyr_mud:mud", false, true},
              Row{"kyr_flowers:poppy", "kyr_core:podzol", false, false},
              Row{"kyr_flowers:tallgrass", "kyr_core:podzol", false, true},
              Row{"kyr_flowers:sunflower", "kyr_core:podzol", false, false},
              Row{"kyr_flowers:double_fern", "kyr_core:podzol", false, true},
              Row{"kyr_flowers:wither_rose", "kyr_nether:netherrack", false, true},
              Row{"kyr_flowers:poppy", "kyr_core:dirt", true, false},
              Row{"kyr_flowers:peony", "kyr_core:dirt", true, false},
              Row{"kyr_flowers:wither_rose", "kyr_core:dirt", true, true}}) {
        // Removes the plant, the walls and the lid of the row before, which would otherwise block
        // or darken this one.
        meadow.cover(at - Pos{1, 0, 1}, at + Pos{1, 3, 1}, "air");
        set_node(at.below(), {row.soil});
        if (row.dark) roof(meadow);
        // Two are held so that the count tells as well: one is left after placing, and still two
        // after a refusal.
        meadow.anna.holds({row.plant, 2}).aim(at.below(), {0, 1, 0}).place();
        const bool stands = node_name(at) == row.plant;
        if (stands != row.stands || meadow.anna.player().wielded().count != (stands ? 1 : 2))
          check_failed(__FILE__, __LINE__, cat(row.plant, " on ", row.soil, row.dark ? " in the dark" : ""));
      }
    }};

const Test halves{
    "the halves of a double plant go together, and only the dug one drops", [] {
      Meadow meadow;
      // Places one double plant from the side and makes sure that its upper half came along.
      const auto plant = [&](Name name) {
        meadow.anna.go(at + Pos{3, 0, 0}).holds(name).aim(at.below(), {0, 1, 0}).place();
        SAME(node_name(at.above()).text(), cat(name, "_top"));
      };
      const auto gone = [&] { return node_name(at) == "air" && node_name(at.above()) == "air"; };
      // Dropped peonies stay lying, so the expected number grows with each round: 1 after the
      // lower half is dug, 2 after the upper.
      int drops = 0;
      for (Pos half : {at, at.above()}) {
        plant("kyr_flowers:peony");
        dig_at(half);
        CHECK(gone());
        SAME(meadow.lying("kyr_flowers:peony"), ++drops);
      }
      // Shears turn double grass into two pieces of tall grass, though only the lower half is dug.
      plant("kyr_flowers:double_grass");
      meadow.anna.holds("kyr_tools:shears").aim(at).dig();
      CHECK(gone());
      SAME(meadow.lying("kyr_flowers:tallgrass"), 2);
      // A half that is replaced rather than dug must take the other one with it, too.
      plant("kyr_flowers:lilac");
      set_node(at, {"kyr_core:stone"});
      SAME(node_name(at.above()).text(), "air");
      set_node(at, {"air"});
      // With stone where the upper half belongs, the lower one may not be placed either.
      set_node(at.above(), {"kyr_core:stone"});
      meadow.anna.holds("kyr_flowers:lilac").aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(at).text(), "air");
    }};

const Test lily_pads{
    "lily pads lie on still water and ice", [] {
      Meadow meadow;
      struct Row {
        Node ground;
        bool lies;
      };
      // Flowing water is the telling case: it is water as well, but not a source, so the pad is
      // refused.
      for (const Row& row :
          {Row{{"kyr_core:water_source"}, true}, Row{{"kyr_core:ice"}, true}, Row{{"kyr_core:frosted_ice_0"}, true},
              Row{{"kyr_core:water_flowing", 7}, false}, Row{{"kyr_core:dirt"}, false}}) {
        // A pad left over from the row before would make a refusal look like a success.
        set_node(at, {"air"});
        set_node(at.below(), row.ground);
        meadow.anna.go(at + Pos{2, 0, 0}).holds("kyr_flowers:waterlily").aim(at.below(), {0, 1, 0}).place();
        if ((node_name(at) == "kyr_flowers:waterlily") != row.lies)
          check_failed(__FILE__, __LINE__, cat("a lily pad on ", row.ground.name));
      }
    }};

void feed(Hand& anna, Pos pos) { anna.holds("kyr_bone_meal:bone_meal").aim(pos).place(); }

const Test bone_meal{
    "bone meal doubles grasses, multiplies flowers and covers a meadow", [] {
      Meadow meadow;
      struct Row {
        Name plant, grown;
      };
      for (const Row& row : {Row{"kyr_flowers:tallgrass", "kyr_flowers:double_grass"},
               Row{"kyr_flowers:clover", "kyr_flowers:double_grass"},
               Row{"kyr_flowers:fern", "kyr_flowers:double_fern"}}) {
        // The byte 12 is there to be found again in the upper half, which proves that the colour
        // was handed on.
        set_node(at, {row.plant, 12});
        // First without room above: the plant has to stay as it is. Once the stone is gone, the
        // same bone meal must make it grow.
        set_node(at.above(), {"kyr_core:stone"});
        feed(meadow.anna, at);
        SAME(node_name(at), row.plant);
        remove_node(at.above());
        feed(meadow.anna, at);
        SAME(node_name(at), row.grown);
        SAME(cat(node_name(at.above()), " ", int(get_node(at.above()).byte)), cat(row.grown, "_top 12"));
        remove_node(at);
      }
      // A double flower doesn't grow any further; it drops one more of itself.
      set_node(at, {"kyr_flowers:lilac"});
      feed(meadow.anna, at);
      SAME(meadow.lying("kyr_flowers:lilac"), 1);
      remove_node(at);

      const Pos corner = at - Pos{8, 1, 8}, other_corner = at + Pos{8, 3, 8};
      swap_node(at.below(), {"kyr_core:dirt_with_grass", 9});
      // Plain dirt amid the grass: the bone meal has to leave the spot above it empty.
      set_node(at + Pos{1, -1, 0}, {"kyr_core:dirt"});
      feed(meadow.anna, at.below());
      CHECK(node_name(at) != "air" || group(get_node(at), "plant") == 0);
      SAME(node_name(at + Pos{1, 0, 0}).text(), "air");
      // Each spot is drawn at random, hence the wide bounds. Of 100 draws about 60 give tall
      // grass, 20 double grass and 20 flowers. Even if both halves of double grass are counted
      // that makes 120 plants, half of them tall grass, well above the third asked for.
      const int plants = count_nodes(corner, other_corner, {"group:plant"});
      CHECK(plants > 40 && plants < 140);
      CHECK(count_nodes(corner, other_corner, {"kyr_flowers:tallgrass"}) > plants / 3);
    }};

const Test popping{
    "flowers pop out without soil or light", [] {
      Meadow meadow;
      // Three places outside the roof, which reaches just one node from "at": a dandelion that
      // keeps soil and light, a peony on stone and a wither rose on soul sand.
      const Pos stays = at + Pos{-3, 0, 0}, on_stone = at + Pos{-5, 0, 0}, withered = at + Pos{-5, 0, 3};
      set_node(withered.below(), {"kyr_nether:soul_sand"});
      meadow.anna.go(withered + Pos{2, 0, 0}).holds("kyr_flowers:wither_rose").aim(withered.below(), {0, 1, 0}).place();
      set_node(stays, {"kyr_flowers:dandelion"});
      set_node(on_stone.below(), {"kyr_core:stone"});
      // Set directly, half by half, because a player couldn't place a peony on stone.
      set_node(on_stone, {"kyr_flowers:peony"});
      set_node(on_stone.above(), {"kyr_flowers:peony_top"});
      roof(meadow);
      set_node(at, {"kyr_flowers:poppy"});
      // Twenty rounds of 12 seconds. With a chance of one in two per round, a flower that should
      // go is still there about once in a million runs.
      meadow.wait(240);
      SAME(node_name(stays).text(), "kyr_flowers:dandelion");
      SAME(node_name(withered).text(), "kyr_flowers:wither_rose");
      SAME(node_name(at).text(), "air");
      SAME(meadow.lying("kyr_flowers:poppy"), 1);
      // The upper half goes with the lower one, and the two together leave a single peony.
      SAME(node_name(on_stone.above()).text(), "air");
      SAME(meadow.lying("kyr_flowers:peony"), 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_flowers
