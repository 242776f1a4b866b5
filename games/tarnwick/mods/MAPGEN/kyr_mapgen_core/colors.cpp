// colors.cpp: grass, leaves, vines and water have the colours of their biome, as an index in their parameter byte. The
// engine gives it to new land; here it learns which, and old land that was stored without gets it, too.
#include "engine/mapgen/new_land.h"
#include "kyr_biomes/kyr_biomes.h"
#include "kyr_mapgen_core/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

using kyr_biomes::_kyr_biome_type, kyr_biomes::_kyr_foliage_palette_index, kyr_biomes::_kyr_grass_palette_index,
    kyr_biomes::_kyr_water_palette_index;

constexpr Name grass = "group:grass_palette", leaves = "group:foliage_palette",
               vines = "group:foliage_palette_wallmounted", water = "group:water_palette", seagrass = "group:seagrass";
constexpr int seagrass_shape = 3;

// One for every wall that a vine can hang on.
constexpr int bytes_of_a_vine = 8;

// Gives those nodes of the overworld the colour of their biome as soon as their land is made.
void set_palette(Name nodes, Handler<std::optional<int>(const Biome*)> color, int shapes = 1) {
  register_biome_bytes({
      .nodes = {nodes},
      .color = color,
      .shapes = shapes,
      .min_y = vars().mg_overworld_min,
      .max_y = vars().mg_overworld_max,
  });
}

// Biomes of the game have colours, those that others have added may not.
std::optional<int> color_of(const Biome* biome, const Field<int>& index) {
  if (!biome || !biome->fields[_kyr_biome_type]) return {};
  return biome->fields[index];
}
std::optional<int> foliage_color(const Biome* biome) { return color_of(biome, _kyr_foliage_palette_index); }

void set_grass_palette() {
  set_palette(grass, [](const Biome* biome) { return color_of(biome, _kyr_grass_palette_index); });
}
void set_foliage_palette() {
  set_palette(leaves, foliage_color);
  set_palette(vines, foliage_color, bytes_of_a_vine);
}
void set_water_palette() {
  set_palette(water, [](const Biome* biome) { return color_of(biome, _kyr_water_palette_index); });
}
void set_seagrass_param2() {
  set_palette(seagrass, [] { return std::optional(seagrass_shape); });
}

int vine_byte(int color, int old) { return color * bytes_of_a_vine + old % bytes_of_a_vine; }

// Where nodes stand already. What they remember stays: leaves that a player has placed never decay.
void recolor(Pos pos, const Node& node, int byte) {
  if (node.byte != byte) swap_node(pos, {node.name, byte});
}
void recolor_foliage(Pos pos, const Node& node) {
  const int color = kyr_util::get_palette_indexes_from_pos(pos).foliage;
  recolor(pos, node, group(node, "foliage_palette_wallmounted") ? vine_byte(color, node.byte) : color);
}

// Trees reach over the sides and the top of their chunk. Neighbours lie in the same biome as a rule.
void fix_foliage_missed(Pos low, Pos high) {
  if (high.y < 0) return;
  std::optional<int> biome;
  int color = 0;
  const auto color_at = [&](Pos pos) {
    const std::optional<BiomeAt> here = biome_at(pos);
    const int id = here ? here->id : 0;
    if (std::exchange(biome, id) != id) color = kyr_util::get_palette_indexes_from_pos(pos).foliage;
    return color;
  };
  const Pos from = low - Pos{6, 0, 6}, to = high + Pos{6, 14, 6};
  for (const Pos pos : find_nodes(from, to, {leaves})) recolor(pos, get_node(pos), color_at(pos));
  for (const Pos pos : find_nodes(from, to, {vines})) {
    const Node vine = get_node(pos);
    recolor(pos, vine, vine_byte(color_at(pos), vine.byte));
  }
}

// Leaves of a player once had the byte 1; now the node itself remembers who has placed it.
void repair_foliage(Pos pos, const Node& node) {
  if (node.byte != 1 || matches(node.name, {"kyr_mangrove:mangroveleaves", "kyr_core:vine"}))
    return recolor_foliage(pos, node);
  remove_node(pos);
  place_node(ItemStack(node.name), {}, pointed_node(pos, pos.above()), {});
}

struct Repair {
  Name name;
  const char* label;
  List<Name> nodes;
  Handler<void(Pos, const Node&)> action;
};

}  // namespace

void load_colors() {
  if (!generator_is("v6") && !generator_is("singlenode")) {
    set_grass_palette();
    set_foliage_palette();
    set_water_palette();
    set_seagrass_param2();
  }
  register_generator("fix_foliage_missed", {}, fix_foliage_missed);
  for (const Repair& repair : {
           Repair{"kyr_mapgen_core:fix_grass_palette_indexes", "Fix grass palette indexes", {grass},
               [](Pos pos, const Node&node) { recolor(pos, node, kyr_util::get_palette_indexes_from_pos(pos).grass); }},
           Repair{"kyr_mapgen_core:fix_foliage_palette_indexes", "Fix foliage palette indexes", {leaves, vines},
               repair_foliage},
           Repair{"kyr_mapgen_core:fix_water_palette_indexes", "Fix water palette indexes", {water},
               [](Pos pos, const Node&node) { recolor(pos, node, kyr_util::get_palette_indexes_from_pos(pos).water); }},
           Repair{"kyr_mapgen_core:fix_incorrect_seagrass", "Fix incorrect seagrass", {seagrass},
               [](Pos pos, const Node&node) { recolor(pos, node, seagrass_shape); }},
       })
    register_load_action({.name = repair.name, .label = repair.label, .nodes = repair.nodes, .action = repair.action});
}

}  // namespace tarnwick::kyr_mapgen_core
