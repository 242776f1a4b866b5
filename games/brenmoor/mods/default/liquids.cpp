/*
 * Turns each row of a table of liquids into two nodes, a source and a flowing one. A single
 * definition serves both: it is filled in and registered as the source, then changed and
 * registered as the flowing form. Whatever is not set again, such as light, damage and viscosity,
 * is thus the same for both. Each node carries the names of both, which is how a source and its
 * flow belong together.
 */
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

struct LiquidKind {
  const char *id, *source, *flowing;
  Group groups[3];
  int viscosity, range;
  bool renewable, waves;
  std::uint32_t tint;  // of the view inside
  int light, damage;
  // How long one run of the animation lasts, for the source and for the flow.
  double source_seconds, flowing_seconds;
};
constexpr int usual_range = 8;
constexpr LiquidKind liquid_kinds[] = {
    // id, source, flowing, groups, viscosity, range, renewable, waves, tint, light, damage, seconds of both pictures
    {"water", "Water Source", "Flowing Water", {{"water", 3}, {"liquid", 3}, {"cools_lava", 1}}, 1, usual_range, true,
        true, 0x671E3C5A, 0, 0, 2.0, 0.5},
    {"river_water", "River Water Source", "Flowing River Water", {{"water", 3}, {"liquid", 3}, {"cools_lava", 1}}, 1, 2,
        false, false, 0x671E4C5A, 0, 0, 2.0, 0.5},
    {"lava", "Lava Source", "Flowing Lava", {{"lava", 3}, {"liquid", 2}, {"igniter", 1}}, 7, usual_range, false, false,
        0xBFFF4000, LIGHT_MAX - 1, 8, 3.0, 3.3},
};

// The same image twice: seen from one side only, and from both.
List<Tile> animated(const std::string& image, double seconds) {
  const Tile tile(image, 16, 16, seconds);
  Tile both_sides = tile;
  both_sides.keep_back = true;
  return {both_sides, tile};
}

}  // namespace

void load_liquids() {
  for (const LiquidKind& kind : liquid_kinds) {
    const std::string image = cat("default_", kind.id), name = cat("default:", kind.id);
    // Any damage makes a liquid count as lava here: it gets no water sounds and is not blended. A
    // harmful liquid that should look like water would need a flag of its own.
    const bool is_lava = kind.damage;
    // Both names are set here already, since the two registrations below take the node names from
    // them.
    ItemDef def{
        .description = S(kind.source),
        .groups = groups_in(kind.groups),
        .sounds = is_lava ? Sounds{} : node_sound_water_defaults(),
        .draw = Draw::liquid,
        .tiles = animated(image + "_source_animated.png", kind.source_seconds),
        .alpha = is_lava ? Alpha::automatic : Alpha::blend,
        .waving = kind.waves ? surface_waves : 0,
        .tint = kind.tint,
        .light_passes = true,
        .light_source = kind.light,
        .walkable = false,
        .pointable = false,
        .diggable = false,
        .buildable_to = true,
        .ground_content = false,
        .liquid = Liquid::source,
        .liquid_source = name + "_source",
        .liquid_flowing = name + "_flowing",
        .viscosity = kind.viscosity,
        .liquid_range = kind.range,
        .renewable = kind.renewable,
        .damage_per_second = kind.damage,
        .drowning = 1,
        .drop = nothing,
    };
    register_node(def.liquid_source, def);
    def.description = S(kind.flowing);
    // Only the source is offered in the creative inventory.
    def.groups.add({"not_in_creative_inventory", 1});
    def.draw = Draw::flowing_liquid;
    // The plain tile is a still image; the moving pictures of the flow go into special_tiles.
    def.tiles = {Tile(image + ".png")};
    def.special_tiles = animated(image + "_flowing_animated.png", kind.flowing_seconds);
    // From here on the node's extra byte holds the level of the flow, which a source does not
    // need.
    def.byte_kind = ByteKind::flow_level;
    def.liquid = Liquid::flowing;
    register_node(def.liquid_flowing, def);
  }
}

}  // namespace brenmoor::default_
