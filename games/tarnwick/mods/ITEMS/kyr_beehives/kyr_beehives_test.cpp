/*
 * Plays through the life of a hive in a small test world: filling, harvest, protection, digging
 * and the warning before digging. Most tests set a node, let a player act on it by hand and then
 * compare the node, the player's health and what lies about. Health is the measure of a sting, 10
 * points from a full 20. The table-driven tests reuse one meadow for all rows, so each row has to
 * restore what the next one relies on.
 */
#include "testing/meadow.h"
#include "testing/typist.h"
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_beehives {
namespace {

using kyr_core::Meadow;
constexpr Pos at = Meadow::at.above();

const Test filling{
    "hives fill with honey level by level and keep their direction", [] {
      Meadow meadow;
      set_node(at, {"kyr_beehives:bee_nest_3", 2});
      // Just over one interval of 500, so exactly one level is gained.
      meadow.wait(510, 5);
      SAME(node_name(at), "kyr_beehives:bee_nest_4");
      // Long enough for three more runs, of which only the first finds something to fill. The 2
      // after the name shows that the direction outlived both changes.
      meadow.wait(1500, 5);
      SAME(cat(node_name(at), " ", int{get_node(at).byte}), "kyr_beehives:bee_nest_5 2");
    }};

const Test harvest{
    "honey comes out with bottles and shears; bees sting unless a campfire burns right below", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const std::string nest = "kyr_beehives:bee_nest", hive = "kyr_beehives:beehive";
      // One harvest: the home, the tool, what burns and where relative to the hive, and then what
      // should come of it.
      struct Row {
        std::string home;
        const char* tool;
        Name fire;
        Pos where;
        bool sneaks, emptied, stung, unlocked;
      };
      constexpr Name lit = "kyr_campfires:campfire_lit";
      // The first three rows put the fire just out of effect: one node beside the column, 6 nodes
      // below, and unlit. The last one has it 5 below, the farthest that still calms. That row
      // must stay last, because an achievement once unlocked would spoil the check in rows after
      // it.
      for (const Row& row : {Row{nest, "kyr_potions:glass_bottle 2", lit, {1, -5, 0}, false, true, true, false},
               Row{hive, "kyr_potions:glass_bottle 2", lit, {0, -6, 0}, false, true, true, false},
               Row{hive, "kyr_potions:glass_bottle 2", "kyr_campfires:campfire", {0, -1, 0}, false, true, true, false},
               Row{hive, "kyr_tools:shears", "air", {0, -1, 0}, false, true, true, false},
               Row{hive, "kyr_tools:shears", lit, {0, -1, 0}, false, true, false, false},
               Row{hive, "kyr_potions:glass_bottle 2", lit, {0, -5, 0}, true, false, false, false},
               Row{hive, "kyr_core:stick", "air", {0, -1, 0}, false, false, false, false},
               Row{hive, "kyr_potions:glass_bottle 2", lit, {0, -5, 0}, false, true, false, true}}) {
        anna.player().set_health(20);
        set_node(at + row.where, {row.fire});
        set_node(at, {row.home + "_5", 1});
        anna.holds(row.tool).aim(at, {1, 0, 0});
        // With the sneak key held the click does not reach the hive, so its honey stays.
        if (row.sneaks) anna.keys({Key::sneak});
        anna.place();
        anna.keys({});
        SAME(cat(node_name(at), " ", int{get_node(at).byte}), cat(row.home, row.emptied ? "" : "_5", " 1"));
        SAME(anna.player().health(), row.stung ? 10 : 20);
        SAME(has_achievement("anna", "kyr:bee_our_guest"), row.unlocked);
        // Stone replaces the campfire so that it cannot calm the bees in the next row.
        set_node(at + row.where, {"kyr_core:stone"});
      }
      // Four rows empty a hive with a bottle, the first three and the last. Two rows use shears
      // with success, at three combs each, which makes the 6 below.
      CHECK(anna.player().inventory().contains("main", "kyr_honey:honey_bottle 4"));
      SAME(meadow.lying("kyr_honey:honeycomb"), 6);

      set_node(at, {"kyr_beehives:beehive_5"});
      // With 5 health the sting of 10 kills. The shears must then lie on the ground once and not
      // be in the hand as well, which would happen if the harvest returned its old stack.
      anna.player().set_health(5);
      anna.holds("kyr_tools:shears").aim(at, {1, 0, 0}).place();
      SAME(meadow.lying("kyr_tools:shears"), 1);
      CHECK(anna.player().wielded().empty());
    }};

const Test guarded{
    "strangers get no honey where others build", [] {
      Meadow meadow;
      int violations = 0;
      // Every place now counts as protected, against everybody.
      is_protected.replace([](Pos, const std::string&) { return true; });
      on_violation.add([&violations](Pos, const std::string&) { ++violations; });
      set_node(at, {"kyr_beehives:beehive_5"});
      for (const ItemStack tool : {"kyr_potions:glass_bottle", "kyr_tools:shears"}) {
        meadow.anna.holds(tool).aim(at, {1, 0, 0}).place();
        SAME(meadow.anna.player().wielded().to_text(), tool.to_text());
      }
      // One violation for each of the two tools, the hive still full, and no sting.
      SAME(cat(node_name(at), " ", violations, " ", meadow.anna.player().health()), "kyr_beehives:beehive_5 2 20");
    }};

const Test digging{
    "only silk touch takes a nest along, and no honey; without it the bees sting", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // An empty left means that nothing may be dropped.
      struct Row {
        Name home, left;
        bool careful;
      };
      // The nest dug without Silk Touch comes before the one dug with it, since its check expects
      // no nest on the ground at all.
      for (const Row& row : {Row{"kyr_beehives:beehive_5", "kyr_beehives:beehive", false},
               Row{"kyr_beehives:beehive_2", "kyr_beehives:beehive", true}, Row{"kyr_beehives:bee_nest", {}, false},
               Row{"kyr_beehives:bee_nest_5", "kyr_beehives:bee_nest", true}}) {
        anna.player().set_health(20);
        anna.holds(row.careful ? kyr_enchanting::enchant("kyr_tools:axe_iron", "silk_touch", 1) : ItemStack());
        set_node(at, {row.home});
        // Drops of earlier rows stay on the ground, so the count is compared with the one before:
        // the second beehive raises it from 1 to 2.
        const int before = row.left.empty() ? 0 : meadow.lying(row.left);
        dig_at(at, anna.player());
        SAME(node_name(at), "air");
        if (row.left.empty()) SAME(meadow.lying("kyr_beehives:bee_nest"), 0);
        else SAME(meadow.lying(row.left), before + 1);
        SAME(anna.player().health(), row.careful ? 20 : 10);
      }
      CHECK(has_achievement("anna", "kyr:total_beelocation"));

      is_creative.replace([](const std::string&) { return true; });
      // Dug twice in creative mode, yet the inventory must end up with one beehive and not two.
      for (int i = 0; i < 2; ++i) {
        set_node(at, {"kyr_beehives:beehive_4"});
        dig_at(at, anna.player());
      }
      CHECK(anna.player().inventory().contains("main", "kyr_beehives:beehive"));
      CHECK(!anna.player().inventory().contains("main", "kyr_beehives:beehive 2"));
    }};

const Test asked{
    "who digs up a hive is asked before, and who dies of it comes back with the next line", [] {
      Typist anna;
      // Two hives, because the test digs one up and then dies of the other.
      for (const char* line :
          {"go 0 0", "clock 0.4", "set 2 9 0 kyr_beehives:beehive", "set 2 9 1 kyr_beehives:beehive"})
        anna.line(line);
      const std::string asked = "Silk Touch: type it again to dig it";
      // Two different lines in a row both bring up the question, since a dig is confirmed only by
      // the same line typed again. The repeat further down is the one that digs.
      for (const char* line : {"dig beehive", "dig 2 9 0"}) SAME(contains(anna.line(line), asked) ? "" : line, "");
      CHECK(contains(anna.line("dig 2 9 0"), "Bees sting you!"));
      SAME(anna.hand().player().health(), 10);
      // Too little health to survive the second hive, so the answer to the confirmed dig offers
      // the respawn button.
      anna.hand().player().set_health(5);
      CHECK(contains(anna.line("dig beehive"), asked));
      CHECK(contains(anna.line("dig beehive"), "button respawn"));
      anna.line("press respawn");
      SAME(anna.hand().player().health(), 20);
    }};

}  // namespace
}  // namespace tarnwick::kyr_beehives
