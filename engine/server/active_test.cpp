/*
 * Plays the game "proving" on flat land and checks which blocks are awake as a player comes, goes
 * or leaves, and what waking sets off. A test lets the server take a step or run for a while
 * before it looks, because blocks wake and fall asleep in update_active_blocks and not at the
 * moment of a move. Entities, periodic actions and repairs leave notes, which read() hands over as
 * one text.
 */
#include "engine/server/active.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/testing/games/proving/mods/CORE/diary/diary.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"

namespace engine {
namespace {

using proving::diary::note, proving::diary::read;

// The range counts in blocks and is given as text: "0" leaves only the player's own block awake,
// "1" adds its neighbours.
GameOptions flat(const std::string& folder, const char* range) {
  return {
      .game = "proving",
      .world = folder,
      .settings = {{"mg_name", "flat"}, {"active_block_range", range}},
      .pass_errors_on = true,
  };
}

const Test around_players{
    "blocks wake where a player comes and sleep where nobody is", [] {
      Game game(flat("", "1"));
      const Pos near{0, 20, 0}, next{16, 20, 0}, diagonal{16, 36, 0}, far{64, 20, 0};
      force_node(near);
      force_node(far);
      Hand ann(game, "ann");
      ann.go(near);
      add_entity(far, "diary:writer");
      game.step();
      SAME(values(is_active(near), is_active(next), is_active(diagonal), is_active(far)), "true true false false");
      // The player's block and the six that share a face with it. A diagonal one has the squared
      // distance 1 + 1 = 2, more than the 1 that the range allows.
      SAME(active_blocks().size(), 7);
      read();
      ann.go(far);
      game.run(1);
      CHECK(!is_active(near) && is_active(far));
      ann.go(near);
      game.step();
      // Ten steps for the one second there, and none after "entity sleeps": once its block is
      // asleep, the entity stands still.
      SAME(read(),
          "entity wakes after 0, entity step, entity step, entity step, entity step, entity step, entity "
          "step, entity step, entity step, entity step, entity step, entity sleeps");
      ann.leave();
      game.step();
      SAME(active_blocks().size(), 0);
    }};

const Test late{
    "who comes back finds what periodic actions have missed meanwhile", [] {
      Game game(flat("", "0"));
      const Pos field{0, 20, 0};
      Hand ann(game, "ann");
      ann.go(field);
      set_node(field, {"ground:glass"});
      register_periodic({.nodes = {"ground:glass"}, .interval = 5, .action = [] { note("grows"); }});
      game.step();
      ann.go({200, 20, 0});
      game.run(20);
      read();
      ann.go(field);
      game.run(0.2);
      // The 0.2 seconds are less than the interval of 5, so this comes from making up for the
      // sleep. Four intervals were missed, yet the action runs only once.
      SAME(read(), "grows");
    }};

const Test neighbours{
    "what wakes finds the land beside it, also at the edge of what is awake", [] {
      // The last column of its block: the node at x = 16 belongs to the next one, which range 0
      // doesn't wake. It is there only because load_around fetches it.
      constexpr Pos at_the_border{15, 9, 0};
      constexpr double until_idle = 300;
      TestFolder folder;
      Game game(flat(folder, "0"));
      Hand ann(game, "ann");
      ann.go({8, 8.5, 0});
      force_node(at_the_border + Pos{1, 0, 0});
      set_node(at_the_border, {"ground:glass"});
      ann.restart();
      register_periodic({
          .nodes = {"ground:glass"},
          .interval = 5,
          .action =
              [](Pos pos) {
                note(node_name(pos + Pos{1, 0, 0}).text());
              },
      });
      ann.join("ann");
      ann.wait(until_idle, 1);
      const std::string seen = read();
      CHECK(contains(seen, "air") && !contains(seen, "ignore"));
    }};

const Test held{
    "a block that is kept awake is so after a restart", [] {
      // The first game must end before the second begins, which reads the held blocks from the
      // store in this folder.
      TestFolder folder;
      {
        Game game(flat(folder, "0"));
        force_node({0, 20, 0});
        keep_active({0, 20, 0});
      }
      Game game(flat(folder, "0"));
      game.step();
      // This place lies in the same block as the held one. No player is there, so it is the only
      // one awake.
      CHECK(is_active({5, 30, 5}) && active_blocks().size() == 1);
      keep_active({0, 20, 0}, false);
      game.step();
      SAME(active_blocks().size(), 0);
    }};

const Test once{
    "a repair runs once, on blocks that are older than it", [] {
      TestFolder folder;
      const Pos old{0, 20, 0}, later{100, 20, 0};
      const auto repair = [](bool every_time) {
        register_load_action({
            .name = ":proving:repair",
            .nodes = {"ground:glass"},
            .every_time = every_time,
            .action = [](Pos pos) { note(pos_text(pos)); },
        });
      };
      // The land must be there before the glass is set.
      const auto put = [](Pos pos) { force_node(pos), keep_active(pos), set_node(pos, {"ground:glass"}); };
      {
        Game game(flat(folder, "0"));
        put(old);
        game.step();
      }
      // In the first round the repair is new and finds only the old block, though that wakes
      // twice; in the second there is nothing left to do.
      for (const char* expected : {"(0,20,0)", ""}) {
        Game game(flat(folder, "0"));
        repair(false);
        game.step();
        put(later);
        game.step();
        keep_active(old, false);
        game.step();
        keep_active(old);
        game.step();
        SAME(read(), expected);
      }
      Game game(flat(folder, "0"));
      // With every_time the age of a block doesn't count, so both are found.
      repair(true);
      game.step();
      SAME(read(), "(0,20,0), (100,20,0)");
    }};

}  // namespace
}  // namespace engine
