/*
 * Grows saplings by calling grow_sapling directly instead of waiting for their timers, then looks
 * at the nodes that stand there afterwards. check_growth is the common part for two of the tests:
 * with one map generator it grows, measures, fells and clears tree after tree in the same place,
 * so a round relies on the clearing done by the one before. The other tests build their
 * surroundings by hand around the same position and look at roots, snow, light and soil, and
 * planting by a player.
 */
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

// The searched room is wider and higher than any bound in the table below (8 against 4, 34 against
// 31), so that a leaf which grew too far is found and not overlooked. It begins at the sapling's
// own height and leaves out roots.
constexpr Pos at = Meadow::at, low = at - Pos{8, 0, 8}, high = at + Pos{8, 34, 8};

// The trunk is the node expected in the sapling's own place. Width is the farthest that a part may
// lie from there along x or z, height the farthest above.
struct Grown {
  Name sapling, trunk;
  int width, height;
};
// For the trees these bounds repeat the room that wood.cpp registers with the sapling, such as 3
// and 6 for {3, 6, 3}; change both together.
constexpr Grown saplings[] = {
    {"default:sapling", "default:tree", 3, 6},
    {"default:junglesapling", "default:jungletree", 2, 15},
    {"default:emergent_jungle_sapling", "default:jungletree", 3, 31},
    {"default:pine_sapling", "default:pine_tree", 2, 14},
    {"default:acacia_sapling", "default:acacia_tree", 4, 7},
    {"default:aspen_sapling", "default:aspen_tree", 2, 12},
    {"default:bush_sapling", "default:bush_stem", 1, 1},
    {"default:acacia_bush_sapling", "default:acacia_bush_stem", 1, 1},
    {"default:pine_bush_sapling", "default:pine_bush_stem", 1, 1},
    {"default:blueberry_bush_sapling", "default:blueberry_bush_leaves_with_berries", 1, 1},
};

// Anna stands in the way of nothing: what grows reaches no farther than its sapling's protection check looks.
void check_growth(const char* generator, int times) {
  Meadow meadow(nullptr, generator);
  for (const Grown& grown : saplings)
    for (int i = 0; i < times; ++i) {
      const std::string which = cat(generator, " ", grown.sapling, " ", i, ": ");
      // One layer of soil, laid anew for each tree, because the felling below also takes trunks
      // out of the ground.
      Meadow::cover(at - Pos{3, 1, 3}, at + Pos{3, -1, 3}, "default:dirt");
      set_node(at, {grown.sapling});
      // Odd rounds have snow diagonally beside the sapling, so growth is tried with and without
      // it.
      if (i % 2) set_node(at + Pos{1, 0, 1}, {"default:snow"});
      grow_sapling(at);
      SAME(values(which, node_name(at)), values(which, grown.trunk));
      CHECK(count_nodes(low, high, {"group:leaves"}) >= 6);
      // Bounds are checked for singlenode only. The string_view makes this a comparison of text
      // and not of addresses. An apple tree's leaf at (-4, 5, 0) would fail, as 4 is more than 3.
      if (generator == std::string_view("singlenode"))
        for (const Pos pos : find_nodes(low, high, {"group:leaves", "group:tree", "default:apple"}))
          if (const Pos d = pos - at; std::max(std::abs(d.x), std::abs(d.z)) > grown.width || d.y > grown.height)
            check_failed(__FILE__, __LINE__, cat(which, node_name(pos), " is out of bounds at ", d));

      // Felled, it leaves nothing behind that hangs in the air.
      constexpr Name trunks[] = {
          "group:tree", "default:bush_stem", "default:acacia_bush_stem", "default:pine_bush_stem"};
      // The search starts six lower than the others, so that roots go too. Removing a trunk is
      // what sets the timers of the leaves around it.
      for (const Pos trunk : find_nodes(low.below(6), high, trunks)) remove_node(trunk);
      // This bush has leaves where others have a stem, so no trunk is removed and nothing would
      // make them decay.
      if (grown.sapling == "default:blueberry_bush_sapling") Meadow::cover(at - Pos{2, 0, 2}, at + Pos{2, 2, 2}, "air");
      // Loosened leaves fall after 2 to 12 seconds, so 13 outlast the slowest.
      meadow.anna.wait(13, 1);
      const std::vector<Pos> left = find_nodes(low, high, {"group:leaves", "default:apple"});
      if (!left.empty())
        check_failed(__FILE__, __LINE__, cat(which, left.size(), " leaves are left, as at ", left[0] - at));
      // Takes away the snow of an odd round, which would otherwise lie beside the next sapling.
      Meadow::cover(at - Pos{2, 0, 2}, at + Pos{2, 0, 2}, "air");
    }
}

const Test drawn{"every sapling grows in its place and within its bounds, and all its leaves fall with the trunk",
    [] { check_growth("singlenode", 6); }};
// load_leaf_decay uses other radii for apple and jungle trees under v6, so felling needs its own
// run here.
const Test classic{"the classic trees, too, grow in their sapling's place and lose all leaves when they are felled",
    [] { check_growth("v6", 3); }};

const Test roots{
    "the roots of a great tree grow through the ground, but not through a cellar", [] {
      Meadow meadow;
      // Plain dirt lies down to two below the sapling. The chests come three below, and the planks
      // under the first of them.
      constexpr Pos cellar = at.below(3), shelf = at.below(4);
      Meadow::cover(at - Pos{4, 6, 4}, at + Pos{4, -1, 4}, "default:dirt");
      for (const Pos pos : {cellar, cellar + Pos{1, 0, 0}}) set_node(pos, {"default:chest"});
      inventory(cellar).add("main", "default:diamond 9");
      set_node(shelf, {"default:wood"});
      set_node(at, {"default:emergent_jungle_sapling"});
      grow_sapling(at);
      SAME(cat(node_name(at.below(2)), " ", node_name(shelf), " ", node_name(cellar)),
          "default:jungletree default:wood default:chest");
      // The name alone would not show a chest that was replaced by an empty one.
      CHECK(inventory(cellar).contains("main", "default:diamond 9"));
    }};

const Test snowy{
    "pines near snow grow snowy, and the others green", [] {
      Meadow meadow;
      Meadow::cover(at - Pos{3, 1, 3}, at + Pos{3, -1, 3}, "default:dirt");
      for (const int distance : {1, 2}) {
        set_node(at, {"default:pine_sapling"});
        set_node(at + Pos{distance, 0, 0}, {"default:snowblock"});
        grow_sapling(at);
        // Counting starts two above the ground, so only snow up in the tree counts. Snow is
        // expected at distance 1 and not at 2.
        CHECK((count_nodes(low.above(2), high, {"default:snow"}) > 0) == (distance == 1));
        // Reaches past the pine's bounds of 2 and 14, and also removes the snow block at either
        // distance.
        Meadow::cover(at - Pos{2, 0, 2}, at + Pos{2, 16, 2}, "air");
      }
    }};

const Test waiting{
    "saplings wait for light and soil, and look again after five minutes", [] {
      Meadow meadow;
      set_node(at, {"default:sapling"});
      // Setting the node has started its timer, with a random time between these limits.
      const double seconds = timer_at(at)->timeout;
      CHECK(seconds >= 300 && seconds <= 1500);
      // Sets the ground first, then a fresh sapling, and returns what stands there after one
      // attempt. The roof is three above and spreads eight to each side.
      const auto tries = [](Name soil, bool roof) {
        set_node(at.below(), {soil});
        Meadow::cover(at + Pos{-8, 3, -8}, at + Pos{8, 3, 8}, roof ? Name("default:stone") : Name("air"));
        set_node(at, {"default:sapling"});
        grow_sapling(at);
        return node_name(at);
      };
      SAME(tries("default:dirt", true), "default:sapling");
      // Exactly 300, not the random time a new sapling gets, so the failed attempt has set the
      // timer itself.
      SAME(timer_at(at)->timeout, 300);
      SAME(tries("default:stone", false), "default:sapling");
      SAME(tries("default:dirt", false), "default:tree");

      set_node(at, {"default:stone"});
      clear_log();
      grow_sapling(at);
      SAME(log_lines().back().text, "default.grow_sapling called on undefined sapling default:stone");
    }};

const Test planting{
    "a sapling is refused in the air, and where its tree would reach into somebody's land", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Only the layer six above is protected, the top of the room registered for this sapling.
      // Its own place is free, so the refusal comes from the tree's reach.
      is_protected.replace([](Pos pos, const std::string&) { return pos.y == at.y + 6; });
      anna.holds("default:sapling 3").aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(at), "air");
      SAME(anna.told().back(), "Apple Tree Sapling will intersect protection on growth.");
      SAME(anna.player().wielded().count, 3);

      is_protected.replace([](Pos, const std::string&) { return false; });
      set_node(at, {"default:junglegrass"});
      clear_log();
      anna.aim(at).place();
      SAME(node_name(at), "default:sapling");  // in place of the grass
      SAME(anna.player().wielded().count, 2);
      SAME(log_lines().back().text, cat("anna places node default:sapling at ", at));

      // The stone's side leads to a place one node up, with no ground beneath it.
      set_node(at.above(), {"default:stone"});
      anna.aim(at.above(), {-1, 0, 0}).place();
      SAME(node_name(at + Pos{-1, 1, 0}), "air");
      SAME(anna.player().wielded().count, 2);
      remove_node(at.above());

      set_node(at, {"default:bookshelf"});
      anna.aim(at, {0, 1, 0}).place();
      SAME(node_name(at.above()), "air");
      anna.close();
    }};

}  // namespace
}  // namespace brenmoor::default_
