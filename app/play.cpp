// The program: the launcher and the games in a terminal.
#include <fcntl.h>
#include <poll.h>
#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstring>
#include <cmath>
#include <ctime>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <iostream>
#include <map>
#include <random>
#include "builtin/mainmenu/mainmenu.h"
#include "engine/base/byte_order_mark.h"
#include "engine/base/secret.h"
#include "engine/base/clock_state.h"
#include "engine/base/files.h"
#include "engine/base/held_back.h"
#include "engine/base/interrupt.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/random.h"
#include "engine/base/settings.h"
#include "engine/menu/content.h"
#include "engine/server/server.h"
#include "engine/server/steps.h"
#include "engine/terminal/completing.h"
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
    "  --server         as on a server with many players, not single-player; with --set name=NAME you are called so\n"
    "                   and may do everything\n"
    "  --seed N         of a new world: a number or any text\n"
    "  --set KEY=VALUE  a setting; in a new world also one of its map, such as mg_name=flat\n"
    "  --script FILE    lines to do instead of yours\n"
    "In the launcher and in play, \"help\" lists what can be typed.";

// Ctrl-C ends what goes on; when nothing does, the game saves and ends, as with the other signals. Who asks once more a
// while later doesn't want to wait for that. A closed terminal may tell twice.
void want_end(int signal) {
  static std::time_t asked = 0;
  const std::time_t now = std::time(nullptr);
  const bool again = interrupted && signal != SIGHUP && now > asked + 1;
  if (again && interrupted == 2) {
    std::signal(signal, SIG_DFL);
    std::raise(signal);
    return;
  }
  if (!interrupted || again) asked = now;
  if (again || signal != SIGINT) interrupted = 2;
  else if (!interrupted) interrupted = 1;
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

// The world that this game was last played in, else the latest one that is left, else a new one.
std::string last_world(const std::string& game) {
  const std::string key = "last_world_" + game, known = settings().text(key);
  if (!known.empty() && file_exists(known)) return known;
  std::pair<std::filesystem::file_time_type, std::string> latest;
  for (const WorldEntry& world : all_worlds()) {
    std::error_code none;
    const auto changed = std::filesystem::last_write_time(world.path, none);
    if (world.gameid == game && (latest.second.empty() || changed > latest.first)) latest = {changed, world.path};
  }
  const auto name_of = [](const std::string& path) {
    return typed_text(std::filesystem::path(path).filename().string());
  };
  if (!known.empty())
    print(cat("The world \"", name_of(known), "\" isn't there any more. This is ",
        latest.second.empty() ? "a new one" : cat("\"", name_of(latest.second), "\""), "."));
  if (!latest.second.empty()) return latest.second;
  const std::string worlds = data_folder() + "/worlds/";
  std::string folder = worlds + game;
  for (int n = 2; file_exists(folder); ++n) folder = cat(worlds, game, "-", n);
  return folder;
}

// The lines of a person, a pipe or a script.
class Typed {
 public:
  // Called now and then while nobody types; a person is shown what it answers.
  using Idle = std::function<std::string()>;

  explicit Typed(const std::string& script) {
    if (!script.empty()) {
      file_ = open(script.c_str(), O_RDONLY | O_CLOEXEC);
      const bool readable = file_ >= 0 && read(file_, nullptr, 0) == 0;  // a folder can be opened, too
      if (!readable) throw std::runtime_error(cat("the script ", script, " can't be read"));
    }
    if (by_person() && isatty(STDOUT_FILENO)) editor_.emplace(config_folder() + "/typed_lines");
  }
  bool by_person() const { return isatty(file_); }
  bool ended() const { return (at_end_ && text_.empty()) || interrupted; }
  bool refused_some() const { return refused_some_; }

  std::optional<std::string> line(
      const Idle& idle, const decltype(Editor::complete)& complete = {}, bool remember = true) {
    if (!editor_) return plain_line(idle);
    if (ended()) return {};
    editor_->remembers = remember;
    editor_->idle = [&] {
      const std::string news = for_terminal(idle()), told(trim(take_held_back()));
      return cat(told, told.empty() || news.empty() ? "" : "\n", news);
    };
    editor_->complete = complete;
    hold_back_terminal(true);
    const std::optional<std::string> line = editor_->line();
    hold_back_terminal(false);
    at_end_ = !line;
    return line;
  }
  void go_on() { at_end_ = false; }  // after Ctrl-D, say

 private:
  std::optional<std::string> plain_line(const Idle& idle) {
    constexpr int look_up_every = 200;  // ms
    constexpr std::size_t longest = 1 << 16;
    while (!ended()) {
      const std::size_t end = text_.find('\n', searched_);
      searched_ = text_.size();
      const bool is_whole = end != text_.npos || at_end_;
      if (text_.size() > longest && !is_whole) {
        text_.clear();
        is_too_long_ = true;
      }
      if (is_whole) {
        const std::string line(after_byte_order_mark(std::string_view(text_).substr(0, end)));
        text_.erase(0, end == text_.npos ? end : end + 1);
        searched_ = 0;
        if (!std::exchange(is_too_long_, false)) return line;
        print(cat("can't: a line has at most ", longest, " letters"));
        refused_some_ = true;
        continue;
      }
      pollfd input{file_, POLLIN, 0};
      const int ready = poll(&input, 1, look_up_every);
      if (ready == 0) print(idle());
      if (ready <= 0) continue;
      char part[4096];
      const ssize_t size = read(file_, part, sizeof part);
      if (size < 0 && errno == EINTR) continue;
      if (size < 0 && !by_person()) throw std::runtime_error(cat("the lines can't be read: ", std::strerror(errno)));
      if (size > 0) text_.append(part, static_cast<std::size_t>(size));
      else at_end_ = true;
    }
    return {};
  }

  int file_ = 0;
  std::string text_;          // what has come and isn't done
  std::size_t searched_ = 0;  // so much of it holds no end of a line
  bool at_end_ = false, is_too_long_ = false, refused_some_ = false;
  std::optional<Editor> editor_;
};

struct Visit {
  bool begun = false;
};
PerGame<Visit> visit;

// Who sees a wall at first turns to where the view is widest.
void face_the_open(Hand& hand) {
  constexpr int wall = 3, far = 40, eighth = 45;
  // As far as the nearest of three lines of sight: a gap between two corners is no view.
  const auto free_view = [&](int yaw) {
    constexpr double step = 0.25;
    double free = far;
    for (const int aside : {-15, 0, 15}) {
      const double turned = (yaw + aside) / degrees;
      const Vec eye = hand.player().eye_pos(), way{-std::sin(turned), 0, std::cos(turned)};
      double away = 0;
      while (away < free && !def_at(node_at(eye + way * (away + step))).walkable) away += step;
      free = std::min(free, away);
    }
    return free;
  };
  if (free_view(static_cast<int>(std::lround(hand.player().look_yaw() * degrees))) > wall) return;
  int best = 0;
  for (int yaw = eighth; yaw < 360; yaw += eighth)
    if (free_view(yaw) > free_view(best)) best = yaw;
  hand.turn(best, 0);
}

// A person is in the game from its start on, and again when it has started anew.
void begin_visit(Hand& hand) {
  if (std::exchange(visit->begun, true)) return;
  const std::string name = settings().text("name");  // for servers: it may change without losing what one has here
  const Player player = hand.join(single_player() || name.empty() ? "singleplayer" : name);
  wake_land_near_players();
  hand.wait(0.1);
  if (!player.last_login()) face_the_open(hand);
  print(cat(
      "You are ", hand.player().name(), ". Type \"look\" to see, \"help\" for what you can do, \"quit\" to leave."));
}

// Time passes with the lines alone, for a person as in a script. What they did is saved while somebody thinks. False
// when a line couldn't be done.
bool play_lines(Game& game, Typed& typed) {
  const bool by_person = typed.by_person();
  Person person(game, !by_person);
  bool all_done = true, is_saved = true, may_lose_it = false;
  const auto save = [&] {
    if (!std::exchange(is_saved, true)) game.save();
    return std::string();
  };
  const auto complete = [&](const std::string& before) { return complete_line(person.hand(), before); };
  while (!game.wants_to_stop()) {
    if (by_person) begin_visit(person.hand());
    const auto line = typed.line(save, complete);
    // Ctrl-C and Ctrl-D are a "quit". That is refused when nothing can be saved; then they leave all the same.
    const bool is_quit = !line || trim(*line) == "quit";
    if (!line && (!by_person || interrupted || may_lose_it)) break;
    print(person.line(line.value_or("quit")));
    may_lose_it = is_quit && !game.wants_to_stop();
    if (may_lose_it) typed.go_on();
    all_done &= person.could_do();
    is_saved = may_lose_it;                              // it has just been tried
    if (by_person && interrupted == 1) interrupted = 0;  // that was for the line
  }
  return all_done || by_person;
}

// In the file at once, and there alone: the settings of this run aren't meant to last, and what another launcher plays
// meanwhile stands when this one is closed.
void remember_played(const std::map<std::string, std::string>& values) {
  Settings lasting(settings().path());
  for (const auto& [key, value] : values) {
    lasting.set(key, value);
    settings().set_for_now(key, value);
  }
  if (!lasting.write()) log_warning("The settings can't be written to ", lasting.path());
}

// False when a line of a script couldn't be done.
bool play(GameOptions options, Typed& typed) {
  options.world = std::filesystem::absolute(options.world).lexically_normal();
  std::random_device chance;
  if (!options.seed && !options.settings.contains("seed"))  // counts for a new world
    options.seed = std::uint64_t{chance()} << 32 | chance();
  if (typed.by_person()) seed_random(static_cast<std::int64_t>(secret_bits()));  // scripts can be repeated
  clear_log();                                                                   // of the game before
  Game game(options);
  remember_played({{"last_world_" + options.game, options.world}});
  const bool all_done = play_lines(game, typed);
  game.end();
  return all_done;
}

// Does a line of the launcher and prints its answer. False when it couldn't be done.
bool do_menu_line(Menu& menu, const std::string& line) {
  try {
    print(menu_line(menu, line));
    return true;
  } catch (const std::exception& error) {
    print(cat("can't: ", error.what()));
    return false;
  }
}

// What somebody chooses to play; nothing when they leave.
std::optional<StartRequest> choose(const std::string& error, Typed& typed, bool& all_done) {
  Menu menu(mainmenu::open_launcher, error);
  print(cat(draw_menu(menu), "\nType \"help\" for what you can do, as in: press play"));
  const auto show_results = [&] { return menu.jobs_run() && menu.wait(0) ? draw_menu(menu) : ""; };
  const auto complete = [&](const std::string& before) { return complete_menu_line(menu, before); };
  while (menu.is_open() && !typed.ended())
    if (const auto line = typed.line(show_results, complete, !asks_for_password(menu)))
      all_done &= do_menu_line(menu, *line);
  close_menu();
  if (!settings().write()) print_error("The settings can't be saved.");
  if (!menu.starts()) return {};
  return start_request();
}

// One game after the other, until somebody leaves the launcher. What ends a game with an error is told there.
bool run_launcher(const GameOptions& options, Typed& typed) {
  for (const auto& [key, value] : options.settings) settings().set_for_now(key, value);
  bool all_done = true;
  std::string error;
  while (!typed.ended()) {
    const auto request = choose(std::exchange(error, ""), typed, all_done);  // told once
    if (!request) break;
    if (!request->selected_world) {
      error =
          cat("There is no play over a network here, so ", request->address, ":", request->port, " can't be joined.");
      continue;
    }
    error.clear();
    const std::string chosen = mainmenu::last_selected_world;
    remember_played({{"menu_last_game", request->world.gameid}, {chosen, cat(request->selected_world)},
        {chosen + "_name", request->world.name}});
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
  if (!error.empty()) print_error(error);  // the menu that would tell it isn't shown any more
  return all_done;
}

}  // namespace

int main(int count, char** words) {
  handle_signals();
  try {
    const Options options = read_options(count, words);
    const GameOptions& game = options.game;
    const bool launcher = game.game.empty();
    if (options.help) {
      print(usage);
      return 0;
    }
    if (launcher && (!game.world.empty() || game.server || game.seed))
      throw std::runtime_error("--world, --server and --seed need a game, as in --game tarnwick");
    const std::string folder = config_folder();
    make_folder(folder);
    load_settings(folder + "/settings.conf");
    log_to_terminal(Level::error);
    Typed typed(options.script);
    use_real_wall_time(typed.by_person());
    GameOptions chosen = game;
    if (!launcher && chosen.world.empty()) chosen.world = last_world(chosen.game);
    const bool all_done = launcher ? run_launcher(game, typed) : play(chosen, typed);
    return all_done && !typed.refused_some() && !output_failed ? 0 : 1;
  } catch (const std::exception& error) {
    print_error(error.what());
    return 1;
  }
}
