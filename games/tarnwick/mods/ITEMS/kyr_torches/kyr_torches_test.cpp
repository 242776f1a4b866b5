/*
 * Places torches, lanterns, signs and buttons with a player's hand and compares the node that
 * appears with the one a table expects. The first test puts a support in the air, aims at one of
 * its faces, and then digs the support away so that whatever held on to it has to fall. The second
 * aims at high grass instead, with or without a wall behind it. Rows set up their own nodes, but
 * the things that fall in the first test stay lying until they are counted at its end.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_torches {
namespace {

const Test places{
    "torches and lanterns stand and hang where they may, and fall with what holds them", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      // One node above meadow.at, so that the place under the block is free for what hangs from
      // its lower face.
      const Pos block = meadow.at + Pos{0, 1, 0};
      anna.go(Vec(block) + Vec{1.2, -1, -2});
      constexpr Name torch = "kyr_torches:torch", lantern = "kyr_lanterns:lantern_floor";
      struct Row {
        Name item;
        Node support;
        Pos face;
        const char* there;
      };
      // The last column is the name of the new node and its byte: a torch aimed at the side {0, 0,
      // -1} of stone becomes "kyr_torches:torch_wall 4". "air 0" means that nothing may be placed
      // there.
      for (const Row& row :
          {Row{torch, {"kyr_core:stone"}, {0, 1, 0}, "kyr_torches:torch 1"},
              Row{torch, {"kyr_core:stone"}, {0, 0, -1}, "kyr_torches:torch_wall 4"},
              Row{torch, {"kyr_core:stone"}, {0, -1, 0}, "air 0"},
              Row{torch, {"kyr_fences:fence"}, {0, 1, 0}, "kyr_torches:torch 1"},
              Row{torch, {"kyr_fences:fence"}, {0, 0, -1}, "air 0"},
              Row{torch, {"kyr_stairs:slab_wood"}, {0, 1, 0}, "air 0"},
              Row{torch, {"kyr_stairs:slab_wood_top"}, {0, 1, 0}, "kyr_torches:torch 1"},
              Row{torch, {"kyr_stairs:stair_wood", 20}, {0, 1, 0}, "kyr_torches:torch 1"},
              Row{torch, {"kyr_core:glass"}, {0, 0, -1}, "kyr_torches:torch_wall 4"},
              Row{lantern, {"kyr_core:glass"}, {0, -1, 0}, "kyr_lanterns:lantern_ceiling 0"},
              Row{lantern, {"kyr_stairs:slab_wood"}, {0, -1, 0}, "air 0"},
              Row{lantern, {"kyr_lanterns:chain"}, {0, 1, 0}, "kyr_lanterns:lantern_floor 1"},
              Row{lantern, {"kyr_core:stone"}, {0, 0, -1}, "air 0"},
              Row{"kyr_lanterns:chain", {"kyr_core:stone"}, {0, 0, -1}, "kyr_lanterns:chain 8"}}) {
        set_node(block, row.support);
        anna.holds(row.item).aim(block, row.face).place();
        const Node there = get_node(block + row.face);
        const std::string which = cat(row.item, " at ", row.support.name, " ", row.face, ": ");
        SAME(cat(which, there.name, " ", int{there.byte}), cat(which, row.there));
        const bool placed = there.name != "air";
        // The one item has to leave the hand exactly when a node appears; a refused placement must
        // not use it up.
        CHECK(placed == anna.player().wielded().empty());
        if (placed && row.item != "kyr_lanterns:chain") {
          anna.aim(block).dig_now();
          SAME(values(which, node_name(block + row.face)), values(which, "air"));
        }
        // Clears the chain, which is not made to fall above, so that the next row finds the place
        // empty.
        remove_node(block + row.face);
      }
      // Six torch rows and two lantern rows end in a placed node, and each has to leave the item
      // that was held, also where the node was a torch_wall or a lantern_ceiling.
      CHECK(meadow.lying(torch) == 6 && meadow.lying(lantern) == 2);
    }};

const Test in_grass{
    "in high grass torches, lanterns, signs and buttons stand on the ground, or hang on the wall behind it", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      meadow.anna.go(Vec(at) + Vec{0, -0.5, -2});
      struct Row {
        Name item, behind, there;
      };
      for (const Row& row : {Row{"kyr_torches:torch", "air", "kyr_torches:torch"},
               Row{"kyr_torches:torch", "kyr_core:stone", "kyr_torches:torch_wall"},
               Row{"kyr_lanterns:lantern_floor", "air", "kyr_lanterns:lantern_floor"},
               Row{"kyr_signs:wall_sign", "air", "kyr_signs:standing_sign"},
               Row{"corvels_button:button_stone_off", "air", "corvels_button:button_stone_off"}}) {
        // Fresh grass for each row, as the item of the row before has taken its place.
        set_node(at, {"kyr_flowers:tallgrass"});
        set_node(at + Pos{0, 0, 1}, {row.behind});
        // She aims at the grass itself, yet the item must end up at the position of the grass, not
        // in front of it; with stone behind, the torch turns into the one for walls.
        meadow.anna.holds(row.item).aim(at, {0, 0, -1}).place();
        SAME(values(row.item, row.behind, node_name(at)), values(row.item, row.behind, row.there));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_torches
