// spreading.cpp: bone meal on a grass block covers the grass around it with plants, and flowers without soil or light
// pop out.
#include <span>
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_bone_meal/kyr_bone_meal.h"
#include "kyr_flowers/parts.h"

namespace tarnwick::kyr_flowers {
namespace {

using Names = std::span<const Name>;

// Twice in a list is twice as likely.
constexpr Name flowers_table_simple[] = {"kyr_flowers:dandelion", "kyr_flowers:poppy"};
// The dandelion is here twice among nine entries, so it comes up 2 times in 9 and the others once
// each.
constexpr Name flowers_table_plains[] = {"kyr_flowers:dandelion", "kyr_flowers:dandelion", "kyr_flowers:poppy",
    "kyr_flowers:oxeye_daisy", "kyr_flowers:tulip_orange", "kyr_flowers:tulip_red", "kyr_flowers:tulip_white",
    "kyr_flowers:tulip_pink", "kyr_flowers:azure_bluet"};
constexpr Name flowers_table_swampland[] = {"kyr_flowers:blue_orchid"};
constexpr Name flowers_table_flower_forest[] = {"kyr_flowers:dandelion", "kyr_flowers:poppy", "kyr_flowers:oxeye_daisy",
    "kyr_flowers:tulip_orange", "kyr_flowers:tulip_red", "kyr_flowers:tulip_white", "kyr_flowers:tulip_pink",
    "kyr_flowers:azure_bluet", "kyr_flowers:allium"};

// Biomes are compared by their full names, so every shore, ocean and underground form needs its
// own entry. One that is left out falls back to the simple table.
constexpr Name plains[] = {"Plains", "Plains_beach", "Plains_ocean", "Plains_deep_ocean", "Plains_underground",
    "SunflowerPlains", "SunflowerPlains_ocean", "SunflowerPlains_deep_ocean", "SunflowerPlains_underground"};
constexpr Name swamps[] = {
    "Swampland", "Swampland_shore", "Swampland_ocean", "Swampland_deep_ocean", "Swampland_underground"};
constexpr Name flower_forests[] = {
    "FlowerForest", "FlowerForest_beach", "FlowerForest_ocean", "FlowerForest_deep_ocean", "FlowerForest_underground"};
struct BiomeFlowers {
  Names biomes, flowers;
};
constexpr BiomeFlowers biome_flowers_tables[] = {
    {plains, flowers_table_plains}, {swamps, flowers_table_swampland}, {flower_forests, flowers_table_flower_forest}};

// With the v6 map generator the plains table holds everywhere, without a look at the biome.
// Otherwise the first row that lists the biome wins; without a biome or a row it is dandelions and
// poppies.
Names flowers_at(Pos pos) {
  if (map_setting("mg_name") == "v6") return flowers_table_plains;
  if (const Biome* biome = biome_here(pos))
    for (const BiomeFlowers& row : biome_flowers_tables)
      if (std::ranges::find(row.biomes, biome->name) != row.biomes.end()) return row.flowers;
  return flowers_table_simple;
}

// Of 100 draws, 60 give tall grass, 20 double grass and 20 a flower of the biome. The colour goes
// to the grasses only.
void add_random_flower(Pos pos, int color) {
  const int drawn = random_int(1, 100);
  if (drawn <= 60) {
    set_node(pos, {"kyr_flowers:tallgrass", color});
  } else if (drawn <= 80) {
    const ItemDef* above = find_item(node_name(pos.above()));
    // No room for the upper half: the spot stays empty, and nothing else is drawn for it.
    if (!above || !above->buildable_to) return;
    set_node(pos, {"kyr_flowers:double_grass", color});
    set_node(pos.above(), {"kyr_flowers:double_grass_top", color});
  } else {
    const Names flowers = flowers_at(pos);
    // random_int includes both ends, hence the size less one. A table may therefore not be empty.
    set_node(pos, {flowers[static_cast<std::size_t>(random_int(0, static_cast<int>(flowers.size()) - 1))]});
  }
}

// The nearer, the denser.
void bonemeal_grass(Pos middle) {
  constexpr int reach = 7;
  for (int dx = -reach; dx <= reach; ++dx)
    for (int dz = -reach; dz <= reach; ++dz)
      for (int dy = -1; dy <= 1; ++dy) {
        // Three heights are tried for each column, so the plants also follow ground that is one
        // node higher or lower.
        const Pos pos = middle + Pos{dx, dy, dz};
        if (node_name(pos) != "air") continue;
        const Node soil = get_node(pos.below());
        // The roll times the distance, dx and dz added up, may reach 180. At distance 0 or 1 it
        // always passes, at 2 in 90 of 100 cases, at 4 in 45, and in the far corners, at 14, in
        // 12.
        if (group(soil, "grass_block_no_snow") != 1 || random_int(1, 100) * (std::abs(dx) + std::abs(dz)) > 180)
          continue;
        add_random_flower(pos, soil.byte);
        if (one_in(5)) kyr_bone_meal::add_bone_meal_particle(pos);
      }
}

// An upper half is left to its lower one, and a flower over a node that can't be found stays for
// now. Light of 8 at noon is enough here, while placing by the sky alone asks for 14, so a flower
// isn't lost as soon as some shade falls on it.
bool stays(Pos pos, const Node& flower) {
  if (group(flower, "double_plant") == 2) return true;
  const auto soil = find_node(pos.below());
  if (!soil) return true;
  const bool has_soil = soil->name == "kyr_core:dirt" || group(*soil, "grass_block") == 1;
  return flower.name == wither_rose ? may_wither(*soil) : has_soil && light_at(pos, 0.5).value_or(0) >= 8;
}
// Dug, not just removed, so that the flower drops.
void pop_out(Pos pos, const Node& flower) {
  if (!stays(pos, flower)) dig_at(pos);
}
// New land has none where they couldn't stay.
void thin_out(Pos low, Pos high) {
  // Here the flowers are set to air instead of dug, so that fresh land isn't strewn with items. An
  // upper half is cleared along with its lower one, since stays would never remove it by itself.
  for (const Pos pos : find_nodes(low, high, {"group:flower"})) {
    if (stays(pos, get_node(pos))) continue;
    if (group(get_node(pos.above()), "double_plant") == 2) set_node(pos.above(), {"air"});
    set_node(pos, {"air"});
  }
}

}  // namespace

void load_popping_out() {
  // Put off until all mods are loaded, so it is registered after whatever they register for new
  // land while loading.
  on_mods_loaded.add([] { register_on_generated(thin_out); });
  // Every 12 seconds each flower has a chance of one in two to be looked at, so one that can't
  // stay goes after about 24 seconds on average.
  register_periodic({
      .label = "Pop out flowers",
      .nodes = {"group:flower"},
      .interval = 12,
      .chance = 2.0,
      .action = pop_out,
  });
}

void load_grass_bone_meal() {
  constexpr Name grass = "kyr_core:dirt_with_grass";
  // Without the grass block there is nothing to edit: a warning is logged and the rest of the
  // module works on.
  if (!find_item(grass)) return log_warning("'", grass, "' not registered, cannot add override!");
  ItemDef& def = edit_item(grass);
  const auto* earlier = def.fields[_on_bone_meal];
  def.fields.set(_on_bone_meal([earlier](ItemStack& meal, Object user, const Pointed& pointed) {
    // The middle is the node next to the clicked face, not the grass block itself. Clicked from
    // the top that is the spot right above the block, at distance 0, where the roll always passes.
    bonemeal_grass(pointed.above);
    if (earlier) (*earlier)(meal, user, pointed);
    return true;
  }));
}

}  // namespace tarnwick::kyr_flowers
