// nodes_glass.cpp: clear and stained glass.
#include "doc/doc.h"
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

// Builds clear glass and sixteen stained kinds from one shared definition, which takes two tiles
// from an image name: the pane and its detail. load_nodes_glass registers the clear glass first
// and then walks the table of stains. add_stained_glass adds blending, a help entry and a recipe
// to each, with clear glass as the ingredient.
ItemDef glass_def(Text description, const std::string& image) {
  return {
      .description = description,
      .groups = {{"handy", 1}, {"glass", 1}, {"building_block", 1}, {"material_glass", 1}},
      .sounds = kyr_sounds::node_sound_glass_defaults(),
      .draw = Draw::framed_glass,
      .tiles = {cat(image, ".png"), cat(image, "_detail.png")},
      .byte_kind = ByteKind::glass_level,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .drop = nothing,
      .fields = {_kyr_hardness(0.3), _kyr_blast_resistance(0.3), _kyr_silk_touch_drop(true)},
  };
}

// The dye is the item used in the recipe, while the color becomes part of the node and texture
// names. The two need not agree: green glass takes dark_green dye, and lime glass takes green.
struct Stain {
  const char* description;
  Name dye;
  const char* color;
};
constexpr Stain stains[] = {
    {"Red Stained Glass", "kyr_dye:red", "red"},
    {"Green Stained Glass", "kyr_dye:dark_green", "green"},
    {"Blue Stained Glass", "kyr_dye:blue", "blue"},
    {"Light Blue Stained Glass", "kyr_dye:lightblue", "light_blue"},
    {"Black Stained Glass", "kyr_dye:black", "black"},
    {"White Stained Glass", "kyr_dye:white", "white"},
    {"Yellow Stained Glass", "kyr_dye:yellow", "yellow"},
    {"Brown Stained Glass", "kyr_dye:brown", "brown"},
    {"Orange Stained Glass", "kyr_dye:orange", "orange"},
    {"Pink Stained Glass", "kyr_dye:pink", "pink"},
    {"Grey Stained Glass", "kyr_dye:dark_grey", "gray"},
    {"Lime Stained Glass", "kyr_dye:green", "lime"},
    {"Light Grey Stained Glass", "kyr_dye:grey", "silver"},
    {"Magenta Stained Glass", "kyr_dye:magenta", "magenta"},
    {"Purple Stained Glass", "kyr_dye:violet", "purple"},
    {"Cyan Stained Glass", "kyr_dye:cyan", "cyan"},
};

}  // namespace

// The yellow one speaks for all in the help.
void add_stained_glass(Text description, Name dye, const std::string& color) {
  // For "red" this gives the node kyr_core:glass_red and the images kyr_core_glass_red.png and
  // kyr_core_glass_red_detail.png. Changing a color in the table therefore renames the node.
  const Name name = cat("kyr_core:glass_", color), glass = "kyr_core:glass";
  ItemDef def = glass_def(description, cat("kyr_core_glass_", color));
  def.alpha = Alpha::blend;
  // The other colours get no entry of their own but an alias to that of yellow. If yellow were
  // renamed, both this test and the alias below would have to follow.
  if (color == "yellow") {
    def.fields.add(_doc_items_entry_name(S("Stained Glass")));
    def.fields.add(_doc_items_longdesc(
        S("Stained glass is a decorative and mostly transparent block which comes in various different colors.")));
  } else {
    def.fields.add(_doc_items_create_entry(false));
    doc::add_entry_alias("nodes", "kyr_core:glass_yellow", "nodes", name);
  }
  register_node(name, def);
  // Eight glass around one dye give eight stained glass, so only the dye is used up.
  register_shaped(cat(name, " 8"), {{glass, glass, glass}, {glass, dye, glass}, {glass, glass, glass}});
}

void load_nodes_glass() {
  ItemDef clear = glass_def(S("Glass"), "default_glass");
  clear.fields.add(_doc_items_longdesc(S("A decorative and mostly transparent block.")));
  register_node("kyr_core:glass", clear);
  for (const Stain& stain : stains) add_stained_glass(S(stain.description), stain.dye, stain.color);
}

}  // namespace tarnwick::kyr_core
