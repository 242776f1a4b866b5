// corvels_lightstone.cpp: lamps, plain and in sixteen colours, glow while they have power.
#include "corvels/corvels.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::corvel {
namespace {

// The lit lamp's light_source and the number shown in the plain lamp's help text, so the two can't
// drift apart.
constexpr int light_max = 14;
constexpr Name plain = "corvels_lightstone:lightstone_off";

// `key` ends the node names and is also the colour the mask is multiplied by, so it must be a
// colour that the texture modifier knows. `dye` is kept apart because the dyes are named
// differently: the "silver" lamp takes kyr_dye:grey, while the "grey" one takes kyr_dye:dark_grey.
struct Color {
  const char *key, *description;
  Name dye;
};
constexpr Color colors[] = {
    {"white", "White Redstone Lamp", "kyr_dye:white"},
    {"grey", "Grey Redstone Lamp", "kyr_dye:dark_grey"},
    {"silver", "Light Grey Redstone Lamp", "kyr_dye:grey"},
    {"black", "Black Redstone Lamp", "kyr_dye:black"},
    {"red", "Red Redstone Lamp", "kyr_dye:red"},
    {"yellow", "Yellow Redstone Lamp", "kyr_dye:yellow"},
    {"green", "Green Redstone Lamp", "kyr_dye:dark_green"},
    {"cyan", "Cyan Redstone Lamp", "kyr_dye:cyan"},
    {"blue", "Blue Redstone Lamp", "kyr_dye:blue"},
    {"magenta", "Magenta Redstone Lamp", "kyr_dye:magenta"},
    {"orange", "Orange Redstone Lamp", "kyr_dye:orange"},
    {"purple", "Purple Redstone Lamp", "kyr_dye:violet"},
    {"brown", "Brown Redstone Lamp", "kyr_dye:brown"},
    {"pink", "Pink Redstone Lamp", "kyr_dye:pink"},
    {"lime", "Lime Redstone Lamp", "kyr_dye:green"},
    {"lightblue", "Light Blue Redstone Lamp", "kyr_dye:lightblue"},
};

// The lamp without its own colour, under a mask that has the new one.
std::string tint(std::string_view key) {
  // The result is appended to a tile's file name. The first hsl takes all saturation out of the
  // lamp, then the tinted mask is laid over it half transparent. Light blue gets its saturation
  // raised before that.
  return cat("^[hsl:0:-100^(kyr_lightstone_mask.png^[multiply:", key, key == "lightblue" ? "^[hsl:0:200" : "",
      "^[opacity:100)");
}

// Both lamps of a colour; none = the plain ones.
void register_lamps(const Color* color) {
  // Both are empty for the plain lamp, so its names stay lightstone_off and lightstone_on; red
  // gives lightstone_off_red and lightstone_on_red.
  const std::string ending = color ? cat("_", color->key) : "", mask = color ? tint(color->key) : "";
  const Name unlit = plain.str() + ending, lit = "corvels_lightstone:lightstone_on" + ending;
  // The name is captured by value because the handler runs long after this function has returned.
  const auto becomes = [](Name lamp) { return [lamp](Pos pos) { swap_node(pos, {lamp}); }; };
  // Shared by both states. As `drop` is the unlit lamp here, a glowing one that is dug gives back
  // the unlit one too.
  const ItemDef common{
      .groups = {{"handy", 1}, {"corvel", 2}},
      .sounds = kyr_sounds::node_sound_glass_defaults(),
      .ground_content = false,
      .drop = unlit,
      .fields = {_kyr_hardness(0.3), _kyr_blast_resistance(0.3)},
  };

  ItemDef lamp = common;
  lamp.description = color ? S(color->description) : S("Redstone Lamp");
  lamp.groups.set("corvel_effector_off", 1);
  lamp.tiles = {cat("vossel_lightstone_gray_off.png", mask)};
  // The unlit lamp reacts to power coming and the glowing one to power going. Each swaps itself
  // for the other, so the node's name is the whole state.
  lamp.fields.add(corvels({.effector = Effector{.action_on = becomes(lit), .rules = rules::alldirs}}));
  lamp.fields.add(_tt_help(S("Glows when powered by redstone power")));
  if (color) lamp.fields.add(_doc_items_create_entry(false));
  else
    lamp.fields.add(_doc_items_longdesc(S(
        "Redstone lamps are simple redstone components that glow brightly (light "
        "level @1) when they receive redstone power.",
        light_max)));
  engine::register_node(unlit, lamp);

  ItemDef glowing = common;
  // Players get the unlit lamp and power makes this one, so it needs no place in the inventory.
  glowing.groups.set("not_in_creative_inventory", 1);
  glowing.groups.set("opaque", 1);
  glowing.tiles = {cat("vossel_lightstone_gray_on.png", mask)};
  glowing.light_passes = true;
  glowing.light_source = light_max;
  glowing.fields.add(corvels({.effector = Effector{.action_off = becomes(unlit), .rules = rules::alldirs}}));
  engine::register_node(lit, glowing);

  // The recipe starts from the plain lamp, so a coloured lamp can't be dyed again. The plain pair
  // shares one help entry instead.
  if (color) register_shapeless(unlit, {plain, color->dye});
  else doc::add_entry_alias("nodes", unlit, "nodes", lit);
}

void load() {
  register_lamps(nullptr);
  for (const Color& color : colors) register_lamps(&color);
  constexpr Name redstone = "corvels:redstone";
  // Four redstone in a cross around one glowstone, with the corners empty.
  register_shaped(plain, {{"", redstone, ""}, {redstone, "kyr_nether:glowstone", redstone}, {"", redstone, ""}});
}

const Module module{"corvels_lightstone", {.needs = {"corvels", "kyr_sounds", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
