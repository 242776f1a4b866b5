/*
 * Registers the loom as a work table without a use, made of two strings above one row of two wood.
 */
#include "kyr_loom/work_table.h"

namespace tarnwick::kyr_loom {
namespace {

const Module module{
    "kyr_loom", {.needs = {"kyr_sounds"}}, [] {
      register_work_table({"kyr_loom:loom", S("Loom"), S("Decorative"),
          S("This is the shepherd villager's work station. It currently has no use beyond decoration. Banners are "
            "painted "
            "in any crafting grid."),
          {"loom_top.png", "loom_bottom.png", "loom_side.png", "loom_side.png", "loom_side.png", "loom_front.png"},
          "kyr_mobitems:string", 1});
    }};

}  // namespace
}  // namespace tarnwick::kyr_loom
