// kyr_flowers.cpp: flowers of one node, and where plants can be put.
#include "engine/defs/harm.h"
#include "kyr_flowers/parts.h"
#include "kyr_flowerpots/kyr_flowerpots.h"

namespace tarnwick::kyr_flowers {
namespace {

// Keyed by the full item name, such as "kyr_flowers:poppy", while the value keeps the short one,
// "poppy". register_simple_flower fills it.
struct State {
  std::map<Name, RegisteredFlower> flowers;
};
PerGame<State> state;

// The rule behind place_like_a_flower. It refuses when the node below can't be found; otherwise it
// answers with whether the plant may stand and the colour it gets. Only items with a palette take
// the colour of the grass at the place: tall grass does, a poppy gets 0.
kyr_util::PlantRule may_stand(Pos pos, const Node&, ItemStack& stack) {
  const auto soil = find_node(pos.below());
  if (!soil) return false;
  const int color = stack.def().palette.empty() ? 0 : get_palette_color_from_pos(pos);
  // The flower group picks the stricter soils in may_grow. Tall grass isn't in that group, so it
  // may also stand on podzol, where a poppy may not.
  return {
      stack.name == wither_rose ? may_wither(*soil) : may_grow(pos, *soil, group(stack.name, "flower") == 1), color};
}

struct Row {
  const char *name, *desc, *image;
  Box box;
};
// Names go without the module's prefix, which register_simple_flower adds. Boxes are in sixteenths
// from the middle of the node, with -8 as its floor: the poppy reaches from -8 to 5, so it is 13
// sixteenths high.
constexpr Row flowers[] = {
    {"poppy", "Poppy", "kyr_flowers_poppy.png", sixteenths(-5, -8, -5, 5, 5, 5)},
    {"dandelion", "Dandelion", "flowers_dandelion_yellow.png", sixteenths(-4, -8, -4, 4, 3, 4)},
    {"oxeye_daisy", "Oxeye Daisy", "kyr_flowers_oxeye_daisy.png", sixteenths(-4, -8, -4, 4, 4, 4)},
    {"tulip_orange", "Orange Tulip", "flowers_tulip.png", sixteenths(-3, -8, -3, 3, 5, 3)},
    {"tulip_pink", "Pink Tulip", "kyr_flowers_tulip_pink.png", sixteenths(-3, -8, -3, 3, 5, 3)},
    {"tulip_red", "Red Tulip", "kyr_flowers_tulip_red.png", sixteenths(-3, -8, -3, 3, 6, 3)},
    {"tulip_white", "White Tulip", "kyr_flowers_tulip_white.png", sixteenths(-3, -8, -3, 3, 4, 3)},
    {"allium", "Allium", "kyr_flowers_allium.png", sixteenths(-3, -8, -3, 3, 6, 3)},
    {"azure_bluet", "Azure Bluet", "kyr_flowers_azure_bluet.png", sixteenths(-5, -8, -5, 5, 3, 5)},
    {"blue_orchid", "Blue Orchid", "kyr_flowers_blue_orchid.png", sixteenths(-5, -8, -5, 5, 7, 5)},
    {"wither_rose", "Wither Rose", "kyr_flowers_wither_rose.png", sixteenths(-3, -8, -3, 3, 6, 3)},
    {"lily_of_the_valley", "Lily of the Valley", "kyr_flowers_lily_of_the_valley.png", sixteenths(-5, -8, -5, 4, 5, 5)},
    {"cornflower", "Cornflower", "kyr_flowers_cornflower.png", sixteenths(-4, -8, -4, 4, 3, 4)},
};

// Registers everything the module has. The wither rose can be edited only after the loop has
// registered it.
void load() {
  for (void (*part)() : {load_grasses, load_double_plants, load_popping_out, load_lily_pad}) part();
  for (const Row& row : flowers)
    register_simple_flower(
        row.name, {.desc = S(row.desc), .image = row.image, .selection_box = row.box, .potted = true});
  edit_item("kyr_flowers:wither_rose").fields.set(hurts_within(0.5));
  load_grass_bone_meal();
}

const Module module{"kyr_flowers",
    {
        .needs = {"kyr_core", "kyr_util", "kyr_bone_meal", "doc", "kyr_flowerpots", "screwdriver"},
    },
    load};

}  // namespace

// Notes the flower in the state, builds its definition, registers the node and, if asked, the
// potted form. The description is used as given, so the caller has to translate it first. A second
// call with the same name replaces the entry in the map.
void register_simple_flower(const std::string& name, const SimpleFlower& flower) {
  const std::string item = cat("kyr_flowers:", name);
  state->flowers[item] = {name, flower.desc, flower.image};
  ItemDef def{
      .description = flower.desc,
      .groups = {{"attached_node", 1}, {"deco_block", 1}, {"dig_by_piston", 1}, {"dig_immediate", 3},
          {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}, {"rover_takable", 1}, {"plant", 1}, {"flower", 1},
          {"place_flowerlike", 1}, {"non_mycelium_plant", 1}, {"flammable", 2}, {"fire_encouragement", 60},
          {"fire_flammability", 100}, {"compostability", 65}},
      .inventory_image = flower.image,
      .wield_image = flower.image,
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .placement_prediction = Text(""),
      .on_place = place_like_a_flower(),
      .draw = Draw::plant,
      .tiles = {Tile(flower.image)},
      .waving = 1,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .selection_box = {flower.selection_box},
      .drop = flower.drop,
      .fields =
          {_doc_items_longdesc(
               S("This is a small flower. Small flowers are mainly used for dye production and can also be potted.")),
              _doc_items_usagehelp(S(usage))},
  };
  // Without a silk touch drop of its own the flower doesn't get the field at all.
  if (flower.silk_touch_drop) def.fields.set(_kyr_silk_touch_drop(*flower.silk_touch_drop));
  // The colon in front belongs to the registration, not to the name: the map and the flower pot
  // use the item without it.
  register_node(":" + item, def);
  if (flower.potted)
    kyr_flowerpots::register_potted_flower(item, {.name = name, .desc = flower.desc, .image = flower.image});
}

// Gives the live map, not a copy, so flowers registered later show up in it. Grasses, clovers and
// the lily pad aren't in it, as they don't go through register_simple_flower.
const std::map<Name, RegisteredFlower>& registered_simple_flowers() { return state->flowers; }

int get_palette_color_from_pos(Pos pos) { return kyr_util::get_palette_indexes_from_pos(pos).grass; }

// Takes no position, since light plays no part. A grass block of any rating above 0 will do here,
// while may_grow asks for exactly 1.
bool may_wither(const Node& soil) {
  return group(soil, "grass_block") > 0 || group(soil, "soul_block") > 0 ||
         matches(soil.name, {"kyr_core:dirt", "kyr_core:coarse_dirt", "kyr_mud:mud", "kyr_nether:netherrack"});
}

// Soil and light must both fit. Coarse dirt and podzol count only when is_flower is false.
bool may_grow(Pos pos, const Node& soil, bool is_flower) {
  const bool fits =
      soil.name == "kyr_core:dirt" || group(soil, "grass_block") == 1 ||
      (!is_flower && matches(soil.name, {"kyr_core:coarse_dirt", "kyr_core:podzol", "kyr_core:podzol_snow"}));
  constexpr double midnight = 0, noon = 0.5;
  // Light at midnight comes from lamps and the like, light at noon also from the sky. A lamp that
  // gives 8 is enough in a cave; a shaded place with 13 at noon and 0 at midnight is not. Unknown
  // light counts as 0 and so refuses.
  return fits && (light_at(pos, midnight).value_or(0) >= 8 || light_at(pos, noon).value_or(0) >= 14);
}

// One handler does for all these plants, because may_stand tells them apart by the stack it is
// given.
kyr_util::PlaceHandler place_like_a_flower() { return kyr_util::generate_on_place_plant_function(may_stand); }

// To be called once the node is set. It needs a placer that exists, as its name is read in any
// case, and it takes the item from the caller's own stack.
void finish_placing(ItemStack& stack, Object placer, Pos pos) {
  if (const Sound& sound = stack.def().sounds.place; !sound.name.empty())
    play_sound({sound.name, 1.0}, {.pos = Vec(pos)}, true);
  if (!is_creative(placer.name())) stack.take();
}

}  // namespace tarnwick::kyr_flowers
