/*
 * Checks the life of a game from outside: how it starts, counts its steps and ends, how it refuses
 * to start, what becomes of settings out of range, and when callbacks and delayed calls run. Since
 * one game runs at a time, each Game here lives in a scope of its own and ends there before the
 * next is made. Log and settings outlive the games, so the tests that read them clear or remove
 * what they left.
 */
#include "engine/server/game.h"
#include "engine/base/log.h"
#include "engine/defs/loading.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"

namespace engine {
namespace {

const Test starts{
    "a game starts, steps and ends, and the next one begins afresh", [] {
      for (int round = 0; round < 2; ++round) {
        Game game("proving");
        CHECK(has_module("ground") && has_module("cake") && !has_module("nowhere"));
        SAME(modules()[0], "ground");
        int steps = 0, late = 0;
        on_step.add([&](double) { ++steps; });
        after(0.25, [&] { late = steps; });
        game.run(1);
        SAME(steps, 10);
        // The call is due at 0.25 s and so runs in the third step, at 0.3 s. Delayed calls come
        // before on_step, so the counter has seen only two steps by then.
        SAME(late, 2);
      }
    }};

std::string start(const GameOptions& options) {
  try {
    Game game(options);
    return "started";
  } catch (const std::exception& error) {
    return error.what();
  }
}

const Test failing{
    "a game that can't start says why and leaves nothing behind", [] {
      SAME(start({.game = "nowhere"}), "there is no game \"nowhere\"");
      SAME(start({.game = "../proving"}), "there is no game \"../proving\"");
      TestFolder folder;
      SAME(start({.game = "provign", .world = folder / "world"}), "there is no game \"provign\"");
      // The modules are looked for before the world is opened, so a misspelt game leaves no folder
      // behind.
      CHECK(!file_exists(folder / "world"));
      SAME(start({.game = "proving", .world = folder, .settings = {{"diary_without_ink", "true"}}}),
          "the diary has no ink");
      CHECK(!game_runs() && !settings().has("diary_without_ink"));
      // The same folder again: the failed start before must not have left the world unusable.
      SAME(start({.game = "proving", .world = folder}), "started");
    }};

const Test limits{
    "a number that a setting can't be is told and replaced, whether it stands in the file or is chosen for a run", [] {
      const struct {
        const char *key, *given, *counts;
      } rows[] = {{"movement_speed_walk", "-4", "4"}, {"movement_gravity", "-10", "9.81"},
          {"movement_speed_walk", "1e9", "100"}, {"movement_speed_jump", "high", "5.2"},
          {"movement_speed_walk", "0.5", "0.5"}, {"item_entity_ttl", "-1", "-1"}, {"time_speed", "0", "0"}};
      for (const auto& row : rows)
        for (const bool in_file : {false, true}) {
          GameOptions options{.game = "proving"};
          if (in_file) settings().set(row.key, row.given);
          else options.settings[row.key] = row.given;
          clear_log();
          {
            // The inner scope ends the game before the settings are looked at again: a value
            // chosen for the run must be gone by then, one from the file must still be there.
            const Game game(options);
            SAME(cat(row.key, " ", settings().text(row.key)), cat(row.key, " ", row.counts));
          }
          const auto tells = [&row](const LogLine& line) { return contains(line.text, row.key); };
          // The log names the key exactly when the value was replaced: -4 for the walking speed is
          // told and becomes 4, while 0.5 counts as given and is not mentioned.
          CHECK(std::ranges::any_of(log_lines(), tells) == (row.given != std::string(row.counts)));
          SAME(settings().has(row.key), in_file);
          settings().remove(row.key);
        }
    }};

const Test errors{
    "an error ends only the callback that made it, unless it is passed on", [] {
      for (const bool pass_on : {false, true}) {
        Game game(GameOptions{.game = "proving", .settings = {{"mg_name", "flat"}}, .pass_errors_on = pass_on});
        clear_log();
        int steps = 0;
        after(0, [] { throw std::runtime_error("late"); });
        // The callback belongs to the module that is loading when it is added, which is how
        // "ground" gets into the logged text.
        set_loading_module("ground");
        on_step.add([] { throw std::runtime_error("oh"); });
        set_loading_module({});
        on_step.add([&] { ++steps; });
        std::string passed;
        for (int i = 0; i < 2; ++i) try {
            game.step();
          } catch (const std::exception& error) {
            passed += error.what();
          }
        std::string logged;
        for (const LogLine& line : log_lines())
          if (line.level == Level::error) logged += line.text + "; ";
        // When errors are passed on, "late" ends the first step before on_step is reached, and
        // "oh" ends the second before the counter's turn, which leaves 0. Otherwise both steps go
        // through: "late" is logged once, "oh" twice, and the counter reaches 2.
        SAME(steps, pass_on ? 0 : 2);
        SAME(passed, pass_on ? "lateoh" : "");
        const char* errors = "delayed call failed: late; on_step ground failed: oh; on_step ground failed: oh; ";
        SAME(logged, pass_on ? "" : errors);
      }
    }};

const Test time{
    "rules may fix the time of day for a whole step", [] {
      Game game("proving");
      on_step.add([] { set_time_of_day(0.49); });
      game.run(1);
      SAME(time_of_day(), 0.49);
    }};

const Test delays{
    "delayed calls: in order of their time, then as they were made, and never at once", [] {
      Game game("proving");
      std::string said;
      const auto say = [&](const char* what) { return [&said, what] { said += what; }; };
      after(0.2, say("c"));
      after(0.1, say("a"));
      after(0.2, say("d"));
      after(0.15, say("b"));
      Delayed cancelled = after(0.2, say("x"));
      after(0.1, [&] { after(0, say("e")), after(-5, say("f")), cancelled.cancel(); });
      game.step();
      SAME(said, "a");
      game.step();
      // "e" and "f" were made during the first step and had to wait for the second, though they
      // were due at once. The -5 doesn't put "f" before "e"; then follow "b" at 0.15 and "c" and
      // "d" at 0.2 as they were made, and "x" is cancelled.
      SAME(said, "aefbcd");
      SAME(step_time() % 1'000'000, 200'000);
    }};

}  // namespace
}  // namespace engine
