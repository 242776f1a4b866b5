/*
 * Runs two scenes: buds left to grow at budding amethyst and at stone, and clusters dug with
 * different tools. Nodes are set directly, then passing time, a falling check or a digging hand
 * does the work, and what stands or lies there is compared.
 */
#include "testing/meadow.h"

namespace tarnwick::kyr_amethyst {
namespace {

const Test growth{
    "a bud sprouts into water and becomes a cluster, but only at budding amethyst", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      constexpr Pos budding{8, 20, 8}, open = budding - Pos{0, 0, 1}, at_stone = budding + Pos{1, 1, 0};
      force_node(budding);
      // Stone closes the other five sides, so the water at open is the one place beside the block
      // where a bud can sprout.
      for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 1, 0}, Pos{0, -1, 0}, Pos{0, 0, 1}})
        set_node(budding + side, {"kyr_core:stone"});
      set_node(budding, {"kyr_amethyst:budding_amethyst_block"});
      set_node(open, {"kyr_core:water_source"});
      // This bud stands on the stone at +x, not on the budding block, so it has to stay small.
      set_node(at_stone, {"kyr_amethyst:small_amethyst_bud", direction_wall(Pos{0, -1, 0})});
      anna.go({8, 9, 4});
      game.run(6000, 5);
      const Node cluster = get_node(open);
      SAME(cluster.name, "kyr_amethyst:amethyst_cluster");
      SAME(wall_direction(cluster.byte), Vec{0, 0, 1});
      SAME(node_name(at_stone), "kyr_amethyst:small_amethyst_bud");
      // The cluster has to go once the block it is attached to is gone.
      remove_node(budding);
      check_falling_around(budding);
      SAME(node_name(open), "air");
    }};

const Test shards{
    "a pickaxe breaks four shards off a cluster, all else two", [] {
      struct Row {
        Name tool;
        int shards;
      };
      for (const Row& row : {Row{"", 2}, {"kyr_tools:sword_iron", 2}, {"kyr_tools:pick_iron", 4}}) {
        kyr_core::Meadow meadow;
        set_node(meadow.at, {"kyr_amethyst:amethyst_cluster", direction_wall(Pos{0, -1, 0})});
        meadow.anna.holds(row.tool).aim(meadow.at).dig();
        SAME(meadow.lying("kyr_amethyst:amethyst_shard"), row.shards);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_amethyst
