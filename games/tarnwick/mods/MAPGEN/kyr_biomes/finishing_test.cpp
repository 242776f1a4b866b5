/*
 * Builds small flat worlds, lets one chunk be made, and counts or inspects the nodes in it. Each
 * test replaces the biomes and decorations of the game with a few of its own, then calls the
 * registration that it is about. force_node makes the chunk around the origin, which spans -16 to
 * 15 on each axis, and only after that do the checks read the map. The first two tests cover what
 * happens once decorations stand, the third the plants of the sea floor.
 */
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "kyr_biomes/templates.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"

namespace tarnwick::kyr_biomes {
namespace {

// Flat land of one biome with a few decorations, in chunks of 32 nodes.
GameOptions flat(const char* level, void (*define)()) {
  // A chunksize of 2 means two blocks of 16 nodes along each side, so all results lie in one chunk
  // of 32. The fixed seed makes the random lengths and places repeatable.
  return {
      .game = "tarnwick",
      .seed = 1,
      .settings = {{"mg_name", "flat"}, {"mgflat_ground_level", level}, {"chunksize", "2"},
          {"active_block_range", "1"}},
      .pass_errors_on = true,
      .define = define,
  };
}
// This runs after the game has registered its own content. The generator has to go as well,
// because register_finishing adds it again under the same name.
void start_anew(Name biome, Name ground) {
  clear_biomes();
  clear_decorations();
  register_biome({.name = biome, .heat = 50, .humidity = 50, .top = ground, .top_depth = 1});
  kyr_mapgen_core::unregister_generator("chorus_grow");
}

const Test roots{
    "roots of mangroves reach down through water, mud and air, and stop at nothing", [] {
      Game game(flat("8", [] {
        start_anew("land", "kyr_core:stone");
        // Five roots side by side, and what lies below each, with a layer of rock in between.
        constexpr Name below[] = {
            "kyr_core:water_source", "kyrx_core:river_water_source", "kyr_mud:mud", "air", "kyr_core:stone"};
        // The 100 cells are 5 * 20 * 1. Layer 19 holds the roots, layer 18 what they meet first,
        // layer 17 the rock, and the layers below repeat what is in 18.
        Schematic tree{.size = {5, 20, 1}, .cells = std::vector<Schematic::Cell>(100)};
        for (int x = 0; x < 5; ++x) {
          for (int y = 0; y < 19; ++y) tree.at(x, y, 0).name = below[x];
          tree.at(x, 17, 0).name = "kyr_core:stone";
          tree.at(x, 19, 0).name = "kyr_mangrove:mangrove_roots";
        }
        // A square of 32 has 1024 places, so this fill gives exactly one tree. The offset sinks it
        // by 19, which puts the roots at the level of the ground, 8. The name is one that
        // register_finishing looks for.
        register_decoration({
            .name = "kyr_biomes:mangrove_tree_1",
            .on = {"kyr_core:stone"},
            .square = 32,
            .fill = 1.0 / 1024,
            .schematic = keep(tree),
            .centre_x = true,
            .offset = -19,
            .force = true,
        });
        // Must follow the decoration, since it looks up the ids by name and skips the names that
        // it doesn't find.
        register_finishing();
      }));
      force_node({0, 8, 0});
      const std::vector<Pos> tops = find_nodes({-16, 8, -16}, {15, 8, 15}, {"kyr_mangrove:mangrove_roots"});
      SAME(tops.size(), 5u);
      const char* grown[] = {"kyr_mangrove:water_logged_roots", "kyr_mangrove:river_water_logged_roots",
          "kyr_mangrove:mangrove_mud_roots", "kyr_mangrove:mangrove_roots", "kyr_core:stone"};
      int through = 0;
      for (std::size_t i = 0; i < tops.size(); ++i) {
        // The node right below shows what the root became. In the last column it is rock, into
        // which no root grows.
        SAME(node_name(tops[i].below()), Name(std::string(grown[i])));
        SAME(node_name(tops[i].below(2)), Name("kyr_core:stone"));
        // A root reaches 16 nodes at most, so the 17th is still what it was. Only in the fifth
        // column is that the expected rock, hence the comparison with i == 4.
        SAME(node_name(tops[i].below(17)) == Name(std::string(grown[i])), i == 4);
        // Being found below the rock proves that a root passes through it. A length of 2 ends at
        // the rock, so not every root has to show this; one is enough.
        through += i < 4 && node_name(tops[i].below(3)) == Name(std::string(grown[i]));
      }
      CHECK(through > 0);
    }};

const Test chorus{
    "chorus flowers grow into plants, but for those in the middle of the End", [] {
      Game game(flat("8", [] {
        start_anew("land", "kyr_end:end_stone");
        register_decoration({
            .name = "kyr_biomes:chorus_plant",
            .on = {"kyr_end:end_stone"},
            .square = 16,
            .fill = 0.1,
            .nodes = {"kyr_end:chorus_flower"},
        });
        register_finishing();
      }));
      force_node({0, 8, 0});
      // Flowers within 10 nodes of the middle must stay single. The next check counts the whole
      // chunk and has to arrive at the same number, so no flower beyond them is left ungrown at
      // that height.
      const int alone = count_nodes({-10, 9, -10}, {10, 9, 10}, {"kyr_end:chorus_flower"});
      CHECK(alone > 20);
      SAME(count_nodes({-16, 9, -16}, {15, 9, 15}, {"kyr_end:chorus_flower"}), alone);
      CHECK(count_nodes({-16, 9, -16}, {15, 9, 15}, {"kyr_end:chorus_plant"}) > 20);
    }};

const Test sea{
    "kelp and sea pickles take the place of the sea floor", [] {
      Game game(flat("-12", [] {
        start_anew("Plains_ocean", "kyr_core:sand");
        register_seagrass_decoration("kelp", 0.1, 0, {});
        register_coral_and_trees();
      }));
      force_node({0, -12, 0});
      const Pos low{-16, -16, -16}, high{15, 15, 15};
      const std::vector<Pos> kelp = find_nodes(low, high, {"kyr_ocean:kelp_sand"});
      CHECK(kelp.size() > 20);
      // The kelp is part of the floor node at -12, and its byte holds the height of the plant: 16
      // to 96 sixteenths are 1 to 6 nodes.
      for (Pos pos : kelp) {
        const int height = get_node(pos).byte;  // in sixteenths
        CHECK(pos.y == -12 && height >= 16 && height <= 96);
      }
      const int pickles = count_nodes(low, high, {"kyr_ocean:sea_pickle_1_dead_brain_coral_block"});
      CHECK(pickles > 0);
      // The same count at the level of the floor as in the whole chunk means that no pickle stands
      // anywhere else.
      SAME(count_nodes({-16, -12, -16}, {15, -12, 15}, {"kyr_ocean:sea_pickle_1_dead_brain_coral_block"}), pickles);
    }};

}  // namespace
}  // namespace tarnwick::kyr_biomes
