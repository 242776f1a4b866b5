/*
 * Keeps, for each game, the module that loads now, whether the definitions are finished and what
 * is to run then. registered_name measures names against that module; finish_definitions raises
 * the flag first and then runs the queued calls in their order.
 */
#include "engine/defs/loading.h"
#include <stdexcept>
#include <vector>
#include "engine/base/per_game.h"

namespace engine {
namespace {

struct Loading {
  Name module{};
  std::vector<void (*)()> when_finished;
  bool finished = false;
};
PerGame<Loading> loading;

}  // namespace

Name loading_module() { return game_runs() ? loading->module : Name(); }
void set_loading_module(Name module) { loading->module = module; }

Name registered_name(Name given) {
  const std::string_view text = given.text();
  if (text.starts_with(':')) return Name(text.substr(1));
  const std::string module = loading_module().str();
  if (!module.empty() && !text.starts_with(module + ":"))
    throw std::logic_error(
        std::string(text) + ": what " + module + " registers begins with \"" + module +
        ":\", or with a colon to lift this");
  return given;
}

void finish_definitions() {
  loading->finished = true;
  // Counts by index, since a call may queue another one, which still runs in this loop.
  for (std::size_t i = 0; i < loading->when_finished.size(); ++i) loading->when_finished[i]();
}
bool definitions_finished() { return loading->finished; }
void when_definitions_finished(void (*call)()) { loading->when_finished.push_back(call); }

}  // namespace engine
