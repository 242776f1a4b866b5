// The program: the launcher and the games in a terminal.
#include <fcntl.h>
#include <poll.h>
#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstring>
#include <ctime>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <random>
#include "builtin/mainmenu/mainmenu.h"
#include "engine/base/secret.h"
#include "engine/base/clock_state.h"
#include "engine/base/files.h"
#include "engine/base/interrupt.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/random.h"
#include "engine/base/settings.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/server.h"
#include "engine/terminal/look.h"
#include "engine/terminal/menu_lines.h"
#include "engine/terminal/person.h"

namespace {

using namespace engine;

constexpr const char* usage =
    "./play [--game NAME] [--world FOLDER] [--server] [--seed N] [--set KEY=VALUE]... [--script FILE]\n"
    "  Without --game it opens the launcher, where you choose games and worlds.\n"
    "  --game NAME      the game to play: tarnwick, brenmoor or lumquist\n"
    "  --world FOLDER   its world, made when it isn't there; else the last one\n"
    "  --server         as on a server with many players, not single-player\n"
    "  --seed N         of a new world: a number or any text\n"
    "  --set KEY=VALUE  a setting; in a new world also one of its map, such as mg_name=flat\n"
    "  --script FILE    lines to do instead of yours\n"
    "In the launcher and in play, \"help\" lists what can be typed.";

// The first signal lets the game save and end. Who asks once more a while later doesn't want to wait for that. A closed
// terminal may tell twice.
void want_end(int signal) {
  static std::time_t first = 0;
  const std::time_t now = std::time(nullptr);
  interrupted = 1;
  if (first == 0) first = now;
  if (signal == SIGHUP || now <= first + 1) return;
  std::signal(signal, SIG_DFL);
  std::raise(signal);
}

// Calls that wait are cut short by the signals. Output that can't be written is met where it is written.
void handle_signals() {
  struct sigaction ends {};
  ends.sa_handler = want_end;
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaction(signal, &ends, nullptr);
  for (const int signal : {SIGPIPE, SIGXFSZ}) std::signal(signal, SIG_IGN);
}

// Names and texts may come from anybody: of what would steer the terminal only colours are left.
std::string for_terminal(std::string_view text) {
  std::string safe;
  while (!text.empty()) {
    const std::size_t escape = std::min(text.find('\x1b'), text.size());
    safe += typed_text(text.substr(0, escape));
    text.remove_prefix(escape);
    const std::size_t end = text.find_first_not_of("0123456789;", 2);
    const bool is_color = text.starts_with("\x1b[") && end != text.npos && text[end] == 'm';
    if (is_color) safe += text.substr(0, end + 1);
    text.remove_prefix(std::min(text.size(), is_color ? end + 1 : 1));
  }
  return safe;
}

bool output_failed = false;

// A stopped terminal (Ctrl-S) is waited for until somebody wants the program to end. When nobody reads any more, that
// ends it too.
void print(std::string_view text) {
  constexpr int look_up_every = 200;  // ms
  if (text.empty()) return;
  const std::string safe = for_terminal(text);
  const std::string line = (isatty(STDOUT_FILENO) ? wrapped(safe, screen().columns) : safe) + "\n";
  for (std::string_view left = line; !left.empty();) {
    pollfd output{STDOUT_FILENO, POLLOUT, 0};
    const bool ready = poll(&output, 1, interrupted ? 0 : look_up_every) > 0;
    if (!ready && interrupted) return;
    if (!ready) continue;
    const ssize_t size = write(STDOUT_FILENO, left.data(), left.size());
    if (size >= 0) {
      left.remove_prefix(static_cast<std::size_t>(size));
    } else if (errno != EINTR && errno != EAGAIN) {
      output_failed = true;
      if (errno == EPIPE) interrupted = 1;
      return;
    }
  }
}
void print_error(std::string_view text) { std::cerr << typed_text(text) << std::endl; }

struct Options {
  GameOptions game;
  std::string script;
  bool help = false;
};

Options read_options(int count, char** words) {
  Options o;
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    if (word == "--help" || word == "-h") {
      o.help = true;
      continue;
    }
    if (word == "--server") {
      o.game.server = true;
      continue;
    }
    constexpr std::string_view with_value[] = {"--game", "--world", "--seed", "--set", "--script"};
    if (!std::ranges::count(with_value, word)) throw std::runtime_error(cat("there is no option ", word));
    if (++i == count) throw std::runtime_error(cat(word, " needs a value"));
    const std::string value = words[i];
    if (word == "--game") o.game.game = value;
    if (word == "--world") o.game.world = value;
    if (word == "--script") o.script = value;
    if (word == "--seed") o.game.seed = read_seed(value);
    if (word == "--set") {
      const std::size_t equals = value.find('=');
      if (equals == 0 || equals == value.npos)
        throw std::runtime_error(cat("--set needs KEY=VALUE, not \"", value, "\""));
      o.game.settings[value.substr(0, equals)] = value.substr(equals + 1);
    }
  }
  return o;
}

// The world that this game was last played in, else a new one.
std::string last_world(const std::string& game) {
  const std::string key = "last_world_" + game, known = settings().text(key);
  if (!known.empty() && file_exists(known)) return known;
  const std::string worlds = data_folder() + "/worlds/";
  std::string folder = worlds + game;
  for (int n = 2; file_exists(folder); ++n) folder = cat(worlds, game, "-", n);
  return folder;
}

// The lines of a person, a pipe or a script.
class Typed {
 public:
  explicit Typed(const std::string& script) {
    if (script.empty()) return;
    file_ = open(script.c_str(), O_RDONLY | O_CLOEXEC);
    const bool readable = file_ >= 0 && read(file_, nullptr, 0) == 0;  // a folder can be opened, too
    if (!readable) throw std::runtime_error(cat("the script ", script, " can't be read"));
  }
  bool by_person() const { return isatty(file_); }
  bool ended() const { return (at_end_ && text_.empty()) || interrupted; }

  // Nothing when none comes in that time; -1 = waits for one.
  std::optional<std::string> line(int milliseconds = -1) {
    while (!ended()) {
      const std::size_t end = text_.find('\n');
      if (end != text_.npos || at_end_) {
        const std::string line = text_.substr(0, end);
        text_.erase(0, end == text_.npos ? end : end + 1);
        return line;
      }
      pollfd input{file_, POLLIN, 0};
      if (poll(&input, 1, milliseconds) <= 0) return {};
      char part[4096];
      const ssize_t size = read(file_, part, sizeof part);
      if (size < 0 && errno == EINTR) continue;
      if (size < 0 && !by_person()) throw std::runtime_error(cat("the lines can't be read: ", std::strerror(errno)));
      if (size > 0) text_.append(part, static_cast<std::size_t>(size));
      else at_end_ = true;
    }
    return {};
  }

 private:
  int file_ = 0;
  std::string text_;
  bool at_end_ = false;
};

// Does a line and prints its answer. False when it couldn't be done.
template <class F> bool do_line(F answer_to, const std::string& line) {
  try {
    const std::string answer = answer_to(line);
    if (!answer.empty()) print(answer);
    return true;
  } catch (const std::exception& error) {
    print(cat("can't: ", error.what()));
    return false;
  }
}

// Only what takes time lets it pass.
bool run_script(Game& game, Typed& typed) {
  Hand hand(game);
  bool all_done = true;
  const auto answer_to = [&](const std::string& line) { return hand.line(line); };
  while (!game.wants_to_stop()) {
    const auto line = typed.line();
    if (!line) break;
    all_done &= do_line(answer_to, *line);
  }
  return all_done;
}

struct Visit {
  bool begun = false;
};
PerGame<Visit> visit;

// A person is in the game from its start on, and again when it has started anew.
void begin_visit(Hand& hand) {
  if (std::exchange(visit->begun, true)) return;
  generate_in_background(true);
  const std::string name = settings().text("name");  // for servers: it may change without losing what one has here
  hand.join(single_player() || name.empty() ? "singleplayer" : name);
  print(cat(
      "You are ", hand.player().name(), ". Type \"look\" to see, \"help\" for what you can do, \"quit\" to leave."));
}

// Time runs by itself, in steps of 0.1 s, while somebody types.
void run_for_person(Game& game, Typed& typed) {
  Person person(game);
  begin_visit(person.hand());
  using Clock = std::chrono::steady_clock;
  constexpr auto tick = std::chrono::milliseconds(100);
  for (auto next = Clock::now() + tick; !typed.ended() && !game.wants_to_stop();) {
    const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(next - Clock::now()).count();
    if (const auto line = typed.line(std::max(0, static_cast<int>(left)))) {
      print(person.line(*line));
      if (game.wants_to_stop()) return;
      begin_visit(person.hand());
    }
    if (Clock::now() < next) continue;
    print(person.pass_time());
    next = std::max(next + tick, Clock::now());
  }
}

// In the file alone, as the settings of this run aren't meant to last.
void remember_world(const GameOptions& options) {
  Settings lasting(settings().path());
  for (Settings* both : {&lasting, &settings()}) both->set("last_world_" + options.game, options.world);
  if (!lasting.write()) log_warning("The settings can't be written to ", lasting.path());
}

// False when a line of a script couldn't be done.
bool play(GameOptions options, Typed& typed) {
  options.world = std::filesystem::absolute(options.world).lexically_normal();
  std::random_device chance;
  if (!options.seed && !options.settings.contains("seed"))  // counts for a new world
    options.seed = std::uint64_t{chance()} << 32 | chance();
  if (typed.by_person()) seed_random(static_cast<std::int64_t>(secret_bits()));  // scripts can be repeated
  Game game(options);
  remember_world(options);
  bool all_done = true;
  if (typed.by_person()) run_for_person(game, typed);
  else all_done = run_script(game, typed);
  game.end();
  return all_done;
}

// What somebody chooses to play; nothing when they leave.
std::optional<StartRequest> choose(const std::string& error, Typed& typed, bool& all_done) {
  Menu menu(mainmenu::open_launcher, error);
  print(cat(draw_menu(menu), "\nType \"help\" for what you can do, as in: press play"));
  while (menu.is_open() && !typed.ended()) {
    if (menu.wait(0)) print(draw_menu(menu));
    if (const auto line = typed.line(menu.jobs_run() ? 100 : -1))
      all_done &= do_line([&](const std::string& line) { return menu_line(menu, line); }, *line);
  }
  close_menu();
  if (!settings().write()) print_error("The settings can't be saved.");
  if (!menu.starts()) return {};
  return start_request();
}

// One game after the other, until somebody leaves the launcher. What ends a game with an error is told there.
bool run_launcher(const GameOptions& options, Typed& typed) {
  bool all_done = true;
  std::string error;
  while (const auto request = choose(error, typed, all_done)) {
    if (!request->selected_world) {
      error =
          cat("There is no play over a network here, so ", request->address, ":", request->port, " can't be joined.");
      continue;
    }
    error.clear();
    GameOptions game = options;
    game.game = request->world.gameid;
    game.world = request->world.path;
    for (const char* key : {"creative_mode", "enable_damage"})
      if (const auto chosen = settings().get(key)) game.settings.try_emplace(key, *chosen);
    try {
      all_done &= play(game, typed);
    } catch (const std::exception& trouble) {
      error = typed_text(trouble.what());
      all_done = false;
    }
  }
  return all_done;
}

}  // namespace

int main(int count, char** words) {
  handle_signals();
  try {
    const Options options = read_options(count, words);
    const GameOptions& game = options.game;
    const bool launcher = game.game.empty();
    if (options.help || (launcher && (!game.world.empty() || game.server || game.seed))) {
      print(usage);
      return options.help ? 0 : 1;
    }
    const std::string folder = config_folder();
    make_folder(folder);
    load_settings(folder + "/settings.conf");
    log_to_terminal(Level::error);
    Typed typed(options.script);
    use_real_wall_time(typed.by_person());
    GameOptions chosen = game;
    if (!launcher && chosen.world.empty()) chosen.world = last_world(chosen.game);
    const bool all_done = launcher ? run_launcher(game, typed) : play(chosen, typed);
    return all_done && !output_failed ? 0 : 1;
  } catch (const std::exception& error) {
    print_error(error.what());
    return 1;
  }
}
