/*
 * Checks how requested areas are made ready: when and in what order their callbacks run, what is
 * still served at a stop, and that saved land isn't left half built. Tests either drive a game in
 * this process, or fork a child that writes a world and ends abruptly, whose folder the parent
 * then opens. Glass marks what was put into the land after it was generated.
 */
#include <sys/wait.h>
#include <unistd.h>
#include "engine/mapgen/mapgen.h"
#include "engine/server/game.h"
#include "engine/terminal/hand.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"
#include "engine/world/store.h"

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
        const char* known = what == Emerged::from_memory ? " known " : " no ";
        seen += cat(block, what == Emerged::generated ? " new " : known, remaining, "; ");
      };
      // The corners may come in any order. Nodes -5 to 20 lie in the blocks -1, 0 and 1, of which
      // force_node has already made 0.
      emerge({20, 0, 3}, {-5, 2, 0}, note);
      emerge({0, 40000, 0}, {0, 40000, 0}, note);  // outside the world
      CHECK(seen.empty());
      inside = false;
      game.step();
      // 40000 / 16 is block 2500. It is cancelled but reported all the same, with a count of its
      // own.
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
      // The length of the queue is taken before anything is served, so what the callback adds has
      // to wait.
      game.step();
      SAME(values(first, second), "1 0");
      game.step();
      SAME(values(first, second), "1 1");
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
      // No step has run: the outer request still waits, and the inner one doesn't exist until the
      // outer is served.
      game.restart();
      SAME(force_node({40, 1, 0}).name, "ground:glass");
    }};

const Test at_a_crash{
    "after a crash no land is there without what was to be built in it", [] {
      constexpr Pos first{0, 1, 0}, second{40, 1, 0};
      constexpr unsigned until_next_saving = 4'100'000;
      const TestFolder folder;
      const GameOptions options{.game = "proving", .world = folder, .settings = {{"mg_name", "flat"}}};
      const pid_t child = fork();
      if (child == 0) {
        Game game(options);
        usleep(until_next_saving);
        emerge(first, first, [=](Pos, Emerged, int) {
          set_node(first, {"ground:glass"});
          emerge(second, second, [=](Pos, Emerged, int) { set_node(second, {"ground:glass"}); });
        });
        game.step();
        store().finish();
        // Ends the child without destructors, so the game gets no orderly stop.
        _exit(0);
      }
      waitpid(child, nullptr, 0);
      Game game(options);
      // Both are built or neither is. They lie in different blocks of one chunk, which spans -32
      // to 47.
      SAME(force_node(first).name, force_node(second).name);
    }};

// Three different chunks: at 80 nodes a side they begin at x = -32, 128 and 368.
constexpr Pos marked{0, 1, 0}, house{200, 1, 0}, cellar{400, 1, 0};

void build_house(Pos low) {
  if (low != chunk_at(marked).low) return;
  // Asked for while a chunk's callbacks run, this is marked as by_new_land, and so is the request
  // for the cellar, made while this one is served. finish_new_land goes on until both are done.
  emerge(house, house, [](Pos, Emerged, int) {
    set_node(house, {"ground:glass"});
    emerge(cellar, cellar, [](Pos, Emerged, int) { set_node(cellar, {"ground:glass"}); });
  });
}

const Test at_a_kill{
    "whenever a game is killed, new land that was saved has all that is built in it", [] {
      const TestFolder folder;
      const GameOptions options{
          .game = "proving",
          .world = folder,
          .settings = {{"mg_name", "flat"}},
          .define = [] { register_on_generated(build_house); },
      };
      const pid_t child = fork();
      if (child == 0) {
        Game game(options);
        force_node(marked);
        game.save();  // as while somebody thinks about the next line
        store().finish();
        _exit(0);
      }
      waitpid(child, nullptr, 0);
      Game game(options);
      CHECK(load_node(marked).name != "ignore");
      for (const Pos pos : {house, cellar}) SAME(load_node(pos).name, "ground:glass");
    }};

int chunks_generated = 0;

const Test lost_block{
    "a block that is lost out of the middle of a chunk comes back, what else stands there stays, and nobody waits", [] {
      Game game({
          .game = "proving",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
          .define = [] { register_on_generated([] { ++chunks_generated; }); },
      });
      const Chunk chunk = chunk_at({0, 0, 0});
      const auto step_until = [&](auto is_done) {
        for (int i = 0; i < 10'000 && !is_done(); ++i) {
          game.step(0.001);
          usleep(1000);
        }
        CHECK(is_done());
      };
      const auto is_back = [] { return is_generated({0, 0, 0}); };
      force_node({0, 0, 0});
      delete_area({0, 0, 0}, {15, 15, 15});
      generate_in_background(true);
      bool done = false;
      emerge(chunk.low, chunk.high, [&](Pos, Emerged, int left) { done = left == 0; });
      step_until([&] { return done && is_back(); });
      // The lost block was made again, but the callbacks ran only the first time.
      SAME(chunks_generated, 1);

      Hand anna(game, "anna");
      anna.go({20, 10, 0});
      // Now nobody requests the area. The chunk's low corner is still there, so the chunk doesn't
      // count as missing, and bring_back_lost_blocks has to find the gap.
      delete_area({0, 0, 0}, {15, 15, 15});
      step_until(is_back);
    }};

const Test background{
    "in the background requests end too, and in their order", [] {
      Game game = small_chunks();
      generate_in_background(true);
      std::string order;
      // Each area has two blocks, such as 4 and 5 for i = 1. An unfinished request goes back to
      // the front of the queue, which keeps the order.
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
      // The block must go from memory and from the store: bring looks in both before it generates,
      // and would find the glass again.
      delete_area({0, 0, 0}, {15, 15, 15});
      CHECK(!is_generated(pos) && !find_node(pos));
      SAME(force_node(pos).name, "ground:grass");
    }};

const Test grid{
    "chunks lie in whole blocks around the origin, and a margin fits around the outermost ones", [] {
      Game game("proving");
      SAME(chunk_at({0, 0, 0}).low, Pos{-32, -32, -32});
      // The middle chunk spans -32 to 47, so 48 begins the next one, and -33 ends the one that
      // begins at -112.
      SAME(chunk_at({48, -33, 47}).low, Pos{48, -112, -32});
      // There are 386 chunks on each side of the middle one: 386 * 80 = 30880, which gives -32 -
      // 30880 and 47 + 30880.
      SAME(map_limits().low, Pos{-30912, -30912, -30912});
      SAME(map_limits().high, Pos{30927, 30927, 30927});
      SAME(force_node({0, 30928, 0}).name, "ignore");
    }};

}  // namespace
}  // namespace engine
