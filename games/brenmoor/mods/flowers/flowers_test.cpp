/*
 * Tests the plants by calling flower_spread and mushroom_spread directly on prepared ground, which
 * spares the wait for rules that run at random. Counts are compared as ranges where the draw of
 * places is random, and exactly where only one result is possible. The waterlily cases go through
 * the hand of a player instead, since placing depends on what is aimed at and on the stack held.
 * One case generates real v6 land to see that the decorations turn up.
 */
#include "testing/meadow.h"
#include "flowers/flowers.h"

namespace brenmoor::flowers {
namespace {

constexpr Pos at = Meadow::at;

// Counts a single layer, nine by nine nodes, at the height of the flower. That is as far sideways
// as spread_flower looks.
int flora() { return count_nodes(at - Pos{4, 0, 4}, at + Pos{4, 0, 4}, {"group:flora"}); }

const Test spreading{
    "flowers spread over their own soil until there are enough; on desert sand they dry up", [] {
      Meadow meadow;
      struct Row {
        Name soil;
        // `others` is how many grasses stand nearby, and `roof` is only a flag. `least` and `most`
        // bound the flora afterwards, the rose included: alone it gains one to three, which makes
        // 2 to 4. With three others the limit is reached and the count stays 4.
        int others, roof, least, most;
        Name becomes;
      } rows[] = {
          {"default:dirt_with_grass", 0, 0, 2, 4, "flowers:rose"},
          {"default:dirt_with_grass", 2, 0, 4, 6, "flowers:rose"},
          {"default:dirt_with_grass", 3, 0, 4, 4, "flowers:rose"},
          {"default:dirt_with_grass", 0, 3, 1, 1, "flowers:rose"},
          {"default:dry_dirt", 0, 0, 1, 1, "flowers:rose"},  // alone of its soil, in its own place
          {"default:sand", 0, 0, 1, 1, "flowers:rose"},
          {"default:silver_sand", 0, 0, 0, 0, "default:dry_shrub"},
      };
      for (const Row& row : rows) {
        // Clears what the previous row has grown. The area goes well past the reach of 4, so
        // nothing left at this height can be counted.
        Meadow::cover(at - Pos{8, 0, 8}, at + Pos{8, 0, 8}, "air");
        Meadow::cover(at + Pos{-8, 3, -8}, at + Pos{8, 3, 8}, row.roof ? Name("default:stone") : Name("air"));
        // Changes the one node under the rose; the ground around it stays as the meadow has it.
        set_node(at.below(), {row.soil});
        set_node(at, {"flowers:rose"});
        // The grasses stand three nodes off in a row, inside the reach and clear of the rose.
        for (int i = 0; i < row.others; ++i) set_node(at + Pos{i - 1, 0, 3}, {"default:grass_2"});
        flower_spread(at, get_node(at));
        SAME(node_name(at), row.becomes);
        if (flora() < row.least || flora() > row.most)
          check_failed(__FILE__, __LINE__, cat(row.others, " others on ", row.soil, ": ", flora()));
      }
    }};

const Test mushrooms{
    "mushrooms spread in the shade; the sun kills them", [] {
      Meadow meadow;
      set_node(at, {"flowers:mushroom_red"});
      // This first mushroom stands in the open by day, so the rule removes it.
      mushroom_spread(at, get_node(at));
      SAME(node_name(at), "air");
      // Builds a closed chamber: a block of stone, a dirt floor of three by three in it, and one
      // layer of air on top. No light gets in, even at noon.
      Meadow::cover(at - Pos{8, 1, 8}, at + Pos{8, 4, 8}, "default:stone");
      Meadow::cover(at - Pos{1, 1, 1}, at + Pos{1, -1, 1}, "default:dirt");
      Meadow::cover(at - Pos{1, 0, 1}, at + Pos{1, 0, 1}, "air");
      set_node(at, {"flowers:mushroom_red"});
      mushroom_spread(at, get_node(at));
      // Eight of the nine floor nodes have air above them, and the rule plants on one of them, so
      // there are exactly two.
      SAME(count_nodes(at - Pos{1, 0, 1}, at + Pos{1, 0, 1}, {"flowers:mushroom_red"}), 2);
    }};

const Test wild{
    "mushrooms grow under the trees of classic land", [] {
      Game game({.game = "brenmoor", .seed = 1, .settings = {{"mg_name", "v6"}}});
      // Nine spots, 80 nodes apart, are generated first, because the count below only finds what
      // is already there.
      for (int x = -80; x <= 80; x += 80)
        for (int z = -80; z <= 80; z += 80) force_node({x, 0, z});
      CHECK(count_nodes({-110, -20, -110}, {110, 60, 110}, {"flowers:mushroom_brown", "flowers:mushroom_red"}) > 0);
    }};

const Test lilies{
    "waterlilies lie on the water, and wave where it does", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(at + Pos{2, 0, 0});
      anna.holds("flowers:waterlily 3");
      struct Row {
        Name water, lily;
      };
      for (const auto& [water, lily] : {Row{"default:water_source", "flowers:waterlily_waving"},
               Row{"default:river_water_source", "flowers:waterlily"}}) {
        set_node(at.below(), {water});
        anna.aim(at.below(), {0, 1, 0}).place();
        SAME(node_name(at), lily);
        // Empties the cell, or the second lily would be refused on account of the first.
        remove_node(at);
      }
      // Here the aim is at dry ground. Of three lilies two are used by now, and the third must
      // stay in the hand.
      anna.aim(at + Pos{0, -1, 2}, {0, 1, 0}).place();
      SAME(node_name(at + Pos{0, 0, 2}), "air");
      SAME(anna.player().wielded().count, 1);

      // This water lies between anna and the one she aims at, and must not catch the click.
      const Pos shore = at + Pos{1, -1, 0};
      for (const Pos water : {at.below(), shore}) set_node(water, {"default:water_source"});
      anna.go(at + Pos{4, 0, 0}).holds("flowers:waterlily").aim(at.below()).place();
      SAME(cat(node_name(at), " ", node_name(shore)), "flowers:waterlily_waving default:water_source");
      anna.holds("flowers:waterlily");
      set_node(at.below(), {"default:water_source"});
      // The door fills the cell above the water, so the lily stays in the hand and the door stays
      // whole.
      set_node(at, {"doors:door_steel_a"});
      anna.go(at + Pos{0, 0, 2}).aim(at.below(), {0, 1, 0}).place();  // past the leaf
      SAME(values(node_name(at), anna.player().wielded().count), "doors:door_steel_a 1");
      SAME(resolve("flowers:flower_rose"), "flowers:rose");
    }};

const Test rim{
    "who aims past the rim of a waterlily puts no second one in its place", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(at.below(), {"default:water_source"});
      anna.go(at + Pos{2, 0, 0}).holds("flowers:waterlily 3");
      // The selection box of a lily ends 1/16 short of the edge of its node, which leaves a strip
      // of water to click. The first click takes the stack from 3 to 2, the second must leave it
      // there.
      for (int i = 0; i < 2; ++i) anna.aim(at.below(), {0, 1, 0}).place();
      SAME(anna.player().wielded().count, 2);
    }};

const Test eating{
    "red mushrooms hurt", [] {
      Meadow meadow;
      meadow.anna.holds("flowers:mushroom_red 2").aim_at_nothing().use();
      // Five points down from 20, as load_mushrooms sets for the red kind.
      SAME(meadow.anna.player().health(), 15);
      SAME(meadow.anna.player().wielded().count, 1);
    }};

}  // namespace
}  // namespace brenmoor::flowers
