// All levels, their biomes, and what is scattered in them.
#include <algorithm>
#include <memory>
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

// Keeps the levels and their biomes and turns prevalences into lists from which the main generator
// draws evenly. A level must be registered before its biomes, which are attached to it by number;
// sort_levels() then puts the indices in the order of the numbers. Loot is passed on as ores and
// decorations confined to the heights of a level.
constexpr int highest_level = 180;

// Biomes are held by pointer because levels point at them and their vert_schems point into their
// schems; those addresses must stay when the vector grows.
struct LevelRegistry {
  std::map<int, LevelDefinition> level;
  std::vector<int> level_for_index;
  std::vector<std::unique_ptr<LevelBiomeDefinition>> biomes;
};
PerGame<LevelRegistry> level_registry;

}  // namespace

std::map<int, LevelDefinition>& level() { return level_registry->level; }
const LevelDefinition* find_level(int level) {
  const auto found = level_registry->level.find(level);
  return found == level_registry->level.end() ? nullptr : &found->second;
}
std::vector<int>& level_for_index() { return level_registry->level_for_index; }
// Indices count from 1; 0, negative ones and those past the end give nothing.
std::optional<int> index_to_level(int index) {
  const auto& levels = level_registry->level_for_index;
  return index >= 1 && index <= static_cast<int>(levels.size())
             ? std::optional(levels[static_cast<std::size_t>(index) - 1])
             : std::nullopt;
}

// Register each number once: a second time would replace the definition together with its biomes
// and list the number twice. The index is provisional until sort_levels() runs.
void register_level(LevelDefinition definition) {
  const int number = definition.level;
  if (number > highest_level)
    throw std::runtime_error(cat("CANNOT REGISTER LEVEL ", number, " AS IT WOULD EXCEED HEIGHT LIMIT"));
  definition.index = static_cast<int>(level_registry->level_for_index.size()) + 1;
  level_registry->level[number] = std::move(definition);
  level_registry->level_for_index.push_back(number);
}

void register_biome(LevelBiomeDefinition definition) {
  auto& biomes = level_registry->biomes;
  // The definition moves to its final place before pointers to its entries are taken below.
  LevelBiomeDefinition& biome = *biomes.emplace_back(std::make_unique<LevelBiomeDefinition>(std::move(definition)));
  biome.uid = static_cast<int>(biomes.size());
  for (const BiomeSchematicEntry& entry : biome.schems)
    for (int layer = 1; layer <= chunk_width / biome.segheight + 1; ++layer) {
      const auto& layers = entry.vertical_segments;
      // No vertical_segments means every layer; otherwise layers past the end of the list are
      // refused.
      const bool allowed =
          layers.empty() ||
          (layer <= static_cast<int>(layers.size()) && layers[static_cast<std::size_t>(layer) - 1] == 1);
      if (allowed)
        biome.vert_schems[layer].insert(
            biome.vert_schems[layer].end(), static_cast<std::size_t>(entry.prevalence), &entry);
    }
  LevelDefinition& level = level_registry->level.at(biome.level);
  // The index must be taken before the copies go in, as it is the place of the first one, counted
  // from 1. After a biome with prevalence 2 it is 3. A name used twice in a level keeps its first
  // biome.
  if (!biome.name.empty()) level.biome_names.try_emplace(biome.name, &biome, static_cast<int>(level.biome.size()) + 1);
  level.biome.insert(level.biome.end(), static_cast<std::size_t>(biome.prevalence), &biome);
}

void sort_levels() {
  auto& levels = level_registry->level_for_index;
  std::ranges::sort(levels);
  for (std::size_t i = 0; i < levels.size(); ++i) level_registry->level.at(levels[i]).index = static_cast<int>(i) + 1;
}

int get_level_y(int level) { return level_bottom(level) + level_registry->level.at(level).base_height; }

void add_loot(int level, const LootOre& ore) {
  register_ore({
      .kind = OreKind::scatter,
      .ore = ore.node_name,
      .in = ore.wherein,
      .scarcity = ore.rarity,
      .count = ore.clust_num_ores,
      .size = ore.clust_size,
      .min_y = level_bottom(level),
      .max_y = level_bottom(level + 1) - 1,
  });
}

// The heights y_min and y_max are those of the world, not counted from the bottom of the level.
void add_loot_area(int level, Name node, const LootArea& area) {
  register_decoration({
      .on = area.place_on,
      .square = 16,
      .noise = area.noise_params,
      .min_y = area.y_min.value_or(level_bottom(level)),
      .max_y = area.y_max.value_or(level_bottom(level + 1) - 1),
      .nodes = {node},
      .floors = area.all_floors,
      .ceilings = area.all_ceilings,
  });
}

// Marks of places for loot don't outlast the making of a chunk. This comes after all loot.
void load_registry() {
  // load_mapgen() calls this ahead of load_levels(), so registering the ore at once would put it
  // before the loot of the levels.
  on_mods_loaded.add([] {
    register_ore({
        .kind = OreKind::stratum,
        .ore = "air",
        .in = {"group:clear_after_mapgen"},
        .min_y = level_bottom(-highest_level),
        .max_y = level_bottom(highest_level + 1) - 1,
    });
  });
}

}  // namespace lumquist::br_core
