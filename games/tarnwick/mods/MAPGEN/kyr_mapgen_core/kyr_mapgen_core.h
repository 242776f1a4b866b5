// What the game itself does to each new chunk of land, after the engine has made it: one chain of generators, ordered
// by priority. Also the nodes, ores and layers that the engine's land consists of.
#pragma once
#include "engine/mapgen/chunk_buffer.h"
#include "tarnwick.h"

namespace tarnwick::kyr_mapgen_core {

// Whether decorations or ores are placed once more: not at all, all over the buffer, or between two heights.
struct Again {
  bool wanted = false, between = false;
  int min = 0, max = 0;
  Again(bool wanted = false) : wanted(wanted) {}
  Again(int min, int max) : wanted(true), between(true), min(min), max(max) {}
};
// Without `changed` nothing is written, and the rest doesn't count.
struct Changes {
  bool changed = false, shadow = false;
  Again decorations, ores;
};

// The first works on chunk_buffer(), which is written back when all of them have run; only those that have something to
// do in a chunk should ask for it. The second works on the map afterwards.
using BulkFunction = Handler<Changes(Pos low, Pos high, std::uint32_t seed)>;
using NodeFunction = Handler<void(Pos low, Pos high, std::uint32_t seed)>;
inline constexpr int default_priority = 5000;

// Lower priorities run earlier. Also all that modules register with register_on_generated joins the chain.
void register_generator(Name id, BulkFunction vf, NodeFunction nf = {}, int priority = default_priority);
void unregister_generator(Name id);  // the first one of that name

// What the ores of the overworld lie in, and the biomes of its high mountains, which have some of their own.
inline constexpr Name stonelike[] = {"kyr_core:stone", "kyr_core:diorite", "kyr_core:andesite", "kyr_core:granite"};
inline constexpr Name mountains[] = {"ExtremeHills", "ExtremeHills_beach", "ExtremeHills_ocean",
    "ExtremeHills_deep_ocean", "ExtremeHills_underground", "ExtremeHills+", "ExtremeHills+_ocean",
    "ExtremeHills+_deep_ocean", "ExtremeHills+_underground", "ExtremeHillsM", "ExtremeHillsM_ocean",
    "ExtremeHillsM_deep_ocean", "ExtremeHillsM_underground"};

}  // namespace tarnwick::kyr_mapgen_core
