/*
 * Gathers the modules that are linked into the program, picks those of one game and loads them so
 * that each comes after what it needs. Every Module enters a linked list as it is constructed.
 * find_modules chooses from that list by game name and fixes the order; load_modules then runs the
 * load functions, so it must come second. The lookups at the end read what find_modules has
 * stored.
 */
#include "engine/server/module.h"
#include <algorithm>
#include <stdexcept>
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/defs/loading.h"
#include "engine/server/modules.h"
#include "engine/server/server.h"

namespace engine {
namespace {

// constinit makes it null before any constructor runs, so modules in other source files can link
// themselves in whatever order they are built.
constinit Module* first_module = nullptr;

struct Loaded {
  std::string folder;
  Module* module;
};
struct LoadedModules {
  std::map<std::string, Loaded> modules;
  std::vector<Name> order;
  GameInfo info;
};
PerGame<LoadedModules> loaded_modules;

constexpr std::string_view games = "games/";

std::string game_of(std::string_view file) {
  // The last "games/" counts, as the path to the project may contain one too.
  // "engine/testing/games/proving/a.cpp" gives "proving".
  const auto at = file.rfind(games);
  if (at == file.npos) return "";
  file.remove_prefix(at + games.size());
  return std::string(file.substr(0, file.find('/')));
}

using Infos = std::map<std::string, ModuleInfo>;

// One that must be loaded before; "" when there is none.
std::string waits_for(const ModuleInfo& info, const Infos& waiting) {
  for (Name other : info.needs)
    if (waiting.contains(other.text())) return other.str();
  return "";
}

// Why none of them can be the next one.
std::string ring(const Infos& waiting) {
  // Follows the needs until a name comes up twice, then cuts off what led there: a, b, c, b
  // becomes "b for c for b". It is called only when every module waits for another, so each has a
  // next one.
  std::vector<std::string> chain{waiting.begin()->first};
  while (std::count(chain.begin(), chain.end(), chain.back()) == 1)
    chain.push_back(waits_for(waiting.at(chain.back()), waiting));
  chain.erase(chain.begin(), std::find(chain.begin(), chain.end(), chain.back()));
  return cat("modules wait for each other: ", join(chain, " for "));
}

}  // namespace

Module::Module(const char* name, ModuleInfo info, void (*load)(), std::source_location where)
    : name(name),
      info(info),
      load(load),
      game(game_of(where.file_name())),
      file(where.file_name()),
      next(first_module) {
  first_module = this;
}

std::vector<std::string> loading_order(const std::map<std::string, ModuleInfo>& modules) {
  // Checked first, because waits_for looks only at those still waiting and would take a missing
  // module for one already loaded.
  for (const auto& [name, info] : modules)
    for (Name need : info.needs)
      if (!modules.contains(need.text())) throw std::runtime_error(cat(name, " needs ", need, ", which isn't there"));

  auto waiting = modules;
  std::vector<std::string> order;
  while (!waiting.empty()) {
    const auto ready = [&](bool last) {
      return std::find_if(waiting.begin(), waiting.end(), [&](const auto& m) {
        return m.second.last == last && waits_for(m.second, waiting).empty();
      });
    };
    // Modules marked last are taken only when no other is ready, so one may still come early if an
    // unmarked module needs it. Among equals the map's order by name decides, which keeps the
    // result the same each time.
    auto next = ready(false);
    if (next == waiting.end()) next = ready(true);
    if (next == waiting.end()) throw std::runtime_error(ring(waiting));
    order.push_back(next->first);
    waiting.erase(next);
  }
  return order;
}

std::string game_folder(const std::string& game) {
  // A slash or a leading dot could lead out of the two folders below.
  if (game.empty() || game.find('/') != game.npos || game.starts_with('.')) return "";
  for (const char* place : {"/games/", "/engine/testing/games/"})
    if (const std::string folder = project_folder() + place + game; file_exists(folder)) return folder;
  return "";
}

void find_modules(const std::string& game) {
  LoadedModules& s = *loaded_modules;
  s.info = {game, game, game_folder(game)};
  if (s.info.path.empty()) throw std::runtime_error(cat("there is no game \"", game, "\""));
  s.info.title = Settings(s.info.path + "/game.conf").text("title", game);

  std::map<std::string, ModuleInfo> infos;
  for (Module* m = first_module; m; m = m->next) {
    // Modules of other games are linked in as well and are passed over.
    if (m->game != game) continue;
    const std::string folder = cat(project_folder(), "/", module_folder_of(m->file));
    // try_emplace leaves an existing entry alone, and its false shows that the name is taken.
    if (!s.modules.try_emplace(m->name, folder, m).second)
      throw std::runtime_error(cat("two modules are called ", m->name));
    infos[m->name] = m->info;
  }
  for (const std::string& name : loading_order(infos)) s.order.push_back(name);
}

void load_modules() {
  for (Name name : loaded_modules->order) {
    set_loading_module(name);
    try {
      loaded_modules->modules[name.text()].module->load();
    } catch (const std::exception& error) {
      log_error("The module ", name, " can't load: ", error.what());
      // Thrown on after logging, so the modules that come later aren't loaded.
      throw;
    }
  }
  set_loading_module({});
}

bool has_module(Name module) { return loaded_modules->modules.contains(module.text()); }
const std::vector<Name>& modules() { return loaded_modules->order; }
std::string module_folder(Name module) {
  const auto found = loaded_modules->modules.find(module.text());
  return found == loaded_modules->modules.end() ? "" : found->second.folder;
}
const GameInfo& game_info() { return loaded_modules->info; }

}  // namespace engine
