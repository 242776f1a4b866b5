// queue.cpp: actions wait for their step, and for the next start of the world.
#include <deque>
#include "corvels/parts.h"
#include "engine/base/guarded.h"
#include "engine/server/saving.h"

namespace tarnwick::corvel {
namespace {

// Keeps actions until their time has come and runs them in rounds of fixed length. add_action puts
// one in the waiting list, run turns game time into rounds, and run_round sorts what is due by
// priority and has execute call the function registered under each name. What such a function
// queues lands in the new waiting list and comes up in a later round, unless send_off_now pulls it
// forward. For a while after the start time is counted but no round runs. Waiting actions are
// saved as plain tables, which load_queue reads back.
constexpr double round_length = 0.1;  // seconds
constexpr const char *world_file = "corvel_actionqueue", *stored_actions = "actions";

struct State {
  std::map<Name, Handler<void(Pos, const queue::Params&)>> funcs;
  std::vector<queue::Action> actions;                       // in order; replaced ones have lost their function
  std::deque<queue::Action> due;                            // the rest of this step's
  std::unordered_map<Pos, std::vector<std::size_t>> keyed;  // those that may be replaced, by place
  Metadata& storage = module_storage("corvels");
  double since_start = 0, since_round = 0, resumetime = setting("resumetime", 4);
};
PerGame<State> state;

void wait_for_round(queue::Action action) {
  State& s = *state;
  action.queued = s.since_start;
  // The index is taken before the push, so it is the slot the action is about to get.
  if (action.owcheck) s.keyed[action.pos].push_back(s.actions.size());
  s.actions.push_back(std::move(action));
}

// A change only replaces a change, while activate and deactivate, or receptor_on and receptor_off,
// replace each other when their links match. A single link is never compared with a list.
bool replaces(const queue::Action& action, const queue::Action& waiting) {
  const queue::Params &a = action.params, &b = waiting.params;
  if ((action.func == "change") != (waiting.func == "change") || a.rule.has_value() != b.rule.has_value()) return false;
  return a.rule ? cmpAny(*a.rule, *b.rule) : std::ranges::equal(a.rules, b.rules, cmpAny);
}

void run_round() {
  State& s = *state;
  if (s.actions.empty()) return;
  // The list is emptied first, so that functions add to a fresh one. The indices in keyed belong
  // to the old list and have to go with it.
  std::vector<queue::Action> all = std::exchange(s.actions, {});
  s.keyed.clear();
  for (queue::Action& action : all) {
    if (action.func.empty()) continue;
    if (to_micros(action.time) <= 0) {
      s.due.push_back(std::move(action));
      continue;
    }
    // An action with 0.2 s left goes to 0.1 and then to 0 in two rounds and runs in the third. One
    // with time 0 runs in the first round after it was queued.
    action.time -= round_length;
    if (action.owcheck) s.keyed[action.pos].push_back(s.actions.size());
    s.actions.push_back(std::move(action));
  }
  std::ranges::stable_sort(s.due, std::greater(), &queue::Action::priority);
  while (!s.due.empty()) {
    // Taken out before it runs: end_pulse asks whether another end is waiting at its place, and
    // would find itself if it still stood in due.
    const queue::Action next = std::move(s.due.front());
    s.due.pop_front();
    queue::execute(next);
  }
}

// Whatever the steps of the game are, each round takes as long, so that a pulse keeps its length on its way.
void run(double seconds) {
  State& s = *state;
  s.since_start += seconds;
  if (queue::rests()) return;
  // A step of 0.25 s runs two rounds and leaves 0.05 s for later.
  s.since_round += seconds;
  // Rounded, so that short steps add up to what they should.
  for (; to_micros(s.since_round) >= to_micros(round_length); s.since_round -= round_length) run_round();
}

// What goes off in this round no longer sends in it, or each pulse would be a round longer than its source is on.
void send_off_now(Pos pos, std::size_t first) {
  State& s = *state;
  for (std::size_t i = first; i < s.actions.size(); ++i) {
    if (s.actions[i].pos != pos || s.actions[i].func != "receptor_off") continue;
    // upper_bound puts it behind those of equal priority, so due stays sorted while run_round is
    // still working through it. Its own time is not looked at.
    const auto place = std::ranges::upper_bound(s.due, s.actions[i].priority, std::greater(), &queue::Action::priority);
    s.due.insert(place, s.actions[i]);
    s.actions[i].func = {};
  }
}

void end_pulse(Pos pos, const queue::Params&) {
  const auto timer = timer_at(pos);
  if (!timer || queue::pulse_lasts(pos)) return;  // it has ended, or another one has begun there
  stop_timer(pos);
  const ItemDef& source = def_at(pos);
  // Marks the end of the list before on_timer runs, so that only what the timer itself queues is
  // sent at once.
  const std::size_t next = state->actions.size();
  if (source.on_timer && source.on_timer(pos, timer->timeout)) start_timer(pos, timer->timeout);
  send_off_now(pos, next);
}

// The file holds plain data: links as tables with x, y, z and what else they say.
Value to_value(const Rule& rule) {
  Value value{Pos(rule)};
  if (rule.spread) value.set("spread", true);
  if (!rule.name.empty()) value.set("name", rule.name);
  return value;
}
Value to_value(const std::vector<Rule>& rules) {
  Value list = Value::table();
  for (const Rule& rule : rules) list.add(to_value(rule));
  return list;
}
Value to_value(const Node& node) {
  return Value::table({{"name", node.name}, {"param1", int{node.light}}, {"param2", int{node.byte}}});
}
Value to_value(const queue::Action& action) {
  const queue::Params& given = action.params;
  const Value links = given.rule ? to_value(*given.rule) : to_value(given.rules);
  Value params = Value::table(), value = Value::table();
  params.add(given.node ? to_value(*given.node) : links);
  if (!given.state.empty()) params.add(given.state);
  value.set("pos", action.pos).set("func", action.func).set("params", params);
  value.set("time", action.time).set("priority", action.priority);
  if (action.owcheck) value.set("owcheck", action.func == "change" ? Value::list({"change", links}) : links);
  return value;
}
Value waiting_actions() {
  Value actions = Value::table();
  for (const queue::Action& action : state->actions)
    if (!action.func.empty()) actions.add(to_value(action));
  return actions;
}

Rule rule_of(const Value& value) {
  const Pos to = node_at(value.pos().value_or(Vec{0, 0, 0}));
  return {to.x, to.y, to.z, value["spread"].flag(), Name(value["name"].text())};
}
std::optional<queue::Action> action_of(const Value& value) {
  const auto pos = value["pos"].pos();
  if (!pos || value["func"].text().empty()) return {};
  queue::Action action{.pos = node_at(*pos), .func = Name(value["func"].text())};
  const Value &params = value["params"], &first = params[1];
  // The first parameter has three shapes: a node has a name but no position, a single link has a
  // position and perhaps a name, and the rest is a list of links. So a name alone doesn't make it
  // a node.
  if (first["name"].kind() == Value::Kind::text && !first.pos()) {
    const auto light = static_cast<std::uint8_t>(first["param1"].whole());
    action.params.node = Node{Name(first["name"].text()), first["param2"].whole(), light};
  } else if (first.pos()) {
    action.params.rule = rule_of(first);
  } else {
    for (std::size_t i = 1; i <= first.size(); ++i) action.params.rules.push_back(rule_of(first[i]));
  }
  action.params.state = Name(params[2].text());
  action.time = value["time"].number();
  action.priority = value["priority"].number(1);
  action.owcheck = value["owcheck"].kind() != Value::Kind::nothing;
  return action;
}

}  // namespace

Value file2table(const std::string& name) {
  const auto text = world_folder().empty() ? std::nullopt : read_file(world_folder() + "/" + name);
  return text ? deserialize(*text) : Value::table();
}
void table2file(const std::string& name, const Value& table) {
  if (world_folder().empty()) return;
  const std::string path = world_folder() + "/" + name;
  if (!write_file(path, serialize(table))) log_error("Can't write ", path);
}

void queue::add_function(Name name, Handler<void(Pos, const Params&)> function) { state->funcs[name] = function; }

bool queue::rests() { return to_micros(rest_left()) > 0; }
double queue::rest_left() { return std::max(0.0, state->resumetime - state->since_start); }

void queue::add_action(Action action) {
  State& s = *state;
  if (action.owcheck) {
    std::vector<std::size_t>& here = s.keyed[action.pos];
    const auto old = std::ranges::find_if(here, [&](std::size_t i) { return replaces(action, s.actions[i]); });
    // During the rest the old action stays and the new one keeps its distance. If the old has 1 s
    // to wait and was queued at 0, a new one at 2.5 gets 1 + 2.5 - 0 = 3.5 s. Later the old one
    // only loses its function, since erasing it would shift the indices in keyed.
    if (old != here.end()) {
      // Before the world's circuits go on nobody presses a button in vain: it is let go of as long after as it was.
      if (rests()) action.time = s.actions[*old].time + s.since_start - s.actions[*old].queued;
      else s.actions[*old].func = {};
      here.erase(old);
    }
  }
  wait_for_round(std::move(action));
}

bool queue::is_waiting(Pos pos, Name func) {
  const auto is_it = [&](const Action& action) {
    // An empty name asks for any action there, except replaced ones, which are still in the list
    // without a function.
    return action.pos == pos && (func.empty() ? !action.func.empty() : action.func == func);
  };
  return std::ranges::any_of(state->due, is_it) || std::ranges::any_of(state->actions, is_it);
}

void queue::execute(const Action& action) {
  const auto func = state->funcs.find(action.func);
  if (func != state->funcs.end()) guarded("signal", action.func, [&] { func->second(action.pos, action.params); });
}

void queue::switch_later(Pos pos, const Rule& output, Name to, double seconds) {
  const Name func = to == on ? Name("receptor_on") : Name("receptor_off");
  add_action({.pos = pos, .func = func, .params = {.rules = {output}}, .time = seconds});
}

void queue::start_pulse(Pos pos, double seconds) {
  start_timer(pos, seconds);
  run_out_timer(pos, seconds);
}

void queue::run_out_timer(Pos pos, double seconds) {
  // Priority 2 puts the end of a pulse ahead of the effectors' actions in the same round, whose 1
  // / depth is at most 1.
  add_action({.pos = pos, .func = "end_pulse", .time = seconds, .priority = 2});
}

bool queue::pulse_lasts(Pos pos) { return is_waiting(pos, "end_pulse"); }

// The earliest waiting switch tells the present state: if the next one is off, the source still
// counts as sending, and if it is on, not yet. On equal times the first one found stays. The node
// itself decides only when no switch is waiting.
bool queue::sends(Pos source) {
  const Action* next = nullptr;
  const auto look_at = [&](const Action& action) {
    const bool is_switch = action.func == "receptor_on" || action.func == "receptor_off";
    if (!is_switch || action.pos != source) return;
    if (!next || to_micros(action.time) < to_micros(next->time)) next = &action;
  };
  std::ranges::for_each(state->due, look_at);
  std::ranges::for_each(state->actions, look_at);
  return next ? next->func == "receptor_off" : is_power_on(source);
}

// What waits is stored together with the nodes, so that both fit after a crash too. Older worlds only have the file.
void load_queue() {
  const Metadata& storage = state->storage;
  // The file is read only if the storage has no such entry, even though both are written.
  const Value saved = storage.has(stored_actions) ? deserialize(storage.text(stored_actions)) : file2table(world_file);
  for (std::size_t i = 1; i <= saved.size(); ++i)
    if (auto action = action_of(saved[i])) wait_for_round(std::move(*action));
  queue::add_function("end_pulse", end_pulse);
  on_step.add(run);
  on_saving.add([] { state->storage.set(stored_actions, serialize(waiting_actions())); });
  on_shutdown.add([] { table2file(world_file, waiting_actions()); });
}

}  // namespace tarnwick::corvel
