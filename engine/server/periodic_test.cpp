/*
 * Lets periodic actions run in small games and compares what they have noted or counted with what
 * is expected. A test places nodes, registers an action for them and moves the time on by steps;
 * the actions write into the diary, which read() returns and empties. Most tests keep a single
 * block awake, so that a run is over within one step, while one wakes enough blocks to have runs
 * spread over several.
 */
#include <map>
#include "engine/mapgen/mapgen.h"
#include "engine/server/active.h"
#include "engine/server/game.h"
#include "engine/server/server.h"
#include "engine/server/steps.h"
#include "engine/terminal/hand.h"
#include "engine/testing/check.h"
#include "engine/testing/games/proving/mods/CORE/diary/diary.h"
#include "engine/world/buffer.h"
#include "engine/world/schematic.h"

namespace engine {
namespace {

using proving::diary::note, proving::diary::read;

constexpr Pos here{0, 20, 0};
// Filled by the action in wide_land: for each node, the times of the steps in which it had its
// turn.
std::map<Pos, std::vector<Micros>> turns;

// A game in which one block is awake.
struct Small {
  Game game{{
      .game = "proving",
      .settings = {{"mg_name", "flat"}, {"active_block_range", "0"}},
      .pass_errors_on = true,
  }};
  Small() {
    force_node(here);
    keep_active(here);
    game.step();
    // Drops what was noted while the game started, so that a test reads only its own notes.
    read();
  }
};

const Test intervals{
    "two runs are never closer than the interval, whatever the steps", [] {
      Small small;
      set_node(here, {"ground:glass"});
      register_periodic({.nodes = {"ground:glass"}, .interval = 1, .action = [] { note("run"); }});
      for (const double step : {0.7, 0.7, 0.7, 0.2, 0.1, 0.9, 2.5}) {
        small.game.step(step);
        note(cat(step));
      }
      // A step's length is noted after the step, so "run" stands before the step that set it off.
      // The count starts from zero after a run and the surplus is lost: 0.7 + 0.7 gives one run,
      // 0.7 + 0.2 + 0.1 just reaches the second, and 0.9 + 2.5 gives one run, not three.
      SAME(read(), "0.7, run, 0.7, 0.7, 0.2, run, 0.1, 0.9, run, 2.5");
    }};

const Test hopper{
    "an action that waits for the timer it started runs every second", [] {
      Small small;
      set_node(here, {"ground:glass"});
      register_periodic({
          .nodes = {"ground:glass"},
          .interval = 1,
          .action =
              [](Pos pos) {
                // The timer has to be gone by the time the next run comes, a second later. Were it
                // still there, that run would do nothing and some of the five moves would be
                // missing.
                if (!timer_at(pos)) {
                  note("moves");
                  start_timer(pos, 1);
                }
              },
      });
      small.game.run(5);
      SAME(read(), "moves, moves, moves, moves, moves");
    }};

const Test matching{
    "what stands around a node, and how high it stands, decide with it", [] {
      Small small;
      const Pos corner{15, 31, 15};  // the only neighbour lies in another block
      for (const Pos pos : {corner, Pos{4, 20, 4}, Pos{8, 20, 8}, Pos{8, 17, 4}}) set_node(pos, {"ground:glass"});
      for (const Pos pos : {Pos{16, 32, 16}, Pos{5, 21, 3}, Pos{8, 18, 4}}) set_node(pos, {"ground:dirt"});
      // Two above the glass at (8,20,8), so it is no neighbour and that glass stays out.
      set_node({8, 22, 8}, {"ground:dirt"});
      register_periodic({
          .nodes = {"ground:glass"},
          .neighbours = {"group:soil"},
          .interval = 1,
          .min_y = 18,
          .action = [](Pos pos) { note(pos_text(pos)); },
      });
      small.game.step(1);
      // The glass at (8,17,4) touches dirt but lies below min_y, which is 18.
      SAME(read(), "(4,20,4), (15,31,15)");
    }};

const Test wide_land{
    "where many blocks are awake, each node has its turn once an interval, and sees what changes in the next block",
    [] {
      Game game({
          .game = "proving",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "5"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      anna.go({0, 10, 0}).wait(10);
      // Has to be above few_blocks in periodic.cpp, which is 300, or a run would visit all blocks
      // in one step and nothing would be spread.
      CHECK(active_blocks().size() > 400);
      // One node in each of nine blocks in a row, as a block is 16 wide.
      for (int x = -4; x <= 4; ++x) set_node({x * 16, 30, 0}, {"ground:glass"});
      register_periodic({
          .nodes = {"ground:glass"},
          .interval = 10,
          .action = [](Pos pos) { turns[pos].push_back(step_time()); },
      });
      anna.wait(60);
      SAME(turns.size(), 9u);
      for (const auto& [pos, times] : turns) {
        CHECK(times.size() >= 5);
        // A run is spread over 2 seconds, a fifth of the interval, yet a block comes at the same
        // point of each run, so the gap is exactly 10 seconds in microseconds.
        for (std::size_t i = 1; i < times.size(); ++i) SAME(times[i] - times[i - 1], 10'000'000);
      }

      // x = 15 and x = 16 lie in different blocks. What is known about the glass's block must be
      // renewed when only the block beside it is written to.
      constexpr Pos glass{15, 40, 0}, beside{16, 40, 0};
      set_node(glass, {"ground:glass"});
      register_periodic({
          .nodes = {"ground:glass"},
          .neighbours = {"ground:dirt"},
          .interval = 1,
          .action = [] { note("sees it"); },
      });
      using Writer = void (*)(Pos);
      // Three ways to change the map, one node at a time, by schematic and by buffer; each has to
      // be noticed.
      constexpr Writer writers[] = {
          [](Pos pos) { set_node(pos, {"ground:dirt"}); },
          [](Pos pos) {
            place_schematic(pos, {.size = {1, 1, 1}, .cells = {{.name = "ground:dirt"}}});
          },
          [](Pos pos) {
            Buffer land(pos, pos);
            land.ids[land.index(pos)] = id_of("ground:dirt");
            land.write();
          },
      };
      anna.wait(3);
      for (const Writer write : writers) {
        read();
        anna.wait(2);
        SAME(read(), "");
        write(beside);
        anna.wait(2);
        SAME(read(), "sees it, sees it");
        // Without this the next writer would find dirt already there, and its first check for
        // silence would fail.
        remove_node(beside);
      }
    }};

const Test spreading{
    "a run doesn't visit what it has made, and skips what it has changed", [] {
      Small small;
      set_node({1, 20, 0}, {"ground:sand"});
      set_node({3, 20, 0}, {"ground:sand"});
      register_periodic({
          .nodes = {"ground:sand"},
          .interval = 1,
          .action =
              [](Pos pos) {
                note(pos_text(pos));
                set_node(pos + Pos{1, 0, 0}, {"ground:sand"});
                // Both sands are found before the first call. That call turns the second, at x =
                // 3, into glass, so it is skipped when looked at again, and the new sand at x = 2
                // was never in the list.
                set_node(pos + Pos{2, 0, 0}, {"ground:glass"});
              },
      });
      small.game.step(1);
      SAME(read(), "(1,20,0)");
    }};

int times = 0;

const Test chances{
    "each match is drawn with its chance; a block that slept gets one draw for all that it missed", [] {
      Small small;
      for (int x = 0; x < 16; ++x)
        for (int z = 0; z < 16; ++z)
          for (int y = 17; y < 21; ++y) set_node({x, y, z}, {"ground:glass"});
      register_periodic({.nodes = {"ground:glass"}, .interval = 1, .chance = 10, .action = [] { ++times; }});
      seed_periodic(1);
      small.game.run(10, 1);  // 10 runs of 1024 matches
      // One in ten of 10 * 1024 makes about 1024 calls; the fixed seed keeps the draws repeatable.
      CHECK(times > 900 && times < 1150);

      keep_active(here, false);
      small.game.step(0);
      small.game.step(7.5);
      times = 0;
      keep_active(here);
      // 7.5 seconds are cut down to 7 whole intervals. A step of length 0 makes no regular run
      // due, so only the catching up is counted.
      small.game.step(0);  // 7 runs were missed: 1024 * (1 - 0.9 ^ 7) = 534
      CHECK(times > 470 && times < 600);
    }};

const Test waking{
    "a block that wakes hands over the time it slept: load actions first, then timers", [] {
      Small small;
      set_node(here, {"diary:page"});
      start_timer(here, 2);
      small.game.step(0.5);
      keep_active(here, false);
      small.game.run(20, 1);
      // The timer of 2 seconds is long overdue, but nothing happens in a block that sleeps.
      SAME(read(), "");
      keep_active(here);
      small.game.step(0.5);
      // The timer is told all the time since its start, 0.5 + 20 + 0.5 = 21, the load action only
      // the time asleep.
      SAME(read(), "page wakes after 19.5, timer after 21, periodic action");
    }};

}  // namespace
}  // namespace engine
