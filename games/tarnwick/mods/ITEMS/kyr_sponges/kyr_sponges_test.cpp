/*
 * Places sponges by hand in small built scenes, then compares the nodes around them and the count
 * left in the hand. Together the tests cover the choice between the two wet kinds, drying in the
 * underworld with and without protection, and what happens to roots and to plants on the water.
 */
#include "testing/meadow.h"
#include "kyr_init/kyr_vars.h"

namespace tarnwick::kyr_sponges {
namespace {

const Test soaking{
    "a sponge empties seven by seven by seven nodes, and remembers river water when there was more of it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      constexpr Pos ground{8, 24, 8}, at = ground.above();
      // The first place touches the sponge, without which it wouldn't start to soak. The others
      // are corners of the cube, the farthest nodes it must still reach.
      constexpr Pos places[] = {{1, 0, 0}, {3, 3, 3}, {-3, -3, -3}, {-3, 3, 3}, {3, -3, 3}};
      const struct {
        int river, sea;
        Name sponge;
      } cases[] = {
          {2, 2, "kyr_sponges:sponge_wet"}, {3, 2, "kyr_sponges:sponge_wet_river_water"}, {0, 0, "kyr_sponges:sponge"}};
      force_node(ground);
      set_node(ground, {"kyr_core:stone"});
      for (const auto& c : cases) {
        for (int i = 0; i < c.river + c.sea; ++i)
          set_node(
              at + places[i], {i < c.river ? Name("kyrx_core:river_water_source") : Name("kyr_core:water_source")});
        anna.holds("kyr_sponges:sponge 2").go(at - Pos{0, 0, 2}).aim(ground, {0, 1, 0}).place();
        SAME(node_name(at), c.sponge);
        // One of two sponges was placed, even when another kind than the one in the hand ended up
        // in the world.
        SAME(anna.player().wielded().count, 1);
        SAME(count_nodes(at - Pos{3, 3, 3}, at + Pos{3, 3, 3}, {"group:water"}), 0);
        // Clears the spot for the next case; the water is gone already.
        set_node(at, {"air"});
      }
    }};

const Test drying{
    "a wet sponge is dry as soon as it is placed in the underworld", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // High enough above the lower edge of the nether to count as inside it.
      const Pos ground{0, kyr_vars::vars().mg_nether_min + 60, 0};
      force_node(ground);
      set_node(ground, {"kyr_core:stone"});
      set_node(ground.above(), {"air"});
      const auto place = [&] {
        anna.holds("kyr_sponges:sponge_wet 2").go(ground.above() - Pos{0, 0, 2}).aim(ground, {0, 1, 0}).place();
        return anna.player().wielded().count;
      };
      // With every place protected, nothing may be placed and nothing used up.
      is_protected.replace([](Pos, const std::string&) { return true; });
      SAME(place(), 2);
      SAME(node_name(ground.above()), "air");
      is_protected.replace([](Pos, const std::string&) { return false; });
      SAME(place(), 1);
      SAME(node_name(ground.above()), "kyr_sponges:sponge");
    }};

const Test around{
    "a sponge empties roots and leaves them standing; the lily pad above the water falls", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      // The roots touch the sponge and set it off. The pool is two nodes away, so it is emptied
      // only by the wider reach.
      const Pos at = meadow.at, roots = at + Pos{1, 0, 0}, pool = at + Pos{0, -1, 2};
      set_node(roots, {"kyr_mangrove:water_logged_roots"});
      set_node(pool, {"kyr_core:water_source"});
      anna.holds("kyr_flowers:waterlily").aim(pool, {0, 1, 0}).place();
      SAME(node_name(pool.above()), "kyr_flowers:waterlily");
      anna.holds("kyr_sponges:sponge").aim(at.below(), {0, 1, 0}).place();
      // The last "air" is the place of the lily pad, which lost its hold when the pool was
      // emptied.
      SAME(cat(node_name(at), " ", node_name(roots), " ", node_name(pool), " ", node_name(pool.above())),
          "kyr_sponges:sponge_wet kyr_mangrove:mangrove_roots air air");
    }};

}  // namespace
}  // namespace tarnwick::kyr_sponges
