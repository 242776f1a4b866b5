/*
 * Plays through how vines grow, are cut and are placed, how fungi become huge, how nylium sprouts
 * and withers, and how the wood burns. Each test makes a meadow of its own, sets nodes around the
 * shared position `at`, lets the player anna act or time pass, and then looks at nodes, dropped
 * items or the stack in hand. Where chance plays a part, the checks use bounds or many
 * repetitions.
 */
#include "testing/meadow.h"
#include "kyr_crimson/parts.h"
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_crimson {
namespace {

using kyr_core::Meadow;
constexpr Pos at = Meadow::at;
constexpr Name twisting = "kyr_crimson:twisting_vines", weeping = "kyr_crimson:weeping_vines";

const Test growing{
    "a column of vines grows at its free end, through air only, until 25 hang together", [] {
      Meadow meadow;
      struct Row {
        Name vine;
        int direction, length, from;
        Name beyond;
        int least, most;
      };
      // Each row gives the length of the column before feeding and, counted from the root, which
      // vine is fed. With 24 vines there is room for one more, whatever number the bone meal
      // draws; with 25 or 26 there is none. Water beyond the tip stops growth too.
      for (const Row& row : {Row{twisting, 1, 10, 0, "air", 1, 3}, Row{twisting, 1, 10, 9, "air", 1, 3},
               Row{weeping, -1, 10, 0, "air", 1, 3}, Row{twisting, 1, 24, 3, "air", 1, 1},
               Row{twisting, 1, 25, 3, "air", 0, 0}, Row{twisting, 1, 26, 13, "air", 0, 0},
               Row{twisting, 1, 10, 0, "kyr_core:water_source", 0, 0}}) {
        // A hanging column starts 28 up, so ten vines reach down to height 19 and still have
        // cleared air below them.
        const Pos root = row.direction > 0 ? at : at.above(28);
        meadow.cover(at.below(), at.above(30), "air");
        // With direction -1 this is the node above the root, the ceiling from which the column
        // hangs.
        set_node(root.below(row.direction), {"kyr_core:stone"});
        for (int i = 0; i < row.length; ++i) set_node(root.above(i * row.direction), {row.vine});
        if (row.beyond != "air") set_node(root.above(row.length * row.direction), {row.beyond});
        const Pos fed = root.above(row.from * row.direction);
        meadow.anna.go(Vec(fed) + Vec{2, 0, 0}).holds("kyr_bone_meal:bone_meal").aim(fed).place();
        const int grown = count_nodes(at.below(), at.above(40), {row.vine}) - row.length;
        CHECK(grown >= row.least && grown <= row.most);
        // The bone meal is used up in every row, even where nothing grows.
        CHECK(meadow.anna.player().wielded().empty());
      }
    }};

const Test cutting{
    "with a vine goes all that has grown on from it", [] {
      Meadow meadow;
      for (int i = 0; i < 6; ++i) {
        set_node(at.above(i), {twisting});
        set_node(at + Pos{2, i, 0}, {weeping});
      }
      // Digging at height 2 takes the vines at 2 to 5 along. Two stay, and as shears drop each
      // vine, four lie on the ground.
      meadow.anna.holds("kyr_tools:shears").aim(at.above(2)).dig();
      SAME(count_nodes(at, at.above(5), {twisting}), 2);
      SAME(meadow.lying(twisting), 4);
      // A weeping column goes on downwards, so digging at height 1 takes only 1 and 0, and four
      // stay.
      meadow.anna.aim(at + Pos{2, 1, 0}).dig();
      SAME(count_nodes(at, at + Pos{2, 5, 0}, {weeping}), 4);
      SAME(meadow.lying(weeping), 2);

      meadow.anna.holds(kyr_enchanting::enchant("kyr_tools:hoe_iron", "fortune", 3));
      // The remaining four vines, from height 5 down to 2, drop one each, which with the two
      // already lying there makes six.
      dig_at(at + Pos{2, 5, 0}, meadow.anna.player());
      SAME(meadow.lying(weeping), 6);
    }};

const Test hanging_up{
    "vines are placed before the face that they grow from; at any other face of a vine they lengthen it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // A twisting vine grows from the top of a block, so at the side of the ground nothing is
      // placed and all five stay in hand.
      anna.holds({twisting, 5}).aim(at.below(), {1, 0, 0}).place();
      SAME(anna.player().wielded().count, 5);
      anna.aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(at), twisting);
      SAME(anna.player().wielded().count, 4);
      anna.aim(at, {1, 0, 0}).place();
      SAME(count_nodes(at, at.above(3), {twisting}), 2);
      SAME(anna.player().wielded().count, 3);
      // Stone beyond the tip keeps the column from growing, and then no vine may be taken from the
      // hand.
      set_node(at.above(2), {"kyr_core:stone"});
      anna.place();
      SAME(anna.player().wielded().count, 3);
      remove_node(at.above(2));

      // Only the position beyond the tip is protected, yet bone meal on the vine below it must be
      // refused without being used up.
      is_protected.replace([](Pos pos, const std::string&) { return pos == at.above(2); });
      anna.holds("kyr_bone_meal:bone_meal 3").aim(at.above(), {1, 0, 0}).place();
      SAME(anna.player().wielded().count, 3);
      SAME(count_nodes(at, at.above(5), {twisting}), 2);
    }};

const Test huge{
    "bone meal makes a fungus huge, one time in five, on its own nylium or netherrack", [] {
      Meadow meadow;
      struct Row {
        Name fungus, soil, stem;
      };
      // The third row puts a warped fungus on the other nylium; its empty stem means that the
      // fungus must still stand at the end.
      for (const Row& row : {Row{"kyr_crimson:warped_fungus", warped_nylium, "kyr_crimson:warped_hyphae"},
               Row{"kyr_crimson:crimson_fungus", netherrack, "kyr_crimson:crimson_hyphae"},
               Row{"kyr_crimson:warped_fungus", crimson_nylium, {}}}) {
        meadow.cover(at - Pos{4, 0, 4}, at + Pos{4, 15, 4}, "air");
        set_node(at.below(), {row.soil});
        set_node(at, {row.fungus});
        set_node(at.above(), {"kyr_core:stone"});
        int meals = 0;
        // At one chance in five, a hundred meals fail together about once in five thousand million
        // runs.
        while (node_name(at) == row.fungus && meals < 100) {
          meadow.anna.holds("kyr_bone_meal:bone_meal").aim(at).place();
          ++meals;
        }
        SAME(node_name(at), row.stem.empty() ? row.fungus : row.stem);
        SAME(node_name(at.above()), "kyr_core:stone");
        if (!row.stem.empty())
          CHECK(count_nodes(at - Pos{4, 0, 4}, at + Pos{4, 15, 4},
                    {"kyr_crimson:shroomlight", "kyr_crimson:warped_wart_block", "kyr_nether:nether_wart_block"}) > 5);
      }
    }};

const Test sprouting{
    "bone meal covers nylium with its plants, at most twelve at once", [] {
      Meadow meadow;
      for (const Name soil : {crimson_nylium, warped_nylium}) {
        meadow.cover(at - Pos{5, 1, 5}, at + Pos{5, -1, 5}, soil);
        int most = 0;
        for (int i = 0; i < 40; ++i) {
          meadow.cover(at - Pos{5, 0, 5}, at + Pos{5, 0, 5}, "air");
          meadow.anna.holds("kyr_bone_meal:bone_meal").aim(at.below(), {0, 1, 0}).place();
          // The fed block comes first and has air above it, so it gets a plant in every round.
          CHECK(node_name(at) != "air");
          const int plants = count_nodes(at - Pos{5, 0, 5}, at + Pos{5, 0, 5}, {"group:deco_block"});
          CHECK(plants <= 12);
          most = std::max(most, plants);
          // Checked for warped nylium only, since the plants of crimson nylium include the warped
          // fungus.
          if (soil == warped_nylium)
            SAME(count_nodes(
                     at - Pos{5, 0, 5}, at + Pos{5, 0, 5}, {"kyr_crimson:crimson_roots", "kyr_crimson:crimson_fungus"}),
                0);
        }
        CHECK(most > 6);
      }
    }};

const Test withering{
    "nylium withers under solid blocks only", [] {
      Meadow meadow;
      struct Row {
        Name cover, left;
      };
      // Glass counts as solid; the slab and the roots do not.
      const Row rows[] = {{"kyr_core:glass", netherrack}, {"kyr_stairs:slab_wood", crimson_nylium},
          {"kyr_crimson:crimson_roots", crimson_nylium}};
      for (int i = 0; i < 3; ++i) {
        set_node(at + Pos{2 * i, -1, 0}, {crimson_nylium});
        set_node(at + Pos{2 * i, 0, 0}, {rows[i].cover});
      }
      // At an interval of 8 this allows 750 tries at 1 in 50, so it is all but certain that the
      // nylium under glass has withered.
      meadow.wait(6000, 8);
      for (int i = 0; i < 3; ++i) SAME(node_name(at + Pos{2 * i, -1, 0}), rows[i].left);
    }};

const Test wood{
    "stems lie along the face they are placed at; their wood burns in furnaces only", [] {
      Meadow meadow;
      const Name stem = "kyr_crimson:crimson_hyphae";
      set_node(at, {"kyr_core:stone"});
      meadow.anna.holds(stem).aim(at, {1, 0, 0}).place();
      const Node placed = get_node(at + Pos{1, 0, 0});
      SAME(cat(placed.name, " ", int{placed.byte}), "kyr_crimson:crimson_hyphae 12");

      struct Row {
        Name item;
        double seconds;
      };
      // A slab burns 8 seconds against 15 for stem, planks and fence, and the door is no fuel at
      // all.
      for (const Row& row : {Row{stem, 15}, {"kyr_crimson:warped_hyphae_wood", 15}, {"kyr_crimson:warped_fence", 15},
               {"kyr_stairs:slab_warped_hyphae_wood", 8}, {"kyr_crimson:crimson_door", 0}}) {
        SAME(craft_result(Method::fuel, 1, {row.item}).seconds, row.seconds);
        CHECK(!item_def(row.item).groups["flammable"]);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_crimson
