// What is done to nodes when their block wakes: repairs of what older versions of a game left,
// and things that begin anew.
#include "engine/base/per_game.h"
#include "engine/defs/loading.h"
#include "engine/server/active.h"
#include "engine/server/saving.h"
#include "engine/server/server.h"

namespace engine {
namespace {

struct Known {
  LoadAction action;
  double since = -1;  // when this world first knew it
  const IdSet* ids = nullptr;
};
struct LoadActions {
  std::vector<Known> actions;
};
PerGame<LoadActions> load_actions;

void run(const Known& known, Block& block, double seconds_asleep) {
  if (!may_hold(block, *known.ids)) return;
  std::vector<int> cells;
  each_match(block, *known.ids, [&](int cell) { cells.push_back(cell); });
  for (const int cell : cells) {
    if (!(*known.ids)[block.ids[cell]]) continue;
    const Pos pos = pos_in(block.at, cell);
    guarded("load action", known.action.name, [&] { known.action.action(pos, get_node(pos), seconds_asleep); });
  }
}

void run(Block& block, double seconds_asleep) {
  const double last_saved = block.last_saved;
  for (const Known& known : load_actions->actions) {
    const bool old = last_saved >= 0 && last_saved < known.since;
    if (known.action.every_time || old) run(known, block, seconds_asleep);
    // From now on it counts as known to the action, also when nothing had to be done.
    if (old && !known.action.every_time) {
      block.last_saved = exact_world_age();
      block.changed = true;
    }
  }
}

}  // namespace

void register_load_action(const LoadAction& action) {
  load_actions->actions.push_back({action});
  load_actions->actions.back().action.name = registered_name(action.name);
}

void run_load_actions() {
  for (Known& known : load_actions->actions) {
    // Nodes that nobody knows any more are no mistake here.
    if (known.since < 0) known.since = known_since(known.action.name);
    if (!woken_blocks().empty()) known.ids = &ids_of(known.action.nodes);
  }
  for (const auto& [block, asleep] : std::vector(woken_blocks()))
    if (block->active) run(*block, asleep);
}

}  // namespace engine
