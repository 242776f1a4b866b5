/*
 * Follows mangroves from planting to full growth, then looks at roots that fill with water and at
 * hanging propagules. Each test makes its own meadow and builds at the same spot, except the one
 * that goes down to the underworld. Growth depends on chance, so those tests let much game time
 * pass, or wait in rounds until a trunk shows up.
 */
#include "kyr_core/kyr_core.h"
#include "testing/meadow.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mangrove/parts.h"

namespace tarnwick::kyr_mangrove {
namespace {

using kyr_core::Meadow;
constexpr Pos at = Meadow::at;
constexpr Name water = "kyr_core:water_source";

const Test planting{
    "a propagule stands on soil; soil under water takes it in and gives it back", [] {
      Meadow meadow;
      struct Row {
        Name soil, in_place;
        const char *below, *there;
        int left;
      };
      // Stone is no soil, so all five stay in hand. Mud in air carries the plant on top. Grass
      // under water has no rooted form, so the plant takes the water's place. Clay under water
      // turns into the rooted block, and the water stays.
      for (const Row& row : {Row{"kyr_core:stone", "air", "kyr_core:stone", "air", 5},
               Row{"kyr_mud:mud", "air", "kyr_mud:mud", "kyr_mangrove:propagule", 4},
               Row{"kyr_core:dirt_with_grass", water, "kyr_core:dirt_with_grass", "kyr_mangrove:propagule", 4},
               Row{"kyr_core:clay", water, "kyr_mangrove:propagule_clay", "kyr_core:water_source", 4}}) {
        set_node(at.below(), {row.soil});
        set_node(at, {row.in_place});
        meadow.anna.holds({"kyr_mangrove:propagule", 5}).aim(at.below(), {0, 1, 0}).place();
        SAME(cat(node_name(at.below()), " ", node_name(at), " ", meadow.anna.player().wielded().count),
            cat(row.below, " ", row.there, " ", row.left));
      }
      // The clay of the last row still holds its plant. Dug by hand it gives back the propagule
      // and leaves the clay.
      dig_at(at.below(), meadow.anna.player());
      SAME(node_name(at.below()), "kyr_core:clay");
      SAME(meadow.lying("kyr_mangrove:propagule"), 1);

      set_node(at.below(), {"kyr_mangrove:propagule_clay", 1});
      // Silk touch takes soil and plant as one block, so no clay may be left behind.
      meadow.anna.holds(kyr_enchanting::enchant("kyr_tools:shovel_iron", "silk_touch", 1)).aim(at.below()).dig_now();
      SAME(meadow.lying("kyr_mangrove:propagule_clay"), 1);
      CHECK(node_name(at.below()) != "kyr_core:clay");

      set_node(at.below(), {"kyr_core:clay"});
      set_node(at, {water});
      // Only the soil is protected, not the water above it. Planting under water changes the soil,
      // so that is enough to forbid it.
      is_protected.replace([](Pos pos, const std::string&) { return pos == at.below(); });
      meadow.anna.holds({"kyr_mangrove:propagule", 5}).aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(at.below()), "kyr_core:clay");
    }};

// Each form is first held back by a single stone and then let grow.
const Test growing{
    "propagules grow into mangroves of five forms where there is room, also out of shallow water", [] {
      Meadow meadow;
      const auto grown = [&] {
        return count_nodes(at - Pos{8, 0, 8}, at + Pos{8, 20, 8}, {"kyr_mangrove:mangrove_tree"});
      };
      // Takes away the last tree with its roots, vines and water, and lays the mud anew, since a
      // tree replaces some of its ground.
      const auto clear = [&] {
        set_nodes(find_nodes(at - Pos{8, 0, 8}, at + Pos{8, 20, 8},
                      {"group:tree", "group:leaves", "group:plant", "kyr_core:vine", "group:water", roots}),
            {"air"});
        meadow.cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "kyr_mud:mud");
      };
      for (int form = 0; form < 5; ++form) {  // places whose sum differs give all of them sooner or later
        clear();
        // Five places in a row along x have five different sums. The stone is 10 above the ground
        // and 2 to each side, the far corner of the smaller room, so it is in the way of the tall
        // forms too.
        const Pos pos = at + Pos{form - 2, 0, 0}, stone = pos + Pos{2, 9, 2};
        set_node(pos, {propagule});
        set_node(stone, {"kyr_core:stone"});
        // Growth is tried every 30 seconds with a chance of 1 in 5. These are 20 rounds, enough
        // that a plant with room would almost surely have grown.
        meadow.wait(600, 5);
        SAME(node_name(pos), propagule);
        remove_node(stone);
        meadow.wait(900, 5);
        SAME(node_name(pos), roots);
        CHECK(grown() >= 4);
      }
      clear();
      set_node(at, {water});
      meadow.anna.go(Vec(at) + Vec{2, 0, 0}).holds(propagule).aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(at.below()), "kyr_mangrove:propagule_mud");
      // Up to 60 rounds of 15 seconds, ended as soon as there is a trunk.
      for (int i = 0; i < 60 && !grown(); ++i) meadow.wait(15, 5);
      CHECK(grown() >= 4);
      // The drawings may bring vines, which are cleared away around a tree that grew out of water.
      SAME(count_nodes(at - Pos{5, 2, 5}, at + Pos{5, 3, 5}, {"kyr_core:vine"}), 0);
    }};

const Test sparing{
    "a mangrove spares the houses around it, and grows out of a pond between walls", [] {
      Meadow meadow;
      constexpr Name brick = "kyr_core:brick_block", log = "kyr_mangrove:mangrove_tree";
      const Pos low = at - Pos{8, 1, 8}, high = at + Pos{8, 20, 8};
      struct Row {
        Name plant;
        int wall;  // so far from the plant
      };
      // A plant on land needs 2 nodes free to each side, so walls at 3 are as close as they can
      // be. One under water needs only its own column, so its walls stand right beside it.
      for (const Row& row : {Row{propagule, 3}, Row{"kyr_mangrove:propagule_mud", 1}})
        for (int form = 0; form < 5; ++form) {  // places whose sum differs give all of them
          const Pos middle = at + Pos{form - 2, 0, 0};
          set_nodes(find_nodes(low, high,
                        {brick, roots, "group:tree", "group:leaves", "group:plant", "group:water", "kyr_core:vine"}),
              {"air"});
          meadow.cover(low, at + Pos{8, -1, 8}, "kyr_mud:mud");
          // A square ring of wall from the ground layer up to 17 above the plant, as high as the
          // room of the tall forms goes.
          for (int x = -row.wall; x <= row.wall; ++x)
            for (int z = -row.wall; z <= row.wall; ++z)
              if (std::max(std::abs(x), std::abs(z)) == row.wall)
                meadow.cover(middle + Pos{x, -1, z}, middle + Pos{x, 17, z}, brick);
          // Counted before growth, so that a single brick lost to the tree shows.
          const int bricks = count_nodes(low, high, {brick});
          if (row.plant == propagule) set_node(middle, {propagule});
          else {
            set_node(middle, {water});
            // The same byte that planting under water gives.
            set_node(middle.below(), {row.plant, 1});
          }
          for (int i = 0; i < 60 && !count_nodes(middle, middle.above(12), {log}); ++i) meadow.wait(15, 5);
          CHECK(count_nodes(middle, middle.above(12), {log}) > 0);
          SAME(count_nodes(low, high, {brick}), bricks);
        }
    }};

// Three roots lie in a row, closed in by stone, so water can pass only from one to the next.
const Test soaking{
    "water beside roots fills them, one after the other, and stays when they are dug", [] {
      Meadow meadow;
      meadow.cover(at - Pos{1, 0, 1}, at + Pos{3, 1, 1}, "kyr_core:stone");
      for (int x = 0; x < 3; ++x) set_node(at + Pos{x, 0, 0}, {roots});
      // Water above the last root must not fill it; only water at the side does.
      set_node(at + Pos{2, 1, 0}, {water});
      meadow.wait(300, 1);
      SAME(count_nodes(at, at + Pos{2, 0, 0}, {roots}), 3);
      set_node(at - Pos{1, 0, 0}, {"kyrx_core:river_water_source"});
      meadow.wait(300, 1);
      // The roots take on the kind of water that reached them, here river water, and the third one
      // got it through the other two.
      SAME(count_nodes(at, at + Pos{2, 0, 0}, {"kyr_mangrove:river_water_logged_roots"}), 3);
      dig_at(at + Pos{1, 0, 0}, meadow.anna.player());
      SAME(node_name(at + Pos{1, 0, 0}), "kyrx_core:river_water_source");
    }};

const Test hot{
    "in the underworld roots can't hold water", [] {
      Meadow meadow;
      // Fifty nodes above the bottom of the underworld, loaded first so that the node can be set
      // there.
      const Pos pos{0, kyr_vars::vars().mg_nether_min + 50, 0};
      force_node(pos);
      set_node(pos, {"kyr_mangrove:water_logged_roots"});
      SAME(node_name(pos), roots);
    }};

const Test hanging{
    "a hanging propagule falls with its leaves", [] {
      Meadow meadow;
      // The propagule hangs from the leaves by itself, so digging them has to bring it down as an
      // item.
      const Pos leaves = at.above(2);
      set_node(leaves, {"kyr_mangrove:mangroveleaves"});
      set_node(leaves.below(), {"kyr_mangrove:hanging_propagule_1"});
      meadow.anna.aim(leaves).dig();
      SAME(node_name(leaves.below()), "air");
      SAME(meadow.lying("kyr_mangrove:propagule"), 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mangrove
