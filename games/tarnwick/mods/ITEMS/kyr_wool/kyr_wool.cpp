// kyr_wool.cpp: wool and carpets in sixteen colours.
#include "doc/doc.h"
#include "kyr_dye/kyr_dye.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_wool {
namespace {

// In the order of the colours.
constexpr const char* textures[] = {
    "wool_white.png",
    "wool_dark_grey.png",
    "wool_grey.png",
    "wool_black.png",
    "wool_red.png",
    "wool_yellow.png",
    "wool_dark_green.png",
    "wool_cyan.png",
    "wool_blue.png",
    "wool_magenta.png",
    "wool_orange.png",
    "wool_violet.png",
    "wool_brown.png",
    "wool_pink.png",
    "kyr_wool_lime.png",
    "kyr_wool_light_blue.png",
};
// The two tables are paired by index. This catches a missing or surplus texture, but not one in
// the wrong place.
static_assert(std::size(textures) == std::size(kyr_dye::colors));

constexpr Name white = "kyr_wool:white", white_carpet = "kyr_wool:white_carpet";

// Registers the wool and the carpet of one colour with their recipes. White stands for all colours
// in the help and is the wool that the others are dyed from, so it takes its own way twice below.
void register_wool(const kyr_dye::Color& color, Text texture) {
  const Name wool = cat("kyr_wool:", color.id), carpet = cat(wool, "_carpet");
  ItemDef block{
      .description = S(cat(color.word, " Wool").c_str()),
      .groups = {{"handy", 1}, {"shearsy_wool", 1}, {"flammable", 1}, {"fire_encouragement", 30},
          {"fire_flammability", 60}, {"wool", 1}, {"building_block", 1}, {color.group, 1}},
      .sounds = kyr_sounds::node_sound_wool_defaults(),
      .tiles = {texture},
      .ground_content = false,
      .fields = {_kyr_hardness(0.8), _kyr_blast_resistance(0.8)},
  };
  // A carpet is a sixteenth of a node thick, from -8/16 to -7/16.
  ItemDef cover{
      .description = S(cat(color.word, " Carpet").c_str()),
      .groups = {{"handy", 1}, {"carpet", 1}, {"supported_node", 1}, {"flammable", 1}, {"fire_encouragement", 60},
          {"fire_flammability", 20}, {"dig_by_water", 1}, {"deco_block", 1}, {color.group, 1}},
      .wield_image = texture,
      .wield_scale = Vec{1, 1, 0.5},
      .sounds = kyr_sounds::node_sound_wool_defaults(),
      .draw = Draw::boxes,
      .tiles = {texture},
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .node_box = {{-0.5, -0.5, -0.5, 0.5, -7.0 / 16, 0.5}},
      .fields = {_kyr_hardness(0.1), _kyr_blast_resistance(0.1)},
  };
  // Only white gets a help text and the general names "Wool" and "Carpet"; the other colours
  // create no entry and are pointed to white's further down.
  if (wool == white) {
    block.fields.add(_doc_items_entry_name(S("Wool")));
    block.fields.add(_doc_items_longdesc(S("Wool is a decorative block which comes in many different colors.")));
    cover.fields.add(_doc_items_entry_name(S("Carpet")));
    cover.fields.add(_doc_items_longdesc(S("Carpets are thin floor covers which come in many different colors.")));
  } else {
    block.fields.add(_doc_items_create_entry(false));
    cover.fields.add(_doc_items_create_entry(false));
  }
  register_node(wool, block);
  register_node(carpet, cover);
  // White is left out, as it would become an alias of itself and its own ingredient; load gives it
  // a recipe of string. The dye recipe asks for white wool, so it doesn't turn one colour into
  // another.
  if (wool != white) {
    doc::add_entry_alias("nodes", white, "nodes", wool);
    doc::add_entry_alias("nodes", white_carpet, "nodes", carpet);
    register_shapeless(wool, {color.dye, white});
  }
  // Two wool side by side make three carpets of the same colour.
  register_shaped(cat(carpet, " 3"), {{wool, wool}});
}

void load() {
  // Other names under which blue and yellow wool can be asked for.
  register_alias("kyr_wool:dark_blue", "kyr_wool:blue");
  register_alias("kyr_wool:gold", "kyr_wool:yellow");
  for (std::size_t i = 0; i < std::size(textures); ++i) register_wool(kyr_dye::colors[i], textures[i]);
  constexpr Name string = "kyr_mobitems:string";
  register_shaped(white, {{string, string}, {string, string}});
  // By group, so one line serves the wool of all colours, and the next one the carpets, which are
  // not in the wool group.
  register_fuel("group:wool", 5);
  register_fuel("group:carpet", 3);
}

// The colours come from kyr_dye, and load goes through them.
const Module module{"kyr_wool", {.needs = {"kyr_dye", "kyr_sounds", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_wool
