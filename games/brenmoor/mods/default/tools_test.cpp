/*
 * Checks the tools of tools.cpp, first as numbers and then in the hand of a player. The first test
 * asks dig_params for the times of tools and hand and compares them with a table; the others let
 * anna dig in a meadow, to see tools wear out, a tunnel stay level, and held food or a lighter
 * stay unused. Each test makes its own Meadow, so none relies on what another left behind.
 */
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

const Test digging{
    "better tools dig harder nodes, and faster", [] {
      Meadow meadow;
      // Turns "cannot be dug" into -1, so that the table can hold it beside real times. An empty
      // tool name stands for the hand.
      const auto time = [](Name tool, const Groups& groups) {
        const DigParams params = dig_params(groups, tool.empty() ? *item_def("").tool : *item_def(tool).tool);
        return params.diggable ? params.time : -1;
      };
      struct Row {
        Name tool, group;
        double times[3];
      } rows[] = {
          // For the ratings 1 to 3.
          {"default:pick_wood", "cracky", {-1, -1, 1.6}},
          {"default:pick_stone", "cracky", {-1, 2, 1}},
          {"default:pick_bronze", "cracky", {4.5, 1.8, 0.9}},
          {"default:shovel_wood", "crumbly", {3, 1.6, 0.6}},
          {"default:axe_wood", "choppy", {-1, 3, 1.6}},
          {"default:axe_stone", "choppy", {3, 2, 1.3}},
          {"default:sword_stone", "snappy", {-1, 1.4, 0.4}},
          {"default:sword_bronze", "snappy", {2.75, 1.3, 0.375}},
          {"default:sword_diamond", "choppy", {-1, -1, -1}},
          {"", "crumbly", {-1, 3, 0.7}},
          {"", "snappy", {-1, -1, 0.4}},
          {"", "oddly_breakable_by_hand", {3.5, 2, 0.7}},
          {"", "cracky", {-1, -1, -1}},
      };
      for (const Row& row : rows)
        for (int rating = 1; rating <= 3; ++rating) {
          const std::string what = cat(row.tool, " ", row.group, " ", rating, ": ");
          // The node gets the tool's own highest level, so the times come out as listed in
          // tools.cpp. At level 0 a wooden pickaxe, whose level is 1, would be faster than its 1.6
          // seconds.
          const int level = item_def(row.tool).tool->groups[0].max_level;  // below it all goes faster
          SAME(values(what, time(row.tool, {{row.group, rating}, {"level", level}})),
              values(what, row.times[rating - 1]));
        }
      for (const char* material : {"wood", "stone", "bronze", "steel", "mese", "diamond"}) {  // a steel door
        const bool can = time(cat("default:pick_", material), {{"cracky", 1}, {"level", 2}}) >= 0;
        // The string_view makes this compare the text; two plain char pointers would be compared
        // by address.
        const bool should = material != std::string_view("wood") && material != std::string_view("stone");
        SAME(values(material, can), values(material, should));
      }
    }};

// The wooden pickaxe is listed with 10 uses and level 1, and the stone has no level group.
const Test wear{
    "a tool breaks after its uses, and the hand never does", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos stone = meadow.at;
      anna.holds("default:pick_wood");
      int dug = 0;
      // Ends when the hand is empty, because the pickaxe broke. The limit of 100 keeps the test
      // from running forever if it does not break.
      for (; !anna.player().wielded().empty() && dug < 100; ++dug) {
        set_node(stone, {"default:stone"});
        CHECK(anna.aim(stone).dig());
      }
      SAME(dug, 30);  // stone is one level easier than what it can dig, so it lasts three times as long
      set_node(stone, {"default:stone"});
      // With the pickaxe gone the bare hand is left, which has no time for stone.
      CHECK(!anna.dig_time());
      // Against a "fleshy" of 100 the full damage arrives: 8 for the diamond sword and 1 for the
      // hand, as in their definitions.
      SAME(punch_damage({{"fleshy", 100}}, *item_def("default:sword_diamond").tool, {}), 8);
      SAME(punch_damage({{"fleshy", 100}}, *item_def("").tool, {}), 1);
    }};

const Test tunnel{
    "a good pickaxe digs a level tunnel, and not its floor as well", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos from = Meadow::at.above(9);
      // Solid stone, 3 wide, 10 high and 21 long, with seven layers below the starting place, so a
      // floor dug by mistake would let anna fall.
      Meadow::cover(from - Pos{1, 7, 0}, from + Pos{1, 2, 20}, "default:stone");
      Meadow::cover(from, from.above(), "air");
      // Half a node down, because a node's position is its middle and the player's is at the feet.
      anna.go(Vec(from) - Vec{0, 0.5, 0}).turn(0, 0).holds("default:pick_diamond");
      for (const char* line : {"keys dig", "walk 2", "walk 2", "walk 2", "walk 10"}) anna.line(line);
      // The walks add up to 2 + 2 + 2 + 10 = 16 nodes. The height must be the one she started at,
      // or she has dug into the floor.
      SAME(anna.player().pos(), Vec(from) + Vec{0, -0.5, 16});
    }};

const Test berries{
    "who wants to dig with food or a lighter in the hand neither eats nor burns, and reads when they can carry no more",
    [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(Meadow::at - Pos{0, 0, 2});
      for (const char* held : {"default:blueberries 2", "fire:flint_and_steel"}) {
        set_node(Meadow::at, {"default:wood"});
        anna.holds(held);
        // Remembered before digging, so that the check below looks at the slot that held the item
        // and not at where the planks went.
        const int slot = anna.player().wield_slot();
        CHECK(contains(anna.line("dig planks"), "dug "));
        SAME(anna.player().inventory().get("main", slot).to_text(), held);
      }
      set_node(Meadow::at, {"default:wood"});
      // Fills all 32 slots, counted from 1, with full stacks of something else, so the planks fit
      // neither in a free slot nor on a started stack.
      for (int slot = 1; slot <= 32; ++slot) anna.player().inventory().set("main", slot, "default:stone 99");
      CHECK(contains(anna.line("dig planks"), "you have no room for Apple Wood Planks"));
    }};

}  // namespace
}  // namespace brenmoor::default_
