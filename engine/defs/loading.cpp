#include "engine/defs/loading.h"
#include <stdexcept>
#include "engine/base/per_game.h"

namespace engine {
namespace {

struct State { Name module{}; };
PerGame<State> state;

}  // namespace

Name loading_module() { return game_runs() ? state->module : Name(); }
void set_loading_module(Name module) { state->module = module; }

Name registered_name(Name given) {
  const std::string_view text = given.text();
  if (text.starts_with(':')) return Name(text.substr(1));
  const std::string module = loading_module().str();
  if (!module.empty() && !text.starts_with(module + ":"))
    throw std::logic_error(std::string(text) + ": what " + module + " registers begins with \"" + module + ":\", or with a colon to lift this");
  return given;
}

}  // namespace engine
