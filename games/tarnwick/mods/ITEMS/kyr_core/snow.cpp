// snow.cpp: soils turn white under snow and back when it goes, ice turns to water, and plants and water take the colour
// of their biome.
#include "doc/doc.h"
#include "kyr_core/kyr_core.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_core {
namespace {

bool is_snow_cover(Pos pos) { return group(get_node(pos), "snow_cover") == 1; }

// Nodes without a snowed form stay as they are.
void cover(Pos pos) {
  if (const Name* snowed = def_at(pos).fields[_kyr_snowed]) swap_node(pos, {*snowed});
}

void drop_colors(ItemDef& def) {
  def.byte_kind = ByteKind::none;
  def.palette = def.color = {};
  def.place_byte = {};
  def.overlay_tiles = {};
}

}  // namespace

// Water is left where something lies below; in the nether, or above air, void or land that isn't
// loaded, the ice just goes.
void melt_ice(Pos pos) {
  const Pos below = pos.below();
  const bool vanishes =
      kyr_worlds::pos_to_dimension(below) == kyr_worlds::nether ||
      matches(node_name(below), {"air", "ignore", "kyr_core:void"});
  if (vanishes) remove_node(pos);
  else set_node(pos, {"kyr_core:water_source"});
  // Comes after the change, so that loose neighbours are judged by what is there now.
  for (const Pos side : {Pos{-1, 0, 0}, {1, 0, 0}, {0, -1, 0}, {0, 1, 0}, {0, 0, -1}, {0, 0, 1}})
    check_falling(pos + side);
}

// Starts from a copy of the clear node, so that one must be registered first; whatever isn't
// changed here, such as its drop, carries over.
void register_snowed_node(Name snowed, Name clear, List<Tile> tiles, Maybe<Sounds> sounds, bool clear_colorization,
    Text description, Maybe<int> grass_palette) {
  ItemDef def = item_def(clear);
  def.description = description;
  def.groups.set("not_in_creative_inventory", 1);
  def.groups.set("grass_palette", grass_palette.value_or(0));
  // Grass trades its snowless group for the snowy one; other soils have neither.
  if (def.groups["grass_block"] == 1) {
    def.groups.set("grass_block_no_snow", 0);
    def.groups.set("grass_block_snow", 1);
  }
  def.groups.set("rover_takable", 0);
  def.groups.set("spreading_dirt_type", 0);
  def.tiles =
      tiles.size() ? tiles : List<Tile>{"default_snow.png", "default_dirt.png", "kyr_core_grass_side_snowed.png"};
  if (clear_colorization) drop_colors(def);
  // Without sounds of its own it sounds like dirt, but with the footsteps of snow.
  def.sounds =
      sounds ? *sounds
             : kyr_sounds::node_sound_dirt_defaults({.footstep = kyr_sounds::node_sound_snow_defaults().footstep});
  def.fields.remove("_doc_items_longdesc");
  def.fields.remove("_doc_items_usagehelp");
  def.fields.set(_doc_items_create_entry(false));
  // The way back for clear_snow_dirt. The clear node must name this one in _kyr_snowed, or snow
  // won't turn it white.
  def.fields.set(_kyr_snowless(clear));
  def.fields.set(_kyr_silk_touch_drop({clear}));
  register_node(snowed, def);
  // An empty description leaves the node without a help alias.
  if (!description.empty()) doc::add_entry_alias("nodes", clear, "nodes", snowed);
}

void clear_snow_dirt(Pos pos, const Node& node) {
  if (const Name* clear = item_def(node).fields[_kyr_snowless]) swap_node(pos, {*clear});
}

// Covers a soil that is put under snow already lying there; on_snow_construct covers the other
// order.
void on_snowable_construct(Pos pos) {
  if (is_snow_cover(pos.above())) cover(pos);
}
void on_snow_construct(Pos pos) { cover(pos.below()); }
void after_snow_destruct(Pos pos) {
  // Another snow cover may have taken the place of the old one, and then the soil stays white.
  if (!is_snow_cover(pos)) clear_snow_dirt(pos.below(), get_node(pos.below()));
}

// Returns the node with the colour of its biome and leaves the writing to the caller. An empty
// name keeps the node that is there.
Node get_grass_block_type(Pos pos, Name name) {
  return {name.empty() ? node_name(pos) : name, kyr_util::get_palette_indexes_from_pos(pos).grass};
}
Node get_foliage_block_type(Pos pos) { return {node_name(pos), kyr_util::get_palette_indexes_from_pos(pos).foliage}; }
Node get_water_block_type(Pos pos) { return {node_name(pos), kyr_util::get_palette_indexes_from_pos(pos).water}; }

}  // namespace tarnwick::kyr_core
