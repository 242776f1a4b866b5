// Work tables that only look the part.
#pragma once
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_loom {

// What sets one work table apart from another; the rest is the same for all of them.
struct WorkTable {
  Name name;
  Text description, tooltip, longdesc;
  // In the order top, bottom, right, left, back, front.
  List<Tile> tiles;
  Name top_of_recipe;
  // With 0 the recipe is the top row alone.
  int rows_of_wood;
};

// Registers the node, its recipe and its use as fuel in one go.
inline void register_work_table(const WorkTable& table) {
  register_node(table.name,
      ItemDef{
          .description = table.description,
          .groups = {{"axey", 2}, {"handy", 1}, {"deco_block", 1}, {"material_wood", 1}, {"flammable", 1}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .tiles = table.tiles,
          .byte_kind = ByteKind::facing,
          .ground_content = false,
          .fields = {_kyr_hardness(2.5), _kyr_blast_resistance(2.5), _tt_help(table.tooltip),
              _doc_items_longdesc(table.longdesc)},
      });
  // One row of two of the top item, then the wood: for the loom, string and string over wood and
  // wood.
  std::vector<List<Name>> rows{{table.top_of_recipe, table.top_of_recipe}};
  for (int i = 0; i < table.rows_of_wood; ++i) rows.push_back({"group:wood", "group:wood"});
  register_shaped(table.name, rows);
  register_fuel(table.name, 15);
}

}  // namespace tarnwick::kyr_loom
