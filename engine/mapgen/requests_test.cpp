#include "engine/mapgen/mapgen.h"
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"

namespace engine {
namespace {

Game small_chunks() {
  return Game({
      .game = "proving",
      .settings = {{"mg_name", "flat"}, {"chunksize", "1"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
  });
}

const Test answers{
    "each block of a requested area is reported once in a later step, the last one with 0 to come", [] {
      Game game = small_chunks();
      force_node({0, 0, 0});
      std::string seen;
      bool inside = true;
      const auto note = [&](Pos block, Emerged what, int remaining) {
        CHECK(!inside);
        seen += cat(block,
            what == Emerged::generated ? " new "
            : what == Emerged::from_memory
                ? " known "
                : " no ",
            remaining, "; ");
      };
      emerge({20, 0, 3}, {-5, 2, 0}, note);
      emerge({0, 40000, 0}, {0, 40000, 0}, note);  // outside the world
      CHECK(seen.empty());
      inside = false;
      game.step();
      SAME(seen, "(-1,0,0) new 2; (0,0,0) known 1; (1,0,0) new 0; (0,2500,0) no 0; ");
    }};

const Test nested{
    "what a callback requests is served in the next step", [] {
      Game game = small_chunks();
      int first = 0, second = 0;
      emerge({0, 0, 0}, {0, 0, 0}, [&](Pos, Emerged, int) {
        ++first;
        emerge({0, 0, 0}, {0, 0, 0}, [&](Pos, Emerged, int) { ++second; });
      });
      game.step();
      SAME(cat(first, second), "10");
      game.step();
      SAME(cat(first, second), "11");
    }};

const Test at_the_end{
    "what is to be built in a requested area is there after a stop at once", [] {
      const TestFolder folder;
      Game game({
          .game = "proving",
          .world = folder,
          .settings = {{"mg_name", "flat"}, {"chunksize", "1"}},
          .pass_errors_on = true,
      });
      emerge({0, 0, 0}, {0, 0, 0}, [](Pos, Emerged, int) {
        emerge({40, 0, 0}, {40, 0, 0}, [](Pos, Emerged, int) { set_node({40, 1, 0}, {"ground:glass"}); });
      });
      game.restart();
      SAME(force_node({40, 1, 0}).name, "ground:glass");
    }};

const Test background{
    "in the background requests end too, and in their order", [] {
      Game game = small_chunks();
      generate_in_background(true);
      std::string order;
      for (int i = 0; i < 5; ++i)
        emerge({i * 64, 0, 0}, {i * 64 + 20, 0, 0}, [&, i](Pos, Emerged, int left) {
          if (!left) order += std::to_string(i);
        });
      for (int i = 0; i < 100'000 && order.size() < 5; ++i) game.step(0.001);
      SAME(order, "01234");
    }};

const Test deleted{
    "a deleted area is made anew", [] {
      Game game = small_chunks();
      const Pos pos{3, 8, 3};
      force_node(pos);
      set_node(pos, {"ground:glass"});
      delete_area({0, 0, 0}, {15, 15, 15});
      CHECK(!is_generated(pos) && !find_node(pos));
      SAME(force_node(pos).name, "ground:grass");
    }};

const Test grid{
    "chunks lie in whole blocks around the origin, and a margin fits around the outermost ones", [] {
      Game game("proving");
      SAME(chunk_at({0, 0, 0}).low, Pos{-32, -32, -32});
      SAME(chunk_at({48, -33, 47}).low, Pos{48, -112, -32});
      SAME(map_limits().low, Pos{-30912, -30912, -30912});
      SAME(map_limits().high, Pos{30927, 30927, 30927});
      SAME(force_node({0, 30928, 0}).name, "ignore");
    }};

}  // namespace
}  // namespace engine
