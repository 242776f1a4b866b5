/*
 * Runs waves of updates through touching nodes. Digging and placing start one with
 * update_node_propagate, which updates the spot itself and its six neighbours; punching starts
 * with update_node on the punched node alone. From there the two functions call each other: a node
 * that reacts passes its payload on to its neighbours, until none reacts or count runs out. The
 * state of each game holds the registered functions and a counter of calls, which goes back to
 * zero with each step.
 */
#include "tulm_node_update/tulm_node_update.h"

namespace lumquist::tulm_node_update {
namespace {

constexpr int budget = 15, call_limit = 500;  // of a wave; of all waves in one step
constexpr Pos adjacent[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}};

struct State {
  int calls = 0;  // in this step
  std::map<std::string, UpdateFunction> update_functions;
};
PerGame<State> state;

void load() {
  on_step.add([] { state->calls = 0; });
  on_dig.add([](Pos pos, const Node&, Object digger) { update_node_propagate({pos, "dig", digger, budget}); });
  on_place.add([](Pos pos, const Node&, Object placer) { update_node_propagate({pos, "place", placer, budget}); });
  on_punch_node.add([](Pos pos, const Node&, Object puncher) { update_node({pos, "punch", puncher, budget}); });
}

const Module module{"tulm_node_update", {}, load};

}  // namespace

void register_on_node_update(const std::string& name, UpdateFunction f) { state->update_functions[name] = f; }
std::map<std::string, UpdateFunction>& update_functions() { return state->update_functions; }

bool update_node_propagate(const Update& from, double delay) {
  // Calls with a spent count are counted too; the 501st of a step is refused.
  if (++state->calls > call_limit) {
    log_warning("WARNING! TOO MANY NODE UPDATES ARE HAPPENING.");
    return false;
  }
  if (from.count <= 0) return true;
  Update next = from;
  // One is taken here and one in update_node, so each node further costs two: from 15 the
  // neighbours get 14, then 12, and the eighth node gets 0.
  --next.count;
  next.last_pos = from.pos;
  // next.pos is still the spot where the wave began.
  if (!from.last_pos) update_node(next, delay);
  for (const Pos to : adjacent) {
    next.pos = from.pos + to;
    if (next.pos == from.last_pos) continue;
    if (delay == 0) update_node(next, delay);
    else after(delay, [next, delay] { update_node(next, delay); });
  }
  return true;
}

std::optional<bool> update_node(const Update& update, double delay) {
  if (update.count <= 0) return false;
  const ItemDef* const def = find_item(node_name(update.pos));
  if (!def) return {};
  Update next = update;
  --next.count;
  bool reacted = false;
  if (const auto* react = def->fields[_on_node_update]) {
    next.payload = (*react)(next);
    reacted = next.payload && next.payload != Value(false);
  }
  // Nothing is short-circuited here: each function runs even if the node has already reacted.
  for (const auto& [_, f] : state->update_functions) reacted |= f(update.pos, update.cause, update.user, update.count);
  if (!reacted) return {};
  update_node_propagate(next, delay);
  return true;
}

}  // namespace lumquist::tulm_node_update
