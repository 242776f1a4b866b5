// The program: the games in a terminal.
#include <poll.h>
#include <unistd.h>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include "engine/base/clock_state.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/server.h"
#include "engine/testing/hand.h"

namespace {

using namespace engine;

constexpr const char* usage =
    "./play [--game NAME] [--world FOLDER] [--server] [--seed N] [--set KEY=VALUE]... [--script FILE]\n"
    "  --game NAME      the game to play: tarnwick, brenmoor or lumquist\n"
    "  --world FOLDER   its world, made when it isn't there; else the last one\n"
    "  --server         as on a server with many players, not single-player\n"
    "  --seed N         of a new world\n"
    "  --set KEY=VALUE  a setting; in a new world also one of its map, such as mg_name=flat\n"
    "  --script FILE    lines to do instead of yours\n"
    "In play, \"help\" lists what can be typed.\n";

volatile std::sig_atomic_t interrupted = 0;

std::string folder_of_user(const char* variable, const char* under_home) {
  const char *given = std::getenv(variable), *home = std::getenv("HOME");
  return cat(given && *given ? given : cat(home && *home ? home : ".", "/", under_home), "/voxel-games");
}

struct Options {
  GameOptions game;
  std::string script;
  bool help = false;
};

Options read_options(int count, char** words) {
  Options o;
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    if (word == "--help" || word == "-h") { o.help = true; continue; }
    if (word == "--server") { o.game.server = true; continue; }
    if (word != "--game" && word != "--world" && word != "--seed" && word != "--set" && word != "--script") throw std::runtime_error(cat("there is no option ", word));
    if (++i == count) throw std::runtime_error(cat(word, " needs a value"));
    const std::string value = words[i];
    if (word == "--game") o.game.game = value;
    if (word == "--world") o.game.world = value;
    if (word == "--script") o.script = value;
    if (word == "--seed") {
      char* end = nullptr;
      const bool negative = value.starts_with('-');
      o.game.seed = negative ? static_cast<std::uint64_t>(std::strtoll(value.c_str(), &end, 10)) : std::strtoull(value.c_str(), &end, 10);
      if (value.empty() || *end) throw std::runtime_error(cat("--seed needs a whole number, not \"", value, "\""));
    }
    if (word == "--set") {
      const std::size_t equals = value.find('=');
      if (equals == 0 || equals == value.npos) throw std::runtime_error(cat("--set needs KEY=VALUE, not \"", value, "\""));
      o.game.settings[value.substr(0, equals)] = value.substr(equals + 1);
    }
  }
  return o;
}

// The world that this game was last played in, else a new one.
std::string last_world(const std::string& game) {
  const std::string key = "last_world_" + game, known = settings().text(key);
  if (!known.empty() && file_exists(known)) return known;
  const std::string worlds = folder_of_user("XDG_DATA_HOME", ".local/share") + "/worlds/";
  std::string folder = worlds + game;
  for (int n = 2; file_exists(folder); ++n) folder = cat(worlds, game, "-", n);
  return folder;
}

// Does a line and prints its answer. False when it couldn't be done.
bool do_line(Hand& hand, const std::string& line) {
  try {
    const std::string answer = hand.line(line);
    if (!answer.empty()) std::cout << answer << std::endl;
    return true;
  } catch (const std::exception& error) {
    std::cout << "can't: " << error.what() << std::endl;
    return false;
  }
}

// Only what takes time lets it pass.
int run_script(Game& game, std::istream& lines) {
  Hand hand(game);
  bool all_done = true;
  for (std::string line; !interrupted && !game.wants_to_stop() && std::getline(lines, line);) all_done &= do_line(hand, line);
  return all_done ? 0 : 1;
}

struct Visit { bool begun = false; };
PerGame<Visit> visit;

// A person is in the game from its start on, and again when it has started anew.
void begin_visit(Hand& hand) {
  if (std::exchange(visit->begun, true)) return;
  generate_in_background(true);
  hand.join(settings().text("name", "singleplayer"));
  std::cout << "You are " << hand.player().name() << ". Type \"help\" for what you can do, \"look\" to see, \"quit\" to leave." << std::endl;
}

// Nobody is told anything after "leave".
void print_told(Hand& hand) try {
  for (const std::string& line : hand.told()) std::cout << plain_text(line) << std::endl;
} catch (const std::runtime_error&) {
}

// Time runs by itself, in steps of 0.1 s, while somebody types.
int run_for_person(Game& game) {
  Hand hand(game);
  begin_visit(hand);
  using Clock = std::chrono::steady_clock;
  constexpr auto tick = std::chrono::milliseconds(100);
  std::string typed;
  for (auto next = Clock::now() + tick; !interrupted && !game.wants_to_stop();) {
    const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(next - Clock::now()).count();
    pollfd input{0, POLLIN, 0};
    if (left > 0 && poll(&input, 1, static_cast<int>(left)) > 0) {
      char part[4096];
      const ssize_t size = read(0, part, sizeof part);
      if (size <= 0) break;
      typed.append(part, static_cast<std::size_t>(size));
      for (std::size_t end; (end = typed.find('\n')) != typed.npos && !game.wants_to_stop(); typed.erase(0, end + 1)) {
        do_line(hand, typed.substr(0, end));
        begin_visit(hand);
      }
    }
    if (Clock::now() < next) continue;
    game.step(0.1);
    print_told(hand);
    next = std::max(next + tick, Clock::now());
  }
  return 0;
}

// In the settings that play began with: those in use now may hold some of this run or this world alone.
void remember_world(const std::string& game, const std::string& world) {
  Settings kept(settings().path());
  for (Settings* s : {&kept, &settings()}) s->set("last_world_" + game, world);
  if (!kept.write()) log_warning("The settings can't be written to ", kept.path());
}

int run(const Options& options) {
  GameOptions game_options = options.game;
  if (game_options.world.empty()) game_options.world = last_world(game_options.game);
  game_options.world = std::filesystem::absolute(game_options.world).lexically_normal();
  Game game(game_options);
  remember_world(game_options.game, game_options.world);
  int status = 0;
  if (!options.script.empty()) {
    std::ifstream lines(options.script);
    if (!lines) throw std::runtime_error(cat("the script ", options.script, " can't be read"));
    status = run_script(game, lines);
  } else {
    status = isatty(0) ? run_for_person(game) : run_script(game, std::cin);
  }
  game.end();
  return status;
}

}  // namespace

int main(int count, char** words) {
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { interrupted = 1; });
  try {
    const Options options = read_options(count, words);
    if (options.help || options.game.game.empty()) {
      std::cout << usage;
      return options.help ? 0 : 1;
    }
    const std::string folder = folder_of_user("XDG_CONFIG_HOME", ".config");
    make_folder(folder);
    load_settings(folder + "/settings.conf");
    use_real_wall_time(options.script.empty() && isatty(0));
    log_to_terminal(Level::error);
    return run(options);
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
}
