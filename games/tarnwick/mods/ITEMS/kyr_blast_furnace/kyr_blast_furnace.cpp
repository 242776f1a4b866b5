/*
 * Describes the blast furnace to kyr_furnaces, which gets the whole definition in one call, and
 * adds its recipe. No smelting is done here. The speed of 2 goes with the words "twice as fast" in
 * the long description, so the two have to change together.
 */
#include "kyr_furnaces/kyr_furnaces.h"

namespace tarnwick::kyr_blast_furnace {
namespace {

void load() {
  constexpr Name node = "kyr_blast_furnace:blast_furnace", i = "kyr_core:iron_ingot", s = "kyr_core:stone_smooth";
  kyr_furnaces::register_furnace({
      .node = node,
      .burning = "kyr_blast_furnace:blast_furnace_active",
      .title = S("Blast Furnace"),
      .burning_title = S("Burning Blast Furnace"),
      .tip = S("Smelts ores faster than furnace"),
      .longdesc = S("Blast Furnaces smelt several items, mainly ores and armor, using a furnace fuel, but twice as "
                    "fast as a normal furnace."),
      .usagehelp = S(
          "Use the blast furnace to open the furnace menu.\n"
          "Place a furnace fuel in the lower slot and the source material in the upper slot.\n"
          "The blast furnace will slowly use its fuel to smelt the item.\n"
          "The result will be placed into the output slot at the right side.\n"
          "Use the recipe book to see what ores you can smelt, what you can use as fuel and how long it will burn."),
      .top = "blast_furnace_top.png",
      .bottom = "blast_furnace_top.png",
      .side = "blast_furnace_side.png",
      .front = "blast_furnace_front.png",
      .burning_front = Tile("blast_furnace_front_on.png", 16, 16, 48),
      .cooks = "blast_furnace_smeltable",
      .speed = 2,
      .unlocks = {{i, "kyr:acquireIron"}},
  });
  // Five iron ingots go round a plain furnace, over a row of three smooth stones.
  register_shaped(node, {{i, i, i}, {i, "kyr_furnaces:furnace", i}, {s, s, s}});
}

// kyr_furnaces is needed because load calls into it and the recipe uses its furnace.
const Module module{"kyr_blast_furnace", {.needs = {"kyr_furnaces"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_blast_furnace
