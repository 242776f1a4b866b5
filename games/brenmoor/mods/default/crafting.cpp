// crafting.cpp: what the blocks and materials of the land are made of, melt into, and how long they burn.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// One log, laid anywhere in the grid, gives count planks: four from a trunk, one from the stem of
// a bush.
struct Planks {
  Name log, planks;
  int count;
};
constexpr Planks planks[] = {
    {"default:tree", "default:wood", 4},
    {"default:jungletree", "default:junglewood", 4},
    {"default:pine_tree", "default:pine_wood", 4},
    {"default:acacia_tree", "default:acacia_wood", 4},
    {"default:aspen_tree", "default:aspen_wood", 4},
    {"default:bush_stem", "default:wood", 1},
    {"default:acacia_bush_stem", "default:acacia_wood", 1},
    {"default:pine_bush_stem", "default:pine_wood", 1},
};

// Nine of them make one block, which gives them back.
struct Storage {
  // load_crafting registers both ways from one row, so nothing is gained or lost by going back and
  // forth.
  Name item, block;
};
// Rows may build on each other: nine fragments make a mese crystal and nine crystals a block of
// mese, which is thus worth 81 fragments.
constexpr Storage storage[] = {
    {"default:coal_lump", "default:coalblock"},
    {"default:steel_ingot", "default:steelblock"},
    {"default:copper_ingot", "default:copperblock"},
    {"default:tin_ingot", "default:tinblock"},
    {"default:bronze_ingot", "default:bronzeblock"},
    {"default:gold_ingot", "default:goldblock"},
    {"default:diamond", "default:diamondblock"},
    {"default:mese_crystal", "default:mese"},
    {"default:mese_crystal_fragment", "default:mese_crystal"},
    {"default:obsidian_shard", "default:obsidian"},
    {"default:snow", "default:snowblock"},
};

// Cutting keeps the amount: four of the material give four bricks, nine give nine blocks. Unlike
// Storage and Pressed, these rows get no recipe that leads back.
struct CutStone {
  Name material, brick, block;
};
constexpr CutStone cut_stones[] = {
    {"default:sandstone", "default:sandstonebrick", "default:sandstone_block"},
    {"default:desert_sandstone", "default:desert_sandstone_brick", "default:desert_sandstone_block"},
    {"default:silver_sandstone", "default:silver_sandstone_brick", "default:silver_sandstone_block"},
    {"default:obsidian", "default:obsidianbrick", "default:obsidian_block"},
    {"default:stone", "default:stonebrick", "default:stone_block"},
    {"default:desert_stone", "default:desert_stonebrick", "default:desert_stone_block"},
};

// Four of them make one, which gives them back.
struct Pressed {
  Name loose, firm;
};
// The firm item can be the material of a CutStone row: 16 sand make 4 sandstone, and these make 4
// sandstone bricks.
constexpr Pressed pressed[] = {
    {"default:sand", "default:sandstone"},
    {"default:desert_sand", "default:desert_sandstone"},
    {"default:silver_sand", "default:silver_sandstone"},
    {"default:clay_lump", "default:clay"},
    {"default:clay_brick", "default:brick"},
};

// A raw name that starts with group: stands for every item in that group, so one row turns each
// kind of sand into glass.
struct Cooking {
  Name raw, cooked;
};
constexpr Cooking cooking[] = {
    {"group:sand", "default:glass"},
    {"default:obsidian_shard", "default:obsidian_glass"},
    {"default:cobble", "default:stone"},
    {"default:mossycobble", "default:stone"},
    {"default:desert_cobble", "default:desert_stone"},
    {"default:clay_lump", "default:clay_brick"},
    {"default:copper_lump", "default:copper_ingot"},
    {"default:gold_lump", "default:gold_ingot"},
    {"default:iron_lump", "default:steel_ingot"},
    {"default:tin_lump", "default:tin_ingot"},
};

// The denser a wood, the longer it burns: aspen, pine, apple, acacia, jungle.
struct Fuel {
  Name item;
  int seconds;
};
// A row for an item itself goes before the row for its group. default:tree has no row and burns 30
// seconds as a member of group:tree, while default:aspen_tree is in the list and burns 22. A new
// wood therefore needs a row only if it should differ from its group. A coal block burns 370
// seconds, ten more than its nine lumps would one by one.
constexpr Fuel fuels[] = {
    {"default:aspen_tree", 22},
    {"default:pine_tree", 26},
    {"group:tree", 30},
    {"default:acacia_tree", 34},
    {"default:jungletree", 38},
    {"default:aspen_wood", 5},
    {"default:pine_wood", 6},
    {"group:wood", 7},
    {"default:acacia_wood", 8},
    {"default:junglewood", 9},
    {"default:fence_aspen_wood", 5},
    {"default:fence_pine_wood", 6},
    {"default:fence_wood", 7},
    {"default:fence_acacia_wood", 8},
    {"default:fence_junglewood", 9},
    {"default:fence_rail_aspen_wood", 3},
    {"default:fence_rail_pine_wood", 4},
    {"default:fence_rail_wood", 5},
    {"default:fence_rail_acacia_wood", 6},
    {"default:fence_rail_junglewood", 7},
    {"default:aspen_sapling", 4},
    {"default:pine_sapling", 5},
    {"group:sapling", 5},
    {"default:acacia_sapling", 6},
    {"default:junglesapling", 6},
    {"default:emergent_jungle_sapling", 7},
    {"default:pine_bush_stem", 6},
    {"default:bush_stem", 7},
    {"default:acacia_bush_stem", 8},
    {"default:pine_bush_sapling", 2},
    {"default:bush_sapling", 3},
    {"default:acacia_bush_sapling", 4},

    {"group:leaves", 4},
    {"default:junglegrass", 3},
    {"default:grass_1", 2},
    {"default:dry_grass_1", 2},
    {"default:fern_1", 2},
    {"default:marram_grass_1", 2},
    {"default:dry_shrub", 2},
    {"default:cactus", 15},
    {"default:large_cactus_seedling", 5},
    {"default:papyrus", 3},
    {"default:bookshelf", 30},
    {"default:ladder_wood", 7},
    {"default:sign_wall_wood", 10},
    {"default:lava_source", 60},
    {"default:coal_lump", 40},
    {"default:coalblock", 370},
    {"default:paper", 1},
    {"group:stick", 1},
};

// Builds size rows of size equal cells, so size 2 takes four items and size 3 takes nine. The
// count in output has to match that by hand where nothing should be lost.
void register_square(const std::string& output, int size, Name item) {
  const std::vector<Name> row(static_cast<std::size_t>(size), item);
  register_shaped(output, std::vector<List<Name>>(static_cast<std::size_t>(size), row));
}
// A shape of one cell, which matches wherever in the grid the item lies, as long as it lies alone.
void register_single(const std::string& output, Name item) { register_shaped(output, {{item}}); }

// Holds the shapes that fit none of the tables. Each inner list is a row of the grid from the top
// down, and `no` marks a cell that must stay empty.
void load_shapes() {
  constexpr Name no = "", stick = "group:stick", wood = "group:wood", steel = "default:steel_ingot",
                 copper = "default:copper_ingot", book = "default:book", papyrus = "default:papyrus",
                 cactus = "default:cactus";
  // Eight copper around one tin give nine bronze, as many ingots as went in. The middle cell alone
  // tells this from the copper block, which takes nine copper.
  register_shaped("default:bronze_ingot 9",
      {{copper, copper, copper}, {copper, "default:tin_ingot", copper}, {copper, copper, copper}});
  // Takes any plank, since wood names the group and not one kind.
  register_single("default:stick 4", wood);
  register_shaped("default:paper", {{papyrus, papyrus, papyrus}});
  register_shaped("default:sign_wall_wood 3", {{wood, wood, wood}, {wood, wood, wood}, {no, stick, no}});
  register_shaped("default:sign_wall_steel 3", {{steel, steel, steel}, {steel, steel, steel}, {no, stick, no}});
  register_shaped("default:ladder_wood 5", {{stick, no, stick}, {stick, stick, stick}, {stick, no, stick}});
  register_shaped("default:ladder_steel 15", {{steel, no, steel}, {steel, steel, steel}, {steel, no, steel}});
  register_shaped("default:bookshelf", {{wood, wood, wood}, {book, book, book}, {wood, wood, wood}});
  // One column of two cells: the glass has to lie right above the crystal.
  register_shaped("default:meselamp", {{"default:glass"}, {"default:mese_crystal"}});
  register_shaped("default:large_cactus_seedling", {{no, cactus, no}, {cactus, cactus, cactus}, {no, cactus, no}});
}

}  // namespace

void load_crafting() {
  // The output is written as text, name and count, such as "default:wood 4".
  for (const Planks& row : planks) register_single(cat(row.planks, " ", row.count), row.log);
  for (const Storage& row : storage) {
    register_square(row.block.str(), 3, row.item);
    // The way back: a block laid down alone gives its nine items again.
    register_single(cat(row.item, " 9"), row.block);
  }
  // Stands outside the Storage table because it has no way back: the big sapling can't be split
  // into nine small ones.
  register_square("default:emergent_jungle_sapling", 3, "default:junglesapling");
  for (const CutStone& row : cut_stones) {
    register_square(cat(row.brick, " 4"), 2, row.material);
    register_square(cat(row.block, " 9"), 3, row.material);
  }
  for (const Pressed& row : pressed) {
    register_square(row.firm.str(), 2, row.loose);
    register_single(cat(row.loose, " 4"), row.firm);
  }
  load_shapes();
  // Two worn tools of a kind make one with the life of both and 2 percent of a full life on top;
  // the minus sign makes it a bonus. Two picks with wear 40000 have 25536 left each, together
  // 51072, and with the bonus of 1310 the mended one has 52382 left, a wear of 13154.
  register_repair(-0.02);
  // The result comes first here, the other way round than in a Cooking row. Both are names, so the
  // compiler wouldn't notice if they were swapped.
  for (const Cooking& row : cooking) register_cooking(row.cooked, row.raw);
  for (const Fuel& row : fuels) register_fuel(row.item, row.seconds);
}

}  // namespace brenmoor::default_
