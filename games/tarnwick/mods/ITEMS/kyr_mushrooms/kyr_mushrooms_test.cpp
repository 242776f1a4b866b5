/*
 * Plays small scenes in a fresh game and checks which nodes are there afterwards. A player's hand
 * places mushrooms, bone meal or caps around one shared position, while set_node builds the
 * surroundings and skips the rules of placing. Time is run forward where growth or decay is to be
 * seen, and results that depend on chance are checked as ranges or tried repeatedly.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::kyr_mushrooms {
namespace {

constexpr Pos middle{8, 18, 8};
constexpr Name brown = "kyr_mushrooms:mushroom_brown", red = "kyr_mushrooms:mushroom_red";

// Both corners are included, and the first must be the lower one on every axis, or nothing is
// filled.
void fill(Pos corner, Pos other_corner, Name node) {
  for (int x = corner.x; x <= other_corner.x; ++x)
    for (int y = corner.y; y <= other_corner.y; ++y)
      for (int z = corner.z; z <= other_corner.z; ++z) {
        force_node({x, y, z});
        set_node({x, y, z}, {node});
      }
}

const Test spreading{
    "mushrooms need the dark but for their home soils, and spread there until there are five", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      fill(middle - Pos{6, 0, 6}, middle + Pos{6, 4, 6}, "kyr_core:stone");
      // Hollows the stone out into a dark room of 11 by 3 by 11, with floor, walls and roof one
      // node thick. The roof lies at middle.above(4).
      fill(middle + Pos{-5, 1, -5}, middle + Pos{5, 3, 5}, "air");
      const Pos roof = middle.above(4), podzol = roof + Pos{1, 0, 0};
      set_node(podzol, {"kyr_core:podzol"});
      anna.go(roof + Pos{0, 1, -2});
      anna.holds("kyr_mushrooms:mushroom_brown 9");
      // The roof is stone in the open, so the mushroom is refused there, but the podzol beside it
      // takes one. Inside the dark room plain stone will do.
      anna.aim(roof, {0, 1, 0}).place();
      SAME(node_name(roof.above()), "air");
      anna.aim(podzol, {0, 1, 0}).place();
      SAME(node_name(podzol.above()), brown);
      anna.go(middle + Pos{0, 1, -2});
      anna.aim(middle, {0, 1, 0}).place();
      SAME(node_name(middle.above()), brown);

      game.run(20000, 5);
      // The box ends below the roof, so the mushroom on the podzol is not counted. Spreading is
      // random, hence a range.
      const int grown = count_nodes(middle - Pos{6, 0, 6}, middle + Pos{6, 3, 6}, {brown});
      CHECK(grown >= 5 && grown < 30);
      SAME(node_name(podzol.above()), brown);
      // Set directly, because placing it by hand on lit stone would be refused; it has to vanish
      // by itself.
      set_node(roof.above() + Pos{-2, 0, 0}, {red});
      game.run(10000, 5);
      SAME(node_name(roof.above() + Pos{-2, 0, 0}), "air");
    }};

const Test huge{
    "bone meal makes a huge mushroom where there is room", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node(middle);
      force_node(middle.above(12));
      anna.go(Vec(middle) + Vec{0, 0.5, -3});
      // Bone meal works by chance, so it is tried up to 60 times, until the mushroom has changed.
      // The result tells whether it did.
      const auto feed = [&](Name mushroom) {
        set_node(middle.above(), {mushroom});
        anna.holds("kyr_bone_meal:bone_meal 64").aim(middle.above());
        for (int i = 0; i < 60 && node_name(middle.above()) == mushroom; ++i) anna.place();
        return node_name(middle.above()) != mushroom;
      };
      const Pos corner = middle + Pos{-5, 1, -5}, other_corner = middle + Pos{5, 12, 5};
      set_node(middle, {"kyr_core:stone"});
      CHECK(!feed(red));
      set_node(middle, {"kyr_core:dirt"});
      // A trunk within the space of the cap stops the growth, while leaves in the same place do
      // not and are still there afterwards.
      set_node(middle + Pos{3, 5, 3}, {"kyr_core:tree"});
      CHECK(!feed(red));
      set_node(middle + Pos{3, 5, 3}, {"kyr_core:leaves"});
      for (const Name mushroom : {red, brown}) {
        CHECK(feed(mushroom));
        SAME(node_name(middle), "kyr_core:dirt");
        CHECK(group(get_node(middle.above()), "huge_mushroom_stem"));
        CHECK(count_nodes(corner, other_corner, {"group:huge_mushroom_cap"}) >= 45);
        CHECK(group(get_node(middle + Pos{3, 5, 3}), "leaves"));
        SAME(count_nodes(corner, other_corner, {mushroom}), 0);
        // Clears the grown mushroom away so that the next species finds the same room.
        for (const Pos pos : find_nodes(corner, other_corner, {"group:huge_mushroom"})) remove_node(pos);
      }
    }};

const Test caps{
    "caps of one species join where they touch, and stay as they are when moved", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node(middle);
      anna.go(middle + Pos{0, 1, -2});
      const auto put = [&](Pos under, Pos face, const char* block) {
        anna.holds(ItemStack::read(block)).aim(under, face).place();
      };
      set_node(middle, {"kyr_core:stone"});
      put(middle, {0, 1, 0}, "kyr_mushrooms:red_mushroom_block_cap_111111");
      put(middle.above(), {0, 1, 0}, "kyr_mushrooms:red_mushroom_block_cap_111111");
      put(middle.above(), {1, 0, 0}, "kyr_mushrooms:brown_mushroom_block_cap_111111");
      // The lower red cap lost its top and the upper one its bottom. The brown cap touches the
      // lower one at +x, yet both keep their skin there, as the species differ.
      SAME(node_name(middle.above()), "kyr_mushrooms:red_mushroom_block_cap_011111");
      SAME(node_name(middle.above(2)), "kyr_mushrooms:red_mushroom_block_cap_101111");
      SAME(node_name(middle.above() + Pos{1, 0, 0}), "kyr_mushrooms:brown_mushroom_block_cap_111111");
      // The cap placed now has pores already, so it does not join. Had it done so, the upper cap
      // would have become 101011.
      put(middle.above(2), {-1, 0, 0}, "kyr_mushrooms:red_mushroom_block_cap_101111");
      SAME(node_name(middle.above(2)), "kyr_mushrooms:red_mushroom_block_cap_101111");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mushrooms
