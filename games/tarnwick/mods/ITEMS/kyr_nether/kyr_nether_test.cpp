/*
 * Checks the behavior of wart, magma and lava in a running game, each test with a game and a
 * player of its own. The scenes are built around one ground position, time is run forward, and
 * then nodes, stack counts or health are compared. Wart growth and its drops are random, so the
 * test allows ample time and a range of harvests.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_nether {
namespace {

constexpr Pos ground{8, 20, 8};

const Test wart{
    "nether wart is planted on soul sand, ripens there, and gives more than was sown", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node(ground);
      set_node(ground, {"kyr_nether:soul_sand"});
      set_node(ground + Pos{1, 0, 0}, {"kyr_nether:netherrack"});
      set_node(ground - Pos{2, 0, 0}, {"kyr_core:stone"});
      anna.go(ground + Pos{-2, 1, 0});
      anna.holds("kyr_nether:nether_wart_item 3").aim(ground + Pos{1, 0, 0}, {0, 1, 0}).place();
      // The count is unchanged, for netherrack is no soil for wart; the next attempt, on soul
      // sand, uses one up.
      SAME(anna.player().wielded().count, 3);
      anna.aim(ground, {0, 1, 0}).place();
      SAME(anna.player().wielded().count, 2);
      SAME(node_name(ground.above()), "kyr_nether:nether_wart_0");
      // Ripening takes three steps of about 35 * 11 = 385 seconds each, some 1155 together, so
      // this leaves about ten times the average.
      game.run(12000, 5);
      const Node ripe = get_node(ground.above());
      SAME(ripe.name, "kyr_nether:nether_wart");
      // The parameter byte set at planting has to survive every stage.
      SAME(int(ripe.byte), 3);
      // Drops are drawn at random, so one draw would prove little.
      for (int i = 0; i < 50; ++i) {
        int harvest = 0;
        for (const ItemStack& drop : node_drops(ripe)) harvest += drop.count;
        CHECK(harvest >= 2 && harvest <= 4);
      }
    }};

const Test magma{
    "magma burns the feet, unless one sneaks or is protected", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Lays a floor of 3 by 3 so that the player has magma underfoot on all sides.
      for (const int x : {-1, 0, 1})
        for (const int z : {-1, 0, 1}) {
          force_node(ground);
          set_node(ground + Pos{x, 0, z}, {"kyr_nether:magma"});
        }
      anna.go(ground.above());
      kyr_hunger::set_hunger(anna.player(), 10);  // no recovery
      const double health = anna.player().health();
      anna.keys({Key::sneak}).wait(3);
      SAME(anna.player().health(), health);
      anna.keys({}).wait(1.8);
      CHECK(anna.player().health() < health);
      kyr_potions::give_effect("fire_resistance", anna.player(), 0, 10);
      // Read after the effect is given, so that the burns from before do not count.
      const double hurt = anna.player().health();
      anna.wait(3);
      SAME(anna.player().health(), hurt);
    }};

const Test lava{
    "the lava of the underworld flows farther", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      for (int x = -8; x <= 8; ++x)
        for (int z = -8; z <= 8; ++z) {
          force_node(ground + Pos{x, 0, z});
          set_node(ground + Pos{x, 0, z}, {"kyr_core:stone"});
        }
      anna.go(ground + Pos{6, 1, 6});
      const auto reach = [&](Name source) {
        set_node(ground.above(), {source});
        game.run(30, 0.5);
        // Counts the lava nodes in a row towards -x, without the source. The floor reaches 8 nodes
        // that way, enough for the 7 expected below.
        int steps = 0;
        while (group(get_node(ground.above() - Pos{steps + 1, 0, 0}), "lava")) ++steps;
        // Removes source and flow, or the second measurement would find lava of the first.
        for (const Pos pos : find_nodes(ground + Pos{-8, 1, -8}, ground + Pos{8, 1, 8}, {"group:lava"}))
          set_node(pos, {"air"});
        return steps;
      };
      SAME(reach("kyr_core:lava_source"), 3);
      SAME(reach("kyr_nether:nether_lava_source"), 7);
    }};

}  // namespace
}  // namespace tarnwick::kyr_nether
