// kyr_copper.cpp: copper ages in four stages. Wax stops that, an axe takes wax or one stage off.
#include "kyr_core/kyr_core.h"
#include "kyr_honey/kyr_honey.h"
#include "kyr_oxidation/kyr_oxidation.h"
#include "kyr_stairs/kyr_stairs.h"
#include "kyr_stonecutter/kyr_stonecutter.h"

namespace tarnwick::kyr_copper {
namespace {

using kyr_honey::_kyr_waxed_variant;
using kyr_core::_kyr_stripped_variant;

// `id` ends the name of a block, while `shape_id` stands inside the name of a stair or slab, hence
// the underscore on different sides. Both are empty for the first stage: it is kyr_copper:block,
// the next kyr_copper:block_exposed.
struct Stage {
  const char *id, *shape_id, *plain, *cut;
};
constexpr Stage stages[] = {
    {"", "", "Block of Copper", "Cut Copper"},
    {"_exposed", "exposed_", "Exposed Copper", "Exposed Cut Copper"},
    {"_weathered", "weathered_", "Weathered Copper", "Weathered Cut Copper"},
    {"_oxidized", "oxidized_", "Oxidized Copper", "Oxidized Cut Copper"},
};
// Index of the last row of `stages`. A new stage needs both changed, as this bounds the loops and
// tells where ageing ends.
constexpr int last_stage = 3;

// Stage 1, cut and waxed, gives kyr_copper:waxed_block_exposed_cut. Registration and links both
// take their names from here, so they can't drift apart.
Name block(int stage, bool cut, bool waxed) {
  return cat("kyr_copper:", waxed ? "waxed_" : "", "block", stages[stage].id, cut ? "_cut" : "");
}

// How each form ages, is waxed and comes back; `name` tells the name of a stage.
template <class F> void link(Fields& fields, int stage, bool waxed, F name) {
  // Waxed copper leads back to the same stage without wax and gets no other link, so it neither
  // ages nor takes wax twice.
  if (waxed) return fields.set(_kyr_stripped_variant(name(stage, false)));
  // Unwaxed copper of stage 1 gets three links: it ages to stage 2, is waxed at stage 1 and is
  // scraped back to stage 0. The last stage has nothing to age into, the first nothing to come
  // back to.
  if (stage < last_stage) fields.set(_kyr_oxidized_variant(name(stage + 1, false)));
  fields.set(_kyr_waxed_variant(name(stage, true)));
  if (stage > 0) fields.set(_kyr_stripped_variant(name(stage - 1, false)));
}

// Without wax the last stage gets a rating of 0, which the callers take as no group at all, so it
// isn't marked as something that ages.
Group special_group(int stage, bool waxed) {
  return waxed ? Group{"waxed", 1} : Group{"oxidizable", stage < last_stage};
}

void register_block(int stage, bool cut, bool waxed) {
  const Stage& at = stages[stage];
  const std::string name = cut ? at.cut : at.plain;
  // Wax shows in the description but not in the tiles, which both variants of a stage share. Stage
  // 0 cut uses kyr_copper_block_cut.png, stage 2 cut uses kyr_copper_weathered_cut.png.
  ItemDef def{
      .description = S(cat(waxed ? "Waxed " : "", name).c_str()),
      .groups = {{"pickaxey", 2}, {"building_block", 1}},
      .sounds = kyr_sounds::node_sound_metal_defaults(),
      .tiles = {cat("kyr_copper", stage ? at.id : "_block", cut ? "_cut.png" : ".png")},
      .ground_content = false,
      .fields = {_kyr_hardness(3), _kyr_blast_resistance(6),
          _doc_items_longdesc(stage || cut ? S(cat(name, " is a decorative block.").c_str())
                                           : S("A block of copper is mostly a decorative block."))},
  };
  if (const Group special = special_group(stage, waxed); special.rating) def.groups.add(special);
  // Holding `cut` fixed keeps the links within one form: a cut block ages into a cut block.
  link(def.fields, stage, waxed, [cut](int stage, bool waxed) { return block(stage, cut, waxed); });
  register_node(block(stage, cut, waxed), def);
}

// Stage 1 with wax gives waxed_copper_exposed_cut; link_shapes puts the beginning and end of each
// form round it.
std::string shape_name(int stage, bool waxed) {
  return cat(waxed ? "waxed_" : "", "copper_", stages[stage].shape_id, "cut");
}

// Takes the images from the registered definition of the cut block, so that block has to be
// registered first.
void register_shapes(int stage, bool waxed) {
  const Name source = block(stage, true, waxed);
  Groups groups{{"pickaxey", 2}};
  if (const Group special = special_group(stage, waxed); special.rating) groups.add(special);
  const auto text = [&](const char* form) {
    return S(cat(waxed ? "Waxed " : "", form, " of ", stages[stage].cut).c_str());
  };
  const kyr_stairs::Shapes shapes{
      .subname = shape_name(stage, waxed),
      .recipeitem = source,
      .groups = groups,
      .images = item_def(source).tiles,
      .stair_description = text("Stairs"),
      .slab_description = text("Slab"),
      .double_description = text("Double Slab"),
      .corner_stair_texture_override = "woodlike",
  };
  kyr_stairs::register_slab(shapes);
  kyr_stairs::register_stair(shapes);
}

// Adds the links afterwards, to the definitions that register_shapes brought about. The names put
// together here have to match those of the registered stairs and slabs, such as
// kyr_stairs:stair_copper_exposed_cut_inner.
void link_shapes(int stage, bool waxed) {
  struct Form {
    const char *kind, *end;
  };
  for (const Form form : {Form{"stair_", ""}, Form{"stair_", "_inner"}, Form{"stair_", "_outer"}, Form{"slab_", ""},
           Form{"slab_", "_top"}, Form{"slab_", "_double"}}) {
    const auto name = [form](int stage, bool waxed) {
      return Name(cat("kyr_stairs:", form.kind, shape_name(stage, waxed), form.end));
    };
    link(edit_item(name(stage, waxed)).fields, stage, waxed, name);
  }
}

void register_ore() {
  register_node("kyr_copper:stone_with_copper",
      ItemDef{
          .description = S("Copper Ore"),
          .groups = {{"pickaxey", 3}, {"building_block", 1}, {"material_stone", 1}, {"blast_furnace_smeltable", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"default_stone.png^kyr_copper_ore.png"},
          .drop = "kyr_copper:raw_copper",
          .fields = {_kyr_hardness(3), _kyr_blast_resistance(3), _kyr_silk_touch_drop(true),
              _kyr_fortune_drop(kyr_core::fortune_drop_ore()),
              _doc_items_longdesc(
                  S("Some copper contained in stone, it is pretty common and can be found below sea level."))},
      });
  register_node("kyr_copper:block_raw",
      ItemDef{
          .description = S("Block of Raw Copper"),
          .groups = {{"pickaxey", 2}, {"building_block", 1}, {"blast_furnace_smeltable", 1}},
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .tiles = {"kyr_copper_block_raw.png"},
          .ground_content = false,
          .fields = {_kyr_hardness(5), _kyr_blast_resistance(6),
              _doc_items_longdesc(S("A block used for compact raw copper storage."))},
      });
}

void register_items() {
  register_craftitem("kyr_copper:copper_ingot",
      ItemDef{
          .description = S("Copper Ingot"),
          .groups = {{"craftitem", 1}},
          .inventory_image = "kyr_copper_ingot.png",
          .fields = {_doc_items_longdesc(S("Molten Raw Copper. It is used to craft blocks."))},
      });
  register_craftitem("kyr_copper:raw_copper",
      ItemDef{
          .description = S("Raw Copper"),
          .groups = {{"craftitem", 1}, {"blast_furnace_smeltable", 1}},
          .inventory_image = "kyr_copper_raw.png",
          .fields = {_doc_items_longdesc(S("Raw Copper. Mine a Copper Ore to get it."))},
      });
}

void register_recipes() {
  constexpr Name raw = "kyr_copper:raw_copper", ingot = "kyr_copper:copper_ingot", raw_block = "kyr_copper:block_raw",
                 copper = "kyr_copper:block";
  // Nine into one and one into nine, so storing copper this way costs nothing.
  const auto pack = [](Name item, Name whole) {
    register_shaped(whole, {{item, item, item}, {item, item, item}, {item, item, item}});
    register_shaped(cat(item, " 9"), {{whole}});
  };
  pack(raw, raw_block);
  pack(ingot, copper);
  for (int stage = 0; stage <= last_stage; ++stage) {
    const Name plain = block(stage, false, false), cut = block(stage, true, false);
    // Four make four: cutting in the grid keeps the amount of copper.
    register_shaped(cat(cut, " 4"), {{plain, plain}, {plain, plain}});
    for (const bool is_cut : {false, true})
      register_shaped(block(stage, is_cut, true), {{block(stage, is_cut, false), "kyr_honey:honeycomb"}});
    // Waxed blocks are cut into waxed ones, so the wax needn't be put on again.
    for (const bool waxed : {false, true})
      kyr_stonecutter::register_recipe(block(stage, false, waxed), block(stage, true, waxed), 4);
  }
  register_cooking(ingot, raw, 10);
  register_cooking(ingot, "kyr_copper:stone_with_copper", 10);
  // Nine times the ten seconds of one raw copper, so smelting a whole block saves no time.
  register_cooking(copper, raw_block, 90);
}

// Makes eight calls, four stages each without and with wax; `f` may be a lambda or a plain
// function.
template <class F> void for_all(F f) {
  for (int stage = 0; stage <= last_stage; ++stage)
    for (const bool waxed : {false, true}) f(stage, waxed);
}

// The order matters: the shapes read the tiles of the cut blocks, and link_shapes edits the
// shapes. Links between blocks may point to a stage that isn't registered yet, since they hold
// just its name.
void load() {
  register_ore();
  for_all([](int stage, bool waxed) {
    for (const bool cut : {false, true}) register_block(stage, cut, waxed);
  });
  for_all(register_shapes);
  register_items();
  register_recipes();
  for_all(link_shapes);
}

const Module module{
    "kyr_copper", {.needs = {"kyr_core", "kyr_sounds", "kyr_stairs", "kyr_stonecutter", "kyr_oxidation"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_copper
