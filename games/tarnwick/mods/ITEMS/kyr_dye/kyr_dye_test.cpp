/*
 * Starts a game, crafts each row of ingredients and compares the output's text with the expected
 * dye or item.
 */
#include "engine/testing/check.h"
#include "tarnwick.h"

namespace tarnwick::kyr_dye {
namespace {

const Test mixing{
    "dyes come from what the world grows, and mix", [] {
      Game game("tarnwick");
      struct Row {
        std::vector<ItemStack> cells;
        const char* dye;
      };
      // Covers a double yield, cocoa beans in both directions, and mixes whose order differs from
      // the table's. The last pair has no recipe and must give an empty text.
      for (const Row& row : {Row{{"kyr_flowers:sunflower"}, "kyr_dye:yellow 2"},
               Row{{"kyr_cocoas:cocoa_beans"}, "kyr_dye:brown"}, Row{{"kyr_dye:brown"}, "kyr_cocoas:cocoa_beans"},
               Row{{"kyr_dye:red", "kyr_dye:yellow"}, "kyr_dye:orange 2"},
               Row{{"kyr_dye:white", "kyr_dye:black", "kyr_dye:white"}, "kyr_dye:grey 3"},
               Row{{"kyr_dye:red", "kyr_dye:blue", "kyr_dye:red", "kyr_dye:white"}, "kyr_dye:magenta 4"},
               Row{{"kyr_dye:red", "kyr_dye:dark_green"}, ""}})
        SAME(craft_result(Method::normal, 2, row.cells).output.to_text(), row.dye);
    }};

}  // namespace
}  // namespace tarnwick::kyr_dye
