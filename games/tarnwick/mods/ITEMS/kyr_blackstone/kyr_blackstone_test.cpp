/*
 * Sets up small scenes in a fresh game for each test, lets time run, and compares the nodes that
 * result. The first test works from a table in which each row gives a lava, an ice, their places
 * and what both should be afterwards. The second builds a fire on soul soil and checks placing,
 * lasting, light and removal in turn, so its steps depend on the ones before.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_fire/kyr_fire.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_blackstone {
namespace {

constexpr Pos middle{8, 24, 8};

const Test cooling{
    "lava and ice make basalt and blackstone", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Pos underworld{0, kyr_vars::vars().mg_nether_min + 60, 0};
      const struct {
        Pos at;
        Name lava, ice;
        Pos side;
        Name lava_after, ice_after;
      } cases[] = {
          {middle, "kyr_core:lava_flowing", "kyr_core:ice", {1, 0, 0}, "kyr_blackstone:basalt", "kyr_core:ice"},
          {middle, "kyr_core:lava_flowing", "kyr_core:packed_ice", {0, 1, 0}, "kyr_blackstone:blackstone",
              "kyr_core:packed_ice"},
          {middle, "kyr_nether:nether_lava_source", "kyr_core:packed_ice", {0, -1, 0}, "kyr_nether:nether_lava_source",
              "kyr_blackstone:blackstone"},
          {middle, "kyr_core:lava_source", "kyr_core:ice", {0, 0, 1}, "kyr_core:lava_source", "kyr_core:ice"},
          {middle, "kyr_core:lava_source", "kyr_core:ice", {1, -1, 0}, "kyr_core:lava_source", "kyr_core:ice"},
          {underworld, "kyr_core:lava_source", "kyr_core:ice", {0, -1, 0}, "kyr_core:lava_source", "kyr_core:ice"},
      };
      for (const auto& c : cases) {
        // The cube filled below reaches 3 above the lava, so at 4 she is just outside it.
        anna.go(c.at.above(4));
        // Five rows share one centre, so the bedrock wipes out what the last row left. It also
        // walls the lava in, and the ice is the only other node it can meet.
        for (int x = -3; x <= 3; ++x)
          for (int y = -3; y <= 3; ++y)
            for (int z = -3; z <= 3; ++z) {
              const Pos pos = c.at + Pos{x, y, z};
              force_node(pos);
              set_node(pos, {"kyr_core:bedrock"});
            }
        set_node(c.at + c.side, {c.ice});
        set_node(c.at, {c.lava, 7});
        game.run(1.1);
        SAME(node_name(c.at), c.lava_after);
        SAME(node_name(c.at + c.side), c.ice_after);
      }
    }};

const Test soul_fire{
    "a fire on soul blocks is blue and lasts; elsewhere it can't be", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node(middle);
      const Pos beside = middle + Pos{1, 0, 0};
      set_node(middle, {"kyr_blackstone:soul_soil"});
      set_node(beside, {"kyr_core:stone"});
      // This stone is what she stands on: her place is one above it.
      set_node(middle - Pos{2, 0, 0}, {"kyr_core:stone"});
      anna.go(middle + Pos{-2, 1, 0});
      anna.holds("kyr_fire:fire").aim(middle, {0, 1, 0}).place();
      anna.holds("kyr_blackstone:soul_fire").aim(beside, {0, 1, 0}).place();
      SAME(node_name(beside.above()), "air");
      game.run(300, 1);
      SAME(node_name(middle.above()), "kyr_blackstone:soul_fire");
      SAME(light_at(middle.above(), 0.0).value_or(-1), 10);
      // Two more fires on top of the first make a column of three, and digging the soil under it
      // has to clear them all, hence the count of 3.
      for (const int up : {2, 3}) swap_node(middle.above(up), {"kyr_blackstone:soul_fire"});  // as in new land
      anna.aim(middle).dig_now();
      SAME(count_nodes(middle.above(), middle.above(3), {"air"}), 3);
    }};

}  // namespace
}  // namespace tarnwick::kyr_blackstone
