/*
 * Crafts in a game with each of two map generators, because one recipe depends on the generator
 * while the choice between two recipes for quartz must not.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::kyr_temp_helper_recipes {
namespace {

const Test recipes{
    "four quartz blocks make bricks, and red sand is made only where it can't be found", [] {
      for (const char* generator : {"flat", "v6"}) {
        Game game(GameOptions{.game = "tarnwick", .settings = {{"mg_name", generator}}, .pass_errors_on = true});
        SAME(craft_result(Method::normal, 2, std::vector<ItemStack>(4, "kyr_nether:quartz_block")).output.to_text(),
            "kyr_blackstone:quartz_brick 4");
        std::vector<ItemStack> sand(9, "kyr_core:sand");
        // The grid is read row by row, so index 4 of nine is the middle.
        sand[4] = "kyr_nether:nether_wart_item";
        // One side is made a std::string so that the text is compared and not two pointers. An
        // empty result means that no recipe matched.
        SAME(craft_result(Method::normal, 3, sand).output.to_text(),
            generator == std::string("v6") ? "kyr_core:redsand 8" : "");
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_temp_helper_recipes
