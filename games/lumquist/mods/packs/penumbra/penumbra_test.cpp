/*
 * Plays one spread of dark matter in a cube of rock, from rest to hollow. The middle node has to
 * stay as it is until an update of kind "punch" reaches it; a first one makes it spread, and a
 * second one turns it into air.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tulm_node_update/tulm_node_update.h"

namespace lumquist::penumbra {
namespace {

const Test spreading{
    "touched dark matter eats its neighbours and leaves a hollow", [] {
      Game game("lumquist", [] { register_node(":try:rock", {}); });
      Hand anna(game, "anna");
      const Pos middle{0, 20, 0};
      force_node(middle);
      keep_active(middle);
      // Blocks are 16 nodes wide, so x = -1 and z = -1 lie in other blocks than 0. All four must
      // be active, or the spread would stop at their borders.
      keep_active(middle - Pos{1, 0, 1});
      keep_active(middle - Pos{1, 0, 0});
      keep_active(middle - Pos{0, 0, 1});
      for (int x = -2; x <= 2; ++x)
        for (int y = -2; y <= 2; ++y)
          for (int z = -2; z <= 2; ++z) set_node(middle + Pos{x, y, z}, {"try:rock"});
      set_node(middle, {"penumbra:a"});
      game.run(3);
      SAME(node_name(middle), "penumbra:a");
      tulm_node_update::update_node({middle, "punch", {}, 15});
      game.run(2.2);
      SAME(node_name(middle), "penumbra:n");
      // Seven of the 27 nodes are enough, as the exact number may vary.
      CHECK(count_nodes(middle - Pos{1, 1, 1}, middle + Pos{1, 1, 1}, {"group:penumbra"}) >= 7);
      tulm_node_update::update_node({middle, "punch", {}, 15});
      game.run(2.2);
      SAME(node_name(middle), "air");
    }};

}  // namespace
}  // namespace lumquist::penumbra
