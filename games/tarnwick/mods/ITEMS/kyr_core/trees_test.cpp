/*
 * Grows trees on a meadow and looks over what stands there afterwards. check_crown and fell work
 * on the same box, from low to high: the first reports leaves, vines and cocoa that nothing holds,
 * the second clears the box so that the next tree starts on free ground. What a tree puts outside
 * that box is neither checked nor cleared, so a larger kind of tree needs a larger box.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_core {
namespace {

struct Grown {
  void (*generate)(Pos);
  Name trunk;
  // The trunk is two by two: it covers the sapling's place and its neighbours at x + 1, at z - 1
  // and at both.
  bool thick;
};
constexpr Grown trees[] = {
    {generate_oak_tree, "kyr_core:tree", false},
    {generate_balloon_oak_tree, "kyr_core:tree", false},
    {generate_v6_oak_tree, "kyr_core:tree", false},
    {generate_dark_oak_tree, "kyr_core:darktree", true},
    {generate_birch_tree, "kyr_core:birchtree", false},
    {generate_spruce_tree, "kyr_core:sprucetree", false},
    {generate_huge_spruce_tree, "kyr_core:sprucetree", true},
    {generate_v6_spruce_tree, "kyr_core:sprucetree", false},
    {generate_acacia_tree, "kyr_core:acaciatree", false},
    {generate_jungle_tree, "kyr_core:jungletree", false},
    {generate_huge_jungle_tree, "kyr_core:jungletree", true},
    {generate_v6_jungle_tree, "kyr_core:jungletree", false},
};

// The box is 17 nodes wide and 33 high. It begins at the level of the sapling, so fell leaves the
// ground alone.
constexpr Pos low = Meadow::at - Pos{8, 0, 8}, high = Meadow::at + Pos{8, 32, 8};

void check_crown(const std::string& which) {
  for (Pos leaf : find_nodes(low, high, {"group:leaves"}))
    if (!find_node_near(leaf, 6, {"group:tree"}))
      check_failed(__FILE__, __LINE__, cat(which, "nothing holds the leaves at ", leaf - Meadow::at));
  for (Pos vine : find_nodes(low, high, {"kyr_core:vine"}))
    if (!check_vines_supported(vine, get_node(vine)))
      check_failed(__FILE__, __LINE__, cat(which, "nothing holds the vine at ", vine - Meadow::at));
  // The pod's byte holds the direction in which its trunk lies, so one step that way must be
  // jungle wood.
  for (Pos pod : find_nodes(low, high, {"group:cocoa"}))
    if (node_name(pod + node_at(facing_direction(get_node(pod).byte))) != "kyr_core:jungletree")
      check_failed(__FILE__, __LINE__, cat(which, "no trunk holds the pod at ", pod - Meadow::at));
}
void fell() {
  set_nodes(find_nodes(low, high, {"group:tree", "group:leaves", "kyr_core:vine", "group:cocoa"}), {"air"});
}

const Test standing{
    "every tree stands where its sapling stood, however it is turned, and holds all its leaves and vines", [] {
      Meadow meadow;
      const Pos at = meadow.at;
      for (const Grown& tree : trees)
        for (int i = 0; i < 20; ++i) {
          tree.generate(at);
          const std::string which = cat(tree.trunk, " ", i, ": ");
          for (const Pos d : {Pos{0, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, -1}, Pos{1, 0, -1}})
            if (tree.thick || d == Pos{0, 0, 0}) SAME(values(which, node_name(at + d)), values(which, tree.trunk));
          // Without this, a tree with no leaves at all would pass check_crown, which complains
          // only about leaves it finds.
          CHECK(count_nodes(low, high, {"group:leaves"}) >= 20);
          check_crown(which);
          fell();
          remove_node(at);
        }
    }};

const Test bearing{
    "some jungle trees bear cocoa", [] {
      Meadow meadow;
      int bearing = 0;
      for (int i = 0; i < 60; ++i) {
        generate_jungle_tree(meadow.at);
        // Adds one for a tree with cocoa, however many pods it bears, so the sum counts trees out
        // of 60.
        bearing += count_nodes(low, high, {"group:cocoa"}) > 0;
        fell();
      }
      CHECK(bearing > 5 && bearing < 45);
    }};

const Test drawn{
    "every tree that is drawn grows out of the middle of its place in wild land", [] {
      Meadow meadow;
      const std::string folder = module_folder("kyr_core") + "/schematics/";
      for (const std::string& file : files_in(folder)) {
        // The lowest layer goes into the ground, so the trunk is looked for in the second layer,
        // at meadow.at.
        place_schematic(meadow.at.below(), folder + file, {.turn = Turn::random, .centre_x = true, .centre_z = true});
        if (group(get_node(meadow.at), "tree") == 0)
          check_failed(__FILE__, __LINE__, file + " has no trunk in its middle");
        check_crown(file + ": ");
        fell();
      }
    }};

const Test around{
    "a new tree spares what stands in its way, keeps placed leaves marked, and a huge spruce makes podzol", [] {
      Meadow meadow;
      // The lamp stands in a column of the two by two trunk, four above its foot; the placed
      // leaves are within reach of the crown, the flower right beside the trunk.
      const Pos at = meadow.at, lamp = at + Pos{1, 4, 0}, placed = at + Pos{6, 2, 0}, flower = at + Pos{1, 0, 1};
      set_node(lamp, {"kyr_core:stone"});
      set_node(placed, {"kyr_core:leaves"});
      make_player_leaves(placed);
      set_node(flower, {"kyr_core:reeds"});
      generate_tree(at, SPRUCE_TREE_ID, {.two_by_two = true});
      SAME(node_name(lamp), "kyr_core:stone");
      SAME(meta(placed).whole("player_leaves"), 1);
      // The ground under the plant stays grass, while free ground just as near to the trunk
      // becomes podzol.
      SAME(node_name(flower.below()), "kyr_core:dirt_with_grass");
      SAME(node_name(at + Pos{2, -1, 0}), "kyr_core:podzol");
    }};

const Test crowned{
    "in classic worlds a sapling under leaves stays what it is, instead of vanishing without a tree", [] {
      Meadow meadow;
      set_map_setting("mg_name", "v6", true);
      meadow.anna.holds("kyr_core:sapling").aim(meadow.at.below(), {0, 1, 0}).place();
      set_node(meadow.at.above(4), {"kyr_core:leaves"});
      meadow.wait(1000, 5);
      SAME(node_name(meadow.at), "kyr_core:sapling");
    }};

}  // namespace
}  // namespace tarnwick::kyr_core
