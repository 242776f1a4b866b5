/*
 * Runs world events from start to end. Every step moves each running event on by completion,
 * progress or its own step handler; every ten seconds the definitions are asked for new starts,
 * and events without a player nearby are dropped. Ending an event only sets its flag, and the list
 * is cleaned at the end of the step, so handlers may start and end events while it is walked.
 * Starts by command or by other code go straight to start_event and skip the check for exclusive
 * areas.
 */
#include "kyr_bossbars/kyr_bossbars.h"
#include "kyr_events/kyr_events.h"
#include "kyr_info/kyr_info.h"

namespace tarnwick::kyr_events {
namespace {

// The same distance decides who sees the bar and whose presence keeps the event alive.
constexpr double seconds_between_tries = 10, near = 64;

struct State {
  std::map<Name, const EventDef*> defs;
  // Held by pointer, so an Event& in a running handler stays valid when another start makes the
  // vector grow.
  std::vector<std::unique_ptr<Event>> running;
  // Zero makes the very first step try for starts instead of waiting ten seconds.
  double until_try = 0;
  bool logs = false;
};
PerGame<State> state;

template <class... P> void note(const P&... pieces) {
  if (state->logs) log_action("[kyr_events] ", pieces...);
}

void show_bar(const Event& event) {
  if (!event.def->enable_bossbar) return;
  const std::string text = cat(event.def->readable_name, ": Wave ", event.stage, " / ", event.max_stage);
  for (const Player player : players())
    if (distance(player.pos(), event.pos) < near) kyr_bossbars::add_bar(player, {"red", text, event.percent}, true, 1);
}

// The handler runs before the flag is set, so during on_complete the event still counts as running
// and still blocks its area.
void complete(Event& event) {
  note("Finished: ", event.def->readable_name, " at ", round_away(event.pos));
  if (event.def->on_complete) event.def->on_complete(event);
  event.over = true;
}

// With stage 1, an answer of next_stage leads to 2 and an answer of 5 straight to 5. Nothing is
// clamped to max_stage; the completion check of the following step deals with that.
void progress(Event& event) {
  const EventDef& def = *event.def;
  const auto answer = def.cond_progress(event);
  if (!answer) return;
  event.stage = *answer == next_stage ? event.stage + 1 : *answer;
  // The new stage is already set when the handler is called. Its true counts only after
  // next_stage; after a jump to a given stage it is ignored.
  if (def.on_stage_begin && def.on_stage_begin(event) && *answer == next_stage) {
    note("Event ", def.readable_name, " at ", round_away(event.pos), " failed at stage_begin of stage ", event.stage);
    event.over = true;
  }
}

void go_on(Event& event, double seconds) {
  const EventDef& def = *event.def;
  // Without its own condition an event is complete on reaching max_stage, not after it: with 2
  // stages, the step after stage 2 begins completes it. Only one of the three branches runs per
  // step.
  if (def.cond_complete ? def.cond_complete(event) : event.max_stage <= event.stage) complete(event);
  else if (def.cond_progress) progress(event);
  else if (def.on_step) def.on_step(event, seconds);
  show_bar(event);
}

// Compares names and skips ended events that are still in the list. An area of 0 excludes nothing,
// since no distance is below 0.
bool is_exclusive(const EventDef& def, const Start& start) {
  for (const auto& event : state->running)
    if (event->def->name == def.name && !event->over && distance(event->pos, start.pos) < def.exclusive_to_area)
      return true;
  return false;
}

void try_starts() {
  // Walks a copy of the definitions, so a handler may register events meanwhile. Each start is
  // checked after the one before it has begun, so two starts of one answer that lie too close give
  // one event.
  for (const auto& [_, def] : std::map(state->defs))
    for (const Start& start : def->cond_start ? def->cond_start() : std::vector<Start>())
      if (is_exclusive(*def, start)) note("Event ", def->readable_name, " already active at ", round_away(start.pos));
      else start_event(*def, start);
}

// Runs right after the tries, so an event that starts with nobody within 64 ends in the same step.
// on_complete is not called for it.
void drop_lonely() {
  for (const auto& event : state->running) {
    const auto is_near = [&](Player player) { return distance(player.pos(), event->pos) < near; };
    if (event->over || std::ranges::any_of(players(), is_near)) continue;
    note("Event ", event->def->readable_name, " at ", round_away(event->pos), " aborted - no players near.");
    event->over = true;
  }
}

// Events may start others and end themselves while the list is walked; the ended ones go at the end of the step.
void step(double seconds) {
  // The count is taken beforehand: events started during the walk get their first turn in the next
  // step.
  for (std::size_t i = 0, n = state->running.size(); i < n; ++i)
    if (!state->running[i]->over) go_on(*state->running[i], seconds);
  if ((state->until_try -= seconds) <= 0) {
    state->until_try = seconds_between_tries;
    try_starts();
    drop_lonely();
  }
  std::erase_if(state->running, [](const auto& event) { return event->over; });
}

CommandAnswer start_by_command(const std::string& caller, const std::string& name) {
  const EventDef* def = find_event(Name(name));
  if (!def) return {false, cat("Event ", name, " doesn't exist.'")};
  const Player player = find_player(caller);
  if (!player) return {false, "Only a player in the world can start events."};
  // The caller counts as the one who caused it, with factor 1.
  start_event(*def, {player.pos(), caller, 1});
  return {true, cat("Started event ", name)};
}

void load() {
  state->logs = settings().flag("kyr_logging_event_api", false);
  register_command("event_start",
      {.description = "Debug command to start events", .privileges = {"debug"}, .run = start_by_command});
  kyr_info::register_debug_field("Active Events", 4, [](Player, Vec) { return std::to_string(running_events()); });
  on_step.add(step);
}

const Module module{"kyr_events", {.needs = {"kyr_bossbars", "kyr_info"}}, load};

}  // namespace

void register_event(Name name, const EventDef& def) {
  // Spaces around the names in the setting don't matter. A disabled event is dropped silently, so
  // find_event answers null for it and the command says it doesn't exist.
  for (const std::string& disabled : split(settings().text("kyr_disabled_events"), ","))
    if (name.text() == trim(disabled)) return;
  EventDef own = def;
  own.name = name;
  state->defs[name] = keep(own);
}

const std::map<Name, const EventDef*>& registered_events() { return state->defs; }

const EventDef* find_event(Name name) {
  const auto found = state->defs.find(name);
  return found == state->defs.end() ? nullptr : found->second;
}

void start_event(const EventDef& def, const Start& start) {
  // The event keeps a pointer to the definition, which therefore has to outlive it. max_stage is
  // copied, so handlers can change it for this event alone.
  Event& event = *state->running.emplace_back(new Event{
      .def = &def,
      .pos = start.pos,
      .player = start.player,
      .factor = start.factor,
      .max_stage = def.max_stage,
  });
  note("Event started: ", def.readable_name, " at ", round_away(start.pos));
  if (def.on_start) def.on_start(event, start.pos);
  show_bar(event);
}

int running_events() {
  // Ended events stay in the list until the step is over, so its size would count too many.
  return static_cast<int>(std::ranges::count_if(state->running, [](const auto& event) { return !event->over; }));
}

}  // namespace tarnwick::kyr_events
