#include "engine/server/game.h"
#include <cmath>
#include <stdexcept>
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/server/clicks.h"
#include "engine/server/modules.h"
#include "engine/server/saving.h"
#include "engine/server/steps.h"

// Parts of the engine that are still on their way: called as soon as they are there.
namespace engine {
[[gnu::weak]] void finish_definitions();
[[gnu::weak]] void advance_clocks(double seconds);
[[gnu::weak]] void step_players(double seconds);
[[gnu::weak]] void run_area_requests();
[[gnu::weak]] void update_active_blocks();
[[gnu::weak]] void run_timers();
[[gnu::weak]] void run_periodic(double seconds);
[[gnu::weak]] void run_keys(double seconds);
[[gnu::weak]] void run_walk_over(double seconds);
[[gnu::weak]] void run_liquids();
[[gnu::weak]] void step_entities(double seconds);
}

namespace engine {

Game::Game(GameOptions options) {
  if (game_runs()) throw std::runtime_error("a game runs already");
  begin_keeping();
  try {
    pass_errors_on(options.pass_errors_on);
    open_world(options);
    find_modules(options.game);
    prepare_players();
    register_builtin_entities();
    load_modules();
    for (const Handler<void()>& f : on_mods_loaded.all()) f();
    if (finish_definitions) finish_definitions();
  } catch (...) {
    end_keeping();
    throw;
  }
}

Game::~Game() {
  pass_errors_on(false);
  on_shutdown.run("on_shutdown");
  try {
    close_world();
  } catch (const std::exception& error) {
    log_error(error.what());
  }
  end_keeping();
}

void Game::step(double seconds) {
  if (advance_clocks) advance_clocks(seconds);
  if (step_players) step_players(seconds);
  if (run_area_requests) run_area_requests();
  if (update_active_blocks) update_active_blocks();
  if (run_timers) run_timers();
  run_delayed();
  if (run_keys) run_keys(seconds);
  if (run_walk_over) run_walk_over(seconds);
  on_step.run("on_step", seconds);
  if (run_periodic) run_periodic(seconds);
  if (run_liquids) run_liquids();
  if (step_entities) step_entities(seconds);
  run_craft_previews();
  autosave();
}

void Game::run(double seconds, double step) {
  const auto steps = static_cast<long long>(std::round(seconds / step));
  for (long long i = 0; i < steps; ++i) this->step(step);
}

void Game::save() { save_world(); }
bool Game::wants_to_stop() const { return false; }

constinit Callbacks<void(double seconds)> on_step;
constinit Callbacks<void()> on_mods_loaded, on_shutdown;

}  // namespace engine
