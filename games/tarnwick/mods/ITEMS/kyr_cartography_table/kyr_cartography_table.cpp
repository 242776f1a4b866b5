/*
 * Registers a purely decorative block by handing its texts, textures and material to the loom's
 * register_work_table. No callback and no state is added here, and one side texture serves three
 * of the six faces.
 */
#include "kyr_loom/work_table.h"

namespace tarnwick::kyr_cartography_table {
namespace {

const Module module{
    "kyr_cartography_table", {.needs = {"kyr_sounds"}}, [] {
      const Tile plain = "kyr_cartography_table_side3.png";
      kyr_loom::register_work_table({"kyr_cartography_table:cartography_table", S("Cartography Table"), S("Decorative"),
          S("A cartography table currently has no use beyond decoration. Maps are copied in any crafting grid."),
          {"kyr_cartography_table_top.png", plain, plain, "kyr_cartography_table_side2.png", plain,
              "kyr_cartography_table_side1.png"},
          "kyr_core:paper", 2});
    }};

}  // namespace
}  // namespace tarnwick::kyr_cartography_table
