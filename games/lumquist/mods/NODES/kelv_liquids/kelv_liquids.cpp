// Plain water that flows.
#include "lumquist.h"

namespace lumquist::kelv_liquids {
namespace {

// Both liquids draw from this one picture, so they can't come to look different. The opacity of
// 190 out of 255 shows only because the nodes set their alpha to blend.
Tile water(bool keep_back) {
  Tile tile = "default_water.png^[opacity:190";
  tile.keep_back = keep_back;
  return tile;
}

void load() {
  ItemDef def{
      .description = "Water Source",
      .groups = {{"water_source", 1}, {"liquid", 1}, {"water", 1}, {"flowing", 0}},
      .draw = Draw::liquid,
      .tiles = {water(true)},
      .alpha = Alpha::blend,
      .waving = 3,
      .light_passes = true,
      .walkable = false,
      .pointable = false,
      .diggable = false,
      .buildable_to = true,
      .liquid = Liquid::source,
      .liquid_source = "kelv_liquids:water_source",
      .liquid_flowing = "kelv_liquids:water_flowing",
      .viscosity = 0,
      .liquid_range = 8,
      .renewable = false,
      .move_resistance = 1,
      .liquid_movement = true,
  };
  // The source is registered before def is changed for the flowing kind. What isn't assigned again
  // below, such as the tiles, the range of 8 and the names of both partners, holds for both nodes,
  // so a new field above reaches both.
  register_node("kelv_liquids:water_source", def);
  def.description = "Water Flowing";
  // The whole list is replaced, not added to: water_source has to go, and flowing turns from 0 to
  // 1.
  def.groups = {{"water_flowing", 1}, {"liquid", 1}, {"water", 1}, {"flowing", 1}};
  def.draw = Draw::flowing_liquid;
  def.special_tiles = {water(true), water(false)};
  def.byte_kind = ByteKind::flow_level;
  def.liquid = Liquid::flowing;
  register_node("kelv_liquids:water_flowing", def);
}

const Module module{"kelv_liquids", {}, load};

}  // namespace
}  // namespace lumquist::kelv_liquids
