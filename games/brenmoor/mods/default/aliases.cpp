/*
 * Keeps the bare old names usable by making each an alias of the same name in default, so stone
 * leads to default:stone; a new entry therefore needs an item of that name there.
 */
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// Once they had no module before their names.
constexpr Name old_names[] = {
    "stone",
    "cobble",
    "mossycobble",
    "desert_stone",
    "sandstone",
    "dirt",
    "dirt_with_grass",
    "sand",
    "gravel",
    "clay",
    "tree",
    "wood",
    "leaves",
    "sapling",
    "apple",
    "cactus",
    "papyrus",
    "junglegrass",
    "water_source",
    "water_flowing",
    "lava_source",
    "lava_flowing",
    "bookshelf",
    "glass",
    "brick",
    "cloud",
};

}  // namespace

void load_aliases() {
  for (const Name name : old_names) register_alias(name, cat("default:", name));
}

}  // namespace brenmoor::default_
