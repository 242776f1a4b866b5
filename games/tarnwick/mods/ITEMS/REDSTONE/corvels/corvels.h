// Signals: which nodes send, pass on and obey them. A node says so in its field `corvels`; whoever switches a source
// puts its new node there and then calls receptor_on or receptor_off. What follows happens in the next steps.
#pragma once
#include <span>
#include "tarnwick.h"

namespace tarnwick::corvel {

// A link to a neighbour. Spreading, it reaches through the block there to that block's own neighbours.
struct Rule {
  int x, y, z;
  bool spread;
  Name name;  // a label that nothing reads
  constexpr operator Pos() const { return {x, y, z}; }
};
using Links = std::span<const Rule>;

// The links of a node: one list, or a group for each bit of a conductor with many states, or what follows from the
// node's name and byte, asked once for each. None given: `default_`.
struct Rules {
  Rules() = default;
  Rules(Links list) : given(true), all(list.data(), list.size()), groups(), of_node() {}
  Rules(std::initializer_list<Rule> list) : Rules(Links(list.begin(), list.size())) {}
  template <std::size_t n> Rules(const std::array<Rule, n>& list) : Rules(Links(list)) {}
  static Rules in_groups(std::initializer_list<List<Rule>> groups);
  template <class F>
  requires std::is_invocable_v<F, const Node&> Rules(F of_node) : given(true), all(), groups(), of_node(of_node) {}
  operator Links() const { return {all.begin(), all.size()}; }

  bool given;
  List<Rule> all;    // group after group
  List<int> groups;  // the size of each; none for one list
  Handler<Rules(const Node&)> of_node;
};

inline constexpr Name on = "on", off = "off";  // states
struct Receptor {
  Name state;
  Rules rules;
};
struct Effector {
  // They run in a later step, on the node as it is then. The rule is the node's own that points to where power changed.
  Handler<void(Pos, const Node&, const Rule&)> action_on, action_off;
  Handler<void(Pos, const Node&, const Rule&, Name state)> action_change;
  Rules rules;
};
struct Conductor {
  Name state, onstate, offstate;
  List<Name> states;  // instead: a node for each pattern of powered groups, the first one without any
  Rules rules;
};
struct Roles {
  Maybe<Receptor> receptor;
  Maybe<Effector> effector;
  Maybe<Conductor> conductor;
};
inline constexpr Field<Roles> corvels{"corvels"};

constexpr Rule invertRule(const Rule& rule) { return {-rule.x, -rule.y, -rule.z, rule.spread, Name{}}; }
template <std::size_t n> constexpr std::array<Rule, n> rotate_rules_right(std::array<Rule, n> rules) {
  for (Rule& r : rules) r = {-r.z, r.y, r.x, r.spread, r.name};
  return rules;
}
template <std::size_t n> constexpr std::array<Rule, n> rotate_rules_left(std::array<Rule, n> rules) {
  for (Rule& r : rules) r = {r.z, r.y, -r.x, r.spread, r.name};
  return rules;
}
template <std::size_t n> constexpr std::array<Rule, n> rotate_rules_down(std::array<Rule, n> rules) {
  for (Rule& r : rules) r = {-r.y, r.x, r.z, r.spread, r.name};
  return rules;
}
template <std::size_t n> constexpr std::array<Rule, n> rotate_rules_up(std::array<Rule, n> rules) {
  for (Rule& r : rules) r = {r.y, -r.x, r.z, r.spread, r.name};
  return rules;
}
// The links of a device for each of its facing bytes, 0 to 3; those for 0 are given.
template <std::size_t n> constexpr std::array<std::array<Rule, n>, 4> by_facing(const std::array<Rule, n>& rules) {
  const auto one = rotate_rules_left(rules), two = rotate_rules_left(one);
  return {rules, one, two, rotate_rules_left(two)};
}

namespace rules {
inline constexpr std::array<Rule, 14> default_{{{0, 0, -1}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {0, -1, 0},
    {1, 1, 0}, {1, -1, 0}, {-1, 1, 0}, {-1, -1, 0}, {0, 1, 1}, {0, -1, 1}, {0, 1, -1}, {0, -1, -1}}};
inline constexpr std::array<Rule, 6> alldirs{{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};
inline constexpr std::array<Rule, 6> pplate{
    {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0, true}, {0, 0, 1}, {0, 0, -1}}};
inline constexpr std::array<Rule, 6> buttonlike{
    {{0, 0, -1}, {0, 0, 1}, {0, -1, 0}, {0, 1, 0}, {-1, 0, 0}, {1, 0, 0, true}}};
inline constexpr std::array<Rule, 6> floor = pplate;
inline constexpr std::array<Rule, 4> flat{{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}};
inline constexpr std::array<Rule, 6> kyr_alldirs_spread{
    {{1, 0, 0, true}, {-1, 0, 0, true}, {0, 1, 0, true}, {0, -1, 0, true}, {0, 0, 1, true}, {0, 0, -1, true}}};
// For mounted devices: the six faces, spreading to where the byte points, as a facing or as the support of a
// wall-mounted node.
Links buttonlike_get(const Node& node);
Links wallmounted_get(const Node& node);
}  // namespace rules

// Sources. A later call at the same place with the same links replaces one that still waits.
void receptor_on(Pos pos);  // along `default_`
void receptor_on(Pos pos, Links links);
void receptor_off(Pos pos);
void receptor_off(Pos pos, Links links);

// The six neighbours of a place, each with the link that leads there.
struct Neighbour {
  Pos pos;
  Rule link;
};
std::array<Neighbour, 6> kyr_get_neighbors(Pos pos);

// Where power comes from: along all links of the node there, or along one.
struct Power {
  std::vector<Pos> sources{};  // one may be there twice
  bool spread = false;         // it is meant to reach through a block at this place
  explicit operator bool() const { return !sources.empty(); }
};
Power is_powered(Pos pos);
Power is_powered(Pos pos, const Rule& link);

// What a node is; false and nothing for names without a definition. The records last as long as the game.
const Receptor* get_receptor(Name node);
const Effector* get_effector(Name node);
const Conductor* get_conductor(Name node);
inline bool is_receptor(Name node) { return get_receptor(node); }
inline bool is_effector(Name node) { return get_effector(node); }
inline bool is_conductor(Name node) { return get_conductor(node); }
bool is_receptor_on(Name node);
bool is_receptor_off(Name node);
bool is_effector_on(Name node);   // it can be switched off
bool is_effector_off(Name node);  // it can be switched on
bool is_conductor_on(const Node& node, const Rule* link = nullptr);
bool is_conductor_off(const Node& node, const Rule* link = nullptr);
// The node in which the group of the link has power, or none; "" when the definition doesn't name it.
Name get_conductor_on(const Node& node, const Rule* link = nullptr);
Name get_conductor_off(const Node& node, const Rule* link = nullptr);
bool is_power_on(Pos pos, const Rule* link = nullptr);  // an "on" receptor or conductor stands there
bool is_power_off(Pos pos, const Rule* link = nullptr);

// The links of a node as it stands there.
const Rules& receptor_get_rules(const Node& node);
const Rules& effector_get_rules(const Node& node);
const Rules& conductor_get_rules(const Node& node);
const Rules* get_any_outputrules(const Node& node);  // nothing for what sends no power
const Rules* get_any_inputrules(const Node& node);
std::vector<Rule> get_any_rules(const Node& node);  // both, some of them twice

// A rule that says nothing of spreading or of a name fits those that do.
bool cmpAny(const Rule& rule, const Rule& other);

// Conductors with many states: which group of rules holds a link, counted from 1.
std::optional<int> rule2metaindex(const Rule& link, const Rules& rules);
int rule2bit(const Rule* link, const Rules& rules);     // one that none holds counts as the first
Links rule2meta(const Rule& link, const Rules& rules);  // that group, or the one list that there is
int getstate(Name node, const List<Name>& states);      // the place of a node among its forms, counted from 1

// Two nodes, NAME_on and NAME_off, made of what they share and what each changes. Both drop the off form and leave
// explosions to on_blastnode unless they say otherwise.
void register_node(Name name, const ItemDef& common, Closure<void(ItemDef&)> off, Closure<void(ItemDef&)> on);
Name flipstate(Pos pos, const Node& node);  // swaps to the other one of the pair; the new state

// Power is looked at anew around a node that has appeared, or gone. Placing and digging calls these by themselves.
void on_placenode(Pos pos, const Node& node);
void on_dignode(Pos pos, const Node& old);
std::vector<ItemStack> on_blastnode(Pos pos);  // removes it; what it would have dropped

// A node that a piston has moved, as it was before.
struct MovedNode {
  Pos oldpos, pos;
  Node node;
  OldMeta meta;
  std::optional<Timer> node_timer;
};

// Heat: a node that switches too often burns out.
bool do_overheat(Pos pos);  // one switch more; true = it has just burnt out
void do_cooldown(Pos pos);
double get_heat(Pos pos);
void move_hot_nodes(const std::vector<MovedNode>& moved);

// Nodes whose look follows their neighbours. The hook updates the node there, whatever it is by then, and all that it
// may be or have been linked to. Called after a node was placed or dug.
void register_autoconnect_hook(Name name, Handler<void(Pos, const Node&)> update);
void execute_autoconnect_hooks_now(Pos pos, const Node& node);
void execute_autoconnect_hooks_queue(Pos pos, const Node& node);  // in the next step

// Devices turn up or down when they are placed from above or below: 1 when the placer looks steeply down, -1 when up.
int steep_look(Object placer);

void move_node(Pos pos, Pos to);  // with its metadata

double setting(const std::string& name, double usual);  // "corvel.NAME"

}  // namespace tarnwick::corvel
