/*
 * Defines a small set of nodes, a pick and a stick, and points the mapgen names at four of the
 * nodes. All of it happens in load, which the module constant hands over together with its name
 * and an empty set of needs. The nodes, tools and aliases refer to each other by name and by
 * group, so a renamed node or group has to be changed in each place that mentions it.
 */
#include "ground/ground.h"

namespace proving::ground {
namespace {

void load() {
  // Stone, dirt and grass carry a hardness; the other nodes here set none, so whoever reads the
  // field must allow for that.
  register_node("ground:stone",
      ItemDef{.description = S("Stone"), .groups = {{"cracky", 3}, {"stone", 1}}, .fields = {_hardness(1.5)}});
  register_node("ground:dirt",
      ItemDef{.description = S("Dirt"), .groups = {{"crumbly", 3}, {"soil", 1}}, .fields = {_hardness(0.5)}});
  // Grass drops dirt, not itself.
  register_node("ground:grass",
      ItemDef{
          .description = S("Grass"),
          .groups = {{"crumbly", 3}, {"soil", 1}},
          .drop = "ground:dirt",
          .fields = {_hardness(0.6)},
      });
  register_node("ground:sand", ItemDef{.description = S("Sand"), .groups = {{"crumbly", 3}, {"falling_node", 1}}});
  register_node("ground:glass",
      ItemDef{
          .description = S("Glass"),
          .groups = {{"cracky", 3}},
          .draw = Draw::glasslike,
          .light_passes = true,
          .sunlight_passes = true,
      });
  register_node("ground:torch",
      ItemDef{
          .description = S("Torch"),
          .groups = {{"dig_immediate", 3}, {"attached_node", 1}},
          .draw = Draw::torchlike,
          .byte_kind = ByteKind::wall_mounted,
          .light_passes = true,
          .sunlight_passes = true,
          .light_source = 14,
          .walkable = false,
      });
  // Source and flowing water each name the same pair, themselves included, so the two definitions
  // must be changed together.
  register_node("ground:water",
      ItemDef{
          .description = S("Water"),
          .draw = Draw::liquid,
          .light_passes = true,
          .walkable = false,
          .pointable = false,
          .diggable = false,
          .buildable_to = true,
          .liquid = Liquid::source,
          .liquid_source = "ground:water",
          .liquid_flowing = "ground:water_flowing",
          .drowning = 1,
      });
  register_node("ground:water_flowing",
      ItemDef{
          .description = S("Flowing Water"),
          .draw = Draw::flowing_liquid,
          .byte_kind = ByteKind::flow_level,
          .light_passes = true,
          .walkable = false,
          .pointable = false,
          .diggable = false,
          .buildable_to = true,
          .liquid = Liquid::flowing,
          .liquid_source = "ground:water",
          .liquid_flowing = "ground:water_flowing",
          .drowning = 1,
      });
  register_tool("ground:pick",
      ItemDef{
          .description = S("Pick"),
          .tool =
              keep(ToolCaps{.interval = 1.0, .damage = {{"fleshy", 3}}, .groups = {{"cracky", {4.0, 2.0, 1.0}, 20}}}),
      });
  // These capabilities list crumbly and handy but not cracky; the pick lists cracky alone. Stone
  // and glass are therefore covered by the pick only, and dirt, grass and sand only by these.
  edit_item("").tool =
      keep(ToolCaps{.damage = {{"fleshy", 1}}, .groups = {{"crumbly", {3.0, 2.0, 0.7}}, {"handy", {0.5}}}});
  register_craftitem("ground:stick", ItemDef{.description = S("Stick")});
  register_alias("mapgen_stone", "ground:stone");
  register_alias("mapgen_dirt", "ground:dirt");
  register_alias("mapgen_dirt_with_grass", "ground:grass");
  register_alias("mapgen_water_source", "ground:water");
}

const Module module{"ground", {}, load};

}  // namespace
}  // namespace proving::ground
