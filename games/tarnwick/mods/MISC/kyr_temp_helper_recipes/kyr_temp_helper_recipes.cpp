// kyr_temp_helper_recipes.cpp: a way to make what can't be found otherwise yet.
#include "tarnwick.h"

namespace tarnwick::kyr_temp_helper_recipes {
namespace {

// Fills a grid of three by three: one `middle` and eight of `rest`.
List<List<Name>> around(Name middle, Name rest) {
  return {{rest, rest, rest}, {rest, middle, rest}, {rest, rest, rest}};
}
List<List<Name>> square(Name item) { return {{item, item}, {item, item}}; }

void load() {
  // Shapeless, so the four ingredients may lie in any order, and any item of the group "wood" will
  // do.
  register_shapeless(
      "kyr_chests:trapped_chest", {"kyr_core:iron_ingot", "kyr_core:stick", "group:wood", "kyr_chests:chest"});
  register_shaped("kyr_sponges:sponge", around("kyr_core:goldblock", "kyr_farming:hay_block"));
  register_shaped("kyr_ocean:prismarine_shard", {{"kyr_core:glass_cyan"}});
  register_shapeless("kyr_ocean:prismarine_crystals",
      {"kyr_ocean:prismarine_shard", "kyr_ocean:prismarine_shard", "kyr_ocean:prismarine_shard",
          "kyr_core:gold_ingot"});
  // Worlds of the other generators have red sand to find, so the recipe exists in v6 only. Eight
  // sand around one wart give eight red sand.
  if (map_setting("mg_name") == "v6")
    register_shaped("kyr_core:redsand 8", around("kyr_nether:nether_wart_item", "kyr_core:sand"));
  // This recipe and the next two turn four blocks into four, so nothing is gained or lost.
  register_shaped("kyr_nether:quartz_smooth 4", square("kyr_nether:quartz_block"));
  register_shaped("kyr_core:sandstonesmooth2 4", square("kyr_core:sandstonesmooth"));
  register_shaped("kyr_core:redsandstonesmooth2 4", square("kyr_core:redsandstonesmooth"));
  // Empty names are cells that must stay empty. One flower serves three bottles, and each bottle
  // gives one breath.
  register_shaped("kyr_potions:dragon_breath 3",
      {{"", "kyr_end:chorus_flower", ""},
          {"kyr_potions:glass_bottle", "kyr_potions:glass_bottle", "kyr_potions:glass_bottle"}});
}

// After kyr_blackstone: of two recipes for four quartz blocks its bricks win.
const Module module{"kyr_temp_helper_recipes", {.needs = {"kyr_blackstone"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_temp_helper_recipes
