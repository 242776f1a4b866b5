// kyrx_stairs.cpp: stairs and slabs of bark, metal, concrete and cracked bricks.
#include "doc/doc.h"
#include "kyr_dye/kyr_dye.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_stairs/kyr_stairs.h"

namespace tarnwick::kyrx_stairs {
namespace {

using namespace kyr_stairs;

// The subname goes into the names of the nodes, while the words are put before " Stairs" and "
// Slab" in what players read.
struct Bark {
  Name subname, trunk;
  const char* words;
};
constexpr Bark barks[] = {
    {"tree_bark", "kyr_core:tree", "Oak Bark"},
    {"jungletree_bark", "kyr_core:jungletree", "Jungle Bark"},
    {"acaciatree_bark", "kyr_core:acaciatree", "Acacia Bark"},
    {"sprucetree_bark", "kyr_core:sprucetree", "Spruce Bark"},
    {"birchtree_bark", "kyr_core:birchtree", "Birch Bark"},
    {"darktree_bark", "kyr_core:darktree", "Dark Oak Bark"},
};

// The slab side is a picture of its own, because half a block can't simply show the whole tile;
// the number is the level of the pickaxey group.
struct Block {
  Name subname, source;
  int pickaxey;
  Text tile, slab_side;
  const char *stair, *slab, *double_slab;
};
constexpr Block blocks[] = {
    {"lapisblock", "kyr_core:lapisblock", 3, "kyr_core_lapis_block.png", "kyr_stairs_lapis_block_slab.png",
        "Lapis Lazuli Stairs", "Lapis Lazuli Slab", "Double Lapis Lazuli Slab"},
    {"goldblock", "kyr_core:goldblock", 4, "default_gold_block.png", "kyr_stairs_gold_block_slab.png", "Stairs of Gold",
        "Slab of Gold", "Double Slab of Gold"},
    {"ironblock", "kyr_core:ironblock", 2, "default_steel_block.png", "kyr_stairs_iron_block_slab.png",
        "Stairs of Iron", "Slab of Iron", "Double Slab of Iron"},
};

// Takes the third tile of the trunk as the only picture, so the trunk has to be registered before
// and have at least three tiles.
void register_bark(const Bark& bark) {
  // Stairs and slabs differ only in the kind, which is the group that load gives a burning time
  // to.
  const auto groups = [](Name kind) {
    return Groups{{"handy", 1}, {"axey", 1}, {"flammable", 3}, {kind, 1}, {"material_wood", 1},
        {"fire_encouragement", 5}, {"fire_flammability", 5}};
  };
  Shapes shape{
      .subname = bark.subname,
      .recipeitem = bark.trunk,
      .groups = groups("bark_stairs"),
      .images = {item_def(bark.trunk).tiles[2]},
      .stair_description = S(cat(bark.words, " Stairs").c_str()),
      .slab_description = S(cat(bark.words, " Slab").c_str()),
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .double_description = S(cat("Double ", bark.words, " Slab").c_str()),
      .corner_stair_texture_override = "woodlike",
  };
  register_stair(shape);
  // The shape is used again for the slab, so its group must be changed between the two calls.
  shape.groups = groups("bark_slab");
  register_slab(shape);
}

// Registers the slab first, with three pictures, and then changes the same shape to six for the
// stair, where the slab's side picture comes first and last.
void register_block(const Block& block) {
  const Tile tile = block.tile, side = block.slab_side;
  Shapes shape{
      .subname = block.subname,
      .recipeitem = block.source,
      .groups = Groups{{"pickaxey", block.pickaxey}},
      .images = {tile, tile, side},
      .stair_description = S(block.stair),
      .slab_description = S(block.slab),
      .double_description = S(block.double_slab),
      .corner_stair_texture_override = "woodlike",
  };
  register_slab(shape);
  shape.images = {side, tile, tile, tile, tile, side};
  register_stair(shape);
}

// Stair and slab share pictures and groups here, so one constant shape does for both.
void register_cracked_bricks() {
  const Shapes shape{
      .subname = "stonebrickcracked",
      .recipeitem = "kyr_core:stonebrickcracked",
      .groups = Groups{{"pickaxey", 1}},
      .images = {"kyr_core_stonebrick_cracked.png"},
      .stair_description = S("Cracked Stone Brick Stairs"),
      .slab_description = S("Cracked Stone Brick Slab"),
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .double_description = S("Double Cracked Stone Brick Slab"),
      .corner_stair_texture_override = "woodlike",
  };
  register_stair(shape);
  register_slab(shape);
}

// The yellow ones speak for all colours in the help.
void register_concrete(const kyr_dye::Color& color) {
  // For a colour with the id "red" this is "concrete_red", which is also the name of the block in
  // kyr_colorblocks.
  const Name subname = cat("concrete_", color.id);
  const auto text = [&](const char* before, const char* after) { return S(cat(before, color.word, after).c_str()); };
  // Has to come first, since the loop below edits the nodes that this call registers.
  register_stair_and_slab_simple(subname, cat("kyr_colorblocks:", subname), text("", " Concrete Stairs"),
      text("", " Concrete Slab"), text("Double ", " Concrete Slab"));
  // The name of a node is put together as before, subname, after: "slab" and "_double" give
  // "kyr_stairs:slab_concrete_red_double". The endings in turned belong to further nodes of the
  // same form.
  struct Form {
    const char *before, *after;
    Text title;
    std::vector<const char*> turned{};
  };
  for (const Form& form : {Form{"stair", "", S("Concrete Stairs"), {"_inner", "_outer"}},
           Form{"slab", "", S("Concrete Slab"), {"_top"}}, Form{"slab", "_double", S("Double Concrete Slab")}}) {
    const Name yellow = cat("kyr_stairs:", form.before, "_concrete_yellow", form.after),
               name = cat("kyr_stairs:", form.before, "_", subname, form.after);
    // Yellow keeps its entry and gets a title without a colour. For the others no entry is made,
    // and their names, with those of the turned nodes, lead to the yellow one of the same form.
    if (name == yellow) {
      edit_item(name).fields.set(_doc_items_entry_name(form.title));
    } else {
      edit_item(name).fields.set(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", yellow, "nodes", name);
      for (const char* turned : form.turned) doc::add_entry_alias("nodes", yellow, "nodes", cat(name, turned));
    }
  }
}

void load() {
  for (const Bark& bark : barks) register_bark(bark);
  for (const Block& block : blocks) register_block(block);
  register_cracked_bricks();
  for (const kyr_dye::Color& color : kyr_dye::colors) register_concrete(color);
  // These groups are the kinds set in register_bark, so one line covers the stairs of all six
  // barks; a slab burns for about half as long.
  register_fuel("group:bark_stairs", 15);
  register_fuel("group:bark_slab", 8);
}

// The stairs, the concrete blocks and the colours have to be there before load builds on them.
const Module module{"kyrx_stairs", {.needs = {"kyr_stairs", "kyr_colorblocks", "kyr_dye", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyrx_stairs
