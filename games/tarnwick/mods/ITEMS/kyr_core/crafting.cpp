// crafting.cpp: the recipes of the base blocks and materials.
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

// One tree goes by two names: `prefix` builds the trunk and the planks, `species` the stripped
// forms. Dark oak has kyr_core:darktree and kyr_core:darkwood, but kyr_core:stripped_dark_oak.
struct Wood {
  const char *prefix, *species;
};
constexpr Wood woods[] = {{"", "oak"}, {"dark", "dark_oak"}, {"jungle", "jungle"}, {"acacia", "acacia"},
    {"spruce", "spruce"}, {"birch", "birch"}};

void register_planks() {
  for (const Wood& wood : woods) {
    const std::string trunk = cat("kyr_core:", wood.prefix, "tree"), stripped = cat("kyr_core:stripped_", wood.species);
    // Trunk, bark and their stripped forms are worth the same four planks, which makes 6 x 4 = 24
    // recipes.
    for (const Name log : {Name(trunk), Name(trunk + "_bark"), Name(stripped), Name(stripped + "_bark")})
      register_shaped(cat("kyr_core:", wood.prefix, "wood 4"), {{log}});
  }
}

// The output is a text rather than a name because it may end in a count, as in
// "kyr_core:stonebrick 4".
void register_square(Text output, Name of) { register_shaped(output, {{of, of}, {of, of}}); }
void register_full_grid(Text output, Name of) { register_shaped(output, {{of, of, of}, {of, of, of}, {of, of, of}}); }
// The grid isn't mirrored by itself.
void register_checkered(Text output, Name one, Name other) {
  register_shaped(output, {{one, other}, {other, one}});
  register_shaped(output, {{other, one}, {one, other}});
}

// Nine make one, and one makes nine.
struct Store {
  Name item, block;
};
// Rows can build on each other: nine nuggets make an ingot and nine ingots a block, so a block of
// iron holds 81 nuggets. Nothing is lost on the way, since register_shapes adds both directions
// for each row.
constexpr Store stores[] = {
    {"kyr_core:coal_lump", "kyr_core:coalblock"},
    {"kyr_core:charcoal_lump", "kyr_core:charcoalblock"},
    {"kyr_core:iron_ingot", "kyr_core:ironblock"},
    {"kyr_core:gold_ingot", "kyr_core:goldblock"},
    {"kyr_core:lapis", "kyr_core:lapisblock"},
    {"kyr_core:emerald", "kyr_core:emeraldblock"},
    {"kyr_core:diamond", "kyr_core:diamondblock"},
    {"kyr_bone_meal:bone_meal", "kyr_core:bone_block"},
    {"kyr_core:iron_nugget", "kyr_core:iron_ingot"},
    {"kyr_core:gold_nugget", "kyr_core:gold_ingot"},
};

struct Square {
  const char* output;
  Name of;
};
// Where the output ends in 4, four blocks are reworked into as many; without a number, four become
// one. Unlike `stores`, these rows get no recipe back.
constexpr Square squares[] = {
    {"kyr_core:sandstonesmooth 4", "kyr_core:sandstone"},
    {"kyr_core:redsandstonesmooth 4", "kyr_core:redsandstone"},
    {"kyr_core:granite_smooth 4", "kyr_core:granite"},
    {"kyr_core:andesite_smooth 4", "kyr_core:andesite"},
    {"kyr_core:diorite_smooth 4", "kyr_core:diorite"},
    {"kyr_core:sandstone", "kyr_core:sand"},
    {"kyr_core:redsandstone", "kyr_core:redsand"},
    {"kyr_core:clay", "kyr_core:clay_lump"},
    {"kyr_core:brick_block", "kyr_core:brick"},
    {"kyr_core:stonebrick 4", "kyr_core:stone"},
    {"kyr_core:snowblock", "kyr_throwing:snowball"},
};

void register_shapes() {
  for (const Store& store : stores) {
    register_full_grid(store.block, store.item);
    register_shaped(cat(store.item, " 9"), {{store.block}});
  }
  for (const Square& square : squares) register_square(square.output, square.of);
  register_checkered("kyr_core:coarse_dirt 4", "kyr_core:dirt", "kyr_core:gravel");
  register_checkered("kyr_core:diorite 2", "kyr_core:cobble", "kyr_nether:quartz");
  register_full_grid("kyr_core:packed_ice", "kyr_core:ice");

  // A name with `group:` lets planks of different trees mix in one grid; the others ask for
  // exactly that item.
  const Name reeds = "kyr_core:reeds", stick = "kyr_core:stick", wood = "group:wood", gold = "kyr_core:gold_ingot",
             snow = "kyr_core:snowblock";
  register_shaped("kyr_core:stick 4", {{wood}, {wood}});
  register_shaped("kyr_core:paper 3", {{reeds, reeds, reeds}});
  register_shaped("kyr_core:ladder 3", {{stick, "", stick}, {stick, stick, stick}, {stick, "", stick}});
  register_shaped("kyr_core:apple_gold", {{gold, gold, gold}, {gold, "kyr_core:apple", gold}, {gold, gold, gold}});
  register_shaped("kyr_core:sugar", {{reeds}});
  register_shaped("kyr_core:bowl 4", {{wood, "", wood}, {"", wood, ""}});
  register_shaped("kyr_core:snow 6", {{snow, snow, snow}});
}

void register_mixtures() {
  register_shapeless("kyr_core:mossycobble", {"kyr_core:cobble", "kyr_core:vine"});
  register_shapeless("kyr_core:stonebrickmossy", {"kyr_core:stonebrick", "kyr_core:vine"});
  // Granite takes two steps from cobblestone: the checkered grid makes two diorite from two
  // cobblestones and two quartz, then each diorite needs one more quartz here.
  register_shapeless("kyr_core:granite", {"kyr_core:diorite", "kyr_nether:quartz"});
  register_shapeless("kyr_core:andesite 2", {"kyr_core:diorite", "kyr_core:cobble"});
}

// The input stands first here but second in register_cooking. Both are names, so a swapped pair
// would compile and smelt backwards.
struct Cooked {
  Name input, output;
};
// Cobblestone can go through twice, to stone and then to smooth stone. Group inputs cover several
// blocks at once, so red sand becomes glass too.
constexpr Cooked cooked[] = {
    {"group:sand", "kyr_core:glass"},
    {"kyr_core:cobble", "kyr_core:stone"},
    {"kyr_core:stone", "kyr_core:stone_smooth"},
    {"kyr_core:stonebrick", "kyr_core:stonebrickcracked"},
    {"kyr_core:stone_with_iron", "kyr_core:iron_ingot"},
    {"kyr_core:stone_with_gold", "kyr_core:gold_ingot"},
    {"kyr_core:clay_lump", "kyr_core:brick"},
    {"group:tree", "kyr_core:charcoal_lump"},
    {"kyr_core:stone_with_coal", "kyr_core:coal_lump"},
    {"kyr_core:stone_with_diamond", "kyr_core:diamond"},
    {"kyr_core:stone_with_emerald", "kyr_core:emerald"},
    {"kyr_core:stone_with_lapis", "kyr_core:lapis"},
    {"kyr_mobitems:iron_horse_armor", "kyr_core:iron_nugget"},
    {"kyr_mobitems:gold_horse_armor", "kyr_core:gold_nugget"},
};

// Seconds of burning. At the 10 seconds that each row of `cooked` takes, a lump of coal is enough
// for 8 items and one plank block for 1.5.
struct Fuel {
  Name item;
  double seconds;
};
// A block of coal burns for 800 seconds, more than the 9 x 80 = 720 of the lumps that went into
// it.
constexpr Fuel fuels[] = {
    {"kyr_core:coalblock", 800},
    {"kyr_core:charcoalblock", 800},
    {"kyr_core:coal_lump", 80},
    {"kyr_core:charcoal_lump", 80},
    {"group:tree", 15},
    {"group:bark", 15},
    {"kyr_core:ladder", 15},
    {"group:wood", 15},
    {"group:sapling", 5},
    {"kyr_core:bowl", 5},
    {"kyr_core:stick", 5},
};

}  // namespace

void load_crafting() {
  register_planks();
  register_shapes();
  register_mixtures();
  for (const Cooked& c : cooked) register_cooking(c.output, c.input, 10);
  for (const Fuel& fuel : fuels) register_fuel(fuel.item, fuel.seconds);
  register_repair(-repair);
}

}  // namespace tarnwick::kyr_core
