// kyr_stairs.cpp: the stairs and slabs of the game's own woods and stones.
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_stairs/parts.h"

namespace tarnwick::kyr_stairs {
namespace {

// A wood with one tile for all faces. `subname` ends the names of its shapes, as in
// "kyr_stairs:stair_wood", and `source` is the block that they are crafted of.
struct Plank {
  Name subname, source;
  Text tile;
  // Goes between fixed words, so "Oak Wood" must read well in both "Oak Wood Stairs" and "Double
  // Oak Wood Slab".
  const char* words;
};
constexpr Plank planks[] = {
    {"wood", "kyr_core:wood", "default_wood.png", "Oak Wood"},
    {"junglewood", "kyr_core:junglewood", "default_junglewood.png", "Jungle Wood"},
    {"acaciawood", "kyr_core:acaciawood", "default_acacia_wood.png", "Acacia Wood"},
    {"sprucewood", "kyr_core:sprucewood", "kyr_core_planks_spruce.png", "Spruce Wood"},
    {"birchwood", "kyr_core:birchwood", "kyr_core_planks_birch.png", "Birch Wood"},
    {"darkwood", "kyr_core:darkwood", "kyr_core_planks_big_oak.png", "Dark Oak Wood"},
};

// Stairs and slab are registered apart, the slab first, only the slab, both in one call, or as much like the block as
// can be.
enum How { apart, slab_first, slab_only, one_call, simple };
// A hardness of 0 stands for "not given": `harden` then sets neither of the two numbers, so a
// blast resistance alone would have no effect.
struct Strength {
  double hardness, blast_resistance;
};
constexpr Strength soft{0.8, 0.8}, usual{2, 6}, wet{1.5, 6};
struct Stone {
  Name subname, source;
  // With `simple` only the names and the words of the row are used; tiles, strengths and `plain`
  // play no part.
  How how;
  const char* words;
  // `register_stone` looks at `side` to tell whether there are three tiles, so a row that gives
  // `bottom` must give `side` as well.
  Text top, bottom, side;  // one tile when only the first is given
  Strength stair, slab;    // not given: those of the source
  bool plain;              // not of the group `material_stone`
};
// Rows are registered from top to bottom. Their fields are named and must keep the order in which
// `Stone` declares them, as C++ demands. The row "stone" makes a slab and no stairs, which the
// list of old names has to allow for.
constexpr Stone stones[] = {
    {
        .subname = "stone_rough",
        .source = "kyr_core:stone",
        .how = slab_first,
        .words = "Stone",
        .top = "default_stone.png",
        .stair = soft,
        .slab = usual,
    },
    {
        .subname = "stone",
        .source = "kyr_core:stone_smooth",
        .how = slab_only,
        .words = "Polished Stone",
        .top = "kyr_stairs_stone_slab_top.png",
        .bottom = "kyr_stairs_stone_slab_top.png",
        .side = "kyr_stairs_stone_slab_side.png",
    },
    {
        .subname = "andesite",
        .source = "kyr_core:andesite",
        .how = apart,
        .words = "Andesite",
        .top = "kyr_core_andesite.png",
        .stair = soft,
        .slab = usual,
    },
    {
        .subname = "granite",
        .source = "kyr_core:granite",
        .how = apart,
        .words = "Granite",
        .top = "kyr_core_granite.png",
        .stair = soft,
        .slab = usual,
    },
    {
        .subname = "diorite",
        .source = "kyr_core:diorite",
        .how = apart,
        .words = "Diorite",
        .top = "kyr_core_diorite.png",
        .stair = soft,
        .slab = usual,
    },
    {
        .subname = "cobble",
        .source = "kyr_core:cobble",
        .how = one_call,
        .words = "Cobblestone",
        .top = "default_cobble.png",
    },
    {
        .subname = "mossycobble",
        .source = "kyr_core:mossycobble",
        .how = one_call,
        .words = "Mossy Cobblestone",
        .top = "default_mossycobble.png",
    },
    {
        .subname = "brick_block",
        .source = "kyr_core:brick_block",
        .how = one_call,
        .words = "Brick",
        .top = "default_brick.png",
    },
    {
        .subname = "sandstone",
        .source = "kyr_core:sandstone",
        .how = one_call,
        .words = "Sandstone",
        .top = "kyr_core_sandstone_top.png",
        .bottom = "kyr_core_sandstone_bottom.png",
        .side = "kyr_core_sandstone_normal.png",
    },
    {
        .subname = "sandstonesmooth2",
        .source = "kyr_core:sandstonesmooth2",
        .how = simple,
        .words = "Smooth Sandstone",
    },
    {
        .subname = "redsandstone",
        .source = "kyr_core:redsandstone",
        .how = one_call,
        .words = "Red Sandstone",
        .top = "kyr_core_red_sandstone_top.png",
        .bottom = "kyr_core_red_sandstone_bottom.png",
        .side = "kyr_core_red_sandstone_normal.png",
    },
    {
        .subname = "redsandstonesmooth2",
        .source = "kyr_core:redsandstonesmooth2",
        .how = simple,
        .words = "Smooth Red Sandstone",
    },
    {
        .subname = "stonebrick",
        .source = "kyr_core:stonebrick",
        .how = apart,
        .words = "Stone Bricks",
        .top = "default_stone_brick.png",
    },
    {
        .subname = "quartzblock",
        .source = "kyr_nether:quartz_block",
        .how = one_call,
        .words = "Quartz",
        .top = "kyr_nether_quartz_block_top.png",
        .bottom = "kyr_nether_quartz_block_bottom.png",
        .side = "kyr_nether_quartz_block_side.png",
    },
    {
        .subname = "quartz_smooth",
        .source = "kyr_nether:quartz_smooth",
        .how = apart,
        .words = "Smooth Quartz",
        .top = "kyr_nether_quartz_block_bottom.png",
        .stair = soft,
        .slab = usual,
    },
    {
        .subname = "nether_brick",
        .source = "kyr_nether:nether_brick",
        .how = one_call,
        .words = "Nether Brick",
        .top = "kyr_nether_nether_brick.png",
    },
    {
        .subname = "red_nether_brick",
        .source = "kyr_nether:red_nether_brick",
        .how = one_call,
        .words = "Red Nether Brick",
        .top = "kyr_nether_red_nether_brick.png",
    },
    {
        .subname = "end_bricks",
        .source = "kyr_end:end_bricks",
        .how = one_call,
        .words = "End Stone Brick",
        .top = "kyr_end_end_bricks.png",
        .stair = usual,
        .slab = usual,
    },
    {
        .subname = "purpur_block",
        .source = "kyr_end:purpur_block",
        .how = one_call,
        .words = "Purpur",
        .top = "kyr_end_purpur_block.png",
    },
    {
        .subname = "prismarine",
        .source = "kyr_ocean:prismarine",
        .how = apart,
        .words = "Prismarine",
        .top = "kyr_ocean_prismarine_anim.png",
        .stair = wet,
        .slab = usual,
    },
    {
        .subname = "prismarine_brick",
        .source = "kyr_ocean:prismarine_brick",
        .how = apart,
        .words = "Prismarine Brick",
        .top = "kyr_ocean_prismarine_bricks.png",
        .stair = wet,
        .slab = usual,
    },
    {
        .subname = "prismarine_dark",
        .source = "kyr_ocean:prismarine_dark",
        .how = apart,
        .words = "Dark Prismarine",
        .top = "kyr_ocean_prismarine_dark.png",
        .stair = wet,
        .slab = usual,
    },
    {
        .subname = "mud_brick",
        .source = "kyr_mud:mud_bricks",
        .how = one_call,
        .words = "Mud Brick",
        .top = "kyr_mud_bricks.png",
        .stair = usual,
        .slab = usual,
    },
};
// Stays out of `stones` and is registered after the polished ones. Being `plain`, it keeps just
// the group `pickaxey` that `shapes_of` gives.
constexpr Stone mossy_bricks{
    .subname = "stonebrickmossy",
    .source = "kyr_core:stonebrickmossy",
    .how = apart,
    .words = "Mossy Stone Brick",
    .top = "kyr_core_stonebrick_mossy.png",
    .plain = true,
};

// Their slabs show another side, which is also the top and the front of the stairs.
struct Polished {
  Name subname, source;
  const char* words;
  // `top` is the tile of the full block. `side` appears on the slab's sides and in two of the six
  // places of the stairs.
  Text top, side;
};
constexpr Polished polished[] = {
    {"andesite_smooth", "kyr_core:andesite_smooth", "Polished Andesite", "kyr_core_andesite_smooth.png",
        "kyr_stairs_andesite_smooth_slab.png"},
    {"granite_smooth", "kyr_core:granite_smooth", "Polished Granite", "kyr_core_granite_smooth.png",
        "kyr_stairs_granite_smooth_slab.png"},
    {"diorite_smooth", "kyr_core:diorite_smooth", "Polished Diorite", "kyr_core_diorite_smooth.png",
        "kyr_stairs_diorite_smooth_slab.png"},
};

// Adds no spaces of its own, so the callers bring them: "Double ", "Oak Wood" and " Slab" make
// "Double Oak Wood Slab".
Text text(const char* before, const char* words, const char* after) { return S(cat(before, words, after).c_str()); }

// Takes the groups by value and hands them back with one more, so that stairs and slab can start
// from the same base.
Groups with(Groups groups, Name last) {
  groups.add({last, 1});
  return groups;
}

// One `Shapes` serves for both calls, with the groups exchanged in between.
void register_planks(const Plank& plank) {
  const Groups groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"material_wood", 1}, {"fire_encouragement", 5},
      {"fire_flammability", 20}};
  // Hardness and blast resistance are left out, so that `of_material` looks them up in the source
  // block.
  Shapes shape{
      .subname = plank.subname,
      .recipeitem = plank.source,
      .groups = with(groups, "wood_stairs"),
      .images = {plank.tile},
      .stair_description = text("", plank.words, " Stairs"),
      .slab_description = text("", plank.words, " Slab"),
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .double_description = text("Double ", plank.words, " Slab"),
      .corner_stair_texture_override = "woodlike",
  };
  register_stair(shape);
  // Must come after the stairs and before the slab: `load` gives fuel values by group, 15 for
  // `wood_stairs` and 8 for `wood_slab`, so each shape may have only its own.
  shape.groups = with(groups, "wood_slab");
  register_slab(shape);
}

// The part that stones and polished stones share. Images, sounds and strength stay empty here;
// what the caller does not fill in is taken from the source block.
Shapes shapes_of(Name subname, Name source, const char* words) {
  return {
      .subname = subname,
      .recipeitem = source,
      .groups = Groups{{"pickaxey", 1}},
      .stair_description = text("", words, " Stairs"),
      .slab_description = text("", words, " Slab"),
      .double_description = text("Double ", words, " Slab"),
  };
}

void harden(Shapes& shapes, const Strength& strength) {
  // Cobblestone, for example, has no strength in its row, so both values stay unset and the
  // block's own apply. With `soft` both become 0.8.
  if (!strength.hardness) return;
  shapes.hardness = strength.hardness;
  shapes.blast_resistance = strength.blast_resistance;
}

// Prepares one description for the stairs and a copy for the slab, which differ only in strength,
// and then registers them in the way that `how` asks for.
void register_stone(const Stone& stone) {
  Shapes stair = shapes_of(stone.subname, stone.source, stone.words);
  // Leaves before groups, sounds and images are set, because the simple way takes these from the
  // source. Only the three descriptions made by `shapes_of` are used from here.
  if (stone.how == simple)
    return register_stair_and_slab_simple(
        stone.subname, stone.source, stair.stair_description, stair.slab_description, stair.double_description);
  if (!stone.plain) stair.groups = Groups{{"pickaxey", 1}, {"material_stone", 1}};
  stair.sounds = kyr_sounds::node_sound_stone_defaults();
  // The whole subname is compared, so "prismarine_brick" and "prismarine_dark" get an ordinary
  // tile.
  const Tile top = stone.subname == "prismarine" ? Tile(stone.top, 32, 32, 45) : Tile(stone.top);
  stair.images = stone.side.empty() ? List<Tile>{top} : List<Tile>{top, Tile(stone.bottom), Tile(stone.side)};
  // The copy has to be made before the stairs are hardened, or a slab without a strength of its
  // own would inherit that of the stairs. Granite shows the difference: its stairs get 0.8 and
  // 0.8, its slab 2 and 6.
  Shapes slab = stair;
  harden(stair, stone.stair);
  harden(slab, stone.slab);
  switch (stone.how) {
    // Here `stair` describes both shapes, so the slab gets the strength of the stairs, and `slab`
    // is not used. A row with this `how` therefore has to put its strength in `.stair`. The slab
    // also joins the group `stair`, which it does not when registered apart.
    case one_call: return register_stair_and_slab(stair);
    case slab_only: return register_slab(slab);
    case slab_first: register_slab(slab); return register_stair(stair);
    // Takes `apart`, the one value left, since `simple` has returned above.
    default: register_stair(stair); return register_slab(slab);
  }
}

// Sounds and strength come from the source block, as nothing is set for them here. The slab goes
// first with three tiles; then the same `shapes` gets six for the stairs.
void register_polished(const Polished& stone) {
  const Tile top = stone.top, side = stone.side;
  Shapes shapes = shapes_of(stone.subname, stone.source, stone.words);
  shapes.images = {top, top, side};
  register_slab(shapes);
  shapes.images = {side, top, top, top, top, side};
  // Works together with the six tiles above: `cornerstair::add` copies tile 5 to place 3 only if
  // there are exactly six. In corner stairs place 3 thus shows `side` instead of `top`.
  shapes.corner_stair_texture_override = "woodlike";
  register_stair(shapes);
}

// Another block that yields shapes of an existing `subname`. Nothing new is registered but
// recipes; `stairs` and `slab` choose which.
struct Second {
  Name subname, source;
  bool stairs, slab;
};
// Each subname here must have its shapes from `stones`. Stairs crafted of carved sandstone are
// therefore the same item as those of plain sandstone, "kyr_stairs:stair_sandstone".
constexpr Second second_materials[] = {
    {"sandstone", "kyr_core:sandstonesmooth", true, false},
    {"sandstone", "kyr_core:sandstonecarved", true, true},
    {"redsandstone", "kyr_core:redsandstonesmooth", true, false},
    {"redsandstone", "kyr_core:redsandstonecarved", true, true},
    {"quartzblock", "kyr_nether:quartz_pillar", true, true},
    {"quartzblock", "kyr_nether:quartz_chiseled", true, true},
    {"purpur_block", "kyr_end:purpur_pillar", true, true},
};

// Two equal slabs, one above the other in the crafting grid, make `output`.
struct Stacked {
  Name slab;
  // May end in a count: "kyr_nether:quartz_chiseled 2" gives two blocks for two slabs, where an
  // output without a number gives one.
  const char* output;
};
constexpr Stacked stacked[] = {
    {"kyr_stairs:slab_sandstone", "kyr_core:sandstonecarved"},
    {"kyr_stairs:slab_redsandstone", "kyr_core:redsandstonecarved"},
    {"kyr_stairs:slab_stonebrick", "kyr_core:stonebrickcarved"},
    {"kyr_stairs:slab_purpur_block", "kyr_end:purpur_pillar"},
    {"kyr_stairs:slab_quartzblock", "kyr_nether:quartz_chiseled 2"},
};

// Only materials that have both stairs and a slab belong here, since the loop below makes aliases
// for either without looking whether the target exists.
constexpr const char* old_materials[] = {"wood", "junglewood", "sprucewood", "acaciawood", "birchwood", "darkwood",
    "cobble", "brick_block", "sandstone", "redsandstone", "stonebrick", "quartzblock", "purpur_block", "nether_brick"};

// Lets names with the prefix "stairs:" lead to the present items. For "wood" these are
// "stairs:slab_wood", "stairs:stair_wood" and the two corners, "stairs:stair_wood_inner" and
// "stairs:stair_wood_outer".
void register_old_names() {
  const auto alias = [](const std::string& name) { register_alias("stairs:" + name, "kyr_stairs:" + name); };
  for (const std::string material : old_materials) {
    alias("slab_" + material);
    alias("stair_" + material);
    alias("stair_" + material + "_inner");
    alias("stair_" + material + "_outer");
  }
  // Stone has a slab but no stairs under this subname, so it cannot be in `old_materials`.
  alias("slab_stone");
  alias("slab_stone_double");
}

void load() {
  // May run before any shape exists: its callbacks read the table of stairs only when something is
  // placed or dug, and `register_stair` fills that table in the meantime.
  cornerstair::load();
  for (const Plank& plank : planks) register_planks(plank);
  for (const Stone& stone : stones) register_stone(stone);
  for (const Polished& stone : polished) register_polished(stone);
  register_stone(mossy_bricks);
  // These recipes follow the loops above, which register the shapes that they produce.
  for (const Second& second : second_materials) {
    if (second.stairs) register_craft_stairs(second.subname, second.source);
    if (second.slab) register_craft_slab(second.subname, second.source);
  }
  for (const Stacked& stack : stacked) register_shaped(stack.output, {{stack.slab}, {stack.slab}});
  register_fuel("group:wood_stairs", 15);
  register_fuel("group:wood_slab", 8);
  register_old_names();
}

// When a row names a source from a further module, that module has to be added to `needs`, because
// `of_material` throws if the source is not registered.
const Module module{"kyr_stairs",
    {
        .needs = {"kyr_core", "kyr_nether", "kyr_end", "kyr_ocean", "kyr_mud", "kyr_sounds", "kyr_util",
            "kyr_stonecutter", "screwdriver", "doc"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_stairs
