/*
 * Registers the smoker as a variant of the furnace. It has no cooking logic of its own: names,
 * texts, pictures, speed and the group of items it cooks are handed to register_furnace, and a
 * recipe builds it from a furnace.
 */
#include "kyr_furnaces/kyr_furnaces.h"

namespace tarnwick::kyr_smoker {
namespace {

void load() {
  constexpr Name node = "kyr_smoker:smoker", t = "group:tree";
  // The speed of 2 has to agree with "twice as fast" in the long description. Both cooked fish
  // unlock the same achievement, so either is enough.
  kyr_furnaces::register_furnace({
      .node = node,
      .burning = "kyr_smoker:smoker_active",
      .title = S("Smoker"),
      .burning_title = S("Burning Smoker"),
      .tip = S("Cooks food faster than furnace"),
      .longdesc =
          S("Smokers cook several items, mainly raw foods, into cooked foods, but twice as fast as a normal furnace."),
      .usagehelp = S(
          "Use the smoker to open the furnace menu.\n"
          "Place a furnace fuel in the lower slot and the source material in the upper slot.\n"
          "The smoker will slowly use its fuel to smelt the item.\n"
          "The result will be placed into the output slot at the right side.\n"
          "Use the recipe book to see what foods you can smelt, what you can use as fuel and how long it will burn."),
      .top = "smoker_top.png",
      .bottom = "smoker_bottom.png",
      .side = "smoker_side.png",
      .front = "smoker_front.png",
      .burning_front = Tile("smoker_front_on.png", 16, 16, 48),
      .cooks = "smoker_cookable",
      .speed = 2,
      .unlocks = {{"kyr_fishing:fish_cooked", "kyr:cookFish"}, {"kyr_fishing:salmon_cooked", "kyr:cookFish"}},
  });
  // A furnace in the middle with one item of the tree group on each of its four sides; the corners
  // stay empty.
  register_shaped(node, {{"", t, ""}, {t, "kyr_furnaces:furnace", t}, {"", t, ""}});
}

const Module module{"kyr_smoker", {.needs = {"kyr_furnaces"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_smoker
