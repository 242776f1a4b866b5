/*
 * Checks that nodes get the colour of their biome in their byte, both in new land and in land
 * stored without it. define leaves a single biome with known colours and scatters the plants over
 * it, and meadow builds the options of a flat world around that. The first test makes a chunk and
 * lists the bytes found in it. The second stores nodes with outdated bytes, opens the same folder
 * again and looks at what the load actions have made of them.
 */
#include <set>
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"
#include "engine/world/store.h"
#include "kyr_biomes/kyr_biomes.h"
#include "kyr_mapgen_core/parts.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

// One biome with colours of its own; every plant in it stands there as drawings leave it.
void define() {
  using namespace kyr_biomes;
  // The game's own biomes and decorations go first, so each byte found later comes from what is
  // registered here.
  clear_biomes();
  clear_decorations();
  register_biome(Biome{
      .name = "meadow",
      .heat = 50,
      .humidity = 50,
      .top = "kyr_core:dirt_with_grass",
      .top_depth = 1,
      .fields = {_kyr_biome_type("medium"), _kyr_grass_palette_index(5), _kyr_foliage_palette_index(7),
          _kyr_water_palette_index(3)},
  });
  // One decoration is changed step by step and registered after each change, so a field keeps its
  // value until it is set again.
  Decoration plant{.on = {"group:grass_block"}, .square = 16, .fill = 0.3};
  // Two walls show that colouring keeps the lower part of a vine's byte.
  for (int wall : {0, 3}) {
    plant.nodes = {"kyr_core:vine"};
    plant.byte = wall;
    register_decoration(plant);
  }
  plant.nodes = {"kyr_core:leaves"};
  plant.byte = 0;
  register_decoration(plant);
  plant.nodes = {"kyr_core:water_source"};
  register_decoration(plant);
  plant.nodes = {"kyr_ocean:seagrass_dirt"};
  // Seagrass takes the place of the ground node, hence the offset and force. These two stay set,
  // so it has to come last.
  plant.offset = -1;
  plant.force = true;
  register_decoration(plant);
}

GameOptions meadow(const std::string& folder) {
  return {
      .game = "tarnwick",
      .world = folder,
      .settings = {{"mg_name", "flat"}, {"chunksize", "2"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
      .define = define,
  };
}

// The bytes that the nodes of a chunk have, each once.
std::string bytes_of(Name node) {
  const Chunk chunk = chunk_at({0, 8, 0});
  // A set drops duplicates and sorts, so the text doesn't depend on the order in which nodes are
  // found.
  std::set<int> bytes;
  for (Pos pos : find_nodes(chunk.low, chunk.high, {node})) bytes.insert(get_node(pos).byte);
  std::string text;
  for (int byte : bytes) text += cat(text.empty() ? "" : " ", byte);
  return text;
}

const Test new_land{
    "grass, leaves, vines and water of new land have the colours of their biome, seagrass has its shape", [] {
      Game game(meadow(""));
      force_node({0, 8, 0});
      SAME(bytes_of("kyr_core:dirt_with_grass"), "5");
      SAME(bytes_of("kyr_core:leaves"), "7");
      // The colour 7 takes steps of 8 and the wall is added: 7 * 8 + 0 = 56 and 7 * 8 + 3 = 59.
      SAME(bytes_of("kyr_core:vine"), "56 59");
      SAME(bytes_of("kyr_core:water_source"), "3");
      // This 3 is the shape of seagrass, not the water colour of the biome, which happens to be
      // the same number.
      SAME(bytes_of("kyr_ocean:seagrass_dirt"), "3");
    }};

const Test old_land{
    "land from before these colours gets them once; leaves that a player has placed are marked as such", [] {
      struct Row {
        Node was;
        int byte;
        bool placed;
      };
      // Leaves with the byte 9 are only recoloured. With the byte 1 they count as placed by a
      // player, so they are removed and placed again, which marks them. The vine keeps its wall: 3
      // becomes 56 + 3 = 59.
      const Row rows[] = {{{"kyr_core:dirt_with_grass", 9}, 5, false}, {{"kyr_core:leaves", 9}, 7, false},
          {{"kyr_core:leaves", 1}, 7, true}, {{"kyr_core:vine", 3}, 59, false},
          {{"kyr_core:water_source", 9}, 3, false}, {{"kyr_ocean:seagrass_dirt", 11}, 3, false}};
      // Every second column at y 20, so that no two of these nodes touch.
      const auto place = [](std::size_t i) { return Pos{2 * static_cast<int>(i), 20, 0}; };
      TestFolder folder;
      {
        // The inner block ends the first game before the second opens the same folder.
        Game game(meadow(folder));
        force_node(place(0));
        keep_active(place(0));
        for (std::size_t i = 0; i < std::size(rows); ++i) swap_node(place(i), rows[i].was);
        game.step();
        // Without the records of these actions, the second game takes the land for one that they
        // haven't treated yet.
        for (const char* repair :
            {"grass_palette_indexes", "foliage_palette_indexes", "water_palette_indexes", "incorrect_seagrass"})
          store().remove(Store::world, cat("action kyr_mapgen_core:fix_", repair));
      }
      Game game(meadow(folder));
      game.step();
      for (std::size_t i = 0; i < std::size(rows); ++i) {
        const Node node = get_node(place(i));
        // has_meta is asked first, as most of these nodes have no metadata.
        const bool placed = has_meta(place(i)) && meta(place(i)).whole("player_leaves") == 1;
        SAME(cat(node.name, " ", int{node.byte}, " ", placed),
            cat(rows[i].was.name, " ", rows[i].byte, " ", rows[i].placed));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_mapgen_core
