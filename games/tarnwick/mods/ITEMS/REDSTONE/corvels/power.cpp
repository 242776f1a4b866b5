// power.cpp: power walks from a source through conductors and blocks; the effectors there hear of it one step later.
#include <deque>
#include "corvels/parts.h"

namespace tarnwick::corvel {
namespace {

// Carries power from a source along links, switches the conductors it meets and queues what
// effectors shall hear. send_on and send_off open a transaction, let turnon or turnoff walk over
// copied map blocks, and commit; find_power looks the other way, from a node back to its sources.
// These walks read nodes through get_node_force, so while a transaction is open they see what has
// been switched in it. Effectors are not called from a walk but through the queue, by the
// functions load_power registers there.
struct Copy {
  Buffer blocks;
  bool dirty = false;
};
struct State {
  bool transaction = false;
  std::unordered_map<Pos, Copy> copies;
  Copy* last = nullptr;
};
PerGame<State> state;

Copy& copy_with(Pos pos) {
  State& s = *state;
  if (s.last && s.last->blocks.holds(pos)) return *s.last;
  // The shift rounds down below zero too: x 17 falls in block 1 and x -1 in block -1, where a
  // division would give 0.
  const auto [copy, is_new] = s.copies.try_emplace({pos.x >> 4, pos.y >> 4, pos.z >> 4});
  if (is_new) copy->second.blocks.read(pos, pos);
  s.last = &copy->second;
  return *s.last;
}

// Ends it also when a definition is at fault.
struct Ends {
  // After a commit nothing is left to drop; after an early exit or an exception this throws the
  // copies away and closes the transaction.
  ~Ends() { vm_abort(); }
};

// Where a walk still has to go, and the link on which power arrives there.
struct Step {
  Pos pos;
  Rule link;
};

void follow(Pos pos, const Rule& rule, std::deque<Step>& steps) {
  for (const Rule& link : rules_link_rule_all(pos, rule)) steps.push_back({pos + rule, link});
}

bool gets_from(Pos pos, const Rule& rule) { return !rules_link_rule_all_inverted(pos, rule).empty(); }

// Whether one of the rules spreads along the link, which groups of rules never do.
bool spread(const Rules* outputs, const Rule& link) {
  if (!outputs || outputs->groups.size()) return false;
  for (const Rule& rule : outputs->all)
    if (rule.spread && Pos(rule) == Pos(link)) return true;
  return false;
}
bool gives_power(const Node& node, const Rule& link) {
  return is_conductor_on(node, &link) || is_receptor_on(node.name);
}

// Sources that reach `pos` through the block at `block`: only what is meant to spread into it counts.
void look_through(Pos pos, Pos block, const Node& node, Power& power) {
  // rule leads from the block to a possible source, back from there into the block. With rule (0,
  // -1, 0) the source lies below and has to spread along (0, 1, 0). pos is left out, or a node
  // could feed itself.
  for (const Rule& rule : get_any_inputrules(node)->all) {
    const Pos source = block + rule;
    const Rule back = invertRule(rule);
    const auto there = source == pos ? std::nullopt : get_node_force(source);
    if (there && spread(get_any_outputrules(*there), back) && gives_power(*there, back))
      power.sources.push_back(source);
  }
}

void look_along(Pos pos, const Rule& rule, Power& power) {
  // gets_from is true only if it could read a node there, which is why node is used below without
  // a test.
  if (!gets_from(pos, rule)) return;
  const Pos neighbour = pos + rule;
  const Rule back = invertRule(rule);
  const auto node = get_node_force(neighbour);
  if (gives_power(*node, back)) {
    power.sources.push_back(neighbour);
    power.spread |= spread(get_any_outputrules(*node), back);
  } else if (is_block(*node)) {
    look_through(pos, neighbour, *node, power);
  }
}

Power find_power(Pos pos, const Rule* only) {
  Power power;
  const auto node = get_node_force(pos);
  const Rules* inputs = node ? get_any_inputrules(*node) : nullptr;
  if (!inputs) return power;
  for (const Rule& rule : only ? Links(only, 1) : Links(*inputs)) look_along(pos, rule, power);
  return power;
}

// A source that has gone since sends nothing. One that stands there may be off again: it was a short pulse, whose end
// follows. If that end has overtaken it, nothing would ever switch it off.
void send_on(Pos pos, const queue::Params& params) {
  const auto source = get_node_force(pos);
  if (!source || (!is_receptor(source->name) && !is_conductor(source->name))) return;
  if (is_receptor_off(source->name) && !queue::is_waiting(pos, "receptor_off")) return;
  // A new conductor passes on what it got, unless that has gone out in the same moment.
  if (is_conductor_off(*source) && !is_powered(pos)) return;
  // All links share one transaction, so the walk of one link sees the conductors that an earlier
  // one has switched on.
  vm_begin();
  const Ends ends;
  for (const Rule& rule : params.rules)
    for (const Rule& link : rules_link_rule_all(pos, rule)) turnon(pos + rule, link);
  vm_commit();
}

// Each link by itself: one may find another source where the others don't.
void send_off(Pos pos, const queue::Params& params) {
  for (const Rule& rule : params.rules) {
    for (const Rule& link : rules_link_rule_all(pos, rule)) {
      // When turnoff returns false, part of the section may already be switched in the copies.
      // Ends drops them then, and the next link starts from the map. The change is queued before
      // the walk, so the neighbour hears of it even if the section keeps its power.
      vm_begin();
      const Ends ends;
      changesignal(pos + rule, link, off, 2);
      if (turnoff(pos + rule, link)) vm_commit();
    }
  }
}

void queue_effector(Pos pos, Name func, const queue::Params& params, int depth) {
  // The queue runs higher priorities first: depth 1 gives 1, depth 4 gives 0.25, so depth must not
  // be 0. With owcheck a later activate or deactivate takes the place of one still waiting on a
  // matching link.
  queue::add_action({.pos = pos, .func = func, .params = params, .owcheck = true, .priority = 1.0 / depth});
}

// The node may have changed since: what stands there now decides. Circuits go on while nobody is near, so what a device
// works on is loaded with it.
std::optional<Node> effector_at(Pos pos) {
  const auto node = get_node_force(pos);
  for (const Rule& side : rules::alldirs) load_node(pos + side);
  return node && is_effector(node->name) ? node : std::nullopt;
}

void queue_source(Pos pos, Name func, Links links, bool owcheck) {
  queue::add_action({.pos = pos, .func = func, .params = {.rules = {links.begin(), links.end()}}, .owcheck = owcheck});
}

}  // namespace

// The links are written from the neighbour's side: rule (1, 0, 0) finds its input (-1, 0, 0) and
// keeps that input's name, but takes spread from the output. No node or no inputs gives an empty
// list.
std::vector<Rule> rules_link_rule_all(Pos output, const Rule& rule) {
  const auto node = get_node_force(output + rule);
  const Rules* inputs = node ? get_any_inputrules(*node) : nullptr;
  std::vector<Rule> links;
  if (!inputs) return links;
  for (const Rule& r : inputs->all)
    if (Pos(r) == -Pos(rule)) links.push_back({r.x, r.y, r.z, rule.spread, r.name});
  return links;
}

std::vector<Rule> rules_link_rule_all_inverted(Pos input, const Rule& rule) {
  const auto node = get_node_force(input + rule);
  const Rules* outputs = node ? get_any_outputrules(*node) : nullptr;
  std::vector<Rule> links;
  if (!outputs) return links;
  for (const Rule& r : outputs->all)
    if (Pos(r) == -Pos(rule)) links.push_back({rule.x, rule.y, rule.z, rule.spread, {}});
  return links;
}

void vm_begin() { state->transaction = true; }
void vm_abort() {
  state->copies.clear();
  state->last = nullptr;
  state->transaction = false;
}
void vm_commit() {
  // Blocks that were only read are not written back. The abort that follows then has nothing to
  // undo and just closes the transaction.
  for (auto& [block, copy] : state->copies)
    if (copy.dirty) copy.blocks.write();
  vm_abort();
}

std::optional<Node> vm_get_node(Pos pos) {
  const Buffer& blocks = copy_with(pos).blocks;
  const std::size_t at = blocks.index(pos);
  if (blocks.ids[at] == ignore_id) return {};
  return Node{item_of_id(blocks.ids[at]).name, blocks.bytes[at], blocks.light[at]};
}

void vm_swap_node(Pos pos, Name name) {
  Copy& copy = copy_with(pos);
  // Only the id changes; the byte and the light in the copy stay as they were.
  copy.blocks.ids[copy.blocks.index(pos)] = id_of_stored(name);
  copy.dirty = true;
}

std::optional<Node> get_node_force(Pos pos) {
  if (state->transaction) return vm_get_node(pos);
  const Node node = load_node(pos);
  return node.name == "ignore" ? std::nullopt : std::optional(node);
}
void swap_node_force(Pos pos, Name name) {
  if (state->transaction) vm_swap_node(pos, name);
  else swap_node(pos, {name});
}

void turnon(Pos pos, const Rule& link) {
  std::deque<Step> steps{{pos, link}};
  for (int depth = 1; !steps.empty(); ++depth, steps.pop_front()) {
    const auto [p, l] = steps.front();
    const auto node = get_node_force(p);
    if (!node) continue;
    const Name powered = is_conductor_off(*node, &l) ? get_conductor_on(*node, &l) : Name();
    if (!powered.empty()) {
      // Once p is swapped, a later step that comes back on this link finds it on and follows
      // nothing from it, so a ring of conductors can't keep the walk going.
      for (const Rule& rule : rule2meta(l, conductor_get_rules(*node))) follow(p, rule, steps);
      swap_node_force(p, powered);
    } else if (is_effector(node->name)) {
      changesignal(p, l, on, depth);
      if (is_effector_off(node->name)) activate(p, l, depth);
    }
    // Stands apart from the branches above, since a conductor or effector may be an opaque block
    // too and then also passes power to its sides.
    if (!l.spread || !is_block(*node)) continue;
    for (const Rule& side : rules::alldirs) follow(p, side, steps);
  }
}

bool turnoff(Pos pos, const Rule& link) {
  struct Signal {
    Pos pos;
    Rule link;
    int depth;
  };
  // Signals are held back until the walk is through: if another source turns up, the function
  // returns false and has told no effector.
  std::vector<Signal> signals;
  std::deque<Step> steps{{pos, link}};
  for (int depth = 1; !steps.empty(); ++depth, steps.pop_front()) {
    const auto [p, l] = steps.front();
    const auto node = get_node_force(p);
    if (!node) continue;
    const Name unpowered = is_conductor_on(*node, &l) ? get_conductor_off(*node, &l) : Name();
    if (!unpowered.empty()) {
      for (const Rule& rule : rule2meta(l, conductor_get_rules(*node))) {
        const auto neighbour = get_node_force(p + rule);
        // The source that went off must no longer count as on by now, or a conductor linked back
        // to it would take it for another source.
        if (neighbour && is_receptor_on(neighbour->name) && gets_from(p, rule)) return false;
        follow(p, rule, steps);
      }
      swap_node_force(p, unpowered);
    } else if (is_effector(node->name)) {
      signals.push_back({p, l, depth});
    }
    if (!l.spread || !is_block(*node)) continue;
    for (const Rule& side : rules::alldirs) {
      const auto neighbour = get_node_force(p + side);
      if (neighbour && is_receptor_on(neighbour->name) && spread(&receptor_get_rules(*neighbour), invertRule(side)))
        return false;
      follow(p, side, steps);
    }
  }
  // An effector that is still off may be about to go on, so all of them hear of it.
  for (const Signal& signal : signals) {
    // Called from send_off, this still runs inside the transaction, so is_powered sees the
    // conductors already switched off.
    changesignal(signal.pos, signal.link, off, signal.depth);
    if (!is_powered(signal.pos)) deactivate(signal.pos, signal.link, signal.depth);
  }
  return true;
}

std::set<Pos> places_fed_by(Pos source) {
  // A block may be reached first on a link without spread, which only puts it in fed, and later on
  // one with spread, which still has to go through it. With a single set that second arrival would
  // be lost.
  std::set<Pos> fed, through;  // blocks let only some power through
  std::deque<Step> steps;
  // On or off makes no difference to this walk: the answer is where power can get to, not where it
  // is now.
  const auto send = [&](Pos pos, const Node& node) {
    if (is_receptor(node.name))
      for (const Rule& rule : receptor_get_rules(node).all) follow(pos, rule, steps);
  };
  if (const auto node = get_node_force(source)) send(source, *node);
  for (; !steps.empty(); steps.pop_front()) {
    const auto [pos, link] = steps.front();
    const auto node = get_node_force(pos);
    if (!node) continue;
    if (fed.insert(pos).second) {
      if (is_conductor(node->name))
        for (const Rule& rule : rule2meta(link, conductor_get_rules(*node))) follow(pos, rule, steps);
      send(pos, *node);
    }
    if (!link.spread || !is_block(*node) || !through.insert(pos).second) continue;
    for (const Rule& side : rules::alldirs) follow(pos, side, steps);
  }
  return fed;
}

Power is_powered(Pos pos) { return find_power(pos, nullptr); }
Power is_powered(Pos pos, const Rule& link) { return find_power(pos, &link); }

// Without links the action uses the default rules and replaces nothing; with links it replaces a
// waiting on or off whose links match.
void receptor_on(Pos pos) { queue_source(pos, "receptor_on", rules::default_, false); }
void receptor_on(Pos pos, Links links) { queue_source(pos, "receptor_on", links, true); }
void receptor_off(Pos pos) { queue_source(pos, "receptor_off", rules::default_, false); }
void receptor_off(Pos pos, Links links) { queue_source(pos, "receptor_off", links, true); }

void activate(Pos pos, const Rule& rule, int depth) { queue_effector(pos, "activate", {.rule = rule}, depth); }
void deactivate(Pos pos, const Rule& rule, int depth) { queue_effector(pos, "deactivate", {.rule = rule}, depth); }
void changesignal(Pos pos, const Rule& rule, Name signal, int depth) {
  queue_effector(pos, "change", {.rule = rule, .state = signal}, depth);
}

void load_power() {
  // The queue finds functions by these names, so they must be the same as those given to
  // queue_effector and queue_source.
  queue::add_function("activate", [](Pos pos, const queue::Params& params) {
    if (const auto node = effector_at(pos))
      get_effector(node->name)->action_on(pos, *node, params.rule.value_or(Rule{}));
  });
  queue::add_function("deactivate", [](Pos pos, const queue::Params& params) {
    const auto node = effector_at(pos);
    if (!node || is_powered(pos)) return;  // its power may be back
    get_effector(node->name)->action_off(pos, *node, params.rule.value_or(Rule{}));
  });
  queue::add_function("change", [](Pos pos, const queue::Params& params) {
    const auto node = effector_at(pos);
    if (node) get_effector(node->name)->action_change(pos, *node, params.rule.value_or(Rule{}), params.state);
  });
  queue::add_function("receptor_on", send_on);
  queue::add_function("receptor_off", send_off);
}

}  // namespace tarnwick::corvel
