/*
 * Checks plants, giant trees and clay bands on flat worlds that consist of a single biome. land_of
 * builds the options for such a world, and Land starts the game, generates the chunk at the ground
 * and counts nodes in it, in the whole chunk or in one layer. The tests compare these counts
 * between biomes, ground heights and seeds. The ground level matters in each case, since it
 * decides which layers are there to be looked at.
 */
#include "engine/server/game.h"
#include "engine/terminal/hand.h"
#include "engine/testing/check.h"
#include "kyr_biomes/kyr_biomes.h"

namespace tarnwick::kyr_biomes {
namespace {

constexpr Name clay = "kyr_colorblocks:hardened_clay";

// Flat land that is all one biome.
GameOptions land_of(const char* biome, int ground, std::uint64_t seed = 4) {
  return {
      .game = "tarnwick",
      .seed = seed,
      .settings = {{"mg_name", "flat"}, {"mgflat_ground_level", cat(ground)}, {"active_block_range", "1"},
          {"only_biome", biome}},
      .pass_errors_on = true,
      .define =
          [] {
            // The name comes through the settings because this lambda captures nothing. The biome
            // is copied, not kept as a pointer, since clear_biomes empties the registry before it
            // is registered again.
            const Biome only = *find_biome(Name(settings().text("only_biome")));
            clear_biomes();
            register_biome(only);
          },
  };
}

struct Land {
  // Must stay declared before chunk: members are initialised in the order of declaration, and
  // chunk_at needs the running game.
  Game game;
  Chunk chunk;
  Land(const char* biome, int ground, std::uint64_t seed = 4)
      : game(land_of(biome, ground, seed)), chunk(chunk_at({0, ground, 0})) {
    // Generates the chunk, so that the counts below see finished land.
    force_node(chunk.low);
  }
  int count(Name node) const { return count_nodes(chunk.low, chunk.high, {node}); }
  int count(int y, Name node) const {
    return count_nodes({chunk.low.x, y, chunk.low.z}, {chunk.high.x, y, chunk.high.z}, {node});
  }
};

const Test plants{
    "each biome has its own plants, in the colour of its grass", [] {
      struct Row {
        const char* biome;
        int ground;
        List<Name> grows, missing;
        int grass;
      };
      for (const Row& row :
          {Row{"FlowerForest", 8,
               {"kyr_flowers:allium", "kyr_flowers:lily_of_the_valley", "kyr_flowers:poppy",
                   "kyr_flowers:double_grass"},
               {"kyr_flowers:blue_orchid", "kyr_flowers:clover", "kyr_flowers:sunflower", "kyr_core:deadbush"}, 14},
              Row{"Swampland", 8, {"kyr_flowers:blue_orchid", "kyr_flowers:tallgrass"},
                  {"kyr_flowers:dandelion", "kyr_flowers:double_grass"}, 28},
              Row{"SunflowerPlains", 8, {"kyr_flowers:sunflower", "kyr_flowers:clover"},
                  {"kyr_flowers:allium", "kyr_flowers:fern"}, 11},
              Row{"Swampland_shore", 0, {"kyr_flowers:waterlily"}, {"kyr_flowers:tallgrass"}, 0},
              Row{"ExtremeHills+_snowtop", 50, {"kyr_flowers:tallgrass"}, {"kyr_flowers:allium"}, 8},
              Row{"Desert", 8, {"kyr_core:deadbush"}, {"kyr_flowers:tallgrass"}, 0}}) {
        const Land land(row.biome, row.ground);
        for (Name plant : row.grows)
          if (!land.count(plant)) check_failed(__FILE__, __LINE__, cat(row.biome, " has no ", plant));
        for (Name plant : row.missing)
          if (land.count(plant)) check_failed(__FILE__, __LINE__, cat(row.biome, " has ", plant));
        // The colour is kept in the node's byte. The first wrong one ends the whole test, so a
        // wrong palette gives one failure and not one for each plant.
        for (Pos pos : find_nodes(land.chunk.low, land.chunk.high,
                 {"kyr_flowers:tallgrass", "kyr_flowers:double_grass", "kyr_flowers:double_grass_top"}))
          if (get_node(pos).byte != row.grass) return SAME(int(get_node(pos).byte), row.grass);
        for (Pos pos : find_nodes(land.chunk.low, land.chunk.high, {"group:double_plant"})) {
          const Node plant = get_node(pos);
          // The value 1 marks the lower half, which must have the node with its own name plus
          // "_top" right above it.
          if (group(plant, "double_plant") == 1) SAME(node_name(pos.above()).text(), cat(plant.name, "_top"));
        }
        // All waterlilies must lie at y 2; in a biome without any, both counts are 0.
        SAME(land.count("kyr_flowers:waterlily"), land.count(2, "kyr_flowers:waterlily"));
      }
    }};

// The colour of the clay in each layer, or "mixed".
std::string bands(const Land& land, int from, int to) {
  std::string text;
  for (int y = from; y <= to; ++y) {
    const auto colors = find_nodes_by_name(
        {land.chunk.low.x, y, land.chunk.low.z}, {land.chunk.high.x, y, land.chunk.high.z}, {"group:hardened_clay"});
    // Only the ending of the name is kept: orange clay gives "_orange ", and plain clay gives just
    // the space. A layer without clay also counts as "mixed", since it has no single name.
    text += cat(colors.size() == 1 ? colors[0].first.str().substr(clay.str().size()) : "mixed", " ");
  }
  return text;
}

const Test giants{
    "giant trees have their crowns, however high the ground lies", [] {
      const auto grown = [](int ground) {
        Game game(land_of("MegaTaiga", ground));
        Hand anna(game, "anna");
        anna.go(0, 0).wait(1);
        // The box moves with the ground, from y 10 to 50 or from 45 to 85, and the seed is the
        // same. The same trees should therefore give exactly the same count.
        return count_nodes({-32, ground, -32}, {47, ground + 40, 47}, {"group:tree", "group:leaves"});
      };
      const int whole = grown(10);
      // Makes sure that trees grew at all, as two empty lands would also be equal.
      CHECK(whole > 1000);
      SAME(grown(45), whole);
    }};

const Test strata{
    "the mesas have coloured bands, whole, worn or nearly gone", [] {
      std::string first;
      {
        const Land land("MesaBryce", 46);
        first = bands(land, 17, 45);
        // Plain layers show as additional spaces: orange at 4, two plain, orange at 7 and 8, two
        // plain, orange at 11 to 13, then three plain up to 16.
        SAME(bands(land, 4, 16), "_orange   _orange _orange   _orange _orange _orange    ");
        CHECK(!contains(first, "mixed") && first.starts_with("_"));
        // The first drawn band starts at 17 for any seed, and this biome shows it whole, so no
        // plain clay may remain there.
        SAME(land.count(17, clay), 0);
      }
      CHECK(bands(Land("MesaBryce", 46, 8), 17, 45) != first);
      // Plain clay left in layer 17 measures the wear: the more of it, the less of the band is
      // there.
      const int worn = Land("Mesa", 40).count(17, clay), nearly_gone = Land("MesaPlateauFM", 28).count(17, clay);
      CHECK(worn > 0 && nearly_gone > 10 * worn);
    }};

}  // namespace
}  // namespace tarnwick::kyr_biomes
