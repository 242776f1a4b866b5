// kyr_deepslate.cpp: the stone of the deep, its ores and what is built of it.
#include "kyr_core/kyr_core.h"
#include "kyr_stairs/kyr_stairs.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_util/kyr_util.h"
#include "kyr_walls/kyr_walls.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_deepslate {
namespace {

// cobbled has to spell what variant_name makes of the first row of variants, because deepslate
// drops it and register_variant compares against it.
constexpr Name deepslate = "kyr_deepslate:deepslate", with_redstone = "kyr_deepslate:deepslate_with_redstone",
               lit = "kyr_deepslate:deepslate_with_redstone_lit", cobbled = "kyr_deepslate:deepslate_cobbled";

// Runs once infested deepslate has been dug. That block drops nothing, so the silverfish is all
// that comes of it, and creative mode leaves even that out.
void release_silverfish(Pos pos) {
  if (!is_creative("")) add_entity(pos, "mobs_yrm:silverfish");
}

void register_base() {
  // Shared by plain and infested deepslate, so that their images do not give the infested one
  // away.
  const List<Tile> tiles{"kyr_deepslate_top.png", "kyr_deepslate_top.png", "kyr_deepslate.png"};
  const Sounds sounds = kyr_sounds::node_sound_stone_defaults();
  // Digging gives the cobbled variant, which register_recipes lets a furnace turn back into this
  // block. The node's byte is read as a direction, which both the turning on placement and the
  // screwdriver depend on.
  register_node(deepslate,
      ItemDef{
          .description = S("Deepslate"),
          .groups = {{"pickaxey", 1}, {"stone", 1}, {"building_block", 1}, {"material_stone", 1}},
          .sounds = sounds,
          .on_place = kyr_util::rotate_axis,
          .tiles = tiles,
          .byte_kind = ByteKind::facing,
          .drop = cobbled,
          .fields = {_kyr_hardness(3), _kyr_blast_resistance(6), _kyr_silk_touch_drop(true),
              on_rotate(screwdriver::rotate_3way), _doc_items_hidden(false),
              _doc_items_longdesc(S("Deepslate is a stone type found deep underground in the Overworld that functions "
                                    "similar to regular stone but is harder than the stone."))},
      });
  // Weaker than the stone it imitates: hardness 1.5 against 3, and blast resistance 0.75 against
  // 6.
  register_node("kyr_deepslate:infested_deepslate",
      ItemDef{
          .description = S("Infested Deepslate"),
          .groups = {{"dig_immediate", 3}, {"spawns_silverfish", 1}, {"deco_block", 1}},
          .sounds = sounds,
          .tiles = tiles,
          .drop = nothing,
          .after_dig = release_silverfish,
          .fields = {_kyr_hardness(1.5), _kyr_blast_resistance(0.75), _tt_help(S("Hides a silverfish")),
              _doc_items_longdesc(S("An infested block is a block from which a silverfish will pop out when it is "
                                    "broken. It looks identical to its normal counterpart."))},
      });
  register_node("kyr_deepslate:tuff",
      ItemDef{
          .description = S("Tuff"),
          .groups = {{"pickaxey", 1}, {"deco_block", 1}},
          .sounds = sounds,
          .tiles = {"kyr_deepslate_tuff.png"},
          .fields = {_kyr_hardness(1.5), _kyr_blast_resistance(6), _kyr_silk_touch_drop(true), _doc_items_hidden(false),
              _doc_items_longdesc(S(
                  "Tuff is an ornamental rock formed from volcanic ash, occurring in underground blobs below Y=16."))},
      });
}

// One row for each ore that register_ores can handle alone. The id goes into the node name and the
// image name: "iron" gives kyr_deepslate:deepslate_with_iron and kyr_deepslate_iron_ore.png.
struct Ore {
  const char *id, *description;
  // An empty drop means the table in register_ores. What the ore block itself smelts to is cooked.
  Name drop, cooked;
  int pickaxey, xp;
};
// Redstone has no row, because its ore comes as a pair of nodes, unlit and lit, and goes through
// register_redstone_ore.
constexpr Ore ores[] = {
    {"coal", "Deepslate Coal Ore", "kyr_core:coal_lump", "kyr_core:coal_lump", 1, 1},
    {"iron", "Deepslate Iron Ore", "kyr_raw_ores:raw_iron", "kyr_core:iron_ingot", 3, 0},
    {"gold", "Deepslate Gold Ore", "kyr_raw_ores:raw_gold", "kyr_core:gold_ingot", 4, 0},
    {"emerald", "Deepslate Emerald Ore", "kyr_core:emerald", "kyr_core:emerald", 4, 6},
    {"diamond", "Deepslate Diamond Ore", "kyr_core:diamond", "kyr_core:diamond", 4, 4},
    {"lapis", "Deepslate Lapis Lazuli Ore", {}, "kyr_core:lapis", 3, 6},  // its drop is drawn from a table
    {"copper", "Deepslate Copper Ore", "kyr_copper:raw_copper", "kyr_copper:copper_ingot", 3, 4},
};

// What all ores here have in common, redstone included. It sets neither drop nor fortune, which
// register_ores adds afterwards. The description also fills the @1 of the long text.
ItemDef ore_def(Text description, const char* texture, int pickaxey, int xp) {
  ItemDef def{
      .description = description,
      .groups = {{"pickaxey", pickaxey}, {"building_block", 1}, {"material_stone", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .tiles = {cat("kyr_deepslate_", texture, "_ore.png")},
      .fields = {_kyr_hardness(4.5), _kyr_blast_resistance(3), _kyr_silk_touch_drop(true), _doc_items_hidden(false),
          _doc_items_longdesc(
              S("@1 is a variant of the ordinary ore that can generate in deepslate and tuff blobs.", description))},
  };
  // Iron and gold come with 0 and so have no xp group at all, rather than one of value 0.
  if (xp) def.groups.add({"xp", xp});
  return def;
}

void register_ores() {
  for (const Ore& ore : ores) {
    const Name name = cat("kyr_deepslate:deepslate_with_", ore.id);
    ItemDef def = ore_def(S(ore.description), ore.id, ore.pickaxey, ore.xp);
    // At most one entry of the table is given. They are tried in order, each of the first four
    // with one chance in 5, and the last takes what remains: 8 lapis come in 20% of cases, 7 in
    // 0.8 * 20% = 16%, and 4 in 0.8^4, about 41%. Reordering the entries would change these odds.
    def.drop =
        !ore.drop.empty()
            ? Drop(ore.drop)
            : Drop(1, {{{"kyr_core:lapis 8"}, 5}, {{"kyr_core:lapis 7"}, 5}, {{"kyr_core:lapis 6"}, 5},
                          {{"kyr_core:lapis 5"}, 5}, {{"kyr_core:lapis 4"}}});
    // Added here and not in ore_def, so the definition handed on for redstone goes without it.
    def.fields.add(_kyr_fortune_drop(kyr_core::fortune_drop_ore()));
    register_node(name, def);
    // The result comes first, then what goes into the furnace. The block itself is smelted, so
    // iron ore gives an ingot without becoming raw iron on the way.
    register_cooking(ore.cooked, name, 10);
  }
}

void register_redstone_ore() {
  kyr_core::register_redstone_ore(
      with_redstone, ore_def(S("Deepslate Redstone Ore"), "redstone", 4, 7), lit, S("Lit Deepslate Redstone Ore"));
  // Has to follow the call above, since before it there is no lit node to edit.
  edit_item(lit).light_passes = true;
}

// Each of the first four is made of the one before it.
struct Variant {
  // The id ends the node name and texture the image name. Both are kept because their words are
  // ordered differently: bricks_cracked is drawn by kyr_cracked_deepslate_bricks.png.
  const char *id, *texture, *description, *longdesc;
  bool shapes;  // there are stairs, slabs and walls of it
};
constexpr Variant variants[] = {
    {"cobbled", "cobbled_deepslate", "Cobbled Deepslate",
        "Cobbled deepslate is a stone variant that functions similar to cobblestone or blackstone.", true},
    {"polished", "polished_deepslate", "Polished Deepslate",
        "Polished deepslate is the stone-like polished version of deepslate.", true},
    {"bricks", "deepslate_bricks", "Deepslate Bricks", "Deepslate bricks are the brick version of deepslate.", true},
    {"bricks_cracked", "cracked_deepslate_bricks", "Cracked Deepslate Bricks",
        "Cracked deepslate bricks are the cracked brick version of deepslate.", false},
    {"tiles", "deepslate_tiles", "Deepslate Tiles", "Deepslate tiles are a decorative variant of deepslate.", true},
    {"tiles_cracked", "cracked_deepslate_tiles", "Cracked Deepslate Tiles",
        "Deepslate tiles are a decorative variant of deepslate, and these are cracked.", false},
    {"chiseled", "chiseled_deepslate", "Chiseled Deepslate", "Chiseled deepslate is the chiseled version of deepslate.",
        false},
};
constexpr int chained = 4;

Name variant_name(const Variant& variant) { return cat("kyr_deepslate:deepslate_", variant.id); }

// Registers the block and, where shapes is set, the stairs, slabs and walls of it. The block goes
// first, since the shapes are given its name as their source.
void register_variant(const Variant& variant) {
  const Name name = variant_name(variant);
  ItemDef def{
      .description = S(variant.description),
      .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .tiles = {cat("kyr_", variant.texture, ".png")},
      .fields = {_kyr_hardness(3.5), _kyr_blast_resistance(6), _kyr_silk_touch_drop(true), _doc_items_hidden(false),
          _doc_items_longdesc(S(variant.longdesc))},
  };
  if (name == cobbled) def.groups.add({"cobble", 1});
  register_node(name, def);
  if (!variant.shapes) return;
  // The words are joined before S gets them, so the text to translate is the whole phrase, such as
  // "Double Deepslate Tiles Slab".
  const auto text = [&](const char* before, const char* after) {
    return S(cat(before, variant.description, after).c_str());
  };
  // For the cobbled variant this passes deepslate_cobbled, from which comes the slab that the
  // recipe for chiseled deepslate asks for.
  kyr_stairs::register_stair_and_slab_simple(
      cat("deepslate_", variant.id), name, text("", " Stairs"), text("", " Slab"), text("Double ", " Slab"));
  // Unlike the block names, those of the walls have no underscores after the colon:
  // kyr_deepslate:deepslatecobbledwall.
  kyr_walls::register_wall({
      .name = cat("kyr_deepslate:deepslate", variant.id, "wall"),
      .description = text("", " Wall"),
      .source = name,
  });
}

void register_recipes() {
  for (int i = 0; i + 1 < chained; ++i) {
    const Name from = variant_name(variants[i]), to = variant_name(variants[i + 1]);
    register_shaped(cat(to, " 4"), {{from, from}, {from, from}});
    kyr_stonecutter::register_recipe(from, to, 1);
  }
  register_cooking("kyr_deepslate:deepslate_bricks_cracked", "kyr_deepslate:deepslate_bricks", 10);
  register_cooking("kyr_deepslate:deepslate_tiles_cracked", "kyr_deepslate:deepslate_tiles", 10);
  // The other ores get their smelting in the loop of register_ores. Redstone is not in that table,
  // so its recipe stands here.
  register_cooking("corvels:redstone", with_redstone, 10);
  register_cooking(deepslate, cobbled, 10);
  constexpr Name slab = "kyr_stairs:slab_deepslate_cobbled", chiseled = "kyr_deepslate:deepslate_chiseled";
  // Two slabs, one above the other, make one block.
  register_shaped(chiseled, {{slab}, {slab}});
  kyr_stonecutter::register_recipe(cobbled, chiseled, 1);
}

// Recipes come last, so that the blocks and the slab they name have been registered by then.
void load() {
  register_base();
  register_ores();
  register_redstone_ore();
  for (const Variant& variant : variants) register_variant(variant);
  register_recipes();
}

const Module module{"kyr_deepslate",
    {
        .needs = {"kyr_core", "kyr_sounds", "kyr_stairs", "kyr_walls", "kyr_stonecutter", "kyr_util", "screwdriver",
            "kyr_copper"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_deepslate
