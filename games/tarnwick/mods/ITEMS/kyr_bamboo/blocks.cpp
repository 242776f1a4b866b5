// blocks.cpp: blocks, planks and mosaics of bamboo.
#include "kyr_bamboo/parts.h"
#include "kyr_core/kyr_core.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bamboo {
namespace {

// The end picture serves top and bottom and the side picture the four others, as the last tile
// stands for all that follow. rotate_axis turns the pillar along the axis it is placed on, which
// needs the facing byte.
ItemDef pillar(Text description, Text end, Text side) {
  return {
      .description = description,
      .groups = {{"handy", 1}, {"building_block", 1}, {"axey", 1}, {"flammable", 2}, {"material_wood", 1},
          {"bamboo_block", 1}, {"fire_encouragement", 5}, {"fire_flammability", 5}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .on_place = kyr_util::rotate_axis,
      .tiles = {Tile(end), Tile(end), Tile(side)},
      .byte_kind = ByteKind::facing,
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(2)},
  };
}

// Groups come from the caller because plank and mosaic differ in them; the description doubles as
// the help text.
ItemDef boards(Text description, Text tile, const Groups& groups) {
  return {
      .description = description,
      .groups = groups,
      .stack_max = 64,
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .tiles = {Tile(tile)},
      .ground_content = false,
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(3), _doc_items_longdesc(description),
          _doc_items_hidden(false)},
  };
}

}  // namespace

void load_blocks() {
  ItemDef whole = pillar(S("Bamboo Block"), "kyr_bamboo_bamboo_bottom.png", "kyr_bamboo_bamboo_block.png");
  // Added before register_node, so that the definition goes in complete; the stripped block gets
  // no such field.
  whole.fields.add(kyr_core::_kyr_stripped_variant(stripped_block));
  register_node(block, whole);
  register_node(stripped_block,
      pillar(
          S("Stripped Bamboo Block"), "kyr_bamboo_bamboo_bottom_stripped.png", "kyr_bamboo_bamboo_block_stripped.png"));
  register_node(plank,
      boards(S("Bamboo Plank"), "kyr_bamboo_bamboo_plank.png",
          {{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"wood", 1}, {"building_block", 1}, {"material_wood", 1},
              {"fire_encouragement", 5}, {"fire_flammability", 20}}));
  // Unlike the plank, the mosaic isn't in the wood group, so what asks for that group doesn't take
  // it.
  register_node(mosaic,
      boards(S("Bamboo Mosaic Plank"), "kyr_bamboo_bamboo_plank_mosaic.png",
          {{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"fire_encouragement", 5}, {"fire_flammability", 20}}));
}

}  // namespace tarnwick::kyr_bamboo
