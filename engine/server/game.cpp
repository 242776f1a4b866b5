/*
 * Carries one game through its life in a fixed order of calls. start() begins the keeping of what
 * belongs to one game, finds the modules, opens the world, lays the run's settings over the
 * program's and loads the definitions; when any of this fails, it ends the keeping and throws on.
 * step() passes time to players, blocks, timers, callbacks, liquids and entities in turn. end()
 * lets players leave, puts blocks to sleep and closes the world before the keeping ends, and
 * restart() goes through saving, end() and start() with the same options.
 */
#include "engine/server/game.h"
#include <cmath>
#include <stdexcept>
#include "engine/base/files.h"
#include "engine/base/interrupt.h"
#include "engine/base/limits.h"
#include "engine/base/log.h"
#include "engine/client/records.h"
#include "engine/defs/loading.h"
#include "engine/server/active.h"
#include "engine/server/builtin_commands.h"
#include "engine/server/builtin_entities.h"
#include "engine/server/clicks.h"
#include "engine/server/joining.h"
#include "engine/server/modules.h"
#include "engine/server/saving.h"
#include "engine/server/steps.h"
#include "engine/world/store.h"

namespace engine {
namespace {

constexpr Micros liquids_every = 1'000'000;

// Settings that count for one run of a game: afterwards the program's own are as before.
struct RunSettings {
  std::map<std::string, std::optional<std::string>> before;
  void set(const std::string& key, const std::string& value) {
    // try_emplace keeps the first value noted, so a key set by the world and then by the options
    // still goes back to the program's own. nullopt stands for a key that wasn't there, which the
    // destructor removes.
    before.try_emplace(key, settings().has(key) ? settings().get(key) : std::nullopt);
    settings().set(key, value);
  }
  ~RunSettings() {
    for (const auto& [key, value] : before) {
      if (value) settings().set(key, *value);
      else settings().remove(key);
    }
  }
};
struct RunningGame {
  RunSettings settings;
  Micros since_liquids = 0;
};
PerGame<RunningGame> running_game;

// What was asked for at the start wins over what the world says of itself, and that over the program's settings.
void choose_settings(const GameOptions& options) {
  for (const char* key : {"creative_mode", "enable_damage"})
    if (const auto value = world_settings().get(key)) running_game->settings.set(key, *value);
  for (const auto& [key, value] : options.settings) running_game->settings.set(key, value);
}

void flow_liquids(double seconds) {
  running_game->since_liquids += to_micros(seconds);
  if (running_game->since_liquids < liquids_every) return;
  // What is over a second is dropped: steps of 0.3 s let liquids flow at 1.2 s and count from 0
  // again. One long step makes them flow once, not several times.
  running_game->since_liquids = 0;
  run_liquids();
  tell_of_liquids();
}

}  // namespace

constinit Callbacks<void(double seconds)> on_step;
constinit Callbacks<void()> on_mods_loaded, on_shutdown;
constinit Callbacks<void(const std::vector<Pos>&, const std::vector<Node>&)> on_liquids;
void tell_of_liquids() {
  if (const auto [positions, old] = take_liquid_changes(); !positions.empty())
    on_liquids.run("on_liquids", positions, old);
}

Game::Game(GameOptions options) : options_(std::move(options)) { start(); }

void Game::restart() {
  if (options_.world.empty()) throw std::runtime_error("this world lives in memory only and can't start again");
  save_for_sure();  // while the disk is full, the game goes on
  end();
  start();
  // Without this the next end() would return at once and save nothing. It comes after start(), so
  // that a failed start leaves the destructor nothing to end.
  ended_ = false;
}

void Game::start() {
  // Stands before begin_keeping() and outside the try, or else the refusal would end the keeping
  // of the game that runs.
  if (game_runs()) throw std::runtime_error("a game runs already");
  begin_keeping();
  try {
    pass_errors_on(options_.pass_errors_on);
    find_modules(options_.game);  // before a world is made for a game that isn't there
    for (const std::string& folder : {project_folder() + "/builtin/mainmenu/settings", game_info().path})
      keep_limits(read_file(folder + "/settings.txt").value_or(""), options_.settings);
    open_world(options_);
    choose_settings(options_);
    prepare_players();
    start_client();
    register_builtin_commands();
    register_item_entity();
    register_falling_entity();
    load_modules();
    if (options_.define) options_.define();
    for (const Handler<void()>& f : on_mods_loaded.all()) f();
    finish_definitions();
  } catch (...) {
    end_keeping();
    throw;
  }
}

void Game::end() {
  if (std::exchange(ended_, true)) return;
  pass_errors_on(false);
  finish_area_requests();
  finish_next_step();
  on_shutdown.run("on_shutdown");
  // Goes through a copy, since leaving changes the list of players; the blocks below are copied
  // for the same reason.
  for (const Player player : std::vector(players())) leave_game(player);
  finish_next_step();  // of what players did as they left
  for (Block* block : std::vector(active_blocks())) put_to_sleep(*block);
  sleep_strays();
  // The error is held back as text until end_keeping() has run, so that a world that can't be
  // saved doesn't keep the next game from starting.
  std::string trouble;
  try {
    close_world();
  } catch (const std::exception& error) {
    trouble = error.what();
  }
  end_keeping();
  if (!trouble.empty()) throw std::runtime_error(trouble);
}
Game::~Game() {
  try {
    end();
  } catch (const std::exception& error) {
    log_error(error.what());
  }
}

void Game::step(double seconds) {
  // The clocks go first, so a time of day that a rule sets in on_step stands until the next step.
  // Delayed calls run before on_step, and empty metadata is forgotten before the autosave.
  advance_clocks(seconds);
  run_leaves();
  step_players(seconds);
  run_area_requests();
  update_active_blocks();
  run_timers();
  run_delayed();
  run_keys();
  run_walk_over(seconds);
  on_step.run("on_step", seconds);
  run_periodic(seconds);
  flow_liquids(seconds);
  step_entities(seconds);
  run_footsteps();
  run_craft_previews();
  close_lost_forms();
  show_death_forms();
  deliver_media();
  forget_empty_meta();
  autosave();
}

void Game::run(double seconds, double step) {
  // Rounded, because 0.3 / 0.1 comes out just below 3 and would lose a step if it were cut off.
  const double steps = std::round(seconds / step);
  for (double i = 0; i < steps && !interrupted; ++i) this->step(step);
}

void Game::save() { save_world(); }
bool Game::wants_to_stop() const { return ended_ || shutdown_wanted().wanted; }

}  // namespace engine
