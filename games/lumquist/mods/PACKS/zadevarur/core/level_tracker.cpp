// Which levels each player has seen.
#include "world_storage/world_storage.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

using Listeners = std::map<int, std::vector<OnLevel>>;  // by level
// The table keeps one record for each player name, with the keys "visited" and "completed". Under
// each of these a level leads to a flag. The listeners stay in memory beside it and are registered
// anew for each game.
struct LevelVisits {
  world_storage::Table players{"br_core:level_tracker"};
  Listeners on_visit, on_complete;
};
PerGame<LevelVisits> level_visits;

bool is_marked(Player player, const char* as, int level) {
  const Value* const record = level_tracker::get(player);
  return record && (*record)[as][level].flag();
}

// The first time is told.
void mark(Player player, const char* as, int level, const Listeners& listeners) {
  // A level that is already marked calls nobody. The listeners run before the flag is written, so
  // has_visited or has_completed is still false inside them. The loop goes over a copy, so a
  // listener may register another one for the same level without breaking it.
  if (const auto found = listeners.find(level); found != listeners.end() && !is_marked(player, as, level))
    for (const OnLevel& f : std::vector(found->second)) f(player, level);
  // The record is read after the listeners have run, so that what they stored in it is not
  // overwritten here.
  Value record = (*level_visits->players)[player.name()], levels = record[as];
  record.set(as, levels.set(level, true));
  level_visits->players->set(player.name(), record);
  level_visits->players.keep();
}

}  // namespace

void register_on_visit_level(int level, OnLevel f) { level_visits->on_visit[level].push_back(f); }
void register_on_complete_level(int level, OnLevel f) { level_visits->on_complete[level].push_back(f); }

bool level_tracker::has_visited(Player player, int level) { return is_marked(player, "visited", level); }
bool level_tracker::has_completed(Player player, int level) { return is_marked(player, "completed", level); }
const Value* level_tracker::get(Player player) {
  const Value& record = (*level_visits->players)[player.name()];
  return record ? &record : nullptr;
}
void level_tracker::visit(Player player, int level) { mark(player, "visited", level, level_visits->on_visit); }
void level_tracker::complete(Player player, int level) { mark(player, "completed", level, level_visits->on_complete); }

void load_level_tracker() {
  on_join.add([](Player player) {
    if (!level_tracker::get(player))
      level_visits->players->set(
          player.name(), Value::table({{"visited", Value::table()}, {"completed", Value::table()}}));
  });
  // A change to a level that find_level does not know leaves no mark and calls no listener.
  register_on_changed_level([](Player player, int, int to) {
    if (find_level(to)) level_tracker::visit(player, to);
  });
}

}  // namespace lumquist::br_core
