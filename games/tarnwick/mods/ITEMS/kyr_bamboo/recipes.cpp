/*
 * Registers the shaped recipes of the bamboo items and then, in a loop over one table, how long
 * they burn. Both go by item name alone, so a name changed where the item is registered must be
 * changed here too.
 */
#include "kyr_bamboo/parts.h"

namespace tarnwick::kyr_bamboo {
namespace {

struct Fuel {
  Name item;
  double seconds;
};
constexpr Fuel fuels[] = {
    {bamboo, 2.5},
    {block, 15},
    {stripped_block, 15},
    {plank, 7.5},
    {mosaic, 7.5},
    {"kyr_bamboo:bamboo_door", 10},
    {"kyr_bamboo:bamboo_trapdoor", 15},
    {"kyr_stairs:slab_bamboo_plank", 7.5},
    {"kyr_stairs:slab_bamboo_block", 7.5},
    {"kyr_stairs:slab_bamboo_stripped", 7.5},
    {"kyr_stairs:stair_bamboo_plank", 15},
    {"kyr_stairs:stair_bamboo_block", 15},
    {"kyr_stairs:stair_bamboo_stripped", 15},
    {"kyr_stairs:slab_bamboo_mosaic", 7.5},
    {"kyr_stairs:stair_bamboo_mosaic", 15},
    {"corvels_button:button_bamboo_off", 5},
    {scaffolding, 20},
};

}  // namespace

void load_recipes() {
  constexpr Name b = bamboo, stick = "kyr_core:stick", slab = "kyr_stairs:slab_bamboo_plank";
  register_shaped(stick, {{b}, {b}});
  register_shaped(block, {{b, b, b}, {b, b, b}, {b, b, b}});
  // The number after the name is the yield: one block gives two planks.
  register_shaped(cat(plank, " 2"), {{block}});
  register_shaped(cat(plank, " 2"), {{stripped_block}});
  register_shaped(mosaic, {{slab}, {slab}});
  // Six stalks and one string make six frames.
  register_shaped(cat(scaffolding, " 6"), {{b, "kyr_mobitems:string", b}, {b, "", b}, {b, "", b}});
  for (const Fuel& fuel : fuels) register_fuel(fuel.item, fuel.seconds);
}

}  // namespace tarnwick::kyr_bamboo
