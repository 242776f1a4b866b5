/*
 * Registers the plain stones with their bricks and blocks, and the ores with the storage blocks of
 * their minerals. Both loaders walk a constant table, turn each row into an ItemDef and register
 * it under "default:" plus the row's name. Texture names are derived from the node names by
 * texture_of, except for ores, which lay a mineral picture over plain stone. The two loaders share
 * no changing state and do not depend on each other's order.
 */
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// Decides two things in load_stone: natural nodes become ground content, which tree roots in
// trees.cpp may push aside, and bricks get a facing. A worked node gets neither.
enum Finish { natural, worked, brick };
struct Stone {
  Name name;
  const char* description;
  Group groups[2];
  Finish kind;
  // Empty where the row leaves it out, and then load_stone does not touch the drop of the
  // definition.
  Name drop;
};
// The cracky rating picks the column of times in tools.cpp, where 1 is the slowest. Obsidian with
// cracky 1 has no time at all for wooden and stone pickaxes, so it takes bronze or better.
constexpr Stone stones[] = {
    {"stone", "Stone", {{"cracky", 3}, {"stone", 1}}, natural, "default:cobble"},
    {"cobble", "Cobblestone", {{"cracky", 3}, {"stone", 2}}, worked},
    {"stonebrick", "Stone Brick", {{"cracky", 2}, {"stone", 1}}, brick},
    {"stone_block", "Stone Block", {{"cracky", 2}, {"stone", 1}}, worked},
    {"mossycobble", "Mossy Cobblestone", {{"cracky", 3}, {"stone", 1}}, worked},
    {"desert_stone", "Desert Stone", {{"cracky", 3}, {"stone", 1}}, natural, "default:desert_cobble"},
    {"desert_cobble", "Desert Cobblestone", {{"cracky", 3}, {"stone", 2}}, worked},
    {"desert_stonebrick", "Desert Stone Brick", {{"cracky", 2}, {"stone", 1}}, brick},
    {"desert_stone_block", "Desert Stone Block", {{"cracky", 2}, {"stone", 1}}, worked},
    {"sandstone", "Sandstone", {{"crumbly", 1}, {"cracky", 3}}, natural},
    {"sandstonebrick", "Sandstone Brick", {{"cracky", 2}}, brick},
    {"sandstone_block", "Sandstone Block", {{"cracky", 2}}, worked},
    {"desert_sandstone", "Desert Sandstone", {{"crumbly", 1}, {"cracky", 3}}, natural},
    {"desert_sandstone_brick", "Desert Sandstone Brick", {{"cracky", 2}}, brick},
    {"desert_sandstone_block", "Desert Sandstone Block", {{"cracky", 2}}, worked},
    {"silver_sandstone", "Silver Sandstone", {{"crumbly", 1}, {"cracky", 3}}, natural},
    {"silver_sandstone_brick", "Silver Sandstone Brick", {{"cracky", 2}}, brick},
    {"silver_sandstone_block", "Silver Sandstone Block", {{"cracky", 2}}, worked},
    {"obsidian", "Obsidian", {{"cracky", 1}, {"level", 2}}, natural},
    {"obsidianbrick", "Obsidian Brick", {{"cracky", 1}, {"level", 2}}, brick},
    {"obsidian_block", "Obsidian Block", {{"cracky", 1}, {"level", 2}}, worked},
};

// An ore with an empty name means that the mineral is not found in stone, as with bronze, and
// load_minerals then registers the block alone.
struct Ore {
  Name name;
  const char* description;
  int cracky;
  Name mineral, drop;
};
struct Block {
  Name name;
  const char* description;
  int cracky, level;
  bool metal;
};
struct Mineral {
  Ore ore;
  Block block;
};
constexpr Mineral minerals[] = {
    {{"stone_with_coal", "Coal Ore", 3, "coal", "default:coal_lump"}, {"coalblock", "Coal Block", 3, 0, false}},
    {{"stone_with_iron", "Iron Ore", 2, "iron", "default:iron_lump"}, {"steelblock", "Steel Block", 1, 2, true}},
    {{"stone_with_copper", "Copper Ore", 2, "copper", "default:copper_lump"},
        {"copperblock", "Copper Block", 1, 2, true}},
    {{"stone_with_tin", "Tin Ore", 2, "tin", "default:tin_lump"}, {"tinblock", "Tin Block", 1, 2, true}},
    {{}, {"bronzeblock", "Bronze Block", 1, 2, true}},
    {{"stone_with_mese", "Mese Ore", 1, "mese", "default:mese_crystal"}, {"mese", "Mese Block", 1, 2, false}},
    {{"stone_with_gold", "Gold Ore", 2, "gold", "default:gold_lump"}, {"goldblock", "Gold Block", 1, 0, true}},
    {{"stone_with_diamond", "Diamond Ore", 1, "diamond", "default:diamond"},
        {"diamondblock", "Diamond Block", 1, 3, false}},
};

// "stonebrick" is drawn as "default_stone_brick.png", with its stairs and slabs.
Tile texture_of(Name id) {
  // Puts an underscore before each "brick" and "block", even where there is one already:
  // "coalblock" becomes "coal_block", but "stone_block" becomes "stone__block".
  const std::string apart = replace_all(replace_all(id.str(), "brick", "_brick"), "block", "_block");
  // Folds the doubled underscore back into one, so both spellings of a name lead to the same
  // pattern, such as "default_stone_block.png".
  return cat("default_", replace_all(apart, "__", "_"), ".png");
}

}  // namespace

void load_stone() {
  for (const Stone& stone : stones) {
    ItemDef def{
        .description = S(stone.description),
        .groups = groups_in(stone.groups),
        .sounds = node_sound_stone_defaults(),
        .tiles = {texture_of(stone.name)},
        .ground_content = stone.kind == natural,
    };
    // The facing kind and the place byte of 0 belong together and are set for bricks alone; other
    // stones keep the defaults of ItemDef for both.
    if (stone.kind == brick) {
      def.byte_kind = ByteKind::facing;
      def.place_byte = 0;
    }
    if (!stone.drop.empty()) def.drop = stone.drop;
    register_node(cat("default:", stone.name), def);
  }
}

void load_minerals() {
  for (const auto& [ore, block] : minerals) {
    if (!ore.name.empty())
      register_node(cat("default:", ore.name),
          ItemDef{
              .description = S(ore.description),
              .groups = {{"cracky", ore.cracky}},
              .sounds = node_sound_stone_defaults(),
              .tiles = {Tile(cat("default_stone.png^default_mineral_", ore.mineral, ".png"))},
              .drop = ore.drop,
          });
    ItemDef def{
        .description = S(block.description),
        .groups = {{"cracky", block.cracky}},
        .sounds = block.metal ? node_sound_metal_defaults() : node_sound_stone_defaults(),
        .tiles = {texture_of(block.name)},
        .ground_content = false,
    };
    // A level of 0 adds no group at all, as for the coal and gold blocks.
    if (block.level) def.groups.set("level", block.level);
    // Mese is the one block here that glows and counts as ground content, so this has to come
    // after the definition above, which sets ground_content to false for all.
    if (block.name == "mese") {
      def.light_passes = true;
      def.light_source = 3;
      def.ground_content = true;
    }
    register_node(cat("default:", block.name), def);
  }
}

}  // namespace brenmoor::default_
