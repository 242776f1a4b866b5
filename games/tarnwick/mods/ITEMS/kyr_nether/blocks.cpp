// blocks.cpp: what the underworld is made of, and what players make of that.
#include "doc/doc.h"
#include "engine/defs/harm.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_core/kyr_core.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_fire/kyr_fire.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"
#include "kyr_nether/parts.h"

namespace tarnwick::kyr_nether {
namespace {

// Names that the tables and recipes below share. The wart item is the one among them that is
// registered elsewhere, in nether_wart.cpp.
constexpr Name
    glowstone_dust = "kyr_nether:glowstone_dust",
    quartz = "kyr_nether:quartz", brick = "kyr_nether:netherbrick", wart = "kyr_nether:nether_wart_item",
    scrap = "kyr_nether:netherite_scrap", ingot = "kyr_nether:netherite_ingot",
    quartz_block = "kyr_nether:quartz_block";

void register_ores() {
  // At most one drop entry is taken, tried in order: 4 dust in 1 of 3 cases, else 3 dust in 1 of
  // 3, else 2. That makes 4 in 3/9, 3 in 2/9 and 2 in 4/9 of the cases. The sure entry must stay
  // last, or the others would not get their turn.
  register_node("kyr_nether:glowstone",
      ItemDef{
          .description = S("Glowstone"),
          .groups = {{"handy", 1}, {"building_block", 1}, {"material_glass", 1}},
          .sounds = kyr_sounds::node_sound_glass_defaults(),
          .tiles = {"kyr_nether_glowstone.png"},
          .light_passes = true,
          .light_source = 14,
          .drop = {1, {{{"kyr_nether:glowstone_dust 4"}, 3}, {{"kyr_nether:glowstone_dust 3"}, 3},
                          {{"kyr_nether:glowstone_dust 2"}}}},
          .fields = {_kyr_hardness(0.3), _kyr_blast_resistance(0.3), _kyr_silk_touch_drop(true),
              _kyr_fortune_drop(FortuneDrop{
                  .discrete_uniform_distribution = true,
                  .items = {glowstone_dust},
                  .min_count = 2,
                  .max_count = 4,
                  .cap = 4,
              }),
              _doc_items_longdesc(S("Glowstone is a naturally glowing block which is home to the underworld."))},
      });
  // Digging gives the quartz item, the same that cooking the ore yields in register_recipes; silk
  // touch gives the ore itself.
  register_node("kyr_nether:quartz_ore",
      ItemDef{
          .description = S("Nether Quartz Ore"),
          .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}, {"xp", 3}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_nether_quartz_ore.png"},
          .drop = "kyr_nether:quartz",
          .fields = {_kyr_hardness(3), _kyr_blast_resistance(3), _kyr_silk_touch_drop(true),
              _kyr_fortune_drop(kyr_core::fortune_drop_ore()),
              _doc_items_longdesc(
                  S("This ore holds nether quartz. It is common in the underworld, wherever there is netherrack."))},
      });
  // There is no drop field, so the block drops itself, and scrap has to be won from it by cooking.
  // It asks for pickaxey 4, where quartz ore is content with 1.
  register_node("kyr_nether:ancient_debris",
      ItemDef{
          .description = S("Ancient Debris"),
          .groups = {{"pickaxey", 4}, {"building_block", 1}, {"material_stone", 1}, {"xp", 0},
              {"blast_furnace_smeltable", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_nether_ancient_debris_top.png", "kyr_nether_ancient_debris_side.png"},
          .fields = {_kyr_hardness(30), _kyr_blast_resistance(1200), _kyr_silk_touch_drop(true),
              _doc_items_longdesc(S("Ancient debris lies in the underworld and is very, very rare."))},
      });
  // Nine ingots make this block and the block gives nine back, so it stores them without loss.
  // Like the ingot it is in the fire_immune group.
  register_node("kyr_nether:netheriteblock",
      ItemDef{
          .description = S("Netherite Block"),
          .groups = {{"pickaxey", 4}, {"building_block", 1}, {"material_stone", 1}, {"xp", 0}, {"fire_immune", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_nether_netheriteblock.png"},
          .fields = {_kyr_hardness(50), _kyr_blast_resistance(1200), _kyr_silk_touch_drop(true),
              _doc_items_longdesc(S("The netherite block is very hard. It is made of 9 netherite ingots."))},
      });
}

// Magma burns the feet, but not those of careful or well protected people.
void burn_feet(Pos, const Node&, Player player) {
  // Any one of these spares the player: sneaking, being dead already, frost walker on the item in
  // slot 5 of the armor list, or the fire resistance effect. The health check keeps a dead player
  // from being hurt again.
  if (player.holds(Key::sneak) || player.health() <= 0 ||
      kyr_enchanting::has_enchantment(player.inventory().get("armor", 5), "frost_walker") ||
      kyr_potions::has_effect(player, "fire_resistance"))
    return;
  // One point for each call; the type hands the cause on to the damage code.
  kyr_util::deal_damage(player, 1, {.type = "hot_floor"});
}

void register_ground() {
  // The two fire hooks belong together: igniting the block lights an eternal fire, and removing
  // the block puts it out. Without the second, a fire that does not die by itself could outlast
  // its ground.
  register_node("kyr_nether:netherrack",
      ItemDef{
          .description = S("Netherrack"),
          .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}, {"rover_takable", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_nether_netherrack.png"},
          .after_destruct = kyr_fire::put_out_eternal_fire,
          .fields = {_kyr_hardness(0.4), _kyr_blast_resistance(0.4), _on_ignite(kyr_fire::light_eternal_fire),
              _doc_items_longdesc(
                  S("Netherrack is the stone of the underworld. A fire that is started on it becomes eternal."))},
      });
  // Shares the fire hooks of netherrack and adds burn_feet for whoever walks over it.
  register_node("kyr_nether:magma",
      ItemDef{
          .description = S("Magma Block"),
          .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}, {"fire", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {Tile("kyr_nether_magma.png", 32, 32, 1.5)},
          .light_source = 3,
          .after_destruct = kyr_fire::put_out_eternal_fire,
          .on_walk_over = burn_feet,
          .fields = {hurts_within(0.5), _kyr_hardness(0.5), _kyr_blast_resistance(0.5),
              _on_ignite(kyr_fire::light_eternal_fire), _tt_help(colored(kyr_colors::YELLOW, S("Burns your feet"))),
              _doc_items_longdesc(S("Magma blocks are hot: whoever stands on them is hurt, unless fire resistance "
                                    "protects them. A fire that is started on magma becomes eternal."))},
      });
  // The collision box ends at 0.5 - 2/16 = 0.375, so feet sink in by two sixteenths of a node. The
  // 16.0 matters, as 2 / 16 in integers would be 0. The soil_nether_wart group is what plant and
  // grow in nether_wart.cpp look for.
  register_node("kyr_nether:soul_sand",
      ItemDef{
          .description = S("Soul Sand"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"building_block", 1}, {"soil_nether_wart", 1}, {"material_sand", 1},
              {"soul_block", 1}},
          .sounds = kyr_sounds::node_sound_sand_defaults(),
          .tiles = {"kyr_nether_soul_sand.png"},
          .collision_box = {{-0.5, -0.5, -0.5, 0.5, 0.5 - 2 / 16.0, 0.5}},
          .after_destruct = kyr_fire::put_out_eternal_fire,
          .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _tt_help(S("Reduces walking speed")),
              _doc_items_longdesc(S("Soul sand is found in the underworld. One walks slowly on it, and more slowly "
                                    "still when it lies on ice, packed ice or a slime block."))},
      });
  // ground_content is off, as for the building blocks, so that cave generation does not carve the
  // block away.
  register_node("kyr_nether:nether_wart_block",
      ItemDef{
          .description = S("Nether Wart Block"),
          .groups = {{"handy", 1}, {"hoey", 7}, {"swordy", 1}, {"building_block", 1}, {"compostability", 85}},
          .sounds = kyr_sounds::node_sound_leaves_defaults(
              {.footstep = {"default_dirt_footstep", 0.7}, .dug = {"default_dirt_footstep", 1.5}}),
          .tiles = {"kyr_nether_nether_wart_block.png"},
          .ground_content = false,
          .fields = {_kyr_hardness(1), _kyr_blast_resistance(1),
              _doc_items_longdesc(S("A nether wart block is purely ornamental. It is made from nether wart."))},
      });
}

// One row of the table below. A kind that is not empty becomes one more group of the block, with
// value 1. The last three are the middle parts of texture names, without prefix and ending.
struct Block {
  Name name;
  const char* description;
  double hardness, blast_resistance;
  Name kind;
  const char *top, *bottom, *side;
};
// The smooth block borrows the bottom texture of the quartz block for all its sides, so a change
// to that image shows on both.
constexpr Block building_blocks[] = {
    {"kyr_nether:nether_brick", "Nether Brick Block", 2, 6, "", "nether_brick", "nether_brick", "nether_brick"},
    {"kyr_nether:red_nether_brick", "Red Nether Brick Block", 2, 6, "", "red_nether_brick", "red_nether_brick",
        "red_nether_brick"},
    {quartz_block, "Block of Quartz", 0.8, 0.8, "quartz_block", "quartz_block_top", "quartz_block_bottom",
        "quartz_block_side"},
    {"kyr_nether:quartz_chiseled", "Chiseled Quartz Block", 0.8, 0.8, "quartz_block", "quartz_chiseled_top",
        "quartz_chiseled_top", "quartz_chiseled_side"},
    {"kyr_nether:quartz_pillar", "Pillar Quartz Block", 0.8, 0.8, "quartz_block", "quartz_pillar_top",
        "quartz_pillar_top", "quartz_pillar_side"},
    {"kyr_nether:quartz_smooth", "Smooth Quartz", 2, 6, "quartz_block", "quartz_block_bottom", "quartz_block_bottom",
        "quartz_block_bottom"},
};

void register_building_blocks() {
  // Completes a texture name: "quartz_block_top" becomes "kyr_nether_quartz_block_top.png".
  const auto face = [](const char* texture) { return Tile(cat("kyr_nether_", texture, ".png")); };
  for (const Block& block : building_blocks) {
    ItemDef def{
        .description = S(block.description),
        .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}},
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .tiles = {face(block.top), face(block.bottom), face(block.side)},
        .ground_content = false,
        .fields = {_kyr_hardness(block.hardness), _kyr_blast_resistance(block.blast_resistance),
            _doc_items_longdesc(doc::sub::items::temp::build())},
    };
    if (!block.kind.empty()) def.groups.add({block.kind, 1});
    // The pillar has a direction, so its parameter byte stores the facing. Placing turns it to an
    // axis, and the screwdriver steps through three ways. The other blocks of the table need none
    // of this.
    if (block.name == "kyr_nether:quartz_pillar") {
      def.byte_kind = ByteKind::facing;
      def.on_place = kyr_util::rotate_axis;
      def.fields.add(on_rotate(screwdriver::rotate_3way));
    }
    register_node(block.name, def);
  }
}

// There is room for two groups. A row with one leaves the second entry blank, and groups_in gets
// the whole array; a third group would need a larger array.
struct Item {
  Name name;
  const char *description, *image;
  Group groups[2];
  const char* longdesc;
};
// The wart item is not in this table because it needs an on_place of its own, which
// nether_wart.cpp gives it.
constexpr Item items[] = {
    {glowstone_dust, "Glowstone Dust", "kyr_nether_glowstone_dust.png", {{"craftitem", 1}, {"brewitem", 1}},
        "Glowstone dust comes out of broken glowstone. It is mainly used for crafting."},
    {quartz, "Nether Quartz", "kyr_nether_quartz.png", {{"craftitem", 1}},
        "Nether quartz is a versatile crafting ingredient."},
    {scrap, "Netherite Scrap", "kyr_nether_netherite_scrap.png", {{"craftitem", 1}, {"fire_immune", 1}},
        "Netherite scrap is an ingredient of netherite ingots."},
    {ingot, "Netherite Ingot", "kyr_nether_netherite_ingot.png", {{"craftitem", 1}, {"fire_immune", 1}},
        "Netherite ingots upgrade items to netherite at a smithing table."},
    {brick, "Nether Brick", "kyr_nether_netherbrick.png", {{"craftitem", 1}},
        "Nether bricks are the main ingredient of nether brick blocks and nether fences."},
};

// Turns each row into a craftitem. The texts are translated here, so the table can stay constexpr.
void register_items() {
  for (const Item& item : items)
    register_craftitem(item.name,
        ItemDef{
            .description = S(item.description),
            .groups = groups_in(item.groups),
            .inventory_image = item.image,
            .fields = {_doc_items_longdesc(S(item.longdesc))},
        });
}

void register_recipes() {
  // The usual shapes: square is 2 by 2 and takes 4 of an item, full is 3 by 3 and takes 9.
  const auto square = [](Name item) { return List<List<Name>>{{item, item}, {item, item}}; };
  const auto full = [](Name item) {
    return List<List<Name>>{{item, item, item}, {item, item, item}, {item, item, item}};
  };
  register_shaped("kyr_nether:quartz_block", square(quartz));
  // Two quartz blocks, one above the other, give two pillars. The number in the result is the
  // count of the stack.
  register_shaped("kyr_nether:quartz_pillar 2", {{quartz_block}, {quartz_block}});
  register_shaped("kyr_nether:glowstone", square(glowstone_dust));
  register_shaped("kyr_nether:magma", square("kyr_mobitems:magma_cream"));
  register_shaped("kyr_nether:nether_brick", square(brick));
  // A shaped recipe cares about places, so both diagonals are registered: wart at the top left or
  // at the top right. The wart item itself is registered later, since load_blocks runs before
  // load_nether_wart.
  register_shaped("kyr_nether:red_nether_brick", {{wart, brick}, {brick, wart}});
  register_shaped("kyr_nether:red_nether_brick", {{brick, wart}, {wart, brick}});
  register_shaped("kyr_nether:nether_wart_block", full(wart));
  constexpr Name gold = "kyr_core:gold_ingot";
  // Four scrap and four gold ingots in any arrangement give one ingot. A netherite block therefore
  // costs 36 of each.
  register_shapeless("kyr_nether:netherite_ingot", {scrap, scrap, scrap, scrap, gold, gold, gold, gold});
  register_shaped("kyr_nether:netheriteblock", full(ingot));
  // The way back from the block. The 9 must match the nine places of full, or ingots would be
  // gained or lost.
  register_shaped("kyr_nether:netherite_ingot 9", {{"kyr_nether:netheriteblock"}});

  // The result comes first here and the ingredient second.
  register_cooking(quartz, "kyr_nether:quartz_ore", 10);
  register_cooking(scrap, "kyr_nether:ancient_debris", 10);
  // One netherrack gives one brick item, so a nether brick block takes four netherrack.
  register_cooking(brick, "kyr_nether:netherrack", 10);

  // Here the ingredient comes first, unlike in register_cooking. A pillar costs one quartz block,
  // the same as at the crafting table; the chiseled block has no crafting recipe above.
  kyr_stonecutter::register_recipe(quartz_block, "kyr_nether:quartz_chiseled", 1);
  kyr_stonecutter::register_recipe(quartz_block, "kyr_nether:quartz_pillar", 1);
}

}  // namespace

// Nodes and items go first and the recipes that use them last.
void load_blocks() {
  register_ores();
  register_ground();
  register_building_blocks();
  register_items();
  register_recipes();
}

}  // namespace tarnwick::kyr_nether
