// Measures the engine and prints each figure beside what it should reach and beside a yardstick of the same run: plain
// reads of an array, and copying the same bytes. ./bench WORD ... runs the parts whose names contain a word.
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <filesystem>
#include "engine/mapgen/pipeline.h"
#include "engine/module_api.h"
#include "engine/server/saving.h"
#include "engine/server/server.h"
#include "engine/terminal/hand.h"
#include "engine/world/buffer.h"
#include "engine/world/map.h"
#include "engine/world/store.h"
#include "games/tarnwick/mods/CORE/kyr_explosions/kyr_explosions.h"

namespace {

using namespace engine;
using Clock = std::chrono::steady_clock;

double seconds_since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }
// Runs f once and gives the real time that passed, so sleeping and waiting inside f count as well.
template <class F> double seconds_of(F f) {
  const auto start = Clock::now();
  f();
  return seconds_since(start);
}
// Calls f the given number of times, so whatever f changes piles up from one call to the next.
// With an even number the upper of the two middle values is taken: index 100 of 200. times must be
// at least 1, or there is no element to return.
template <class F> double median_of(int times, F f) {
  std::vector<double> all;
  for (int i = 0; i < times; ++i) all.push_back(seconds_of(f));
  std::ranges::sort(all);
  return all[all.size() / 2];
}

struct StepTimes {
  double usual, worst;  // seconds
};
// The usual time is the mean, not the median, so one slow step shows in both figures. Each step
// moves the game on by 0.1 s, which makes 300 steps half a minute of play. steps must not be zero,
// since the sum is divided by it.
StepTimes time_steps(Game& game, int steps) {
  double all = 0, worst = 0;
  for (int i = 0; i < steps; ++i) {
    const double one = seconds_of([&] { game.step(0.1); });
    all += one;
    worst = std::max(worst, one);
  }
  return {all / steps, worst};
}

// The column widths are the same as those of the heading that main prints.
void row(const char* what, const std::string& measured, const char* reach, const std::string& yardstick = "") {
  std::printf("%-58s %16s   %-22s %s\n", what, measured.c_str(), reach, yardstick.c_str());
  // A part runs in a forked process that may die midway; flushing each row keeps what was measured
  // until then.
  std::fflush(stdout);
}
// Below 10 two decimals are kept, from there on none: 3.14159 becomes "3.14 ms" and 42.6 becomes
// "43 ms".
std::string text(double value, const char* unit) {
  char number[32];
  std::snprintf(number, sizeof number, value < 10 ? "%.2f %s" : "%.0f %s", value, unit);
  return number;
}
std::string ms(double seconds) { return text(seconds * 1000, "ms"); }

// The remainders spread the nodes over group ratings: node 10 gets cracky 1 + 10 % 3 = 2 and many
// 1 + 10 % 7 = 4.
void many_definitions() {
  for (int i = 0; i < 5000; ++i)
    register_node(cat(":many:node_", i),
        ItemDef{
            .description = "One of many",
            .groups = {{"cracky", 1 + i % 3}, {"many", 1 + i % 7}},
            .tiles = {"many.png"},
        });
  // Each recipe makes node i + 2 out of nodes i and i + 1, so all 800 have a different result and
  // overlap in their ingredients. The highest node named is 801, well within the 5,000 registered
  // before.
  for (int i = 0; i < 800; ++i) {
    const Name a = cat("many:node_", i), b = cat("many:node_", i + 1);
    register_shaped(cat("many:node_", i + 2), {{a, b}, {"", a}});
  }
}

// define is a plain function pointer, so a lambda given here can't capture anything.
GameOptions flat(void (*define)() = nullptr) {
  return {.game = "proving", .settings = {{"mg_name", "flat"}}, .define = define};
}

void start() {
  row("start of a game: 5,000 definitions, 800 recipes",
      ms(median_of(5,
          [] {
            // The game is also destroyed inside the timed lambda, so the figure holds its end as
            // well as its start.
            Game game(flat(many_definitions));
            game.step();
          })),
      "under 500 ms");
}

// Asks for one node in every 16 along each axis, both ends included. From -96 to 95 that is -96,
// -80 and so on to 80, 12 values. low should be a multiple of 16 so that each point falls into a
// cube of its own.
void generate_around(Pos low, Pos high) {
  for (int x = low.x; x <= high.x; x += 16)
    for (int y = low.y; y <= high.y; y += 16)
      for (int z = low.z; z <= high.z; z += 16) force_node({x, y, z});
}

void reads_and_writes() {
  Game game(flat([] {
    register_node(":bench:a", ItemDef{.on_construct = [](Pos) {}, .on_destruct = [](Pos) {}});
    register_node(":bench:b", ItemDef{.on_construct = [](Pos) {}, .on_destruct = [](Pos) {}});
  }));
  generate_around({-96, -32, -96}, {95, 31, 95});
  constexpr int count = 4'000'000;
  // The places are drawn before the clock starts, so random numbers cost nothing in the figure.
  // Their number is a power of two, which lets i & 65535 go round the list without a division.
  std::vector<Pos> places(1 << 16);
  Random random(1);
  // These ranges are those generated above and those that the plain array is laid out for; all
  // three must change together.
  for (Pos& p : places) p = {int(random.next(-96, 95)), int(random.next(-32, 31)), int(random.next(-96, 95))};
  std::uint64_t sum = 0;
  const double nodes = seconds_of([&] {
    for (int i = 0; i < count; ++i) sum += get_node(places[i & 65535]).name.number();
  });
  // One entry for each node of the 192 x 64 x 192 area. The lowest corner has index 0 and (95, 31,
  // 95) has 191 + 63 * 192 + 191 * 12288 = 2359295, the last one.
  std::vector<std::uint16_t> plain(192 * 64 * 192);
  const double array = seconds_of([&] {
    for (int i = 0; i < count; ++i) {
      const Pos p = places[i & 65535];
      sum += plain[(p.x + 96) + (p.y + 32) * 192 + (p.z + 96) * 192 * 64];
    }
  });
  // Using the sum keeps the compiler from dropping both loops of reads as work without effect.
  if (sum == 1) std::puts("");
  row("single-node reads at random places", text(count / nodes / 1e6, "million/s"), "20 million/s",
      text(count / array / 1e6, "million/s from a plain array"));

  constexpr int writes = 500'000;
  const double written = seconds_of([&] {
    // The low eight bits of i choose one of 256 places in a layer, and bit 8 chooses the node.
    // Writes 0 to 255 put bench:b everywhere, 256 to 511 put bench:a over it, so after the first
    // round each write replaces the other kind and never the same one.
    for (int i = 0; i < writes; ++i)
      set_node({i & 15, -20, i >> 4 & 15}, {i >> 8 & 1 ? Name("bench:a") : Name("bench:b")});
  });
  row("full writes with handlers, light unchanged", text(writes / written / 1e6, "million/s"), "1 million/s");

  // Air for the torch to light, 32 x 16 x 32 nodes with the torch near the middle. It also clears
  // away the layer of bench nodes written above.
  Buffer cave({-16, -28, -16}, {15, -13, 15});
  for (std::size_t i = 0; i < cave.size(); ++i) cave.ids[i] = id_of("air");
  cave.write();
  // Every sample sets the torch and removes it again, so the next one finds the same dark cave.
  const double torch = median_of(200, [] {
    set_node({0, -20, 0}, {"ground:torch", 1});
    remove_node({0, -20, 0});
  });
  row("a torch set and removed in a dark cave", ms(torch), "under 0.5 ms");
}

// The actions do nothing, so what is measured is finding their nodes and keeping their times. The
// remainders mix the kinds: i = 4 looks for bench:rare every 1.0 with chance 5, i = 3 for the
// group every 10.0 with chance 1.
void quiet_step() {
  Game game(flat([] {
    for (int i = 0; i < 60; ++i)
      register_periodic({
          .label = "quiet",
          .nodes = {i % 3 ? "bench:rare" : "group:flammable"},
          .interval = i % 4 ? 10.0 : 1.0,
          .chance = i % 2 ? 1.0 : 5.0,
          .action = [](Pos) {},
      });
    // Being in the flammable group too, this node is matched by both kinds of actions.
    register_node(":bench:rare", ItemDef{.groups = {{"flammable", 1}}});
  }));
  Hand anna(game, "anna");
  anna.go({0, 9, 0});
  anna.wait(60);
  generate_around({-112, -112, -112}, {111, 111, 111});
  anna.wait(5);
  // Adds up a flag of each loaded block, so the sum is the number of active ones, taken just
  // before the timing.
  int active = 0;
  for (const Block* block : loaded_blocks()) active += block->active;
  // 300 steps are 30 s of game time, enough for the actions with the longer interval to come round
  // about three times.
  const auto [usual, worst] = time_steps(game, 300);
  row("a quiet step: a player, 60 periodic actions", ms(usual), "under 2 ms",
      cat("worst ", ms(worst), " (under 10 ms), ", active, " active blocks"));
}

// Old trees around a lake, everything near it awake: what a player's step costs while nothing happens.
void forest() {
  const GameOptions options{.game = "tarnwick", .seed = 1, .settings = {{"mg_name", "flat"}}};
  row("start of tarnwick",
      ms(median_of(5,
          [&] {
            Game game(options);
            game.step();
          })),
      "under 1 s");
  // The games timed above are gone by now; this one lives to the end of the part and is the one
  // that gets measured.
  Game game(options);
  Hand anna(game, "anna");
  generate_around({-96, -32, -96}, {95, 47, 95});
  // The buffer covers just the lake, and the loops give each of its cells a node before it is
  // written into the map.
  Buffer lake({-16, 5, -16}, {15, 8, 15});
  for (int z = -16; z < 16; ++z)
    for (int y = 5; y <= 8; ++y)
      for (int x = -16; x < 16; ++x) lake.ids[lake.index(x, y, z)] = id_of("kyr_core:water_source");
  lake.write();
  int trees = 0;
  for (int z = -80; z <= 80; z += 9)
    for (int x = -80; x <= 80; x += 9) {
      // Leaves the lake, which reaches 16 nodes out, and a strip around it free. Of the 18 values
      // on each axis five are nearer than 22 (-17, -8, 1, 10, 19), so 18 * 18 - 5 * 5 = 299 trees
      // are placed.
      if (std::abs(x) < 22 && std::abs(z) < 22) continue;
      constexpr const char* kinds[] = {"birch", "oak_classic", "oak_large_2", "spruce_1", "jungle_tree"};
      // trees goes through the five kinds in turn and also counts them for the row below.
      place_schematic({x, 8, z}, cat(module_folder("kyr_core"), "/schematics/kyr_core_", kinds[trees++ % 5], ".mts"),
          {.turn = Turn::random});
    }
  anna.go({20, 9, 0});
  // Lets what the new water and trees set going run down first, so that the timed steps are quiet
  // ones.
  anna.wait(120);
  const auto [usual, worst] = time_steps(game, 600);
  row(cat("a quiet step in a forest of ", trees, " trees beside a lake").c_str(), ms(usual), "under 2 ms",
      cat("worst ", ms(worst), " (under 20 ms)"));
}

void walkers() {
  Game game(flat([] {
    register_entity(":bench:walker",
        EntityDef{
            .properties =
                {
                    .physical = true,
                    .collides_with_objects = false,
                    .collision_box = Box{-0.3, 0, -0.3, 0.3, 1.8, 0.3},
                    .step_height = 0.6,
                },
            .on_activate =
                [](Object self) {
                  self.set_acceleration({0, -9.81, 0});
                },
            .on_step =
                [](Object self) {
                  // At about one step in 20 a walker takes a new direction, at 0.1 s a step every
                  // two seconds or so. Its vertical speed is kept, so that turning doesn't stop a
                  // fall.
                  if (one_in(20)) {
                    const double yaw = random_real(0, 6.28);
                    self.set_velocity(yaw_direction(yaw) * 2 + Vec{0, self.velocity().y, 0});
                  }
                },
        });
  }));
  Hand anna(game, "anna");
  generate_around({-48, 0, -48}, {47, 16, 47});
  anna.go({0, 9, 0});
  anna.wait(1);
  // They start within 40 nodes of the middle, inside the land generated out to 48, so that there
  // is ground under them.
  for (int i = 0; i < 500; ++i) add_entity({random_real(-40, 40), 9, random_real(-40, 40)}, "bench:walker");
  anna.wait(1);
  // Each sample is one step of the same running game, with the walkers wherever the last one left
  // them.
  row("500 walking entities", ms(median_of(100, [&] { game.step(0.1); })) + " a step", "under 5 ms");
}

void saving() {
  // The process id keeps the folders of parts and of runs at the same time apart.
  const std::string folder = std::filesystem::temp_directory_path() / cat("bench-world-", getpid());
  {
    GameOptions options = flat();
    options.world = folder;
    Game game(options);
    // 25 places along x, 25 along z and 8 in height make 5,000, as many as touch changes at most.
    for (int x = -200; x < 200; x += 16)
      for (int z = -200; z < 200; z += 16)
        for (int y = -64; y < 64; y += 16) force_node({x, y, z});
    // Writes out what generating has made, so that the timed saving has only the blocks changed
    // after it.
    game.save();
    // One changed node is enough to have a block saved again. Gives the number of blocks really
    // touched, which is less than 5,000 when fewer are loaded.
    const auto touch = [] {
      int changed = 0;
      for (Block* block : loaded_blocks())
        if (changed < 5000) {
          swap_node(block->low(), {changed & 1 ? Name("ground:dirt") : Name("ground:stone")});
          ++changed;
        }
      return changed;
    };
    const int changed = touch();
    // Only save_world holds up the step. The store is then waited for separately, and both times
    // together are the whole cost until everything is done.
    const double held = seconds_of([&] { save_world(); });
    const double whole = held + seconds_of([] { store().finish(); });
    // Both arrays are filled before the clock starts, so the copy isn't slowed by memory that is
    // touched for the first time. For 5,000 blocks they hold about 82 MB each.
    std::vector<char> from(static_cast<std::size_t>(changed) * 16384, 1), to(from.size());
    const double copy = seconds_of([&] { std::memcpy(to.data(), from.data(), from.size()); });
    row(cat("saving ", changed, " changed blocks").c_str(), ms(whole), "under 500 ms",
        cat("a step is held up for ", ms(held), " (under 50 ms); copying the bytes takes ", ms(copy)));
  }
  // The braces above have ended the game by now, so it no longer uses the folder.
  std::filesystem::remove_all(folder);
  // sizeof is fixed when this is compiled: it counts the object itself and not what it may point
  // to, and doesn't depend on the world above.
  row("memory of a loaded block of ordinary ground", text(sizeof(Block) / 1024.0, "KB"), "under 20 KB");
}

// Chunks of wooded hills around the origin: made on one core, then put into the map with the callbacks of the game.
void land(const std::string& game) {
  Game running({.game = game, .seed = 11, .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}}});
  std::vector<double> made, placed;
  Land land;
  for (int i = 0; i < 50; ++i) {
    // Goes through the chunks in rows of seven: i = 0 is at (-240, 0, -240), i = 48 at (240, 0,
    // 240), and i = 49 begins an eighth row.
    const Pos low = chunk_at(Pos{i % 7 - 3, 0, i / 7 - 3} * 80).low;
    made.push_back(seconds_of([&] { generator().make(land, low); }));
    // The chunk made for the timing isn't the one that gets placed. It is asked for once more and
    // waited for, so that the next figure holds no time for making it.
    want_chunks({low});
    while (!chunk_is_made(low)) usleep(1000);
    placed.push_back(seconds_of([&] { generate_chunk(low); }));
  }
  std::ranges::sort(made);
  std::ranges::sort(placed);
  // Index 25 of 50 sorted values is the upper median. The two medians are added, though they may
  // come from different chunks.
  row(cat("a new chunk of 80 x 80 x 80 nodes, ", game).c_str(), ms(made[25] + placed[25]), "under 250 ms",
      cat("of them on the game's own thread ", ms(placed[25]), " (under 80 ms)"));
}

void explosion() {
  Game game(GameOptions{.game = "tarnwick", .seed = 1, .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}}});
  generate_around({-32, -64, -32}, {31, 0, 31});
  // x moves on before each blast, so the nine of them go off at -16, -12 and so on to 16, each
  // with a centre that hasn't been used and all inside the generated land.
  int x = -20;
  const double blast = median_of(9, [&] { tarnwick::kyr_explosions::explode({x += 4, -40, 0}, 4); });
  row("an explosion of strength 4 in solid stone", ms(blast), "");
}

// Steps of real play, in processor time of the game's own thread: that of land that is made beside it doesn't count.
class Play {
 public:
  explicit Play(Game& game) { game.save(); }  // what was made for it counts in no step
  void step(Game& game) {
    const double before = thread_seconds();
    game.step(0.1);
    // Saves at steps 0, 40, 80 and so on, every 4 s of game time. It lies between the two clock
    // readings, so a slow saving shows in the worst step.
    if (steps_ % steps_between_savings == 0) game.save();  // by itself it saves after so much real time
    const double one = thread_seconds() - before;
    all_ += one;
    worst_ = std::max(worst_, one);
    late_ += one > 0.1;
    ++steps_;
  }
  // Needs at least one step before it, since the sum is divided by their number. ru_maxrss is the
  // peak of the whole process, in kilobytes on Linux, so it includes the start of the game.
  void tell(const char* what, const char* reach) const {
    rusage use;
    getrusage(RUSAGE_SELF, &use);
    row(what, ms(all_ / steps_), reach,
        cat("worst ", ms(worst_), ", ", late_, " of ", steps_, " took over 100 ms; ", use.ru_maxrss / 1024, " MB"));
  }

 private:
  static constexpr int steps_between_savings = 40;
  // Counts only while this thread runs: sleeping and the work of other threads add nothing. 2 s
  // and 500,000,000 ns give 2.5.
  static double thread_seconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
  }
  double all_ = 0, worst_ = 0;
  int steps_ = 0, late_ = 0;
};

// Land as players find it, with all that lives and stands there, in a folder that goes with this.
struct World {
  // Must stand before wild, whose initializer reads it; members are set up in the order they are
  // declared.
  const std::string folder = std::filesystem::temp_directory_path() / cat("bench-world-", getpid());
  GameOptions wild{.game = "tarnwick", .world = folder, .seed = 1, .settings = {{"enable_damage", "false"}}};
  // A World has to be declared before the Game that plays in it. Then the game is destroyed first
  // and the folder goes after it.
  ~World() { std::filesystem::remove_all(folder); }
};
constexpr double nightfall = 0.77;
constexpr int steps_of_a_minute = 600;

// Where no spawn height is found, 2 is taken, which gives y = 2.5.
Vec on_ground(int x, int z) { return {double(x), spawn_height(x, z).value_or(2) + 0.5, double(z)}; }

void day_and_night() {
  World world;
  Game game(world.wild);
  Hand anna(game, "anna");
  anna.wait(60);
  Play play(game);
  // 20 * 600 steps of 0.1 s are 1,200 s of game time.
  for (int i = 0; i < 20 * steps_of_a_minute; ++i) play.step(game);
  play.tell("a player stands through a day and a night", "0.4 ms, worst 15");
}

void fly(const char* what, const char* reach, int height, int nodes) {
  constexpr int pace = 20'000;  // microseconds a step, so that the other cores keep up as they do in play
  World world;
  Game game(world.wild);
  Hand anna(game, "anna");
  generate_in_background(true);
  Player player = anna.player();
  Play play(game);
  // One node each step is 10 nodes a second of game time. With the pause, 3,000 steps take at
  // least a minute of real time.
  for (int x = 0; x < nodes; ++x) {
    player.set_pos({double(x), double(height), 0});
    // Clears the speed that falling would build up between two steps.
    player.set_velocity({0, 0, 0});
    play.step(game);
    usleep(pace);
  }
  play.tell(what, reach);
}
void journey() { fly("a player flies 3,000 nodes into new land", "worst 30 ms; 300 MB", 60, 3000); }
void underworld() { fly("a player flies 1,000 nodes through the underworld", "worst 30 ms; 300 MB", -29000, 1000); }

void night_of_many() {
  World world;
  Game game(world.wild);
  std::vector<Hand> hands;
  // A grid of four by four: i = 5 stands at (200, 200) and i = 15 at (600, 600).
  for (int i = 0; i < 16; ++i) hands.emplace_back(game, cat("player", i)).go(on_ground(i % 4 * 200, i / 4 * 200));
  hands[0].wait(60);
  set_time_of_day(nightfall);
  Play play(game);
  for (int i = 0; i < 5 * steps_of_a_minute; ++i) play.step(game);
  play.tell("16 players, 200 nodes apart, in the evening", "16 times one, worst 50");
}

void dropped_tools() {
  World world;
  // The settings must be changed before the game is made from them.
  world.wild.settings["mg_name"] = "flat";
  world.wild.settings["mobs_spawn"] = "false";
  Game game(world.wild);
  Hand anna(game, "anna");
  anna.go({0, 9, 0});
  // All of them land on an area of 4 x 4 nodes, so many lie close together. The wait after it lets
  // them fall before the measuring begins.
  for (int i = 0; i < 1000; ++i) add_item({random_real(5, 9), 10, random_real(5, 9)}, ItemStack("kyr_tools:pick_iron"));
  anna.wait(10);
  Play play(game);
  for (int i = 0; i < steps_of_a_minute; ++i) play.step(game);
  play.tell("1,000 dropped tools in a heap", "1 ms");
}

struct Part {
  const char* name;
  void (*run)();
};
// They run in this order, whatever the order of the words.
constexpr Part parts[] = {
    {"start", start},
    {"reads", reads_and_writes},
    {"quiet", quiet_step},
    {"forest", forest},
    {"explosion", explosion},
    {"walkers", walkers},
    {"saving", saving},
    {"land",
        [] {
          land("proving");
          land("tarnwick");
        }},
    {"day", day_and_night},
    {"journey", journey},
    {"underworld", underworld},
    {"night", night_of_many},
    {"tools", dropped_tools},
};

}  // namespace

// Each part runs in a process of its own, so that its memory can be told.
int main(int count, char** words) {
  std::printf("%-58s %16s   %-22s %s\n", "what", "measured", "reach", "beside it");
  // What is still buffered at a fork would be printed by the child as well, so the heading goes
  // out first.
  std::fflush(stdout);
  bool all_well = true;
  for (const Part& part : parts) {
    bool wanted = count < 2;
    // One matching word is enough and a piece of a name will do: "st" runs start and forest.
    for (int i = 1; i < count; ++i) wanted |= contains(part.name, words[i]);
    if (!wanted) continue;
    const pid_t child = fork();
    if (child == 0) {
      part.run();
      // _exit doesn't flush what stdio has buffered, so that is done by hand.
      std::fflush(stdout);
      _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    if (status != 0) std::printf("%s failed\n", part.name);
    // Any status but 0 counts, an end by a signal too. The other parts still run, and the failure
    // shows in the exit code.
    all_well &= status == 0;
  }
  return all_well ? 0 : 1;
}
