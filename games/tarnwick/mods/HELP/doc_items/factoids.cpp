// factoids.cpp: sentences that other modules add, the groups of items, and how players discover the pages.
#include "doc_items/parts.h"

namespace tarnwick::doc::sub::items {
namespace {

// Time between two scans of all players' inventories, which catch items that arrived without any
// of the other events.
constexpr double poll_seconds = 8;

struct Registered {
  Name kind;
  Factoid factoid;
};
struct State {
  // These three keys are the only categories that accept factoids. register_factoid does not add
  // others.
  std::map<Name, std::vector<Registered>> factoid_generators{{"nodes", {}}, {"tools", {}}, {"craftitems", {}}};
  std::set<Name> forbidden_core_factoids, miscgroups;
  std::map<Name, Text> groupdefs;
  bool friendly_group_names = settings().flag("doc_items_friendly_group_names", false);
  double since_poll = 0;
};
PerGame<State> state;

// Takes only names of the form "group:a,b" and adds a and b separately; 6 is the length of the
// prefix. Plain item names are ignored.
void add_groups(std::set<Name>& to, Name filter) {
  if (!filter.starts_with("group:")) return;
  for (const std::string& group : split(std::string_view(filter.text()).substr(6), ",")) to.insert(group);
}

// What tools dig, recipes take and fences connect to. Known once the game has loaded,
// so it is read when a page first asks.
struct GroupSets {
  // Starts from a copy of the groups registered so far. A call to add_notable_groups after this
  // has been built no longer reaches the pages.
  std::set<Name> mininggroups, miscgroups = state->miscgroups;
  GroupSets() {
    for (const ItemDef* def : all_items()) {
      if (def->tool)
        for (const DigGroup& digs : def->tool->groups) mininggroups.insert(digs.group);
      for (const Name other : def->connects_to) add_groups(miscgroups, other);
    }
    // Fuel recipes are left out, so a group that is merely burnt does not become notable.
    for (const Recipe& recipe : all_recipes())
      if (recipe.method != Method::fuel)
        for (const Name item : recipe.items) add_groups(miscgroups, item);
  }
};
PerGame<GroupSets> group_sets;

// Ignores empty names and unknown items, so callers may pass on what an event gives them.
void reveal_item(const std::string& player, Name item) {
  const ItemDef* def = player.empty() || item.empty() ? nullptr : find_item(item);
  if (!def) return;
  Name category = "craftitems";
  if (def->kind == ItemKind::node) category = "nodes";
  else if (def->kind == ItemKind::tool) category = "tools";
  // The category is derived from the kind of item in the same way as gather_entries sorts them;
  // the two have to agree, or the wrong entry would be marked.
  mark_entry_as_revealed(player, category, def->name);
}
void reveal_items_in_inventory(Player player) {
  for (const ItemStack& stack : player.inventory().list("main"))
    if (!stack.empty()) reveal_item(player.name(), stack.name);
}

}  // namespace

std::optional<bool> register_factoid(Name category, Name kind, Factoid factoid) {
  if (category.empty()) {
    // Each category receives its own copy. The result false tells this case from true, for one
    // category, and from no value, for an unknown one.
    for (auto& [_, list] : state->factoid_generators) list.push_back({kind, factoid});
    return false;
  }
  const auto found = state->factoid_generators.find(category);
  if (found == state->factoid_generators.end()) return {};
  found->second.push_back({kind, factoid});
  return true;
}
void disable_core_factoid(Name name) { state->forbidden_core_factoids.insert(name); }
bool is_shown(Name core_factoid) { return !state->forbidden_core_factoids.contains(core_factoid); }

// Collects the sentences of one kind in order of registration, each ending its line.
std::string factoid_custom(Name category, Name kind, const ItemDef& def) {
  Writer text;
  for (const Registered& registered : state->factoid_generators[category])
    if (registered.kind == kind) {
      text += registered.factoid(def.name, def);
      text.end_line();
    }
  return text.text();
}

std::string get_group_name(Name group) {
  const auto name = state->groupdefs.find(group);
  // A friendly name is used only if the setting is on and one was registered; otherwise the
  // technical name appears.
  return state->friendly_group_names && name != state->groupdefs.end() ? name->second.str() : group.str();
}
void add_friendly_group_names(const std::map<Name, Text>& names) {
  for (const auto& [group, name] : names) state->groupdefs[group] = name;
}
void add_notable_groups(const std::vector<Name>& groups) { state->miscgroups.insert(groups.begin(), groups.end()); }
const std::set<Name>& mining_groups() { return group_sets->mininggroups; }
const std::set<Name>& notable_groups() { return group_sets->miscgroups; }

GroupText groups_to_string(const std::vector<Name>& groups) {
  std::vector<std::string> names;
  for (const Name group : groups) names.push_back(get_group_name(group));
  // The count travels with the text so that callers can choose between singular and plural.
  return {join(names, S(", ")), static_cast<int>(names.size())};
}

void load_reveal() {
  // Digging by anything but a player is ignored. Besides the dug block, the main inventory is
  // looked through at once instead of waiting for the next scan.
  on_dig.add([](Pos, const Node& old, Object digger) {
    if (!digger.is_player()) return;
    reveal_item(digger.name(), old.name);
    reveal_items_in_inventory(digger);
  });
  on_punch_node.add([](Pos, const Node& node, Object puncher) { reveal_item(puncher.name(), node.name); });
  on_place.add([](Pos, const Node&, Object placer, const Node&, const ItemStack& stack) {
    if (!stack.empty()) reveal_item(placer.name(), stack.name);
    return false;
  });
  on_craft.add([](const ItemStack& result, Player player) -> Answer {
    if (!result.empty()) reveal_item(player.name(), result.name);
    return {};
  });
  on_inventory_action.add([](Player player, Inventory&, const InventoryAction& action) {
    // Moving a stack within the inventory brings nothing new and is skipped.
    if (action.kind != InventoryAction::move && !action.stack.empty()) reveal_item(player.name(), action.stack.name);
  });
  on_eat.add([](double, const ItemStack& replacement, ItemStack&, Object user, const Pointed&,
                 const ItemStack& eaten) -> Answer {
    if (!eaten.empty()) {
      reveal_item(user.name(), eaten.name);
      // What is left after eating, such as a container, counts as discovered too. If nothing is
      // left, reveal_item ignores it.
      reveal_item(user.name(), replacement.name);
    }
    return {};
  });
  on_join.add([](Player player) { reveal_items_in_inventory(player); });
  on_step.add([](double seconds) {
    if ((state->since_poll += seconds) <= poll_seconds) return;
    for (const Player player : players()) reveal_items_in_inventory(player);
    // Keeps the remainder, so the rhythm does not drift: 8.5 seconds leave 0.5. A single step of
    // 20 seconds causes one scan and leaves 4.
    state->since_poll = std::fmod(state->since_poll, poll_seconds);
  });
}

}  // namespace tarnwick::doc::sub::items
