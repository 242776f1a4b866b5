/*
 * Plays bamboo through in a test meadow: planting, building by hand, growth, falling and
 * scaffolding, and then asks a bare game for recipes and burning times. The meadow tests work at
 * and around one fixed place and look at what stands there after each step. Steps build on each
 * other within a test, so what one leaves standing or lying is part of the next one's numbers.
 */
#include "kyr_bamboo/parts.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_bamboo {
namespace {

using kyr_core::Meadow;
constexpr Pos at = Meadow::at;

// Looks at 21 nodes, more than the greatest height of 16. The leafy top isn't among the stalks and
// isn't counted.
int stalks() { return count_nodes(at, at.above(20), Filters(bamboo_index)); }

const Test planting{
    "bamboo is planted on the top of its soils, out of the water, and each shoot knows its height", [] {
      Meadow meadow;
      struct Row {
        Name soil, there;
        Pos face;
        bool grows;
      };
      // Three rows must fail, each for one reason: gravel is no soil, dirt is clicked on its side,
      // and water fills the place.
      for (const Row& row :
          {Row{"kyr_core:sand", "air", {0, 1, 0}, true}, Row{"kyr_core:dirt_with_grass", "air", {0, 1, 0}, true},
              Row{"kyr_core:gravel", "air", {0, 1, 0}, false}, Row{"kyr_core:dirt", "air", {1, 0, 0}, false},
              Row{"kyr_core:sand", "kyr_core:water_source", {0, 1, 0}, false}}) {
        set_node(at.below(), {row.soil});
        set_node(at, {row.there});
        // Clears the place that a click on the side of the soil points to, so that this row isn't
        // stopped by a neighbour.
        remove_node(at + Pos{1, -1, 0});
        meadow.anna.holds({bamboo, 5}).aim(at.below(), row.face).place();
        SAME(is_bamboo(node_name(at)) > 0, row.grows);
        SAME(meadow.anna.player().wielded().count, row.grows ? 4 : 5);
        if (row.grows) CHECK(meta(at).whole("height") >= 12 && meta(at).whole("height") <= 16);
      }

      set_node(at, {"kyr_flowerpots:flower_pot"});
      // Sneaking places the bamboo on top of the pot; without it the click goes to the pot, which
      // takes the plant.
      meadow.anna.holds({bamboo, 5}).aim(at, {0, 1, 0}).keys({Key::sneak}).place();
      CHECK(is_bamboo(node_name(at.above())));
      meadow.anna.keys({}).place();
      SAME(node_name(at), "kyr_flowerpots:flower_pot_bamboo_plant");
    }};

const Test building{
    "players build a stalk up to the height of its shoot, and none that has no height", [] {
      Meadow meadow;
      // set_node gives the shoot no height, so the first attempt to build must fail.
      set_node(at, {"kyr_bamboo:bamboo_2"});
      const auto build = [&](int level) {
        meadow.anna.holds(bamboo).go(Vec(at.above(level)) + Vec{2, 0, 0}).aim(at.above(level - 1), {0, 1, 0}).place();
      };
      build(1);
      SAME(stalks(), 1);
      meta(at).set("height", 14);
      // Tries levels 1 to 15, but with a height of 14 the last to succeed is 13. The kind counted
      // afterwards shows that stalks built on take the kind of the shoot.
      for (int level = 1; level < 16; ++level)
        if (is_bamboo(node_name(at.above(level - 1)))) build(level);
      SAME(count_nodes(at, at.above(20), {"kyr_bamboo:bamboo_2"}), 14);
    }};

const Test growth{
    "a stalk grows in light to its height and ends with a leafy top; bone meal needs no light", [] {
      Meadow meadow;
      set_node(at, {"kyr_bamboo:bamboo_1"});
      // At an interval of 40 and a chance of 5, 12000 means 300 rounds and about 60 growths, where
      // at most 15 are needed.
      meadow.wait(12000, 5);
      const int height = static_cast<int>(meta(at).whole("height"));
      CHECK(height >= 12 && height <= 16);
      SAME(count_nodes(at, at.above(20), {"kyr_bamboo:bamboo_1"}), height - 1);
      SAME(node_name(at.above(height - 1)), endcap);
      CHECK(!grow_bamboo(at, true) && !grow_bamboo(at.above(height - 1), true));

      remove_node(at.above());
      SAME(stalks(), 1);
      set_time_of_day(0);
      // At night only bone meal works; it may add two nodes, hence at least 2 below.
      CHECK(!grow_bamboo(at, false) && grow_bamboo(at, true));
      CHECK(stalks() >= 2);
      set_node(at.above(stalks()), {"kyr_core:stone"});
      CHECK(!grow_bamboo(at, true));
    }};

const Test second{
    "on the leafy top of a stalk another one grows, which can't be built up by hand", [] {
      Meadow meadow;
      set_node(at, {endcap});
      meadow.anna.holds({bamboo, 5}).aim(at, {0, 1, 0}).place();
      SAME(stalks(), 1);
      meadow.anna.aim(at.above(), {0, 1, 0}).place();
      SAME(stalks(), 1);
      CHECK(grow_bamboo(at.above(), false));
      break_orphaned(at.above());
      SAME(stalks(), 0);
      // One item for each of the two stalks, as the upper one follows the lower.
      SAME(meadow.lying(bamboo), 2);
    }};

const Test falling{
    "what stands on a broken piece comes down with it, and so does a stalk without ground", [] {
      Meadow meadow;
      const auto grow_ten = [&] {
        for (int i = 0; i < 10; ++i) set_node(at.above(i), {i < 9 ? bamboo : endcap});
      };
      grow_ten();
      meadow.anna.aim(at.above(2)).dig();
      SAME(stalks(), 2);
      // The seven stalks from the third one up and the leafy top make 8 items.
      SAME(meadow.lying(bamboo), 8);
      grow_ten();
      meadow.anna.aim(at.below(), {1, 0, 0}).dig_now();
      SAME(stalks(), 0);
    }};

const Test frames{
    "scaffolding is built up from its foot and comes down with any part of it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const auto column = [] { return count_nodes(at, at.above(20), {scaffolding}); };
      anna.holds({scaffolding, 10}).aim(at.below(), {0, 1, 0}).place();
      for (int i = 0; i < 5; ++i) anna.aim(at, {1, 0, 0}).place();
      SAME(column(), 6);
      SAME(anna.player().wielded().count, 4);
      // Aimed at the side of the second frame instead of the foot, the click adds nothing to the
      // column.
      anna.aim(at.above(), {1, 0, 0}).place();
      SAME(column(), 6);
      anna.aim(at.above()).dig();
      SAME(column(), 1);
      SAME(meadow.lying(scaffolding), 5);

      for (int i = 1; i < 4; ++i) set_node(at.above(i), {scaffolding});
      dig_at(at.below(), anna.player());
      meadow.wait(2);
      // Of the four frames one settles in the hole and the other three turn to items, which with
      // the 5 from before make 8.
      SAME(node_name(at.below()), scaffolding);
      SAME(column(), 0);
      SAME(meadow.lying(scaffolding), 8);
    }};

const Test in_grass{
    "scaffolding takes the place of high grass, and stays when somebody builds beside it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(at, {"kyr_flowers:tallgrass"});
      anna.holds({scaffolding, 3});
      for (int i = 0; i < 2; ++i) anna.aim(at, {0, 1, 0}).place();
      anna.holds("kyr_core:cobble").aim(at.below() + Pos{1, 0, 0}, {0, 1, 0}).place();
      meadow.wait(1);
      SAME(count_nodes(at, at.above(), {scaffolding}), 2);
    }};

const Test recipes{
    "what bamboo makes, and how long it burns", [] {
      Game game("tarnwick");
      const ItemStack b(bamboo), none, slab("kyr_stairs:slab_bamboo_plank"), oak("kyr_stairs:slab_wood");
      struct Row {
        int width;
        std::vector<ItemStack> cells;
        const char* output;
      };
      // Two oak slabs must give nothing, as the mosaic asks for slabs of bamboo.
      for (const Row& row :
          {Row{1, {b, b}, "kyr_core:stick"}, Row{3, {b, b, b, b, b, b, b, b, b}, "kyr_bamboo:bamboo_block"},
              Row{1, {slab, slab}, "kyr_bamboo:bamboo_mosaic"}, Row{1, {oak, oak}, ""},
              Row{3, {b, "kyr_mobitems:string", b, b, none, b, b, none, b}, "kyr_bamboo:scaffolding 6"}})
        SAME(craft_result(Method::normal, row.width, row.cells).output.to_text(), row.output);
      struct Fuel {
        Name item;
        double seconds;
      };
      for (const Fuel& fuel : {Fuel{bamboo, 2.5}, Fuel{plank, 7.5}, Fuel{"kyr_stairs:slab_bamboo_plank", 7.5},
               Fuel{"kyr_bamboo:bamboo_fence", 15}, Fuel{"bamboo_pressure_plate", 15}})
        SAME(craft_result(Method::fuel, 1, {fuel.item}).seconds, fuel.seconds);
    }};

}  // namespace
}  // namespace tarnwick::kyr_bamboo
