/*
 * Plays whole games in temporary folders and checks what the next game finds there. The usual
 * course is to open a game, change something, end it, open the same folder again and compare, so
 * the folder is what one game hands to the next. A normal end comes with the end of the Game's
 * scope. A sudden one takes place in a forked child that leaves by _exit or SIGKILL and so runs no
 * destructors. The parent waits for that child before it opens the folder, since two programs
 * can't have one world open.
 */
#include <sqlite3.h>
#include "engine/server/saving.h"
#include <sys/resource.h>
#include <sys/wait.h>
#include <csignal>
#include "engine/base/log.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/body.h"
#include "engine/server/server.h"
#include "engine/server/steps.h"
#include "engine/testing/check.h"
#include "engine/testing/games/proving/mods/CORE/diary/diary.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "engine/world/store.h"

namespace engine {
namespace {

// These settings reach the map only while it has no seed: set_up_map() returns early once one is
// stored, so opening a world again with the same options changes nothing in it.
GameOptions in(const std::string& folder) {
  return {
      .game = "proving",
      .world = folder,
      .settings = {{"mg_name", "flat"}, {"name", "anna"}},
      .pass_errors_on = true,
  };
}

const Test comes_back{
    "a world comes back as it was left", [] {
      TestFolder folder;
      write_file(folder / "world.vq", "gameid = proving\n# mine\nmy_key = 7\n");
      std::uint64_t seed;
      int rail;
      {
        Game game(in(folder));
        make_block({0, 1, 0}).generated = true;
        CHECK(set_node({5, 20, 5}, {"ground:sand", 3}));
        meta({5, 20, 5}).set("infotext", "here");
        inventory({5, 20, 5}).set_size("main", 2);
        inventory({5, 20, 5}).set("main", 2, ItemStack("ground:stick", 5));
        module_storage("ground").set("count", 41);
        store_account("anna", {.password_hash = "#1", .privileges = {"fly", "shout"}, .last_login = 99});
        set_map_setting("my_map_key", "8");
        CHECK(rail_number("slow") != rail_number("fast"));
        rail = rail_number("fast");
        CHECK(store().next_number("ids") == 1 && store().next_number("ids") == 2);
        const Player anna = add_player("anna", stored_player("anna"));
        anna.inventory().set("main", 32, ItemStack("ground:stone", 7));
        anna.meta().set("skill", 0.1);
        set_time_of_day(0.75);
        advance_clocks(2.5);
        seed = world_seed();
      }
      CHECK(contains(*read_file(folder / "env_meta.txt"), "game_time = 2"));
      CHECK(contains(*read_file(folder / "world.vq"), "# mine\nmy_key = 7"));
      Game game(in(folder));
      // open_clocks() prefers the age in the store, a real number, to the one in env_meta.txt, so
      // the half second has to come back too.
      SAME(exact_world_age(), 2.5);
      CHECK(time_of_day() > 0.75 && time_of_day() < 0.76);
      CHECK(world_seed() == seed);
      SAME(map_setting("my_map_key"), "8");
      SAME(rail_number("fast"), rail);
      // The first run took 1 and 2. A count that began anew would give the same numbers out twice.
      SAME(store().next_number("ids"), 3);
      SAME(map_setting("mg_name"), "flat");
      SAME(load_node({5, 20, 5}).name, "ground:sand");
      SAME(int(load_node({5, 20, 5}).byte), 3);
      SAME(meta({5, 20, 5}).text("infotext"), "here");
      SAME(inventory({5, 20, 5}).get("main", 2).to_text(), "ground:stick 5");
      SAME(module_storage("ground").whole("count"), 41);
      const Player anna = add_player("anna", stored_player("anna"));
      SAME(anna.inventory().get("main", 32).to_text(), "ground:stone 7");
      SAME(anna.meta().real("skill"), 0.1);
      const auto account = stored_account("anna");
      CHECK(account && account->password_hash == "#1" && account->privileges == Privileges{"fly", "shout"} &&
            account->last_login == 99);
    }};

// Gives successive rounds different nodes: x runs through 40, then z, and after 1600 rounds the
// next layer begins. Round 1643 is at {3, 10, 1}.
Pos place_of(int round) { return {round % 40, 9 + round / 1600, round / 40 % 40}; }

void add_ball() { register_entity("ground:ball", {}); }
// An empty Object unless there is exactly one ball, so a ball that was lost and one that was
// stored in two blocks both fail the check.
Object ball() {
  std::vector<Object> balls = all_entities();
  std::erase_if(balls, [](Object o) { return !o.is("ground:ball"); });
  return balls.size() == 1 ? balls[0] : Object();
}

// What Anna does: each round she puts up a node, writes on it, takes note of it wherever something is kept, and kicks
// the ball into the next map block.
void build(Hand& anna, int round) {
  const Pos pos = place_of(round);
  force_node(pos);
  set_node(pos, {"ground:glass"});
  meta(pos).set("round", round);
  anna.player().meta().set("round", round);
  anna.player().inventory().set("main", 1, ItemStack("ground:stick", round));
  module_storage("ground").set("round", round);
  store_account("builder", {.password_hash = std::to_string(round)});
  if (all_entities().empty()) add_entity({0, 12, 0}, "ground:ball");
  // x goes through 0, 16 and 32; round 5 gives 80 % 48 = 32. As the ball changes its block each
  // round, storing the old and the new block from different moments would double or lose it.
  ball().set_pos({round * 16 % 48, 12, 0});
}

const Test killed{
    "killed while players build, a world opens again and is of one moment", [] {
      settings().set("active_block_range", 2);
      TestFolder folder;
      int last = 0;
      for (int kills = 0; kills < 10; ++kills) {
        int ends[2];
        CHECK(pipe(ends) == 0);
        const pid_t child = fork();
        if (child == 0) {
          Game game(in(folder));
          add_ball();
          Hand anna(game, "anna");
          anna.go({20, 10, 0});
          game.run(1);
          // Has no end of its own: the child builds until it is killed, or leaves when it can't
          // report a round. It must never return into the parent's part of the test.
          for (int round = last + 1;; ++round) {
            build(anna, round);
            game.step();
            if (round % 7 == 0) game.save();
            if (write(ends[1], &round, sizeof round) != sizeof round) _exit(1);
          }
        }
        // With its own writing end open, the parent would wait in read() forever if the child died
        // early; now it gets the end of the pipe.
        close(ends[1]);
        int done = 0;
        // Rounds arrive one by one, so this stops at exactly last + 20. Among 20 rounds at least
        // two are multiples of 7, for which the child has asked for a saving.
        while (done < last + 20 && read(ends[0], &done, sizeof done) == sizeof done) {
        }
        CHECK(done == last + 20);
        // Moves the kill to another moment each time, in microseconds: 0, 7919, 15838 and so on,
        // and 5433 for the eighth.
        usleep(static_cast<useconds_t>(kills * 7919 % 50'000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(ends[0]);

        Game game(in(folder));
        add_ball();
        Hand anna(game, "anna");
        game.run(1);
        const int round = static_cast<int>(module_storage("ground").whole("round"));
        CHECK(round >= last);
        last = round;
        // Nothing was saved before the kill, so there is no ball or node to compare.
        if (!round) continue;
        CHECK(ball());
        SAME(ball().pos().x, round * 16 % 48);
        SAME(anna.player().meta().whole("round"), round);
        SAME(anna.player().inventory().get("main", 1).count, round);
        SAME(stored_account("builder")->password_hash, round);
        SAME(load_node(place_of(round)).name, "ground:glass");
        SAME(meta(place_of(round)).whole("round"), round);
        // The checks above find land older than the module's storage; this one finds land that is
        // newer.
        SAME(load_node(place_of(round + 1)).name, "air");
      }
      CHECK(last > 0);
    }};

const Test awake_when_killed{
    "what was awake when the game was killed has slept since the last saving, not since it last changed", [] {
      constexpr Pos here{0, 20, 0};
      settings().set("active_block_range", 0);
      TestFolder folder;
      const pid_t child = fork();
      if (child == 0) {
        Game game(in(folder));
        force_node(here);
        keep_active(here);
        set_node(here, {"diary:page"});
        start_timer(here, 250);
        game.run(1);
        game.save();
        game.run(200, 1);
        game.save();
        store().finish();
        // finish() has waited for the writing, and _exit keeps the game from saving once more at
        // its end.
        _exit(0);
      }
      waitpid(child, nullptr, 0);
      {
        Game game(in(folder));
        keep_active(here, false);
        game.run(30, 1);
        game.save();
        store().finish();
      }
      Game game(in(folder));
      keep_active(here);
      game.step(5);
      // The 30 s of the second game and the 5 s of this step. Counted from the child's first
      // saving, it would be 235.
      CHECK(contains(proving::diary::read(), "page wakes after 35,"));
      game.run(20, 1);
      CHECK(contains(proving::diary::read(), "timer after 25"));
    }};

const Test lost_settings{
    "the seed of a world survives the loss of its settings file", [] {
      // The first two lack the key "seed". The third has it, but ends without a line break as a
      // mere beginning of what the store remembers, which mend_file() takes for a cut file.
      for (const char* damage : {"", "\x01\x02 nonsense", "seed = 12345"}) {
        TestFolder folder;
        { Game game({.game = "proving", .world = folder, .seed = 1234567890123456789}); }
        write_file(folder / "map_meta.txt", damage);
        Game game(in(folder));
        SAME(map_setting("seed"), "1234567890123456789");
        SAME(*read_file(folder / "map_meta.txt.damaged"), damage);
      }
    }};

// Counts since the last clear_log(), over several games, so a later check has to look for words
// that earlier messages don't contain.
int errors_about(std::string_view what) {
  int count = 0;
  for (const LogLine& line : log_lines()) count += line.level == Level::error && contains(line.text, what);
  return count;
}

const Test lost_file{
    "whose world is lost is told so, also after a short or a killed first run, and only then", [] {
      TestFolder folder;
      const auto play = [&] {
        Game game(in(folder));
        force_node({0, 0, 0});
        game.run(0.2);
      };
      const pid_t child = fork();
      if (child == 0) {
        // Leaves only what open_world() wrote. It finishes storing the clocks before env_meta.txt
        // gets an age, so the next start sees no loss.
        Game game(in(folder));
        _exit(0);
      }
      waitpid(child, nullptr, 0);
      clear_log();
      play();
      play();
      SAME(errors_about("lost"), 0);
      sqlite3* file = nullptr;  // of a damaged file the land alone may be left
      sqlite3_open((folder / "world.sqlite").c_str(), &file);
      // Takes the clocks away but leaves the land, so open_clocks() reports a lost age and not a
      // lost world.
      sqlite3_exec(file, "DELETE FROM things", nullptr, nullptr, nullptr);
      sqlite3_close(file);
      play();
      SAME(errors_about("is lost or empty"), 0);
      SAME(errors_about("and its time of day, are lost"), 1);
      // Now neither keys nor land are left. open_clocks() looks before the settings are put into
      // the store again, or it would find keys there.
      write_file(folder / "world.sqlite", "");
      play();
      SAME(errors_about("was played before, but its file world.sqlite is lost or empty"), 1);
    }};

const Test begun_by_the_launcher{
    "a world remembers its game, also when the launcher has written its files", [] {
      TestFolder folder;
      write_file(folder / "world.vq", "gameid = proving\nbackend = sqlite3\n");
      { Game game(in(folder)); }
      delete_file(folder / "world.vq");
      { Game game(in(folder)); }
      // The file already had this text at the first start, so save_file() only put it into the
      // store. mend_file() has to bring it back before set_up_world(), which would add lines to a
      // file without "gameid".
      SAME(*read_file(folder / "world.vq"), "gameid = proving\nbackend = sqlite3\n");
    }};

const Test chosen_seed{
    "a new world has the seed that its settings ask for, an old one keeps its own", [] {
      TestFolder folder;
      for (const char* asked : {"77", "78"}) {
        Game game({.game = "proving", .world = folder, .settings = {{"seed", asked}}});
        SAME(world_seed(), 77);
      }
    }};

const Test full_disk{
    "a game that can't be saved goes on instead of starting anew", [] {
      TestFolder folder;
      // By default this signal ends the process; ignored, it lets a write beyond the limit fail
      // with an error.
      std::signal(SIGXFSZ, SIG_IGN);
      rlimit limit;
      getrlimit(RLIMIT_FSIZE, &limit);
      // Only the soft limit sinks, so that it can be raised again below. The story of 200,000
      // characters is more than it allows.
      const rlimit small{100'000, limit.rlim_max};
      Game game(in(folder));
      Hand anna(game, "anna");
      anna.player().meta().set("story", std::string(200'000, 'x'));
      setrlimit(RLIMIT_FSIZE, &small);
      CHECK(refuses([&] { anna.restart(); }));
      CHECK(refuses([&] { anna.line("quit"); }));
      CHECK(!game.wants_to_stop());
      anna.wait(1);
      setrlimit(RLIMIT_FSIZE, &limit);
      anna.restart();
      SAME(anna.join("anna").meta().text("story").size(), 200'000);
    }};

const Test dummy{
    "a world with the backend \"dummy\" keeps its settings only", [] {
      TestFolder folder;
      write_file(folder / "world.vq", "gameid = proving\nbackend = dummy\n");
      std::uint64_t seed = 0;
      for (int run = 0; run < 2; ++run) {
        Game game(in(folder));
        CHECK(run == 0 || world_seed() == seed);
        seed = world_seed();
        SAME(module_storage("ground").whole("runs"), 0);
        module_storage("ground").set("runs", 1);
        advance_clocks(5);
      }
      // These are world.vq and map_meta.txt: without a lasting store, write_age_for_games() writes
      // no env_meta.txt.
      SAME(files_in(folder).size(), 2);
    }};

const Test other_game{
    "a world isn't opened with another game", [] {
      TestFolder folder;
      write_file(folder / "world.vq", "gameid = other\n");
      std::string refusal;
      try {
        Game game(in(folder));
      } catch (const std::runtime_error& error) {
        refusal = error.what();
      }
      // If the game had opened, refusal would still be empty and this would fail.
      SAME(refusal, cat("The world ", std::string(folder), " belongs to the game other."));
    }};

}  // namespace
}  // namespace engine
