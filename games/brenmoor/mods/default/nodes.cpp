/*
 * Loads the parts of the nodes one after another in the listed order, and turns nodes as they are
 * placed, with creative players marked as endless.
 */
#include "default/parts.h"

namespace brenmoor::default_ {

Answer rotate_node(ItemStack& stack, Object placer, const Pointed& pointed) {
  return rotate_and_place(stack, placer, pointed, {.endless = is_creative(placer.name())});
}

void load_nodes() {
  for (void (*part)() : {load_stone, load_ground, load_wood, load_minerals, load_plants, load_bushes, load_sea_life,
           load_liquids, load_furnishings, load_leaf_decay})
    part();
}

}  // namespace brenmoor::default_
