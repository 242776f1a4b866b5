// kyr_stairs.cpp: the stairs and slabs of the game's own woods and stones.
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_stairs/kyr_stairs.h"

namespace tarnwick::kyr_stairs {
namespace {

struct Plank { Name subname, source; Text tile; const char* words; };
constexpr Plank planks[] = {
    {"wood", "kyr_core:wood", "default_wood.png", "Oak Wood"},
    {"junglewood", "kyr_core:junglewood", "default_junglewood.png", "Jungle Wood"},
    {"acaciawood", "kyr_core:acaciawood", "default_acacia_wood.png", "Acacia Wood"},
    {"sprucewood", "kyr_core:sprucewood", "kyr_core_planks_spruce.png", "Spruce Wood"},
    {"birchwood", "kyr_core:birchwood", "kyr_core_planks_birch.png", "Birch Wood"},
    {"darkwood", "kyr_core:darkwood", "kyr_core_planks_big_oak.png", "Dark Oak Wood"},
};

enum How { apart, slab_first, slab_only, one_call, simple };
struct Strength { double hardness, blast_resistance; };
constexpr Strength soft{0.8, 0.8}, usual{2, 6}, wet{1.5, 6};
struct Stone {
  Name subname, source;
  How how;
  Text top, bottom, side;    // one tile when only the first is given
  const char* words;
  Strength stair, slab;      // 0 = those of the source
  bool polished;             // its slab shows another side, which is also the stair's top and front; with the sounds of the source
  bool plain;                // only of the group `pickaxey`
};
constexpr Stone stones[] = {
    {"stone_rough", "kyr_core:stone", slab_first, "default_stone.png", {}, {}, "Stone", soft, usual},
    {"stone", "kyr_core:stone_smooth", slab_only, "kyr_stairs_stone_slab_top.png", "kyr_stairs_stone_slab_top.png", "kyr_stairs_stone_slab_side.png", "Polished Stone"},
    {"andesite", "kyr_core:andesite", apart, "kyr_core_andesite.png", {}, {}, "Andesite", soft, usual},
    {"granite", "kyr_core:granite", apart, "kyr_core_granite.png", {}, {}, "Granite", soft, usual},
    {"diorite", "kyr_core:diorite", apart, "kyr_core_diorite.png", {}, {}, "Diorite", soft, usual},
    {"cobble", "kyr_core:cobble", one_call, "default_cobble.png", {}, {}, "Cobblestone"},
    {"mossycobble", "kyr_core:mossycobble", one_call, "default_mossycobble.png", {}, {}, "Mossy Cobblestone"},
    {"brick_block", "kyr_core:brick_block", one_call, "default_brick.png", {}, {}, "Brick"},
    {"sandstone", "kyr_core:sandstone", one_call, "kyr_core_sandstone_top.png", "kyr_core_sandstone_bottom.png", "kyr_core_sandstone_normal.png", "Sandstone"},
    {"sandstonesmooth2", "kyr_core:sandstonesmooth2", simple, {}, {}, {}, "Smooth Sandstone"},
    {"redsandstone", "kyr_core:redsandstone", one_call, "kyr_core_red_sandstone_top.png", "kyr_core_red_sandstone_bottom.png",
     "kyr_core_red_sandstone_normal.png", "Red Sandstone"},
    {"redsandstonesmooth2", "kyr_core:redsandstonesmooth2", simple, {}, {}, {}, "Smooth Red Sandstone"},
    {"stonebrick", "kyr_core:stonebrick", apart, "default_stone_brick.png", {}, {}, "Stone Bricks"},
    {"quartzblock", "kyr_nether:quartz_block", one_call, "kyr_nether_quartz_block_top.png", "kyr_nether_quartz_block_bottom.png",
     "kyr_nether_quartz_block_side.png", "Quartz"},
    {"quartz_smooth", "kyr_nether:quartz_smooth", apart, "kyr_nether_quartz_block_bottom.png", {}, {}, "Smooth Quartz", soft, usual},
    {"nether_brick", "kyr_nether:nether_brick", one_call, "kyr_nether_nether_brick.png", {}, {}, "Nether Brick"},
    {"red_nether_brick", "kyr_nether:red_nether_brick", one_call, "kyr_nether_red_nether_brick.png", {}, {}, "Red Nether Brick"},
    {"end_bricks", "kyr_end:end_bricks", one_call, "kyr_end_end_bricks.png", {}, {}, "End Stone Brick", usual, usual},
    {"purpur_block", "kyr_end:purpur_block", one_call, "kyr_end_purpur_block.png", {}, {}, "Purpur"},
    {"prismarine", "kyr_ocean:prismarine", apart, "kyr_ocean_prismarine_anim.png", {}, {}, "Prismarine", wet, usual},
    {"prismarine_brick", "kyr_ocean:prismarine_brick", apart, "kyr_ocean_prismarine_bricks.png", {}, {}, "Prismarine Brick", wet, usual},
    {"prismarine_dark", "kyr_ocean:prismarine_dark", apart, "kyr_ocean_prismarine_dark.png", {}, {}, "Dark Prismarine", wet, usual},
    {"mud_brick", "kyr_mud:mud_bricks", one_call, "kyr_mud_bricks.png", {}, {}, "Mud Brick", usual, usual},
    {"andesite_smooth", "kyr_core:andesite_smooth", slab_first, "kyr_core_andesite_smooth.png", {}, "kyr_stairs_andesite_smooth_slab.png", "Polished Andesite", {}, {},
     true, true},
    {"granite_smooth", "kyr_core:granite_smooth", slab_first, "kyr_core_granite_smooth.png", {}, "kyr_stairs_granite_smooth_slab.png", "Polished Granite", {}, {},
     true, true},
    {"diorite_smooth", "kyr_core:diorite_smooth", slab_first, "kyr_core_diorite_smooth.png", {}, "kyr_stairs_diorite_smooth_slab.png", "Polished Diorite", {}, {},
     true, true},
    {"stonebrickmossy", "kyr_core:stonebrickmossy", apart, "kyr_core_stonebrick_mossy.png", {}, {}, "Mossy Stone Brick", {}, {}, false, true},
};

Text text(const char* before, const char* words, const char* after) { return S(cat(before, words, after).c_str()); }

Groups with(Groups groups, Name last) {
  groups.add({last, 1});
  return groups;
}

void register_planks(const Plank& plank) {
  const Groups groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"material_wood", 1}, {"fire_encouragement", 5}, {"fire_flammability", 20}};
  Shapes shape{
      .subname = plank.subname, .recipeitem = plank.source, .groups = with(groups, "wood_stairs"), .images = {plank.tile},
      .stair_description = text("", plank.words, " Stairs"), .slab_description = text("", plank.words, " Slab"),
      .sounds = kyr_sounds::node_sound_wood_defaults(), .double_description = text("Double ", plank.words, " Slab"), .corner_stair_texture_override = "woodlike",
  };
  register_stair(shape);
  shape.groups = with(groups, "wood_slab");
  register_slab(shape);
}

void register_stone(const Stone& stone) {
  const Text stairs = text("", stone.words, " Stairs"), slab_text = text("", stone.words, " Slab"), double_text = text("Double ", stone.words, " Slab");
  if (stone.how == simple) return register_stair_and_slab_simple(stone.subname, stone.source, stairs, slab_text, double_text);
  Groups groups{{"pickaxey", 1}};
  if (!stone.plain) groups.add({"material_stone", 1});
  Shapes stair{
      .subname = stone.subname, .recipeitem = stone.source, .groups = groups,
      .stair_description = stairs, .slab_description = slab_text, .double_description = double_text,
  };
  if (!stone.polished) stair.sounds = kyr_sounds::node_sound_stone_defaults();
  Shapes slab = stair;
  const Tile top = stone.subname == "prismarine" ? Tile(stone.top, 32, 32, 45) : Tile(stone.top), side = stone.side;
  if (stone.polished) {
    stair.images = {side, top, top, top, top, side};
    slab.images = {top, top, side};
    stair.corner_stair_texture_override = "woodlike";
  } else {
    stair.images = stone.side.empty() ? List<Tile>{top} : List<Tile>{top, Tile(stone.bottom), side};
    slab.images = stair.images;
  }
  const auto strength = [](Shapes& shape, const Strength& strength) {
    if (strength.hardness) shape.hardness = strength.hardness, shape.blast_resistance = strength.blast_resistance;
  };
  strength(stair, stone.stair);
  strength(slab, stone.slab);
  if (stone.how == one_call) return register_stair_and_slab(stair);
  if (stone.how != apart) register_slab(slab);
  if (stone.how != slab_only) register_stair(stair);
  if (stone.how == apart) register_slab(slab);
}

struct Second { Name subname, source; bool stairs, slab; };
constexpr Second second_materials[] = {
    {"sandstone", "kyr_core:sandstonesmooth", true, false},     {"sandstone", "kyr_core:sandstonecarved", true, true},
    {"redsandstone", "kyr_core:redsandstonesmooth", true, false}, {"redsandstone", "kyr_core:redsandstonecarved", true, true},
    {"quartzblock", "kyr_nether:quartz_pillar", true, true},    {"quartzblock", "kyr_nether:quartz_chiseled", true, true},
    {"purpur_block", "kyr_end:purpur_pillar", true, true},
};

struct Stacked { Name slab; const char* output; };
constexpr Stacked stacked[] = {
    {"kyr_stairs:slab_sandstone", "kyr_core:sandstonecarved"},      {"kyr_stairs:slab_redsandstone", "kyr_core:redsandstonecarved"},
    {"kyr_stairs:slab_stonebrick", "kyr_core:stonebrickcarved"},    {"kyr_stairs:slab_purpur_block", "kyr_end:purpur_pillar"},
    {"kyr_stairs:slab_quartzblock", "kyr_nether:quartz_chiseled 2"},
};

constexpr const char* old_materials[] = {"wood", "junglewood", "sprucewood", "acaciawood", "birchwood", "darkwood", "cobble", "brick_block", "sandstone",
                                         "redsandstone", "stonebrick", "quartzblock", "purpur_block", "nether_brick"};

void register_old_names() {
  const auto alias = [](const std::string& name) { register_alias("stairs:" + name, "kyr_stairs:" + name); };
  for (const std::string material : old_materials) {
    alias("slab_" + material);
    alias("stair_" + material);
    alias("stair_" + material + "_inner");
    alias("stair_" + material + "_outer");
  }
  alias("slab_stone");
  alias("slab_stone_double");
}

void load() {
  for (const Plank& plank : planks) register_planks(plank);
  for (const Stone& stone : stones) register_stone(stone);
  for (const Second& second : second_materials) {
    if (second.stairs) register_craft_stairs(second.subname, second.source);
    if (second.slab) register_craft_slab(second.subname, second.source);
  }
  for (const Stacked& stack : stacked) register_shaped(stack.output, {{stack.slab}, {stack.slab}});
  register_fuel("group:wood_stairs", 15);
  register_fuel("group:wood_slab", 8);
  register_old_names();
}

const Module module{"kyr_stairs", {.needs = {"kyr_core", "kyr_nether", "kyr_end", "kyr_ocean", "kyr_mud", "kyr_sounds", "kyr_util", "kyr_stonecutter", "screwdriver"}, .after = {"doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_stairs
