/*
 * Starts small worlds of the generator "v6" and counts nodes in them to check what the fixes and
 * the structures have done. classic_world makes the options, and its define hook lets a test add
 * its own nodes, decorations, generators or structures before the world exists. Land is made by
 * force_node, so that has to come before any count. For structures, the real ones are replaced by
 * functions that count their calls in the state of the game and check each position.
 */
#include "engine/mapgen/biomes.h"
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

// The chunk size is given in blocks of 16 nodes, so "2" makes chunks of 32 × 32 × 32, on which the
// counts below are based. The fixed seed keeps the results the same from run to run.
GameOptions classic_world(const char* blocks, void (*define)() = nullptr) {
  return {
      .game = "tarnwick",
      .seed = 7,
      .settings = {{"mg_name", "v6"}, {"chunksize", blocks}, {"active_block_range", "1"}},
      .pass_errors_on = true,
      .define = define,
  };
}
int in_chunk(Pos pos, const Filters& nodes) {
  force_node(pos);
  return count_nodes(chunk_at(pos).low, chunk_at(pos).high, nodes);
}

const Test dimensions{
    "the classic generator's ground becomes rock of the underworld and goes from the End; void and barrier stay", [] {
      Game game(classic_world("2"));
      constexpr Name ground[] = {"kyr_core:stone", "kyr_core:sand", "kyr_core:dirt", "group:water"};
      const Pos nether{0, -29000, 0};
      // 16 * 32 * 32 is half a chunk, so most of the rock must have become netherrack.
      CHECK(in_chunk(nether, {"kyr_nether:netherrack"}) > 16 * 32 * 32);
      SAME(in_chunk(nether, ground), 0);
      SAME(in_chunk({0, -10000, 0}, ground), 0);
      // The barrier must fill more than eight whole layers, a sign that changing the ground has
      // left it alone.
      CHECK(in_chunk({0, -2070, 0}, {"kyr_core:realm_barrier"}) > 8 * 32 * 32);
      SAME(in_chunk({0, -2070, 0}, ground), 0);
      CHECK(in_chunk({0, -29067, 0}, {"kyr_core:bedrock"}) > 2 * 32 * 32);
      // The counterpart in the overworld: at y -20 stone must still be stone.
      CHECK(in_chunk({0, -20, 0}, {"kyr_core:stone"}) > 16 * 32 * 32);
    }};

// On all the ground, whatever it is.
void grow(Name node, int offset) {
  register_decoration({
      .on = {"kyr_core:stone"},
      .square = 16,
      .fill = 10,
      .min_y = -40,
      .max_y = -20,
      .nodes = {node},
      .offset = offset,
      .floors = true,
  });
}
const Test halves{
    "the upper half of a double plant doesn't stand alone", [] {
      // The three nodes are stacked by their offsets 0, 1 and 2 and have the values 1, 2 and 2.
      // The middle one has a lower half beneath it and stays; the last stands on an upper half and
      // must go.
      Game game(classic_world("2", [] {
        register_node(":try:lower", {.groups = {{"double_plant", 1}}, .walkable = false});
        register_node(":try:upper", {.groups = {{"double_plant", 2}}, .walkable = false});
        register_node(":try:alone", {.groups = {{"double_plant", 2}}, .walkable = false});
        grow("try:lower", 0);
        grow("try:upper", 1);
        grow("try:alone", 2);
      }));
      const Pos cave{0, -20, 0};
      // Shows that plants have grown at all; without this, finding no try:alone would prove
      // nothing.
      CHECK(in_chunk(cave, {"try:upper"}) > 10);
      SAME(in_chunk(cave, {"try:alone"}), 0);
    }};

// South of the origin a desert, north of it shallow water.
Changes lay_ground() {
  const std::uint16_t water = id_of("kyr_core:water_source"), dirt = id_of("kyr_core:dirt"),
                      sand = id_of("kyr_core:sand"), stone = id_of("kyr_core:stone");
  ChunkBuffer& buffer = chunk_buffer();
  for (std::size_t i = 0; i < buffer.size(); ++i) {
    const Pos pos = buffer.pos_of(i);
    // The buffer reaches beyond the chunk, and cells of the neighbours are left as they are.
    if (chunk_at(pos).low != buffer.chunk_low()) continue;
    // The desert has sand from y 5 to 8, high enough for fossils, which need y 4. In the north,
    // water fills y -1 to 1 over dirt, whose top at y -2 is low enough for huts.
    if (pos.z < 0) buffer.ids[i] = pos.y > 8 ? air_id : pos.y > 4 ? sand : stone;
    else buffer.ids[i] = pos.y > 1 ? air_id : pos.y > -2 ? water : dirt;
  }
  return {.changed = true};
}
struct State {
  int fossils, huts;
};
PerGame<State> state;

bool note_fossil(Pos pos) {
  ++state->fossils;
  // Fossils must lie under the desert, and -22 to -13 are the heights of layers 40 to 49.
  if (pos.z >= 0 || pos.y < -22 || pos.y > -13) check_failed(__FILE__, __LINE__, cat("a fossil at ", pos));
  return true;
}
bool note_hut(Pos pos) {
  ++state->huts;
  // Huts stand at y 2, one below WITCH_HUT_HEIGHT.
  if (pos.z < 0 || pos.y != 2) check_failed(__FILE__, __LINE__, cat("a hut at ", pos));
  return true;
}

const Test structures{
    "fossils lie in the rock under deserts, and huts stand on legs in shallow water", [] {
      Game game(classic_world("2", [] {
        register_generator("ground", lay_ground, {}, 5);
        auto& structures = kyr_structures::registered_structures();
        structures["fossil"] = {.place_func = note_fossil};
        structures["witch_hut"] = {.place_func = note_hut};
      }));
      // Huts need the biome "Normal", so this moves east in steps of 320 until the middle of the
      // northern half has it.
      int x = 0;
      while (classic_biome_at({x + 96, 0, 64})->name != "Normal") x += 320;
      // Two layers of chunks are made, the lower first: fossils lie as deep as y -22, and their
      // try counts the rock there.
      const Pos low{x, -40, -160}, high{x + 191, 15, 159};
      for (int y : {low.y, high.y})  // the rock below is there first
        for (x = low.x; x <= high.x; x += 32)
          for (int z = low.z; z <= high.z; z += 32) force_node({x, y, z});
      CHECK(state->fossils > 0 && state->huts > 0);
      const int trunks = count_nodes(low, high, {"kyr_core:tree"});
      // A leg passes through water at y 1, 0 and -1, so it has at most 3 trunks and a hut at most
      // 4 * 3 = 12. Huts that overlap can have fewer.
      CHECK(trunks > 0 && trunks <= 4 * 3 * state->huts);
    }};

}  // namespace
}  // namespace tarnwick::kyr_mapgen_core
