// corvels.cpp: which role a node has, and which links.
#include <numbers>
#include "corvels/parts.h"

namespace tarnwick::corvel {
namespace {

// Rule lists that callers get by reference live here for the whole game. A std::map keeps its
// entries in place, so a reference handed out stays good when later nodes are added.
struct State {
  const Rules usual{rules::default_}, faces{rules::alldirs};
  // The address of the declared rules is part of the key because one node may have different rules
  // as receptor, effector and conductor.
  std::map<std::tuple<const Rules*, Name, int>, Rules> of_nodes;  // what follows from a name and a byte
};
PerGame<State> state;

const Roles* roles_of(Name node) {
  const ItemDef* def = find_item(node);
  return def ? def->fields[corvels] : nullptr;
}

const Rules& rules_of(const Rules* declared, const Node& node) {
  if (!declared || !declared->given) return state->usual;
  if (!declared->of_node) return *declared;
  // The function runs once for each name and byte and its answer is kept, so it must not depend on
  // the place or on anything that changes during the game.
  const auto [known, is_new] = state->of_nodes.try_emplace({declared, node.name, int{node.byte}});
  if (is_new) known->second = declared->of_node(node);
  return known->second;
}

// The rules of a node with either role, a conductor's first; of a block its faces.
const Rules* any_rules(const Node& node, const Rules* other, const Roles* roles) {
  if (roles && roles->conductor) return &rules_of(&roles->conductor->rules, node);
  if (other) return &rules_of(other, node);
  return is_block(node) ? &state->faces : nullptr;
}

// Which groups have power, as the bits of a number.
int powered_groups(Name node, const Conductor& conductor) { return getstate(node, conductor.states) - 1; }

// For a node that is no conductor this is false whichever power is asked for, so "not on" doesn't
// mean "off". With states and no link, one powered group is enough for on, and off needs all of
// them without power.
bool has_power(const Node& node, const Rule* link, bool power) {
  const Conductor* conductor = get_conductor(node.name);
  if (!conductor) return false;
  if (!conductor->state.empty()) return conductor->state == (power ? on : off);
  if (!conductor->states.size()) return false;
  const int powered = powered_groups(node.name, *conductor);
  // In the third of four states the number is 2, binary 10: a link of group 2 shifts it by 1 and
  // finds 1, powered; one of group 1 finds 0.
  return (link ? powered >> (rule2bit(link, conductor_get_rules(node)) - 1) & 1 : powered != 0) == power;
}

// Call it for conductors only: the record is read without asking whether there is one. Names in
// onstate or offstate win over a list of states.
Name with_power(const Node& node, const Rule* link, bool power) {
  const Conductor& conductor = *get_conductor(node.name);
  if (const Name named = power ? conductor.onstate : conductor.offstate; !named.empty()) return named;
  if (!conductor.states.size()) return {};
  const int bit = 1 << (rule2bit(link, conductor_get_rules(node)) - 1), before = powered_groups(node.name, conductor);
  // Only the bit of the link's group changes. From the second of four states, number 1, switching
  // on group 2 gives 1 | 2 = 3, the index of the fourth state.
  const std::size_t after = power ? before | bit : before & ~bit;
  return after < conductor.states.size() ? conductor.states[after] : Name();
}

// The six faces, spreading into each direction in turn.
struct Turned {
  Pos direction;
  std::array<Rule, 6> rules;
};
constexpr auto buttonlike_up = rotate_rules_up(rules::buttonlike), floor_up = rotate_rules_up(rules::floor);
// Each entry's direction must be where its one spreading link points after the turns: buttonlike
// spreads to +x, and a turn to the right makes {1, 0, 0} into {0, 0, 1}.
constexpr Turned turned_buttonlike[] = {
    {{1, 0, 0}, rules::buttonlike},
    {{-1, 0, 0}, rotate_rules_right(rotate_rules_right(rules::buttonlike))},
    {{0, 1, 0}, rotate_rules_down(rules::buttonlike)},
    {{0, -1, 0}, buttonlike_up},
    {{0, 0, 1}, rotate_rules_right(rules::buttonlike)},
    {{0, 0, -1}, rotate_rules_left(rules::buttonlike)},
};
// Here the start spreads to -y. Turns to the left and right act on x and z alone and can't move
// that link, so it is first turned up to -x.
constexpr Turned turned_floor[] = {
    {{0, -1, 0}, rules::floor},
    {{1, 0, 0}, rotate_rules_down(rules::floor)},
    {{-1, 0, 0}, floor_up},
    {{0, 1, 0}, rotate_rules_up(floor_up)},
    {{0, 0, 1}, rotate_rules_left(floor_up)},
    {{0, 0, -1}, rotate_rules_right(floor_up)},
};
Links turned(const Turned (&all)[6], Vec direction) {
  // By reference, for the result is a view into the table and would outlive a copy.
  for (const Turned& t : all)
    if (t.direction == node_at(direction)) return t.rules;
  return all[0].rules;
}

constexpr Field<Name> base_name{"__corvel_basename"}, pair_state{"__corvel_state"};

void load() {
  load_queue();
  load_power();
  load_services();
}

const Module module{"corvels", {}, load};

}  // namespace

// Joins the groups into one list and notes their sizes: two groups of two links become four links
// and the sizes {2, 2}, from which the lookups below find the borders again.
Rules Rules::in_groups(std::initializer_list<List<Rule>> groups) {
  std::vector<Rule> all;
  std::vector<int> sizes;
  for (const List<Rule>& group : groups) {
    all.insert(all.end(), group.begin(), group.end());
    sizes.push_back(static_cast<int>(group.size()));
  }
  Rules rules{Links(all)};
  rules.groups = sizes;
  return rules;
}

Links rules::buttonlike_get(const Node& node) { return turned(turned_buttonlike, facing_direction(node.byte)); }
Links rules::wallmounted_get(const Node& node) { return turned(turned_floor, wall_direction(node.byte)); }

const Receptor* get_receptor(Name node) {
  const Roles* roles = roles_of(node);
  return roles && roles->receptor ? &*roles->receptor : nullptr;
}
const Effector* get_effector(Name node) {
  const Roles* roles = roles_of(node);
  return roles && roles->effector ? &*roles->effector : nullptr;
}
const Conductor* get_conductor(Name node) {
  const Roles* roles = roles_of(node);
  return roles && roles->conductor ? &*roles->conductor : nullptr;
}

bool is_receptor_on(Name node) {
  const Receptor* receptor = get_receptor(node);
  return receptor && receptor->state == on;
}
bool is_receptor_off(Name node) {
  const Receptor* receptor = get_receptor(node);
  return receptor && receptor->state == off;
}
// The form that can be switched off counts as on. A node with nothing but action_change is neither
// on nor off.
bool is_effector_on(Name node) {
  const Effector* effector = get_effector(node);
  return effector && effector->action_off;
}
bool is_effector_off(Name node) {
  const Effector* effector = get_effector(node);
  return effector && effector->action_on;
}
bool is_conductor_on(const Node& node, const Rule* link) { return has_power(node, link, true); }
bool is_conductor_off(const Node& node, const Rule* link) { return has_power(node, link, false); }
Name get_conductor_on(const Node& node, const Rule* link) { return with_power(node, link, true); }
Name get_conductor_off(const Node& node, const Rule* link) { return with_power(node, link, false); }

// False too when no node could be had there, so is_power_off isn't its opposite.
bool is_power_on(Pos pos, const Rule* link) {
  const auto node = get_node_force(pos);
  return node && (is_conductor_on(*node, link) || is_receptor_on(node->name));
}
bool is_power_off(Pos pos, const Rule* link) {
  const auto node = get_node_force(pos);
  return node && (is_conductor_off(*node, link) || is_receptor_off(node->name));
}

const Rules& receptor_get_rules(const Node& node) {
  const Receptor* receptor = get_receptor(node.name);
  return rules_of(receptor ? &receptor->rules : nullptr, node);
}
const Rules& effector_get_rules(const Node& node) {
  const Effector* effector = get_effector(node.name);
  return rules_of(effector ? &effector->rules : nullptr, node);
}
const Rules& conductor_get_rules(const Node& node) {
  const Conductor* conductor = get_conductor(node.name);
  return rules_of(conductor ? &conductor->rules : nullptr, node);
}
const Rules* get_any_outputrules(const Node& node) {
  const Roles* roles = roles_of(node.name);
  return any_rules(node, roles && roles->receptor ? &roles->receptor->rules : nullptr, roles);
}
const Rules* get_any_inputrules(const Node& node) {
  const Roles* roles = roles_of(node.name);
  return any_rules(node, roles && roles->effector ? &roles->effector->rules : nullptr, roles);
}
std::vector<Rule> get_any_rules(const Node& node) {
  std::vector<Rule> all;
  for (const Rules* some : {get_any_outputrules(node), get_any_inputrules(node)})
    if (some) all.insert(all.end(), some->all.begin(), some->all.end());
  return all;
}

bool cmpAny(const Rule& rule, const Rule& other) {
  return Pos(rule) == Pos(other) && (!rule.spread || other.spread) && (rule.name.empty() || rule.name == other.name);
}

// Compares places only, not spreading or labels. In groups of sizes {2, 2} the third link gives 2;
// a list without groups gives nothing.
std::optional<int> rule2metaindex(const Rule& link, const Rules& rules) {
  const Rule* rule = rules.all.begin();
  for (std::size_t group = 0; group < rules.groups.size(); ++group)
    for (int i = 0; i < rules.groups[group]; ++i, ++rule)
      if (Pos(*rule) == Pos(link)) return static_cast<int>(group) + 1;
  return {};
}
int rule2bit(const Rule* link, const Rules& rules) { return link ? rule2metaindex(*link, rules).value_or(1) : 1; }

// The result views the list inside `rules`, which must outlive it. It is empty when there are
// groups but none holds the link.
Links rule2meta(const Rule& link, const Rules& rules) {
  if (!rules.groups.size()) return rules;
  const Rule* first = rules.all.begin();
  for (const int size : rules.groups) {
    const Links group(first, size);
    if (std::ranges::any_of(group, [&](const Rule& rule) { return Pos(rule) == Pos(link); })) return group;
    first += size;
  }
  return {};
}

// The place less 1 is read as the pattern of powered groups, so the order of the list has meaning.
// A node missing from its own list is an error in its definition and throws.
int getstate(Name node, const List<Name>& states) {
  for (std::size_t i = 0; i < states.size(); ++i)
    if (states[i] == node) return static_cast<int>(i) + 1;
  std::vector<Value> names(states.begin(), states.end());
  throw std::runtime_error(cat(node, " doesn't mention itself in ", dump(Value::list(names))));
}

std::array<Neighbour, 6> kyr_get_neighbors(Pos pos) {
  std::array<Neighbour, 6> neighbours;
  for (std::size_t i = 0; i < neighbours.size(); ++i) neighbours[i] = {pos + rules::alldirs[i], rules::alldirs[i]};
  return neighbours;
}

double setting(const std::string& name, double usual) { return settings().number("corvel." + name, usual); }

void register_node(
    Name name, const ItemDef& common, Closure<void(ItemDef&)> off_form, Closure<void(ItemDef&)> on_form) {
  // Drops one leading colon: ":try:lamp" registers as given but its base is "try:lamp", which
  // drops and flipstate use.
  const std::string given = name.str(), base = given.substr(given.starts_with(':'));
  ItemDef both = common;
  // Without this the on form would drop itself.
  if (both.drop.kind == Drop::itself) both.drop = Drop(base + "_off");
  if (!both.fields.has(on_blast.name)) both.fields.set(on_blast([](Pos pos) { on_blastnode(pos); }));
  both.fields.set(base_name(Name(base)));
  const auto add = [&](Name form, const Closure<void(ItemDef&)>& change) {
    ItemDef def = both;
    // Set before the change, which therefore has the last word on every field.
    def.fields.set(pair_state(form));
    change(def);
    engine::register_node(cat(given, "_", form), def);
  };
  add(on, on_form);
  add(off, off_form);
}

int steep_look(Object placer) {
  constexpr double steep = 55.0001 * std::numbers::pi / 180;  // at 55 degrees it isn't steep yet
  const double pitch = Player(placer).look_pitch();
  return pitch > steep ? 1 : pitch < -steep ? -1 : 0;
}

// Goes by the node that is passed, not by what stands at the place. "try:lamp_on" has the base
// "try:lamp" and the state on, so "try:lamp_off" is put there; a node without a pair state stays
// and gives the empty name.
Name flipstate(Pos pos, const Node& node) {
  const ItemDef& def = item_def(node);
  const Name* was = def.fields[pair_state];
  if (!was) return {};
  const Name now = *was == on ? off : on;
  swap_node(pos, {cat(*def.fields[base_name], "_", now)});
  return now;
}

}  // namespace tarnwick::corvel
