// kyr_blackstone.cpp: blackstone and basalt, which also form where lava meets ice, and the blue fire of soul blocks.
#include "engine/mapgen/hardening.h"
#include "kyr_core/kyr_core.h"
#include "kyr_fire/kyr_fire.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_stairs/kyr_stairs.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_torches/kyr_torches.h"
#include "kyr_util/kyr_util.h"
#include "kyr_walls/kyr_walls.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_blackstone {
namespace {

constexpr Name
    blackstone = "kyr_blackstone:blackstone",
    gilded = "kyr_blackstone:blackstone_gilded", nether_gold = "kyr_blackstone:nether_gold",
    polished = "kyr_blackstone:blackstone_polished", chiseled = "kyr_blackstone:blackstone_chiseled_polished",
    bricks = "kyr_blackstone:blackstone_brick_polished", basalt = "kyr_blackstone:basalt",
    basalt_polished = "kyr_blackstone:basalt_polished", soul_fire = "kyr_blackstone:soul_fire",
    quartz_block = "kyr_nether:quartz_block";

// Without a side they look the same all around.
struct Stone {
  // top also covers the bottom, see register_stones(). A group with rating 0, as from {}, adds
  // nothing.
  Name name;
  const char* description;
  double hardness, blast_resistance;
  Group group;
  const char *top, *side;
};
constexpr Stone stones[] = {
    {blackstone, "Blackstone", 1.5, 6, {"cobble", 1}, "kyr_blackstone_top.png", "kyr_blackstone_side.png"},
    {gilded, "Gilded Blackstone", 1.5, 6, {"xp", 1}, "kyr_blackstone_gilded.png", nullptr},
    {nether_gold, "Nether Gold Ore", 3, 3, {"xp", 1}, "kyr_nether_gold_ore.png", nullptr},
    {basalt_polished, "Polished Basalt", 1.25, 4.2, {}, "kyr_blackstone_basalt_top_polished.png",
        "kyr_blackstone_basalt_side_polished.png"},
    {basalt, "Basalt", 1.25, 4.2, {}, "kyr_blackstone_basalt_top.png", "kyr_blackstone_basalt_side.png"},
    {"kyr_blackstone:basalt_smooth", "Smooth Basalt", 1.25, 4.2, {}, "kyr_blackstone_basalt_smooth.png", nullptr},
    {polished, "Polished Blackstone", 2, 6, {}, "kyr_blackstone_polished.png", nullptr},
    {chiseled, "Chiseled Polished Blackstone", 1.5, 6, {}, "kyr_blackstone_chiseled_polished.png", nullptr},
    {bricks, "Polished Blackstone Bricks", 1.5, 6, {}, "kyr_blackstone_polished_bricks.png", nullptr},
    {"kyr_blackstone:quartz_brick", "Quartz Bricks", 0.8, 0.8, {}, "kyr_backstone_quartz_bricks.png", nullptr},
};

// At most one entry drops, and they are tried in order. Each nugget entry has a chance of 1 in 40,
// so some nuggets come in about 1 - (39/40)^4 = 9.6 percent of cases; otherwise the last entry,
// without a chance of its own, gives the block itself.
void make_gilded(ItemDef& def) {
  def.drop = {1,
      {{{"kyr_core:gold_nugget 2"}, 40}, {{"kyr_core:gold_nugget 3"}, 40}, {{"kyr_core:gold_nugget 4"}, 40},
          {{"kyr_core:gold_nugget 5"}, 40}, {{gilded}}}};
  def.fields.add(_kyr_silk_touch_drop(true));
  def.fields.add(_kyr_fortune_drop(FortuneDrop{
      .discrete_uniform_distribution = true,
      .items = {"kyr_core:gold_nugget"},
      .min_count = 2,
      .max_count = 5,
      .cap = 5,
  }));
}

// Works like the list in make_gilded() but with 1 in 5 for each entry: all four fail in (4/5)^4 =
// 41 percent of cases, and then the last gives 2 nuggets. The order matters, as an entry without a
// chance would hide those after it.
void make_nether_gold(ItemDef& def) {
  def.drop = {1,
      {{{"kyr_core:gold_nugget 6"}, 5}, {{"kyr_core:gold_nugget 5"}, 5}, {{"kyr_core:gold_nugget 4"}, 5},
          {{"kyr_core:gold_nugget 3"}, 5}, {{"kyr_core:gold_nugget 2"}}}};
  def.fields.add(_kyr_silk_touch_drop(true));
  def.fields.add(_kyr_fortune_drop(kyr_core::fortune_drop_ore()));
}

// Columns stand upright or lie, as they were placed.
void make_column(ItemDef& def) {
  // The direction is kept in the node's byte, which both placing and the screwdriver turn.
  def.byte_kind = ByteKind::facing;
  def.on_place = kyr_util::rotate_axis;
  def.fields.add(on_rotate(screwdriver::rotate_3way));
}

void register_stones() {
  for (const Stone& stone : stones) {
    const Tile top = stone.top;
    ItemDef def{
        .description = S(stone.description),
        .groups = {{"cracky", 3}, {"pickaxey", 1}, {"material_stone", 1}},
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .tiles = stone.side ? List<Tile>{top, top, stone.side} : List<Tile>{top},
        .ground_content = false,
        .fields = {_kyr_hardness(stone.hardness), _kyr_blast_resistance(stone.blast_resistance)},
    };
    if (stone.group.rating) def.groups.add(stone.group);
    // These come after the common definition because they replace its drop or add to its fields.
    if (stone.name == gilded) make_gilded(def);
    if (stone.name == nether_gold) make_nether_gold(def);
    if (stone.name == basalt || stone.name == basalt_polished) make_column(def);
    register_node(stone.name, def);
  }
}

// Souls

bool feeds_soul_fire(Pos ground) { return group(get_node(ground), "soul_block"); }

void register_soul_blocks() {
  register_node("kyr_blackstone:soul_soil",
      ItemDef{
          .description = S("Soul Soil"),
          .groups = {{"cracky", 3}, {"handy", 1}, {"shovely", 1}, {"soul_block", 1}},
          .sounds = kyr_sounds::node_sound_sand_defaults(),
          .tiles = {"kyr_blackstone_soul_soil.png"},
          .ground_content = false,
          .after_destruct = kyr_fire::put_out_eternal_fire,
          .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5)},
      });

  // Starts as a copy of the eternal fire and changes only what differs, so kyr_fire must have
  // registered it before.
  ItemDef fire = item_def(kyr_fire::eternal_fire);
  fire.description = S("Eternal Soul Fire");
  fire.inventory_image = "soul_fire_basic_flame.png";
  fire.tiles = {Tile("soul_fire_basic_flame_animated.png", 16, 16, 1)};
  fire.light_source = 10;
  fire.ground_content = false;
  fire.damage_per_second = 2;
  fire.on_construct = [](Pos pos) {
    // Soul fire set on anything but a soul block vanishes at once.
    if (!feeds_soul_fire(pos.below())) swap_node(pos, {"air", 0});
  };
  fire.after_destruct = [](Pos pos) {  // on a flame that burns on souls more may stand
    // By now the flame is gone, so this looks at what stands in its place. If that is a soul
    // block, the fire is not put out.
    if (!feeds_soul_fire(pos)) kyr_fire::put_out_eternal_fire(pos);
  };
  fire.fields.set(_kyr_hardness(0));
  register_node(soul_fire, fire);

  ItemDef& ordinary = edit_item(kyr_fire::fire);
  // The earlier handler is captured and called in either case; without that, ordinary fire would
  // lose what it does when it starts. The swap comes first, so the handler finds soul fire already
  // in place above a soul block.
  ordinary.on_construct = [begin = ordinary.on_construct](Pos pos) {
    if (feeds_soul_fire(pos.below())) swap_node(pos, {soul_fire, 0});
    begin(pos);
  };

  kyr_torches::register_torch({
      .name = "soul_torch",
      .description = S("Soul Torch"),
      .doc_items_longdesc =
          S("Torches are light sources which can be placed at the side or on the top of most blocks."),
      .icon = "soul_torch_on_floor.png",
      .tiles = {Tile("soul_torch_on_floor_animated.png", 16, 16, 3.3)},
      .light = 12,
      .groups = {{"dig_immediate", 3}, {"deco_block", 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .particles = true,
      .flame_type = 2,
  });
}

// Stairs, slabs, the wall and recipes

struct Shape {
  // recipeitem is the full block, from which the tiles are taken too; subname goes into the names
  // of the shapes.
  Name subname, recipeitem;
  const char *stair, *slab, *double_slab;
};
constexpr Shape shapes[] = {
    {"blackstone", blackstone, "Blackstone Stair", "Blackstone Slab", "Double Blackstone Slab"},
    {"blackstone_polished", polished, "Polished Blackstone Stair", "Polished Blackstone Slab",
        "Double Polished Blackstone Slab"},
    {"blackstone_chiseled_polished", chiseled, "Chiseled Polished Blackstone Stair",
        "Chiseled Polished Blackstone Slab", "Double Chiseled Polished Blackstone Slab"},
    {"blackstone_brick_polished", bricks, "Polished Blackstone Brick Stair", "Polished Blackstone Brick Slab",
        "Double Polished Blackstone Brick Slab"},
};

void register_shapes() {
  // The tiles are read from the registered blocks, so register_stones() has to run first. Hardness
  // 2 and blast resistance 6 hold for all shapes, even where the block itself has a hardness of
  // 1.5.
  for (const Shape& shape : shapes)
    kyr_stairs::register_stair_and_slab({
        .subname = shape.subname,
        .recipeitem = shape.recipeitem,
        .groups = Groups{{"cracky", 3}, {"pickaxey", 1}, {"material_stone", 1}},
        .images = item_def(shape.recipeitem).tiles,
        .stair_description = S(shape.stair),
        .slab_description = S(shape.slab),
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .blast_resistance = 6.0,
        .hardness = 2.0,
        .double_description = S(shape.double_slab),
    });
  kyr_walls::register_wall({.name = "kyr_blackstone:wall", .description = S("Blackstone Wall"), .source = blackstone});
}

struct Cut {
  Name from, to;
};
// Each cut gives one piece for one. Chiseled blocks and bricks are cut from polished blackstone,
// so plain blackstone gets there in two steps.
constexpr Cut cuts[] = {{basalt, basalt_polished}, {blackstone, polished}, {polished, chiseled}, {polished, bricks},
    {quartz_block, "kyr_blackstone:quartz_brick"}};

void register_recipes() {
  // Four blocks in a square give four of the next kind, so no material is lost; the chiseled
  // recipe likewise turns two into two.
  const auto square = [](Name item) { return List<List<Name>>{{item, item}, {item, item}}; };
  register_shaped("kyr_blackstone:blackstone_polished 4", square(blackstone));
  register_shaped("kyr_blackstone:basalt_polished 4", square(basalt));
  register_shaped("kyr_blackstone:blackstone_chiseled_polished 2", {{polished}, {polished}});
  register_shaped("kyr_blackstone:blackstone_brick_polished 4", square(polished));
  register_shaped("kyr_blackstone:quartz_brick 4", square(quartz_block));
  // From top to bottom: coal, a stick and a soul block, for four torches.
  register_shaped("kyr_blackstone:soul_torch 4", {{"group:coal"}, {"kyr_core:stick"}, {"group:soul_block"}});
  register_cooking("kyr_core:gold_ingot", nether_gold, 10);
  register_cooking("kyr_core:gold_ingot", gilded, 10);
  register_cooking("kyr_nether:quartz_smooth", quartz_block, 10);
  for (const Cut& cut : cuts) kyr_stonecutter::register_recipe(cut.from, cut.to, 1);
}

// Lava and ice. The ice under lava hardens with it; flowing lava hardens beside and under ice, which stays.

struct Cooling {
  const char* label;
  Name ice, result;
};
// The kind of ice decides the rock. load() hands out references to these entries, which hold
// because the array lives as long as the program.
constexpr Cooling coolings[] = {
    {"Lava cooling (basalt)", "kyr_core:ice", basalt},
    {"Lava cooling (blackstone)", "kyr_core:packed_ice", blackstone},
};

// An empty name for anything that is not lava.
Name rock_of(const Node& node) { return group(node, "lava") ? basalt : Name{}; }

// Looks at the 27 nodes around and including the lava. d points from the lava to the ice, and
// aside is the number of horizontal steps between them.
void cool(Pos lava, bool flows, const Cooling& cooling) {
  for (const Pos ice : find_nodes(lava - Pos{1, 1, 1}, lava + Pos{1, 1, 1}, {cooling.ice})) {
    const Pos d = ice - lava;
    const int aside = std::abs(d.x) + std::abs(d.z);
    // Ice straight below turns to rock itself, under still lava as well as flowing.
    if (aside == 0 && d.y < 0) set_node(ice, {cooling.result});
    else if (flows && aside == (d.y == 0 ? 1 : 0)) harden(lava, cooling.result, rock_of);
  }
}

// The stones come first because register_shapes() reads their tiles.
void load() {
  register_stones();
  register_soul_blocks();
  register_shapes();
  register_recipes();
  // One periodic action for each kind of ice. Whether the lava flows is looked up from the node at
  // each run, since the group covers still and flowing lava alike.
  for (const Cooling& cooling : coolings)
    register_periodic({
        .label = cooling.label,
        .nodes = {"group:lava"},
        .neighbours = {cooling.ice},
        .interval = 1,
        .min_y = kyr_vars::vars().mg_end_min,
        .action =
            [&cooling](Pos pos, const Node& lava) { cool(pos, item_def(lava).liquid == Liquid::flowing, cooling); },
    });
}

// The definitions copied, edited or read at load time, such as those of fire, must exist before
// load() runs; needs lists the modules that have to come before.
const Module module{"kyr_blackstone",
    {
        .needs = {"kyr_core", "kyr_nether", "kyr_fire", "kyr_stairs", "kyr_walls", "kyr_torches", "kyr_stonecutter",
            "screwdriver"},
    },
    load};

}  // namespace
}  // namespace tarnwick::kyr_blackstone
