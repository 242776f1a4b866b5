// grasses.cpp: tall grass and what is like it: ferns and clovers. Bone meal makes them twice as high.
#include "kyr_flowerpots/kyr_flowerpots.h"
#include "kyr_flowers/parts.h"

namespace tarnwick::kyr_flowers {
namespace {

// Checks for room before it writes anything: if the node above is unknown or not buildable_to, it
// returns false and the plant stays as it was. Otherwise the plant becomes the lower half and the
// "_top" half goes above it. A fern with byte 12 ends as double_fern 12 under double_fern_top 12.
bool grow_to(Name double_plant, Pos pos) {
  // Must be read before the first set_node, which overwrites this node: the byte holds the palette
  // colour, and both halves take it over.
  const Node plant = get_node(pos);
  const ItemDef* above = find_item(node_name(pos.above()));
  if (!above || !above->buildable_to) return false;
  set_node(pos, {double_plant, plant.byte});
  set_node(pos.above(), {cat(double_plant, "_top"), plant.byte});
  return true;
}
// Wraps grow_to as the bone meal field of a plant. The name is captured by value because the
// handler lives on long after this call. It acts on pointed.under, the plant itself, and hands on
// whether anything grew.
FieldValue grows_to(Name double_plant) {
  return _on_bone_meal([double_plant](ItemStack&, Object, const Pointed& pointed) {
    return grow_to(double_plant, pointed.under);
  });
}

// Also the pattern for ferns and clovers, which start as copies of it. Whatever is changed here
// reaches them too, unless register_fern or register_clover sets the same member or field again.
ItemDef tall_grass() {
  return {
      .description = S("Tall Grass"),
      .groups = {{"handy", 1}, {"shearsy", 1}, {"attached_node", 1}, {"deco_block", 1}, {"plant", 1},
          {"place_flowerlike", 2}, {"non_mycelium_plant", 1}, {"flammable", 3}, {"fire_encouragement", 60},
          {"fire_flammability", 10}, {"dig_by_piston", 1}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1},
          {"compostability", 30}, {"grass_palette", 1}},
      .inventory_image = "kyr_flowers_tallgrass_inv.png",
      .wield_image = "kyr_flowers_tallgrass_inv.png",
      .palette = grass_palette,
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .placement_prediction = Text(""),
      .on_place = place_like_a_flower(),
      .draw = Draw::plant,
      .tiles = {"kyr_flowers_tallgrass.png"},
      .waving = 1,
      .byte_kind = ByteKind::color,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .buildable_to = true,
      .selection_box = {sixteenths(-6, -8, -6, 6, 4, 6)},
      .drop = wheat_seed_drop(),
      .fields = {_doc_items_longdesc(S(
                     "Tall grass is a small plant which often occurs on the surface of grasslands. "
                     "It can be harvested for wheat seeds. By using bone meal, tall grass can be "
                     "turned into double tallgrass which is two blocks high.")),
          _doc_items_usagehelp(S(usage)), _doc_items_hidden(false), _kyr_hardness(0), _kyr_blast_resistance(0),
          _kyr_shears_drop(true), _kyr_fortune_drop(fortune_wheat_seed_drop()), grows_to("kyr_flowers:double_grass")},
  };
}

// Works on its own copy of the tall grass, so the edits don't reach the clovers. Seeds, shearing,
// fortune and placing are kept from tall grass; looks, texts, compostability and the bone meal
// field are set anew.
void register_fern(ItemDef fern) {
  constexpr const char* image = "kyr_flowers_fern_inv.png";
  fern.description = S("Fern");
  fern.groups.set("compostability", 65);
  fern.inventory_image = fern.wield_image = image;
  fern.tiles = {"kyr_flowers_fern.png"};
  fern.selection_box = {sixteenths(-6, -8, -6, 6, 5, 6)};
  fern.fields.set(_doc_items_longdesc(S(
      "Ferns are small plants which occur naturally in jungles and taigas. They can be harvested for wheat seeds. By "
      "using bone meal, a fern can be turned into a large fern which is two blocks high.")));
  // Takes the place of the field copied from tall grass; without it a fern would grow into
  // double_grass.
  fern.fields.set(grows_to("kyr_flowers:double_fern"));
  register_node("kyr_flowers:fern", fern);
  kyr_flowerpots::register_potted_flower(
      "kyr_flowers:fern", {.name = "fern", .desc = S("Fern"), .image = image, .grass_palette_group = 1});
}

struct Clover {
  Name name;
  const char *desc, *mesh, *image, *item_image;
};
constexpr Clover clovers[] = {
    {"kyr_flowers:clover", "Clover", "kyr_clover_3leaf.obj", "kyr_flowers_clover.png", "kyr_flowers_clover_inv.png"},
    {"kyr_flowers:fourleaf_clover", "Four-leaf Clover", "kyr_clover_4leaf.obj", "kyr_flowers_fourleaf_clover.png",
        "kyr_flowers_fourleaf_clover_inv.png"},
};

// Changes the looks, the drop and the long description of the copied tall grass. The bone meal
// field is left alone, so a clover, too, grows into double_grass.
void register_clover(const Clover& row, ItemDef clover) {
  clover.description = S(row.desc);
  clover.inventory_image = clover.wield_image = row.item_image;
  clover.draw = Draw::mesh;
  clover.tiles = {row.image};
  clover.mesh = row.mesh;
  clover.alpha = Alpha::clip;
  // From -8 to 0 sixteenths: the lower half of the node, 8 wide.
  clover.selection_box = {sixteenths(-4, -8, -4, 4, 0, 4)};
  clover.drop = row.name;
  clover.fields.set(_doc_items_longdesc(S(
      "Clovers are small plants which occur naturally in plains and other "
      "temperate biomes. They can be picked up and planted again.")));
  register_node(row.name, clover);
}

}  // namespace

// A rarity of 8 means one time in eight. The fortune drop below states the same odds as a chance,
// 1 / 8.0 = 0.125, so a change to one calls for a change to the other.
Drop wheat_seed_drop() { return {1, {{.items = {"kyr_farming:wheat_seeds"}, .rarity = 8.0}}}; }
FortuneDrop fortune_wheat_seed_drop() {
  return {
      .discrete_uniform_distribution = true,
      .items = {"kyr_farming:wheat_seeds"},
      .min_count = 1,
      .max_count = 1,
      .factor = 2,
      .chance = 1 / 8.0,
      .override_ = true,
  };
}

// The definition is built once and passed by value to each variant, so the order of the variants
// doesn't matter to what they inherit.
void load_grasses() {
  const ItemDef grass = tall_grass();
  register_node("kyr_flowers:tallgrass", grass);
  // Whatever still uses the kyr_core name gets this node.
  register_alias("kyr_core:tallgrass", "kyr_flowers:tallgrass");
  register_fern(grass);
  for (const Clover& clover : clovers) register_clover(clover, grass);
}

}  // namespace tarnwick::kyr_flowers
