// services.cpp: circuits stay right when nodes come and go, and what switches too fast burns out.
#include "corvels/parts.h"

namespace tarnwick::corvel {
namespace {

// A position without an entry has heat 0; cooling removes entries that have dropped to that, so
// the map holds only what switched lately.
struct State {
  std::unordered_map<Pos, double> heat;
  double since_cooling = 0;
  const double overheat_max = setting("overheat_max", 8);
  const double cooldown_time = setting("cooldown_time", 3);
  const double cooldown_granularity = setting("cooldown_granularity", 0.5);
  std::map<Name, Handler<void(Pos, const Node&)>> autoconnect_hooks;
};
PerGame<State> state;

// Registering and queueing both build the name here, so that the queue finds the function again.
Name queued(Name hook) { return cat("autoconnect_hook_", hook); }

// The hooks may have given a conductor another look, so what stands there now is switched.
void place_conductor(Pos pos) {
  const Node node = get_node(pos);
  if (const Power power = is_powered(pos)) {
    for (const Pos source : power.sources) {
      // The link as seen from the conductor: a source one to the east gives {1, 0, 0}.
      const Pos to = source - pos;
      turnon(pos, {to.x, to.y, to.z});
    }
    receptor_on(pos, conductor_get_rules(node));
  } else if (is_conductor_on(node)) {
    // A conductor placed lit but without power goes dark here, unless it has no unlit form.
    if (const Name unpowered = get_conductor_off(node); !unpowered.empty()) swap_node(pos, {unpowered});
  }
}

// Each link is judged by itself, as an effector may have power from one side only. All links get
// their signal changed before the first one is activated.
void place_effector(Pos pos, const Node& node) {
  const Links links = effector_get_rules(node);
  std::vector<Rule> powered;
  for (const Rule& rule : links) {
    const bool has_power{is_powered(pos, rule)};
    changesignal(pos, rule, has_power ? on : off, 1);
    if (has_power) powered.push_back(rule);
  }
  for (const Rule& rule : powered) activate(pos, rule, 1);
  // What is off stays as it is: by the time that the signal comes, somebody may have opened the door by hand.
  if (powered.empty() && is_effector_on(node.name))
    for (const Rule& rule : links) deactivate(pos, rule, 1);
}

// Power that is meant to reach through a block goes on through a new one.
void place_block(Pos pos) {
  if (!is_powered(pos).spread) return;
  for (const auto& [at, link] : kyr_get_neighbors(pos)) {
    const Node node = get_node(at);
    if (is_conductor_off(node)) {
      receptor_on(at, conductor_get_rules(node));
    } else if (is_effector_off(node.name) && !group(node, "redstone_torch")) {
      // An effector is addressed through those of its own inputs that meet the link from the
      // block, so one that takes no power from this side is left alone.
      for (const Rule& input : rules_link_rule_all(pos, link)) {
        changesignal(at, input, on, 1);
        activate(at, input, 1);
      }
    }
  }
}

void dig_block(Pos pos) {
  for (const auto& [at, link] : kyr_get_neighbors(pos)) {
    const Node node = get_node(at);
    if (is_conductor_on(node)) {
      // Only the link towards this conductor is switched off, not all sides of the block.
      receptor_off(pos, Links(&link, 1));
    } else if (is_effector_on(node.name) && !group(node, "corvel_ignore_opaque_dig") && !is_powered(at)) {
      for (const Rule& input : rules_link_rule_all(pos, link)) {
        changesignal(at, input, off, 1);
        deactivate(at, input, 1);
      }
    }
  }
}

// With the defaults a round takes 8 / 3 * 0.5 = 1.33 off every half second, so something that
// switches twice a second stays cool, while five times a second gains about 2.3 a second and
// reaches 8 in three to four seconds. The time that really passed is used, so a long step cools
// more.
void cool(double seconds) {
  State& s = *state;
  s.since_cooling += seconds;
  if (s.since_cooling < s.cooldown_granularity) return;
  const double amount = s.overheat_max / s.cooldown_time * std::exchange(s.since_cooling, 0);
  for (auto hot = s.heat.begin(); hot != s.heat.end();)
    hot = (hot->second -= amount) <= 0 ? s.heat.erase(hot) : std::next(hot);
}

}  // namespace

// Hooks come first, since they may change the node. The kinds are tested one by one because a node
// can be several at once.
void on_placenode(Pos pos, const Node& node) {
  execute_autoconnect_hooks_now(pos, node);
  if (is_receptor_on(node.name)) receptor_on(pos, receptor_get_rules(node));
  if (is_conductor(node.name)) place_conductor(pos);
  if (is_effector(node.name)) place_effector(pos, node);
  if (is_block(node)) place_block(pos);
}

void on_dignode(Pos pos, const Node& old) {
  if (is_conductor_on(old)) receptor_off(pos, conductor_get_rules(old));
  else if (is_receptor_on(old.name)) receptor_off(pos, receptor_get_rules(old));
  if (is_block(old)) dig_block(pos);
  // The looks of the neighbours follow later through the queue, after the loss of power has been
  // announced with the old node's links.
  execute_autoconnect_hooks_queue(pos, old);
}

std::vector<ItemStack> on_blastnode(Pos pos) {
  // Read before the node is lost, as the drops depend on its name.
  const Node node = get_node(pos);
  lose_node(pos);
  return node_drops({node.name});
}

// Counts one switch; with the default limit the eighth without cooling answers true and starts
// again from 0. do_cooldown erases the entry, so the reference to the heat must not be used after
// it.
bool do_overheat(Pos pos) {
  double& heat = state->heat[pos];
  if (++heat < state->overheat_max) return false;
  log_action("Node overheats at ", pos);
  do_cooldown(pos);
  return true;
}
void do_cooldown(Pos pos) { state->heat.erase(pos); }
double get_heat(Pos pos) {
  // Looks up without inserting, so that asking leaves no cold entries behind.
  const auto hot = state->heat.find(pos);
  return hot == state->heat.end() ? 0 : hot->second;
}

// All heat is taken out before any is put down, because one node may arrive where another stood.
// With 1 to 2 and 2 to 3 in a single pass, the heat of the first would land on 2 and then be
// carried on to 3.
void move_hot_nodes(const std::vector<MovedNode>& moved) {
  std::vector<std::pair<Pos, double>> arriving;
  for (const MovedNode& node : moved)
    if (const auto hot = state->heat.extract(node.oldpos)) arriving.emplace_back(node.pos, hot.mapped());
  for (const auto& [pos, heat] : arriving) state->heat[pos] = heat;
}

void execute_autoconnect_hooks_now(Pos pos, const Node& node) {
  for (const auto& [name, update] : state->autoconnect_hooks) update(pos, node);
}
void execute_autoconnect_hooks_queue(Pos pos, const Node& node) {
  // The node travels with the action, because after digging it can no longer be read from the
  // world.
  for (const auto& [name, update] : state->autoconnect_hooks)
    queue::add_action({.pos = pos, .func = queued(name), .params = {.node = node}});
}

// The same function is kept twice: for calls at once and, under its queued name, for later ones.
// Registering a name again replaces the direct one.
void register_autoconnect_hook(Name name, Handler<void(Pos, const Node&)> update) {
  state->autoconnect_hooks[name] = update;
  queue::add_function(queued(name), [update](Pos pos, const queue::Params& params) {
    if (params.node) update(pos, *params.node);
  });
}

void move_node(Pos pos, Pos to) {
  const Node node = get_node(pos);
  // Copied before the node is removed, and restored only once the node stands at its new place.
  const OldMeta meta = copy_meta(pos);
  remove_node(pos);
  set_node(to, node);
  restore_meta(to, meta);
}

void load_services() {
  // A node may have turned into another one since it was placed: a piston that looks up, for one.
  engine::on_place.add([](Pos pos) { on_placenode(pos, get_node(pos)); });
  engine::on_dig.add([](Pos pos, const Node& old) { on_dignode(pos, old); });
  on_step.add(cool);
}

}  // namespace tarnwick::corvel
