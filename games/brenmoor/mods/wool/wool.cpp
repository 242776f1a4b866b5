// wool.cpp: a block of wool in every colour of the dyes. Any wool can be dyed.
#include "default/default.h"
#include "dye/dye.h"

namespace brenmoor::wool {
namespace {

void load() {
  for (const dye::Dye& dye : dye::dyes) {
    const Name wool = cat("wool:", dye.name), color = cat("color_", dye.name);
    register_node(wool,
        ItemDef{
            .description = S(cat(dye.description, " Wool").c_str()),
            .groups = {{"snappy", 2}, {"choppy", 2}, {"oddly_breakable_by_hand", 3}, {"flammable", 3}, {"wool", 1},
                {color, 1}},
            .sounds = default_::node_sound_defaults(),
            .tiles = {Tile(cat("wool_", dye.name, ".png"))},
            .ground_content = false,
        });
    register_shapeless(wool, {cat("group:dye,", color), "group:wool"});
  }
  register_alias("wool:dark_blue", "wool:blue");
  register_alias("wool:gold", "wool:yellow");
}

const Module module{"wool", {.needs = {"default", "dye"}}, load};

}  // namespace
}  // namespace brenmoor::wool
