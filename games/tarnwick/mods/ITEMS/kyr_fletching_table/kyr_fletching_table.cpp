/*
 * Registers the fletching table with one call at load, handing its name, texts, six images and
 * flint to the shared work table code of kyr_loom, which builds the node from them.
 */
#include "kyr_loom/work_table.h"

namespace tarnwick::kyr_fletching_table {
namespace {

const Module module{
    "kyr_fletching_table", {.needs = {"kyr_sounds"}}, [] {
      kyr_loom::register_work_table({"kyr_fletching_table:fletching_table", S("Fletching Table"),
          S("A fletching table"),
          S("This is the fletcher villager's work station. It currently has no use beyond decoration."),
          {"fletching_table_top.png", "fletching_table_bottom.png", "fletching_table_front.png",
              "fletching_table_front.png", "fletching_table_side.png", "fletching_table_side.png"},
          "kyr_core:flint", 2});
    }};

}  // namespace
}  // namespace tarnwick::kyr_fletching_table
