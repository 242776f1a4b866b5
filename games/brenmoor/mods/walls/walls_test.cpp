/*
 * Changes the node beside one wall and counts the boxes that the wall then has, once with tall
 * fences and once without.
 */
#include "testing/meadow.h"

namespace brenmoor::walls {
namespace {

const Test walls{
    "walls reach out to walls, fences and stone only, and can be as high as tall fences", [] {
      for (const bool tall : {false, true}) {
        // The setting is read while the walls are registered, so each value needs a game of its
        // own.
        Game game({
            .game = "brenmoor",
            .settings = {{"mg_name", "singlenode"}, {"enable_fence_tall", tall ? "true" : "false"}},
        });
        const Pos at{8, 20, 8}, side = at + Pos{1, 0, 0};
        force_node(at);
        set_node(at, {"walls:mossycobble"});
        struct Row {
          Name beside;
          // 1 is the bare post, 2 the post with its arm toward that side.
          std::size_t boxes;
        };
        for (const Row& row :
            {Row{"air", 1}, Row{"walls:cobble", 2}, Row{"default:fence_rail_wood", 2}, Row{"default:stone", 2},
                Row{"default:sandstone", 1}, Row{"stairs:slab_cobble", 1}, Row{"default:wood", 1}}) {
          set_node(side, {row.beside});
          SAME(values(row.beside, node_boxes(at).size()), values(row.beside, row.boxes));
        }
        // 0.875 is the collision height; the drawn post would give 0.5 in both games.
        SAME(node_boxes(at)[0].y1, tall ? 0.875 : 0.5);
      }
    }};

}  // namespace
}  // namespace brenmoor::walls
