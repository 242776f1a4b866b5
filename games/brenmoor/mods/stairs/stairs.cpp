// stairs.cpp: the stairs and slabs of the blocks that the land is made of.
#include "default/default.h"
#include "stairs/parts.h"

namespace brenmoor::stairs {
namespace {

enum Material { wood, stone, metal, ice, snow };
Sounds sounds_of(Material material) {
  switch (material) {
    case wood: return default_::node_sound_wood_defaults();
    case stone: return default_::node_sound_stone_defaults();
    case metal: return default_::node_sound_metal_defaults();
    case ice: return default_::node_sound_ice_defaults();
    // Stands for snow, so that each value leads to a return.
    default: return default_::node_sound_snow_defaults();
  }
}

// The material is the base block of the same name. Its groups "wood" and "stone" are left out, so that walls and panes
// don't join the shapes.
struct Set {
  Name subname;
  // At most four; a row with fewer leaves the rest empty.
  Group groups[4];
  // The texture is the middle of a file name, "default_" before and ".png" after it. It is kept
  // apart from subname because the two differ for some blocks, as with "stonebrick" and
  // "stone_brick" or "snowblock" and "snow".
  const char *texture, *stem;
  Material sounds;
  bool align_world;
};
// Each row makes four nodes: stair, both corners and slab. A new row needs a block "default:NAME"
// that is registered before load runs, since light, recipes and burning time are taken from it.
constexpr Set sets[] = {
    // name, groups, texture, first words of the description, sounds, texture goes on across nodes
    {"wood", {{"choppy", 2}, {"oddly_breakable_by_hand", 2}, {"flammable", 2}}, "wood", "Wooden", wood, false},
    {"junglewood", {{"choppy", 2}, {"oddly_breakable_by_hand", 2}, {"flammable", 2}}, "junglewood", "Jungle Wood", wood,
        false},
    {"pine_wood", {{"choppy", 3}, {"oddly_breakable_by_hand", 2}, {"flammable", 3}}, "pine_wood", "Pine Wood", wood,
        false},
    {"acacia_wood", {{"choppy", 2}, {"oddly_breakable_by_hand", 2}, {"flammable", 2}}, "acacia_wood", "Acacia Wood",
        wood, false},
    {"aspen_wood", {{"choppy", 3}, {"oddly_breakable_by_hand", 2}, {"flammable", 3}}, "aspen_wood", "Aspen Wood", wood,
        false},
    {"stone", {{"cracky", 3}}, "stone", "Stone", stone, true},
    {"cobble", {{"cracky", 3}}, "cobble", "Cobblestone", stone, true},
    {"mossycobble", {{"cracky", 3}}, "mossycobble", "Mossy Cobblestone", stone, true},
    {"stonebrick", {{"cracky", 2}}, "stone_brick", "Stone Brick", stone, false},
    {"stone_block", {{"cracky", 2}}, "stone_block", "Stone Block", stone, true},
    {"desert_stone", {{"cracky", 3}}, "desert_stone", "Desert Stone", stone, true},
    {"desert_cobble", {{"cracky", 3}}, "desert_cobble", "Desert Cobblestone", stone, true},
    {"desert_stonebrick", {{"cracky", 2}}, "desert_stone_brick", "Desert Stone Brick", stone, false},
    {"desert_stone_block", {{"cracky", 2}}, "desert_stone_block", "Desert Stone Block", stone, true},
    {"sandstone", {{"crumbly", 1}, {"cracky", 3}}, "sandstone", "Sandstone", stone, true},
    {"sandstonebrick", {{"cracky", 2}}, "sandstone_brick", "Sandstone Brick", stone, false},
    {"sandstone_block", {{"cracky", 2}}, "sandstone_block", "Sandstone Block", stone, true},
    {"desert_sandstone", {{"crumbly", 1}, {"cracky", 3}}, "desert_sandstone", "Desert Sandstone", stone, true},
    {"desert_sandstone_brick", {{"cracky", 2}}, "desert_sandstone_brick", "Desert Sandstone Brick", stone, false},
    {"desert_sandstone_block", {{"cracky", 2}}, "desert_sandstone_block", "Desert Sandstone Block", stone, true},
    {"silver_sandstone", {{"crumbly", 1}, {"cracky", 3}}, "silver_sandstone", "Silver Sandstone", stone, true},
    {"silver_sandstone_brick", {{"cracky", 2}}, "silver_sandstone_brick", "Silver Sandstone Brick", stone, false},
    {"silver_sandstone_block", {{"cracky", 2}}, "silver_sandstone_block", "Silver Sandstone Block", stone, true},
    {"obsidian", {{"cracky", 1}, {"level", 2}}, "obsidian", "Obsidian", stone, true},
    {"obsidianbrick", {{"cracky", 1}, {"level", 2}}, "obsidian_brick", "Obsidian Brick", stone, false},
    {"obsidian_block", {{"cracky", 1}, {"level", 2}}, "obsidian_block", "Obsidian Block", stone, true},
    {"brick", {{"cracky", 3}}, "brick", "Brick", stone, false},
    {"steelblock", {{"cracky", 1}, {"level", 2}}, "steel_block", "Steel Block", metal, true},
    {"tinblock", {{"cracky", 1}, {"level", 2}}, "tin_block", "Tin Block", metal, true},
    {"copperblock", {{"cracky", 1}, {"level", 2}}, "copper_block", "Copper Block", metal, true},
    {"bronzeblock", {{"cracky", 1}, {"level", 2}}, "bronze_block", "Bronze Block", metal, true},
    {"goldblock", {{"cracky", 1}}, "gold_block", "Gold Block", metal, true},
    {"ice", {{"cracky", 3}, {"cools_lava", 1}, {"slippery", 3}}, "ice", "Ice", ice, true},
    {"snowblock", {{"crumbly", 3}, {"cools_lava", 1}, {"snowy", 1}}, "snow", "Snow Block", snow, true},
};

// Takes whole phrases, such as "Inner Wooden Stair", so that a translation may order the words as
// its language wants.
Text translated(const std::string& text) { return S(text.c_str()); }

void register_set(const Set& set) {
  const std::string stair = cat(set.stem, " Stair");
  // The shape carries no description, because register_stair_and_slab writes its own over it. The
  // texts follow in the order stair, slab, inner, outer; for the first row these are "Wooden
  // Stair", "Wooden Slab", "Inner Wooden Stair" and "Outer Wooden Stair". With both corner texts
  // given, no "Inner " or "Outer " is put in front later.
  register_stair_and_slab(
      {
          .subname = set.subname,
          .recipeitem = cat("default:", set.subname),
          .groups = groups_in(set.groups),
          .images = {Tile(cat("default_", set.texture, ".png"))},
          .sounds = sounds_of(set.sounds),
          .worldaligntex = set.align_world,
      },
      {translated(stair), translated(cat(set.stem, " Slab")), translated("Inner " + stair),
          translated("Outer " + stair)});
}

// Cut faces of glass show its edges, so every face has a texture of its own. `whole` is the plain glass.
struct GlassShape {
  // One of the four register functions. Glass goes through them one by one, as
  // register_stair_and_slab would give the same images to all its shapes.
  void (*add)(const Shape&);
  // A face is the end of a file name, an empty text for plain glass, or null where the row names
  // no more faces.
  const char *before, *after, *faces[6];
};
// Here `whole` is an empty text and not null, since null means no face at all. What follows "^"
// changes the picture after it is loaded: one side picture, mirrored or turned, serves several
// faces.
constexpr const char *
    whole = "",
   *cut = "split.png", *side = "stairside.png", *mirrored = "stairside.png^[transformFX",
   *left = "stairside.png^[transformR90", *right = "stairside.png^[transformR270", *outer_side = "outer_stairside.png";
// The order of the faces is that of a node's tiles. The slab names three and leaves the others
// null, so its list of images is shorter than that of the stairs and corners.
constexpr GlassShape glass_shapes[] = {
    {register_stair, "", " Stair", {cut, whole, mirrored, side, whole, cut}},
    {register_slab, "", " Slab", {whole, whole, cut}},
    {register_stair_inner, "Inner ", " Stair", {right, whole, mirrored, whole, whole, side}},
    {register_stair_outer, "Outer ", " Stair", {left, whole, outer_side, side, left, outer_side}},
};

void register_glass(Name id, const char* stem, const Groups& groups) {
  for (const GlassShape& shape : glass_shapes) {
    // For the id "glass", `cut` becomes "stairs_glass_split.png" and `whole` becomes
    // "default_glass.png". A modifier stays at the end, behind the file name, where it has to be.
    List<Tile> faces{};
    for (const char* face : shape.faces)
      if (face) faces.add(*face ? cat("stairs_", id, "_", face) : cat("default_", id, ".png"));
    const Text description = translated(cat(shape.before, stem, shape.after));
    // The same text is given twice on purpose. Stairs and slabs read description; corners read
    // full_description and would otherwise put another "Inner " or "Outer " before a text that has
    // it already.
    shape.add({
        .subname = id,
        .recipeitem = cat("default:", id),
        .groups = groups,
        .images = faces,
        .description = description,
        .sounds = default_::node_sound_glass_defaults(),
        .full_description = description,
    });
  }
}

// Their bytes turned them about another axis.
void replace_old(Pos pos, const Node& node) {
  // Old bytes 0 to 3 become 20 to 23, and then 21 and 23 change places: 0 gives 20, 1 gives 23, 2
  // gives 22 and 3 gives 21. These are the pairs of upside_down in shapes.cpp, and the two have to
  // stay in step.
  const int byte = node.byte + 20;
  // The name is read from the old node's definition without asking whether it is there. That holds
  // because register_shape gives the group slabs_replace and the field replace_name together, and
  // load sends nodes here by that group.
  set_node(pos, {*item_def(node).fields[replace_name], byte == 21 ? 23 : byte == 23 ? 21 : byte});
}

void load() {
  for (const Set& set : sets) register_set(set);
  register_glass("glass", "Glass", {{"cracky", 3}, {"oddly_breakable_by_hand", 3}});
  register_glass("obsidian_glass", "Obsidian Glass", {{"cracky", 3}});
  // Asks the same setting as register_shape does, so the replacing runs just when there are old
  // nodes registered for it to find.
  if (converts_old_nodes())
    register_periodic(
        {.label = "Slab replace", .nodes = {"group:slabs_replace"}, .interval = 16, .action = replace_old});
  // Worlds and recipes may still use the spelling without the underscore. The aliases cover stairs
  // and slabs, not the corners.
  register_alias("stairs:stair_pinewood", "stairs:stair_pine_wood");
  register_alias("stairs:slab_pinewood", "stairs:slab_pine_wood");
}

// The need for "default" makes load run after the blocks exist. Without it the shapes would find
// no material to take light from and no burning time, and would be registered without them.
const Module module{"stairs", {.needs = {"default"}}, load};

}  // namespace
}  // namespace brenmoor::stairs
