// nodes_base.cpp: stone, what is worked from it, ores and the blocks that store their minerals.
#include "doc/doc.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_core/parts.h"
#include "kyr_fire/kyr_fire.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_core {
namespace {

// What a running game keeps for this part: the fortune rule that register_ores puts into each ore.
// The chance grows with the level but never reaches 1: level 0 gives 0, level 1 a third, level 2 a
// half and level 3 gives 0.6.
struct State {
  FortuneDrop ore{
      .discrete_uniform_distribution = true,
      .min_count = 2,
      .max_count = 1,
      .get_chance = [](int level) { return 1 - 2.0 / (level + 2); },
      .multiply = true,
  };
};
// Held per game and not as a plain global, so it is reached through `->` while a game is there,
// not during static initialisation.
PerGame<State> state;

// Known: its help page is open from the beginning.
enum class Note : std::uint8_t { none, known, metal };

// Full cubes that drop themselves, in the group building_block besides their own.
struct Block {
  Name name;
  const char *description, *texture;
  double hardness, blast_resistance;
  // At most six per row, and the slots that a row does not use stay empty; the blocks of coal and
  // charcoal take five. building_block does not belong here, since block_def adds it.
  Group groups[6];
  const char* longdesc;  // none: what is said of all building blocks
  Note note = Note::none;
  Name crushed{};  // what a heavy blow makes of it
};

// Kept apart from the worked stone because register_blocks marks these as natural ground content,
// and no other table.
constexpr Block igneous[] = {
    {"kyr_core:granite", "Granite", "kyr_core_granite.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"material_stone", 1}}, "Granite is an igneous rock."},
    {"kyr_core:andesite", "Andesite", "kyr_core_andesite.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"material_stone", 1}}, "Andesite is an igneous rock."},
    {"kyr_core:diorite", "Diorite", "kyr_core_diorite.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"material_stone", 1}}, "Diorite is an igneous rock."},
};

// A nullptr as help text makes block_def use the general text for building blocks. Cobblestone is
// the one row with a note and a crushed form: its help is open from the start, and crushing turns
// it into gravel.
constexpr Block worked_stone[] = {
    // name, description, texture, hardness, blast resistance, groups, help, note, crushed
    {"kyr_core:stonebrick", "Stone Bricks", "default_stone_brick.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"stonebrick", 1}, {"material_stone", 1}}, nullptr},
    {"kyr_core:stonebrickcarved", "Chiseled Stone Bricks", "kyr_core_stonebrick_carved.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"stonebrick", 1}, {"material_stone", 1}}, nullptr},
    {"kyr_core:stonebrickcracked", "Cracked Stone Bricks", "kyr_core_stonebrick_cracked.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"stonebrick", 1}, {"material_stone", 1}}, nullptr},
    {"kyr_core:stonebrickmossy", "Mossy Stone Bricks", "kyr_core_stonebrick_mossy.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"stonebrick", 1}, {"material_stone", 1}}, nullptr},
    {"kyr_core:stone_smooth", "Polished Stone", "kyr_stairs_stone_slab_top.png", 2, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"material_stone", 1}}, nullptr},
    {"kyr_core:granite_smooth", "Polished Granite", "kyr_core_granite_smooth.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"material_stone", 1}},
        "Polished granite is an ornamental building block, made from granite."},
    {"kyr_core:andesite_smooth", "Polished Andesite", "kyr_core_andesite_smooth.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"material_stone", 1}},
        "Polished andesite is an ornamental building block, made from andesite."},
    {"kyr_core:diorite_smooth", "Polished Diorite", "kyr_core_diorite_smooth.png", 1.5, 6,
        {{"pickaxey", 1}, {"stone", 1}, {"material_stone", 1}},
        "Polished diorite is an ornamental building block, made from diorite."},
    {"kyr_core:cobble", "Cobblestone", "default_cobble.png", 2, 6,
        {{"pickaxey", 1}, {"material_stone", 1}, {"cobble", 1}}, nullptr, Note::known, "kyr_core:gravel"},
    {"kyr_core:mossycobble", "Mossy Cobblestone", "default_mossycobble.png", 2, 6,
        {{"pickaxey", 1}, {"material_stone", 1}}, nullptr},
    {"kyr_core:brick_block", "Brick Block", "default_brick.png", 2, 6, {{"pickaxey", 1}, {"material_stone", 1}},
        "Brick blocks are a strong material for building."},
};

// The pickaxey ratings differ from block to block: 1 for coal and charcoal, 2 for iron, 3 for
// lapis lazuli, 4 for gold, diamond and emerald. Iron and gold carry the metal note, which gives
// them metal sounds instead of those of stone.
constexpr Block storage[] = {
    {"kyr_core:coalblock", "Block of Coal", "default_coal_block.png", 5, 6,
        {{"pickaxey", 1}, {"flammable", 1}, {"material_stone", 1}, {"fire_encouragement", 5}, {"fire_flammability", 5}},
        "Blocks of coal are ornamental, and a compact way to store coal. As a fuel each burns as long as 10 pieces of "
        "coal."},
    {"kyr_core:charcoalblock", "Block of Charcoal", "kyr_core_charcoal_block.png", 5, 6,
        {{"pickaxey", 1}, {"flammable", 1}, {"material_stone", 1}, {"fire_encouragement", 5}, {"fire_flammability", 5}},
        "Blocks of charcoal are ornamental, and a compact way to store charcoal. As a fuel each burns as long as 10 "
        "pieces of charcoal."},
    {"kyr_core:ironblock", "Block of Iron", "default_steel_block.png", 5, 6, {{"pickaxey", 2}},
        "Blocks of iron are ornamental, and a compact way to store iron ingots.", Note::metal},
    {"kyr_core:goldblock", "Block of Gold", "default_gold_block.png", 3, 6, {{"pickaxey", 4}},
        "Blocks of gold are ornamental, and a compact way to store gold ingots.", Note::metal},
    {"kyr_core:diamondblock", "Block of Diamond", "default_diamond_block.png", 5, 6, {{"pickaxey", 4}},
        "Blocks of diamond are ornamental, and a compact way to store diamonds."},
    {"kyr_core:lapisblock", "Lapis Lazuli Block", "kyr_core_lapis_block.png", 3, 3, {{"pickaxey", 3}},
        "Lapis lazuli blocks are ornamental, and a compact way to store lapis lazuli."},
    {"kyr_core:emeraldblock", "Block of Emerald", "kyr_core_emerald_block.png", 5, 6, {{"pickaxey", 4}},
        "Blocks of emerald are ornamental, and a compact way to store emeralds."},
};

// Turns a row into a definition but does not register it, so that a caller can still change it, as
// register_obsidian does. `natural` becomes ground_content.
ItemDef block_def(const Block& block, bool natural) {
  // A row holds a single note, so a metal block cannot at the same time have its help open from
  // the start.
  const bool is_metal = block.note == Note::metal;
  ItemDef def{
      .description = S(block.description),
      .groups = groups_in(block.groups),
      .sounds = is_metal ? kyr_sounds::node_sound_metal_defaults() : kyr_sounds::node_sound_stone_defaults(),
      .tiles = {block.texture},
      .ground_content = natural,
      .fields = {_kyr_hardness(block.hardness), _kyr_blast_resistance(block.blast_resistance),
          _doc_items_longdesc(block.longdesc ? S(block.longdesc) : doc::sub::items::temp::build())},
  };
  def.groups.add({"building_block", 1});
  if (block.note == Note::known) def.fields.add(_doc_items_hidden(false));
  // Rows without a crushed form get no such field at all, rather than one with an empty name.
  if (!block.crushed.empty()) def.fields.add(_wex_crushing_drop({block.crushed}));
  return def;
}

// The flag is the only difference in how the tables are handled: true for igneous rock, false for
// worked stone and storage blocks.
void register_blocks() {
  for (const Block& block : igneous) register_node(block.name, block_def(block, true));
  for (const Block& block : worked_stone) register_node(block.name, block_def(block, false));
  for (const Block& block : storage) register_node(block.name, block_def(block, false));
}

// Whoever digs it himself, and with the right tool, has done something.
Handler<void(Pos, const Node&, const OldMeta&, Object)> achieves(Name achievement) {
  // Returns a handler that owns a copy of the name, so one function serves stone and obsidian with
  // different achievements.
  return [achievement](Pos, const Node& node, const OldMeta&, Object digger) {
    // A digger who is no player is not found here, and the test of `player` then ends the matter
    // before its name or tool is asked for.
    const Player player = find_player(digger.name());
    // Creative players pass whatever they hold; for the others the wielded item must be able to
    // harvest the node. The name comes from the `node` argument, because the block has already
    // been dug when this runs.
    if (player && (is_creative(player.name()) || kyr_autogroup::can_harvest(node.name, player.wielded().name, player)))
      kyr_achievements::unlock(player.name(), achievement);
  };
}

// Written out instead of taking a row in a table, since stone drops cobblestone, yields itself
// under silk touch and unlocks an achievement, none of which a Block can express.
void register_stone() {
  register_node("kyr_core:stone",
      ItemDef{
          .description = S("Stone"),
          .groups = {{"pickaxey", 1}, {"stone", 1}, {"building_block", 1}, {"material_stone", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"default_stone.png"},
          .drop = "kyr_core:cobble",
          .after_dig = achieves("kyr:stoneAge"),
          .fields = {_kyr_hardness(1.5), _kyr_blast_resistance(6), _kyr_silk_touch_drop(true), _doc_items_hidden(false),
              _doc_items_longdesc(S("Stone is the commonest block under the ground, and it may hold many other things. "
                                    "It also forms where water meets lava."))},
      });
}

// Both kinds start as Block rows, so they share block_def with the tables, and then each receives
// the one thing that a row has no column for: the achievement or the light.
void register_obsidian() {
  constexpr Block plain{"kyr_core:obsidian", "Obsidian", "default_obsidian.png", 50, 1200,
      {{"pickaxey", 5}, {"material_stone", 1}},
      "Obsidian is extremely hard, and hardly any explosion harms it. It forms where water meets lava."};
  constexpr Block crying{"kyr_core:crying_obsidian", "Crying Obsidian",
      "default_obsidian.png^kyr_core_crying_obsidian.png", 50, 1200, {{"pickaxey", 5}, {"material_stone", 1}},
      "Crying obsidian is a luminous kind of obsidian that occurs in ruined portals."};
  ItemDef def = block_def(plain, false);
  def.after_dig = achieves("kyr:obsidian");
  register_node(plain.name, def);
  // Assigns a whole new definition. Going on with the old one would have given crying obsidian the
  // achievement of plain obsidian.
  def = block_def(crying, false);
  def.light_source = 10;
  register_node(crying.name, def);
}

// The drop comes from one of two places: `drop` names a fixed item, while `table` points to a
// function that builds a choice. `pickaxey` and `xp` are ratings of the groups with those names.
struct Ore {
  Name name;
  const char *description, *texture;
  int pickaxey, xp;
  Name drop;  // none: drawn from a table
  const char* longdesc;
  Note note = Note::none;
  // A function and not a finished Drop, so that the table of ores can stay constexpr;
  // register_ores calls it while loading.
  Drop (*table)() = nullptr;
  const char* lit = nullptr;  // its name while it glows
};
// Yields one of the entries, tried from the top, each of the first four with a chance of one in 5.
// So 8 pieces come in 20 percent of cases, 7 in 16, 6 in 12.8, 5 in about 10.2, and the last entry
// takes the remaining 41 or so with 4 pieces. That last one must stay last, as it has no chance of
// its own and would hide whatever followed it.
Drop lapis() {
  return Drop(1,
      {{{"kyr_core:lapis 8"}, 5}, {{"kyr_core:lapis 7"}, 5}, {{"kyr_core:lapis 6"}, 5}, {{"kyr_core:lapis 5"}, 5},
          {{"kyr_core:lapis 4"}}});
}

// Iron and gold have an xp of 0 and drop raw ore. Redstone has neither a drop nor a table, but it
// is the one row with a lit form and so takes its own way through register_ores.
constexpr Ore ores[] = {
    {"kyr_core:stone_with_coal", "Coal Ore", "kyr_core_coal_ore.png", 1, 1, "kyr_core:coal_lump",
        "Some coal sits in this stone. It is very common, and lies in large clusters at almost every height.",
        Note::known},
    {"kyr_core:stone_with_iron", "Iron Ore", "kyr_core_iron_ore.png", 3, 0, "kyr_raw_ores:raw_iron",
        "Some iron sits in this stone. It is fairly common below the surface, more so the deeper you go."},
    {"kyr_core:stone_with_gold", "Gold Ore", "kyr_core_gold_ore.png", 4, 0, "kyr_raw_ores:raw_gold",
        "This stone holds pure gold, which is a rare metal. It lies deep under the ground."},
    {"kyr_core:stone_with_redstone", "Redstone Ore", "kyr_core_redstone_ore.png", 4, 7, {},
        "Redstone ore is common near the bottom of the world. It glows for a while when it is punched or walked on.",
        Note::none, nullptr, "Lit Redstone Ore"},
    {"kyr_core:stone_with_lapis", "Lapis Lazuli Ore", "kyr_core_lapis_ore.png", 3, 6, {},
        "Lapis lazuli ore holds several pieces of lapis lazuli. It is rare and lies in clusters deep under the ground.",
        Note::none, lapis},
    {"kyr_core:stone_with_emerald", "Emerald Ore", "kyr_core_emerald_ore.png", 4, 6, "kyr_core:emerald",
        "Emerald ore holds an emerald. It is very rare, and found alone and only under mountains."},
    {"kyr_core:stone_with_diamond", "Diamond Ore", "kyr_core_diamond_ore.png", 4, 4, "kyr_core:diamond",
        "Diamond ore is rare and lies in small clusters near the bottom of the world."},
};

// Builds the definition in the same way for each row, and chooses only at the end who registers
// it. Fortune and silk touch therefore apply to the whole table, and the group
// blast_furnace_smeltable does too.
void register_ores() {
  for (const Ore& ore : ores) {
    ItemDef def{
        .description = S(ore.description),
        .groups = {{"pickaxey", ore.pickaxey}, {"building_block", 1}, {"material_stone", 1},
            {"blast_furnace_smeltable", 1}},
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .tiles = {ore.texture},
        .drop = ore.table ? ore.table() : ore.drop.text(),
        .fields = {_kyr_hardness(3), _kyr_blast_resistance(3), _kyr_silk_touch_drop(true),
            _kyr_fortune_drop(fortune_drop_ore()), _doc_items_longdesc(S(ore.longdesc))},
    };
    // With an xp of 0 the group is left out altogether instead of being added with a rating of 0.
    if (ore.xp) def.groups.add({"xp", ore.xp});
    if (ore.note == Note::known) def.fields.add(_doc_items_hidden(false));
    // For redstone, register_redstone_ore takes the place of register_node and is told the name of
    // the glowing form, kyr_core:stone_with_redstone_lit. load_nodes_base writes that name out for
    // its help alias, so the suffix must be changed in both places.
    if (ore.lit) register_redstone_ore(ore.name, def, cat(ore.name, "_lit"), S(ore.lit));
    else register_node(ore.name, def);
  }
}

// Fire on the bedrock of the End burns for ever.
bool light_eternal_fire(Object user, const Pointed& pointed) {
  // Protection is asked for the position above the bedrock, where the fire will stand, and not for
  // the bedrock that was clicked.
  if (kyr_util::check_position_protection(pointed.under.above(), user)) return false;
  // The dimension is tested first, so outside the End the answer is false and no lasting fire is
  // attempted.
  return kyr_worlds::pos_to_dimension(pointed.under) == kyr_worlds::end && kyr_fire::light_eternal_fire(user, pointed);
}

// Several settings together keep it in place: it drops nothing, its blast handler is empty, and
// digging it is left to creative mode. If it does go, after_destruct puts out the eternal fire,
// which would otherwise burn on without its bedrock.
void register_bedrock() {
  register_node("kyr_core:bedrock",
      ItemDef{
          .description = S("Bedrock"),
          .groups = {{"creative_breakable", 1}, {"building_block", 1}, {"material_stone", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_core_bedrock.png"},
          .ground_content = false,
          .drop = nothing,
          .after_destruct = kyr_fire::put_out_eternal_fire,
          .fields = {_kyr_hardness(-1), _kyr_blast_resistance(3600000), on_blast([] {}), _on_ignite(light_eternal_fire),
              _doc_items_longdesc(cat(S("Bedrock is a very hard kind of rock. It can't be broken, moved or collected, "
                                        "except in creative mode."),
                  "\n\n", S("In the End, a fire that is lit on bedrock burns for ever.")))},
      });
}

// One stonecutter recipe, from the block that is put in to the block that comes out.
struct Cut {
  Name from, to;
};
// Chiseled stone bricks are reached straight from stone or by way of stone bricks, so they need a
// row for each start; the recipes are not chained here. Each row yields one block for one.
constexpr Cut cuts[] = {
    {"kyr_core:stone", "kyr_core:stonebrick"},
    {"kyr_core:stone", "kyr_core:stonebrickcarved"},
    {"kyr_core:stonebrick", "kyr_core:stonebrickcarved"},
    {"kyr_core:granite", "kyr_core:granite_smooth"},
    {"kyr_core:andesite", "kyr_core:andesite_smooth"},
    {"kyr_core:diorite", "kyr_core:diorite_smooth"},
    {"kyr_core:sandstone", "kyr_core:sandstonesmooth"},
    {"kyr_core:sandstone", "kyr_core:sandstonecarved"},
    {"kyr_core:redsandstone", "kyr_core:redsandstonesmooth"},
    {"kyr_core:redsandstone", "kyr_core:redsandstonecarved"},
};

}  // namespace

// A reference into the state of the game, not a copy, so it must not be kept beyond that game.
const FortuneDrop& fortune_drop_ore() { return state->ore; }

// Also loads soils, ice and snow, which have no place of their own in the module's load list. The
// cuts follow the registrations, so the stones named in them exist by then.
void load_nodes_base() {
  register_stone();
  register_blocks();
  register_ores();
  register_obsidian();
  register_bedrock();
  load_soils();
  load_ice_and_snow();
  for (const Cut& cut : cuts) kyr_stonecutter::register_recipe(cut.from, cut.to, 1);
  // The glowing ore shares the help page of the ordinary one, just as the flowing liquids below
  // share that of their source.
  doc::add_entry_alias("nodes", "kyr_core:stone_with_redstone", "nodes", "kyr_core:stone_with_redstone_lit");
  doc::add_entry_alias("nodes", "kyr_core:water_source", "nodes", "kyr_core:water_flowing");
  doc::add_entry_alias("nodes", "kyr_core:lava_source", "nodes", "kyr_core:lava_flowing");
}

}  // namespace tarnwick::kyr_core
