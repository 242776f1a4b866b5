/*
 * Starts small worlds with a fixed seed and looks at the land they make. A test builds a Game from
 * options, has force_node make the chunks it wants, then counts nodes in them or reads back the
 * settings. Where the order or number of calls matters, generators and structures registered
 * through `define` add to the string in `state`, which the test compares or counts afterwards.
 * Land must be forced before it is counted.
 */
#include <set>
#include "engine/base/files.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"
#include "engine/server/game.h"
#include "kyr_mapgen_core/parts.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

// With a chunksize of 2 a chunk is 32 nodes wide. in_layer and the tests that step by 32 rely on
// that. `define` is where a test registers things of its own.
GameOptions world(const char* generator, void (*define)() = nullptr) {
  return {
      .game = "tarnwick",
      .seed = 7,
      .settings = {{"mg_name", generator}, {"chunksize", "2"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
      .define = define,
  };
}

// How many nodes of one layer are of a kind, of 32 × 32.
int in_layer(int y, Name node) {
  // chunk_at only tells the borders; force_node has to make the land before the count means
  // anything.
  const Chunk chunk = chunk_at({0, y, 0});
  force_node({0, y, 0});
  return count_nodes({chunk.low.x, y, chunk.low.z}, {chunk.high.x, y, chunk.high.z}, {node});
}

const Test layers{
    "void, barrier, bedrock and lava part the dimensions", [] {
      Game game(world("flat"));
      constexpr int all = 32 * 32;
      struct Row {
        int y;
        Name node;
        int least, most;
      };
      // Half-filled rows are the inner side of a bedrock band: there bedrock_check draws 1 or 2
      // and keeps the node on a 1, so about 512 of 1024 are expected and 409 to 614 allowed. The
      // air from -28938 to -28811 is the 128 nodes of air_above_nether, with void right above it.
      for (const Row& row : {Row{-29068, "kyr_core:void", all, all}, Row{-29067, "kyr_core:bedrock", all, all},
               Row{-29063, "kyr_core:bedrock", all * 2 / 5, all * 3 / 5}, Row{-29032, "air", all, all},
               Row{-28984, "air", all, all}, Row{-28943, "kyr_core:bedrock", all * 2 / 5, all * 3 / 5},
               Row{-28939, "kyr_core:bedrock", all, all}, Row{-28938, "air", all, all}, Row{-28811, "air", all, all},
               Row{-28810, "kyr_core:void", all, all}, Row{-27074, "kyr_core:void", all, all},
               Row{-2074, "kyr_core:realm_barrier", 0, 0}, Row{-2073, "kyr_core:realm_barrier", all, all},
               Row{-2062, "kyr_core:realm_barrier", all, all}, Row{-2061, "kyr_core:void", all, all},
               Row{-63, "kyr_core:void", all, all}, Row{-62, "kyr_core:bedrock", all, all},
               Row{-58, "kyr_core:bedrock", all * 2 / 5, all * 3 / 5}, Row{-57, "kyr_core:bedrock", 0, 0}}) {
        const int count = in_layer(row.y, row.node);
        if (count < row.least || count > row.most)
          check_failed(__FILE__, __LINE__, cat(count, " of ", row.node, " at ", row.y));
      }
      // The row at -62 has already made this chunk.
      CHECK(kyr_vars::is_generated(Pos{0, -62, 0}));
    }};

const Test settings_{
    "the engine's generator is set up for each kind of world", [] {
      {
        Game game(world("v7"));
        // load_settings builds the text from a sorted map, so the flags come in alphabetical
        // order, with "no" before those that are off. "v7" is among with_caverns, which adds that
        // flag. Dungeons are off for the engine while mg_dungeons keeps the players' choice.
        SAME(map_setting("mg_flags"), "biomes,caverns,caves,decorations,nodungeons,light,ores");
        SAME(map_setting("mgv7_cavern_threshold"), "0.20");
        CHECK(vars().mg_dungeons);
      }
      GameOptions options = world("flat");
      options.settings["kyr_superflat_classic"] = "true";
      Game game(options);
      // No caverns are named here, since "flat" isn't among with_caverns and nothing else adds the
      // flag.
      SAME(map_setting("mg_flags"), "biomes,nocaves,nodecorations,nodungeons,light,ores");
      SAME(map_setting("mgflat_spflags"), "nolakes,nohills");
      CHECK(!vars().mg_dungeons);
      CHECK(in_layer(vars().mg_overworld_min, "kyr_core:bedrock") == 32 * 32);
    }};

const Test choices{
    "a world without caves, dungeons and plants has none, also after a restart", [] {
      TestFolder folder;
      write_file(folder / "map_meta.txt",  // as the launcher does
          "seed = 7\nmg_name = flat\nmg_flags = nocaves,nodungeons,light,nodecorations,biomes,ores\n");
      // Both rounds use the same folder, so the second is the restart. It looks at x = 800,
      // because the land at 0 was made in the first round and would prove nothing about the
      // second.
      for (const int x : {0, 800}) {
        Game game({.game = "tarnwick", .world = folder, .settings = {{"active_block_range", "1"}}});
        CHECK(!vars().mg_dungeons);
        SAME(map_setting("mg_flags"), "biomes,nocaves,nodecorations,nodungeons,light,ores");
        const Chunk chunk = chunk_at({x, 9, 0});
        force_node({x, 9, 0});
        SAME(count_nodes(chunk.low, chunk.high, {"group:tree", "group:plant"}), 0);
        // Gives the world an age above zero. At age zero load_settings would store mg_flags as the
        // players' choice again, though by then it holds the rewritten text.
        game.run(1);
      }
    }};

const Test copper{
    "land without deepslate has its copper all the same", [] {
      GameOptions options = world("v7");
      options.settings["kyr_generate_deepslate"] = "false";
      Game game(options);
      // The overworld begins at -62, so -30 is layer 32, within the 0 to 39 of the richer copper
      // row.
      const Chunk chunk = chunk_at({0, -30, 0});
      force_node({0, -30, 0});
      SAME(count_nodes(chunk.low, chunk.high, {"kyr_deepslate:deepslate"}), 0);
      CHECK(count_nodes(chunk.low, chunk.high, {"kyr_copper:stone_with_copper"}) > 0);
    }};

// Generators as they ran in one chunk, and what they did.
struct State {
  // Letters from `note` and `mark`, or positions in the test of structures, in the order of the
  // calls.
  std::string ran;
};
PerGame<State> state;
// The letter is a template argument, so each note<...> is a plain function that can be registered
// as it is.
template <char letter> void note() { state->ran += letter; }

// The expected "abcdy" comes about so: `a` (3000) and `b` (4000) work on the buffer and go first,
// though `c` was registered before `b` with the same priority. Then come `c` (4000) and, at the
// default 5000, `d` and `y` in the order of their registration.
const Test chain{
    "generators run by priority, those on the buffer first, and their wishes count only with a change", [] {
      Game game(world("singlenode", [] {
        register_on_generated([] { note<'d'>(); });
        register_generator("c", {}, note<'c'>, 4000);
        register_generator(
            "b",
            [] {
              note<'b'>();
              // Asks for decorations but leaves `changed` false, so the wish has no effect.
              return Changes{.decorations = true};
            },
            {}, 4000);
        register_generator(
            "a",
            [](Pos low) {
              note<'a'>();
              if (low.y < 64) return Changes();
              chunk_buffer().ids[chunk_buffer().index(low)] = id_of("kyr_core:stone");
              return Changes{.changed = true};
            },
            {}, 3000);
        register_generator("x", {}, note<'x'>);
        register_generator("x", {}, note<'y'>);
        register_generator("", {}, note<'z'>);
        // Takes away only the first "x", so `y` still runs. The unknown name below must do no
        // harm.
        unregister_generator("x");
        unregister_generator("nobody");
      }));
      // Land made while the game started may have left letters already.
      state->ran.clear();
      const Pos low = chunk_at({500, 100, 0}).low;
      SAME(force_node(low).name.text(), "kyr_core:stone");
      SAME(state->ran, "abcdy");
      // `low` is at most 100, so this chunk begins at 36 or lower, under the 64 where `a` returns
      // without writing.
      SAME(force_node(low.below(64)).name.text(), "air");
    }};

const Test structures{
    "structures stand at their own places, up to the last node of a chunk", [] {
      Game game(world("singlenode", [] {
        const Chunk chunk = chunk_at({500, 100, 0});
        // Without a decoration and not buried, a structure goes exactly to its static places. The
        // middle one lies a node above the chunk, so it must be missing from the result.
        kyr_structures::register_structure("tower",
            {
                .static_pos = {chunk.high, chunk.high.above(), chunk.low},
                .place_func =
                    [](Pos pos) {
                      state->ran += cat(pos, " ");
                      return true;
                    },
            });
      }));
      const Chunk chunk = chunk_at({500, 100, 0});
      force_node(chunk.low);
      SAME(state->ran, cat(chunk.high, " ", chunk.low, " "));
    }};

// Anywhere on the ground; it does nothing but count.
template <char name> void mark(int one_in) {
  kyr_structures::StructureDefinition def{
      .place_on = {"group:solid"},
      .fill_ratio = 0.01,
      .terrain_feature = true,
      .place_func =
          [](Pos) {
            state->ran += name;
            return true;
          },
  };
  // With 0 the probability stays unset, which makes the structure a common one that in_order puts
  // last.
  if (one_in) def.chunk_probability = one_in;
  kyr_structures::register_structure(std::string{name}, def);
}

const Test rare{
    "rare structures stand beside common ones, and none of them waits for another one's luck", [] {
      Game game(world("flat", [] {
        mark<'a'>(0);
        mark<'b'>(30);
        mark<'c'>(60);
        mark<'d'>(90);
      }));
      state->ran.clear();
      // 144 chunks side by side. The common `a` isn't held back by what was placed before it, so
      // it may come several times in one.
      for (int x = 0; x < 12; ++x)
        for (int z = 0; z < 12; ++z) force_node({32 * x, 8, 32 * z});
      for (const char kind : {'b', 'c', 'd'}) CHECK(std::ranges::count(state->ran, kind) > 3);
      CHECK(std::ranges::count(state->ran, 'a') > 100);
    }};

const Test rock{
    "geodes lie in the rock", [] {
      Game game({.game = "tarnwick", .seed = 7, .settings = {{"active_block_range", "1"}}, .pass_errors_on = true});
      // This world sets no chunksize, hence steps of 80 instead of 32.
      for (int x = 0; x < 4; ++x)
        for (int z = 0; z < 4; ++z) force_node({80 * x, -60, 80 * z});
      game.run(1);
      CHECK(count_nodes({0, -62, 0}, {240, -16, 240}, {"kyr_amethyst:calcite"}) > 10);
    }};

const Test end{
    "the island of the End is lit, and rovers walk on it", [] {
      Game game(world("singlenode"));
      const Pos middle{0, -27005, 0};
      force_node(middle);
      // The light is read at -26990, which may belong to the chunk above the middle one, so that
      // is made as well.
      force_node(middle.above(16));
      const Chunk chunk = chunk_at(middle);
      CHECK(count_nodes(chunk.low, chunk.high, {"kyr_end:end_stone"}) > 1000);
      // end_basic sets this light. Where none is known, -1 makes the comparison fail.
      SAME(light_at({0, -26990, 0}, 0.5).value_or(-1), 15);
      int rovers = 0;
      for (Object object : objects_near(middle, 100)) rovers += object.is("mobs_yrm:rover");
      CHECK(rovers >= 1 && rovers <= 10);
      // The island has to end before this place.
      force_node({300, -27005, 0});
      SAME(count_nodes(chunk_at({300, -27005, 0}).low, chunk_at({300, -27005, 0}).high, {"kyr_end:end_stone"}), 0);
    }};

const Test ores{
    "deep rock holds ores, and a setting leaves them out", [] {
      for (bool with : {true, false}) {
        GameOptions options = world("flat");
        options.settings["kyr_generate_ores"] = with ? "true" : "false";
        Game game(options);
        // Redstone reaches only up to layer 15, which is -47, so the chunks around -40 have to
        // extend that far down for it to be found.
        for (int x : {0, 32, 64, 96}) force_node({x, -40, 0});
        const Pos low = chunk_at({0, -40, 0}).low, high = chunk_at({96, -40, 0}).high;
        for (Name ore : {"kyr_core:stone_with_coal", "kyr_core:stone_with_iron", "kyr_core:stone_with_redstone"})
          if ((count_nodes(low, high, {ore}) > 0) != with)
            check_failed(__FILE__, __LINE__, cat(ore, with ? " is missing" : " is there"));
        // Granite belongs to the rocks, which the setting doesn't touch, so it is there in both
        // rounds.
        CHECK(count_nodes(low, high, {"kyr_core:granite"}) > 100);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_mapgen_core
