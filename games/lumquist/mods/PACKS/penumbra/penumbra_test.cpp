/*
 * Puts one piece of dark matter into a cube of rock and touches it twice. It must do nothing
 * untouched, be spent and have spread after the first touch, and be gone after the second.
 */
#include "engine/terminal/hand.h"
#include "engine/testing/check.h"
#include "lumquist.h"

namespace lumquist::penumbra {
namespace {

const Test spreading{
    "touched dark matter eats its neighbours and leaves a hollow", [] {
      Game game("lumquist", [] { register_node(":try:rock", {}); });
      Hand anna(game, "anna");
      const Pos middle{0, 20, 0};
      force_node(middle);
      // The middle lies on a border in x and z, where -1 belongs to other blocks. All four must be
      // active, or timers in some of them would stand still.
      keep_active(middle);
      keep_active(middle - Pos{1, 0, 1});
      keep_active(middle - Pos{1, 0, 0});
      keep_active(middle - Pos{0, 0, 1});
      for (int x = -2; x <= 2; ++x)
        for (int y = -2; y <= 2; ++y)
          for (int z = -2; z <= 2; ++z) set_node(middle + Pos{x, y, z}, {"try:rock"});
      set_node(middle, {"penumbra:a"});
      for (int y = 1; y <= 2; ++y) remove_node(middle + Pos{0, y, 0});  // a shaft, down which one can reach it
      const auto touch = [&] { anna.go(Vec(middle) + Vec{0, 0.5, 0}).holds({}).aim(middle, {0, 1, 0}).hit(); };
      // Longer than the delay of 2 seconds, so a timer that ran untouched would show.
      game.run(3);
      SAME(node_name(middle), "penumbra:a");
      touch();
      game.run(2.2);
      SAME(node_name(middle), "penumbra:n");
      // The middle and its five neighbours of rock make six, as the node above is air and seldom
      // taken. The seventh comes from that air or from a neighbour that has spread in turn.
      CHECK(count_nodes(middle - Pos{1, 1, 1}, middle + Pos{1, 1, 1}, {"group:penumbra"}) >= 7);
      touch();
      game.run(2.2);
      SAME(node_name(middle), "air");
    }};

}  // namespace
}  // namespace lumquist::penumbra
