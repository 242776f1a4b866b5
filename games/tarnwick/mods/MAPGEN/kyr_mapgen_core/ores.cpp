// ores.cpp: the kinds of rock, the ores of the overworld and the springs. Heights are layers:
// 0 is the overworld's lowest.
#include <algorithm>
#include <span>
#include "engine/mapgen/biomes.h"
#include "kyr_mapgen_core/parts.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

// The rows below refer to these lists by span, which works because the lists last as long as the
// program.
constexpr Name stone[] = {"kyr_core:stone"};
constexpr Name around_clay[] = {"kyr_core:sand", "kyr_core:stone", "kyr_core:gravel"};
constexpr Name around_tuff[] = {
    "kyr_core:stone", "kyr_core:diorite", "kyr_core:andesite", "kyr_core:granite", "kyr_deepslate:deepslate"};
constexpr Name around_springs[] = {
    "kyr_core:stone", "kyr_core:andesite", "kyr_core:diorite", "kyr_core:granite", "kyr_core:dirt"};
constexpr Name deepslate[] = {"kyr_deepslate:deepslate"};
// Deepslate replaces only plain stone, so the tuff placed before it stays, and deep ores have to
// lie in both.
constexpr Name deep_rock[] = {"kyr_deepslate:deepslate", "kyr_deepslate:tuff"};
constexpr Name nether_rock[] = {"kyr_nether:netherrack", "kyr_blackstone:blackstone", "kyr_blackstone:basalt"};

// add() cuts this down to mg_overworld_max.
constexpr int highest = 100000;  // up to the end of the world
using Names = std::span<const Name>;
// For example {830, 5, 3} puts five ores into a cube three nodes wide, once in 830 nodes on
// average: about 0.6 % of the rock, or some 39 clusters in 32 × 32 × 32 nodes. A scarcity of 0
// means there is no cluster.
struct Cluster {
  int scarcity, count, size;
};
// `from` and `to` both belong to the range and count from the bottom that add() is given. Where
// two rows share a layer, both place their ores there.
struct Row {
  Name ore;
  Names in;
  int from, to;
  Cluster clusters[3];  // one ore each
};

// Registered with a bottom of 0, so unlike in the other tables these are the world's own heights.
constexpr Row clay[] = {{"kyr_core:clay", around_clay, -5, 0, {{3375, 33, 5}}}};
// Diorite, andesite and granite replace only plain stone and so never each other. Dirt and gravel
// can replace all four.
constexpr Row rocks[] = {
    // ore, in which rock, from, up to, clusters: one in so many nodes, ores in it, its size
    {"kyr_core:diorite", stone, 0, highest, {{3375, 33, 5}, {1000, 58, 7}}},
    {"kyr_core:andesite", stone, 0, highest, {{3375, 33, 5}, {1000, 58, 7}}},
    {"kyr_core:granite", stone, 0, highest, {{3375, 33, 5}, {1000, 58, 7}}},
    {"kyr_core:dirt", stonelike, 0, highest, {{3375, 33, 4}}},
    {"kyr_core:gravel", stonelike, 0, 111, {{2744, 33, 5}}},
    {"kyr_deepslate:tuff", around_tuff, 0, 16, {{1000, 58, 7}}},
};
// One cube ten nodes wide in 200 nodes puts a node into about five cubes on average, so the blobs
// overlap heavily. Other rocks stay as they are, which is why the stone ores also have rows for
// these layers.
constexpr Row deepslate_rock[] = {{"kyr_deepslate:deepslate", stone, 0, 16, {{200, 100, 10}}}};
constexpr Row infested[] = {{"kyr_deepslate:infested_deepslate", deepslate, 0, 16, {{17576, 3, 2}}}};
constexpr Row deep_springs[] = {
    {"kyr_core:water_source", deepslate, 5, 16, {{9000, 1, 1}}},
    {"kyr_core:lava_source", deepslate, 1, 10, {{2000, 1, 1}}},
    {"kyr_core:lava_source", deepslate, 11, 16, {{9000, 1, 1}}},
};
// Coal thins out with height: its three clusters add up to about 1.6 % of the rock up to layer 50,
// 1.2 % up to 80 and 0.7 % up to 128.
constexpr Row ores[] = {
    // ore, in which rock, from, up to, clusters: one in so many nodes, ores in it, its size
    {"kyr_core:stone_with_coal", stonelike, 0, 50, {{1575, 5, 3}, {1530, 8, 3}, {1500, 12, 3}}},
    {"kyr_core:stone_with_coal", stonelike, 51, 80, {{1650, 4, 2}, {1575, 6, 3}, {1500, 8, 3}}},
    {"kyr_core:stone_with_coal", stonelike, 81, 128, {{1800, 3, 2}, {1650, 4, 3}, {1500, 5, 3}}},
    {"kyr_core:stone_with_iron", stonelike, 0, 39, {{830, 5, 3}}},
    {"kyr_core:stone_with_iron", stonelike, 40, 63, {{1660, 4, 2}}},
    {"kyr_core:stone_with_gold", stonelike, 0, 30, {{4775, 5, 3}, {6560, 7, 3}}},
    {"kyr_core:stone_with_gold", stonelike, 31, 33, {{13000, 4, 2}}},
    {"kyr_core:stone_with_diamond", stonelike, 0, 12, {{10000, 4, 3}, {5000, 2, 2}, {10000, 8, 3}}},
    {"kyr_core:stone_with_diamond", stonelike, 13, 15, {{20000, 1, 1}, {20000, 2, 2}}},
};
// With the underworld's lowest at -29067, the richer layers 8 to 22 are the heights -29059 to
// -29045.
constexpr Row debris[] = {
    // From the underworld's lowest.
    {"kyr_nether:ancient_debris", nether_rock, 8, 22, {{25000, 3, 3}}},
    {"kyr_nether:ancient_debris", nether_rock, 0, 8, {{32000, 2, 3}}},
    {"kyr_nether:ancient_debris", nether_rock, 22, 119, {{32000, 2, 3}}},
};
// The upper row has half the density of the lower, about 0.8 % against 1.7 %. Layer 13 is in both
// and gets about 2.5 %.
constexpr Row redstone[] = {
    {"kyr_core:stone_with_redstone", stonelike, 0, 13, {{500, 4, 3}, {800, 7, 4}}},
    {"kyr_core:stone_with_redstone", stonelike, 13, 15, {{1000, 4, 3}, {1600, 7, 4}}},
};
constexpr Row emerald[] = {
    {"kyr_core:stone_with_emerald", stonelike, 0, 29, {{14340, 1, 1}}},
    {"kyr_core:stone_with_emerald", stonelike, 30, 32, {{21510, 1, 1}}},
};
// Richest in layers 14 to 16, with 7 ores in 7000 nodes, and rarer both upward and downward, to 3
// in 18000 at the bottom.
constexpr Row lapis[] = {
    {"kyr_core:stone_with_lapis", stonelike, 14, 16, {{7000, 7, 4}}},
    {"kyr_core:stone_with_lapis", stonelike, 10, 13, {{10000, 6, 3}}},
    {"kyr_core:stone_with_lapis", stonelike, 6, 9, {{12000, 5, 3}}},
    {"kyr_core:stone_with_lapis", stonelike, 2, 5, {{16000, 4, 3}}},
    {"kyr_core:stone_with_lapis", stonelike, 0, 2, {{18000, 3, 2}}},
    {"kyr_core:stone_with_lapis", stonelike, 17, 20, {{10000, 6, 3}}},
    {"kyr_core:stone_with_lapis", stonelike, 21, 24, {{12000, 5, 3}}},
    {"kyr_core:stone_with_lapis", stonelike, 25, 28, {{14000, 4, 3}}},
    {"kyr_core:stone_with_lapis", stonelike, 29, 32, {{18000, 3, 2}}},
    {"kyr_core:stone_with_lapis", stonelike, 31, 32, {{28000, 1, 1}}},
};
// The tables for stone don't reach into deepslate or tuff, since `stonelike` names neither.
// Without these rows deep rock would hold none of these ores.
constexpr Row deep_ores[] = {
    {"kyr_deepslate:deepslate_with_coal", deep_rock, 0, 16, {{1575, 5, 3}, {1530, 8, 3}, {1500, 12, 3}}},
    {"kyr_deepslate:deepslate_with_iron", deep_rock, 0, 16, {{830, 5, 3}}},
    {"kyr_deepslate:deepslate_with_gold", deep_rock, 0, 16, {{4775, 5, 3}, {6560, 7, 3}}},
    {"kyr_deepslate:deepslate_with_diamond", deep_rock, 0, 12, {{10000, 4, 3}, {5000, 2, 3}, {10000, 8, 3}}},
    {"kyr_deepslate:deepslate_with_diamond", deep_rock, 13, 15, {{20000, 1, 1}, {20000, 2, 2}}},
    {"kyr_deepslate:deepslate_with_redstone", deep_rock, 0, 13, {{500, 4, 3}, {800, 7, 4}}},
    {"kyr_deepslate:deepslate_with_redstone", deep_rock, 13, 15, {{1000, 4, 3}, {1600, 7, 4}}},
    {"kyr_deepslate:deepslate_with_lapis", deep_rock, 14, 16, {{10000, 7, 4}}},
    {"kyr_deepslate:deepslate_with_lapis", deep_rock, 10, 13, {{12000, 6, 3}}},
    {"kyr_deepslate:deepslate_with_lapis", deep_rock, 6, 9, {{14000, 5, 3}}},
    {"kyr_deepslate:deepslate_with_lapis", deep_rock, 2, 5, {{16000, 4, 3}}},
    {"kyr_deepslate:deepslate_with_lapis", deep_rock, 0, 2, {{18000, 3, 2}}},
};
constexpr Row deep_emerald_everywhere[] = {{"kyr_deepslate:deepslate_with_emerald", deep_rock, 0, 16, {{14340, 1, 1}}}};
constexpr Row deep_emerald[] = {{"kyr_deepslate:deepslate_with_emerald", deep_rock, 4, 16, {{16384, 1, 1}}}};
constexpr Row deep_copper[] = {{"kyr_deepslate:deepslate_with_copper", deep_rock, 0, 16, {{830, 5, 3}}}};
constexpr Row copper[] = {
    {"kyr_copper:stone_with_copper", stonelike, 0, 39, {{830, 5, 3}}},
    {"kyr_copper:stone_with_copper", stonelike, 40, 63, {{1660, 4, 2}}},
};
// Single nodes. Lava gets rarer with height, from one in 2000 to one in 96000. Deepslate isn't
// among these rocks and has deep_springs instead.
constexpr Row springs[] = {
    {"kyr_core:water_source", around_springs, 5, 128, {{9000, 1, 1}}},
    {"kyr_core:lava_source", stonelike, 1, 10, {{2000, 1, 1}}},
    {"kyr_core:lava_source", stonelike, 11, 31, {{9000, 1, 1}}},
    {"kyr_core:lava_source", stonelike, 32, 47, {{32000, 1, 1}}},
    {"kyr_core:lava_source", stonelike, 48, 61, {{72000, 1, 1}}},
    {"kyr_core:lava_source", stonelike, 62, 127, {{96000, 1, 1}}},
};

// `ore` comes by value and serves as a template: kind, noise and biomes stay as the caller set
// them, while each row and cluster overwrites the rest. One ore is registered for each cluster, so
// coal with three of them makes three. With a bottom of -62, layers 0 to 50 become -62 to -12.
void add(std::span<const Row> rows, int bottom, Ore ore) {
  for (const Row& row : rows) {
    ore.ore = row.ore;
    ore.in = row.in;
    ore.min_y = bottom + row.from;
    ore.max_y = std::min(bottom + row.to, vars().mg_overworld_max);
    for (const Cluster& cluster : row.clusters) {
      // Clusters a row doesn't name are zero and stand at the end, so the first of them ends the
      // row.
      if (!cluster.scarcity) break;
      ore.scarcity = cluster.scarcity;
      ore.count = cluster.count;
      ore.size = cluster.size;
      register_ore(ore);
    }
  }
}
// Without biomes the ores come everywhere.
void add_clusters(std::span<const Row> rows, Names biomes = {}) {
  add(rows, vars().mg_overworld_min, {.kind = OreKind::scatter, .biomes = biomes});
}
// All rows of one call share the noise seed; clay brings its own.
void add_blobs(std::span<const Row> rows, int bottom, int noise_seed = 12345) {
  add(rows, bottom, {.kind = OreKind::blob, .noise = NoiseParams{.seed = noise_seed}});
}

}  // namespace

// Each is placed over what the former ones left, so their order counts.
void load_ores() {
  const bool with_ores = settings().flag("kyr_generate_ores", true);
  const bool with_deepslate = settings().flag("kyr_generate_deepslate", true);
  const bool classic = generator_is("v6");  // its mountains are no biomes

  add_blobs(clay, 0, 34843);
  add_blobs(rocks, vars().mg_overworld_min);
  if (with_deepslate) {
    // Has to come after the rocks, so that it fills only the stone they left, and before all that
    // lies in deepslate, which would otherwise find none to replace.
    add_blobs(deepslate_rock, vars().mg_overworld_min);
    add_clusters(infested, mountains);
    add_clusters(deep_springs);
  }
  if (with_ores) {
    add_clusters(ores);
    add(debris, vars().mg_nether_min, {.kind = OreKind::scatter});
    add_clusters(redstone);
    // Without biomes to go by, emeralds are spread over the whole land here.
    if (classic) add_clusters(emerald);
    add_clusters(lapis);
  }
  if (with_ores && with_deepslate) {
    add_clusters(deep_ores);
    if (classic) add_clusters(deep_emerald_everywhere);
    else add_clusters(deep_emerald, mountains);
    add_clusters(deep_copper);
  }
  // Doesn't depend on deepslate: this copper lies in the stonelike rocks, which are there either
  // way.
  if (with_ores) add_clusters(copper);
  // Springs don't depend on the ores setting.
  if (!is_classic_superflat()) add_clusters(springs);
}

}  // namespace tarnwick::kyr_mapgen_core
