// corvels_mvps.cpp: what a push takes along, and what it doesn't.
#include "corvels_mvps/parts.h"

namespace tarnwick::corvel {
namespace {

struct State {
  std::set<Name> stoppers, unmov;
  std::map<Name, PushRule> unsticky, droppers;  // without a rule: always
};
PerGame<State> state;

bool applies(
    const std::map<Name, PushRule>& rules, const Node& node, Pos direction, const Stack& stack, std::size_t index) {
  // A name that isn't registered gives false, a name with an empty rule gives true, and otherwise
  // the rule decides.
  const auto rule = rules.find(node.name);
  return rule != rules.end() && (!rule->second || rule->second(node, direction, stack, index));
}

void load() {
  register_usual_names();
  load_moving();
}

const Module module{"corvels_mvps", {.needs = {"corvels"}}, load};

}  // namespace

void register_mvps_stopper(Name node) { state->stoppers.insert(node); }
void register_mvps_unsticky(Name node, PushRule rule) { state->unsticky[node] = rule; }
void register_mvps_dropper(Name node, PushRule rule) { state->droppers[node] = rule; }
void register_mvps_unmov(Name entity) { state->unmov.insert(entity); }

bool mvps_unsticky(Name node) { return state->unsticky.contains(node); }
bool is_mvps_unmov(Name entity) { return state->unmov.contains(entity); }
// A node without a definition counts as a stopper, and as unsticky below, so pushes leave unknown
// nodes where they are.
bool is_mvps_stopper(const Node& node) { return !find_item(node.name) || state->stoppers.contains(node.name); }
bool is_mvps_unsticky(const Node& node, Pos direction, const Stack& stack, std::size_t index) {
  return !find_item(node.name) || applies(state->unsticky, node, direction, stack, index);
}
bool is_mvps_dropper(const Node& node, Pos direction, const Stack& stack, std::size_t index) {
  return applies(state->droppers, node, direction, stack, index) || group(node, "dig_by_piston") == breaks;
}

// Searches breadth first from `pos`: the frontier grows while the index walks along it, until
// nothing new is reached.
Collected mvps_get_stack(Pos pos, Pos direction, int maximum, std::optional<Pos> piston) {
  Collected found;
  std::vector<Pos> frontier{pos};
  for (std::size_t next = 0; next < frontier.size(); ++next) {
    // A copy, since push_back below may move the vector's contents.
    const Pos p = frontier[next];
    const Node node = load_node(p);
    if (is_mvps_stopper(node)) return {.blocked = true};
    // What breaks ends its branch: nothing behind it is followed, and it doesn't count towards
    // `maximum`.
    if (group(node, "dig_by_piston") == breaks) {
      found.dig_nodes.push_back({node, p});
      continue;
    }
    const ItemDef& def = item_def(node);
    if (node.name == "ignore" || def.buildable_to) continue;
    found.stack.push_back({node, p});
    if (static_cast<int>(found.stack.size()) > maximum) return {.too_many = true};

    Sticky taken;
    if (const auto* sticky = def.fields[mvps_sticky]) taken = (*sticky)(p, node, piston);
    if (taken.loops) return {.has_loop = true};
    // The node ahead is followed whether or not this one is sticky.
    taken.positions.push_back(p + direction);
    for (const Pos to : taken.positions) {
      // Without this test two sticky nodes side by side would add each other for ever. Nodes that
      // break are not remembered, so one reached twice can be listed twice.
      const bool known =
          std::ranges::find(found.stack, to, &StackEntry::pos) != found.stack.end() ||
          std::find(frontier.begin() + static_cast<std::ptrdiff_t>(next), frontier.end(), to) != frontier.end();
      // A stopper beside a sticky node is simply left behind. One straight ahead isn't reported as
      // `blocked` either; mvps_push_or_pull finds that place taken and refuses.
      if (!known && !is_mvps_stopper(get_node(to))) frontier.push_back(to);
    }
  }
  return found;
}

}  // namespace tarnwick::corvel
