// _kyr_autogroup.cpp: once everything is registered, hardness and speed become the ratings and times by which the
// engine measures digging. It loads after all other modules, so that its pass is the last one.
#include "kyr_autogroup/registered.h"
#include "kyr_meshhand/kyr_meshhand.h"

namespace tarnwick::kyr_autogroup {
namespace {

// The sorted list without duplicates is what turns a hardness into a rating: hardnesses 3, 1.5 and
// 3 become {1.5, 3}, with ratings 1 and 2. A node of the group that declares no hardness counts as
// 0. Undiggable nodes count too, although rewrite_node never sees them.
void find_hardnesses() {
  for (Registered& g : registered_diggroups()) {
    // The pass runs twice, from load and from rewrite_all, so it has to start afresh.
    g.hardnesses.clear();
    for (const ItemDef* def : all_items())
      if (def->kind == ItemKind::node && def->groups.has(g.name))
        g.hardnesses.push_back(def->fields[_kyr_hardness].value_or(0));
    std::ranges::sort(g.hardnesses);
    // unique only removes equal neighbours, hence the sort before it; what it returns begins where
    // the leftovers start.
    g.hardnesses.erase(std::ranges::unique(g.hardnesses).begin(), g.hardnesses.end());
  }
}

// The hardness must be one that find_hardnesses has collected, with the same 0 for a missing one.
// In {0.5, 1.5, 50} a hardness of 1.5 is found at index 1 and gets rating 2.
int rating(const Registered& group, double hardness) {
  return static_cast<int>(std::ranges::lower_bound(group.hardnesses, hardness) - group.hardnesses.begin()) + 1;
}

// In steps of 0.05 s, upwards. The order of the products decides how halves fall.
double dig_time(double hardness, double speed, bool harvests) {
  // Hardness 1.5 at speed 4 with harvest gives 0.5625 s, which is 11.25 steps, rounded up to 12
  // and so 0.6 s. Hardness 0.03 at speed 1 gives 0.045 s and is dug at once.
  const double time = hardness / speed * (harvests ? 1.5 : 5);
  return time <= 0.05 ? 0 : std::ceil(time * 20) / 20;
}

// Times are added in the order of the hardnesses, so the nth time belongs to rating n; both must
// come from the same list. Efficiency 3 adds 10 to the speed, efficiency 0 nothing.
DigGroup capability(Name name, const Registered& group, const ToolDigGroup& tool, bool harvests, int efficiency) {
  const double speed = tool.speed + (efficiency > 0 ? efficiency * efficiency + 1 : 0);
  DigGroup made{.group = name, .times = {}, .uses = tool.uses, .max_level = 0};
  for (const double hardness : group.hardnesses) made.times.add(dig_time(hardness, speed, harvests));
  return made;
}

// Replaces the entry of the same group instead of adding a second one. get_groupcaps starts from
// the groups a tool already has, and after rewrite_tool those include the derived ones.
void put(List<DigGroup>& all, const DigGroup& group) {
  List<DigGroup> others{};
  for (const DigGroup& g : all)
    if (g.group != group.group) others.add(g);
  others.add(group);
  all = others;
}

bool is_solid(const ItemDef& def) {
  const auto full = [](const Boxes& boxes) { return boxes.kind == Boxes::regular; };
  return def.walkable && full(def.collision_box) && full(def.node_box) && !def.groups["not_solid"];
}

// Changes are gathered in a copy and stored at the end, so the loop reads the groups as they were
// declared.
void rewrite_node(ItemDef& def) {
  Groups groups = def.groups;
  if (is_solid(def)) groups.set("solid", 1);
  if (!def.light_passes && !def.sunlight_passes && !def.groups["not_opaque"]) groups.set("opaque", 1);
  for (const Registered& g : registered_diggroups()) {
    if (!def.groups.has(g.name)) continue;
    const int rated = rating(g, def.fields[_kyr_hardness].value_or(0));
    if (g.levels.empty()) {
      groups.set(g.dig, rated);
    } else {
      // Every node of a levelled group gets the default group, by which a tool of too low a level
      // still digs it, at the slow rate.
      groups.set(g.dig_default, rated);
      // The node joins the group of its own level and of all higher ones, so a tool needs only the
      // one group of its level. With five levels, a node of level 4 joins the fourth and fifth. A
      // value below 1 counts as 1, which keeps the index in range.
      for (int level = std::max(1, def.groups[g.name]); level <= static_cast<int>(g.levels.size()); ++level)
        groups.set(g.levels[level - 1], rated);
    }
  }
  groups.set("creative_breakable", 1);
  def.groups = groups;
}

// An item that only says what it digs still hits like a hand.
void rewrite_tool(ItemDef& def) {
  const ToolCaps& hand = kyr_meshhand::survival_hand_tool_caps();
  ToolCaps caps = def.tool ? *def.tool : ToolCaps{.interval = hand.interval, .damage = hand.damage};
  // get_groupcaps looks the item up by name and keeps the groups it already had, apart from those
  // the declared ones replace.
  caps.groups = get_groupcaps(def.name);
  def.tool = keep(caps);
}

// Hardnesses come first, because a rating is only right once all of them are known. The names are
// copied so that the walk over all items is over before any item is edited.
void rewrite_all() {
  find_hardnesses();
  std::vector<Name> names;
  for (const ItemDef* def : all_items()) names.push_back(def->name);
  for (const Name name : names) {
    const ItemDef& def = item_def(name);
    if (def.kind == ItemKind::node && def.diggable && name != "ignore") rewrite_node(edit_item(name));
    if (def.fields[_kyr_diggroups]) rewrite_tool(edit_item(name));
  }
}

// A tool harvests if its level reaches the node's value in a group they share; a missing level
// counts as 0. No tool, or one without declared groups, harvests nothing.
bool harvests(const ItemDef& node, const ItemDef* tool) {
  const auto* declared = tool ? tool->fields[_kyr_diggroups] : nullptr;
  if (declared)
    for (const ToolDigGroup& d : *declared)
      if (node.groups.has(d.group) && node.groups[d.group] <= d.level.value_or(0)) return true;
  return false;
}

void load() {
  // Without this first pass get_groupcaps would return empty times until rewrite_all has run.
  find_hardnesses();
  on_mods_loaded.add(rewrite_all);
}

const Module module{"_kyr_autogroup", {.last = true}, load};

}  // namespace

// An unlevelled group yields one entry, a levelled one the default entry and, from level 1 on, the
// entry of the tool's level. Unknown groups and missing levels throw, naming the item.
List<DigGroup> get_groupcaps(Name item, int efficiency) {
  const ItemDef& def = item_def(item);
  List<DigGroup> all = def.tool ? def.tool->groups : List<DigGroup>{};
  const auto* declared = def.fields[_kyr_diggroups];
  if (!declared) return all;
  for (const ToolDigGroup& tool : *declared) {
    const Registered* g = find_diggroup(tool.group);
    if (!g) throw std::runtime_error(cat(item, " has unknown diggroup '", dump(tool.group.text()), "'"));
    if (!tool.level) throw std::runtime_error(cat(item, " is missing level for ", tool.group));
    // Levels beyond the last are cut to it: with five levels, 7 becomes 5. An unlevelled group has
    // a highest level of 1, so there the level only tells whether the tool harvests.
    const int highest = std::max<int>(1, static_cast<int>(g->levels.size())), level = std::min(*tool.level, highest);
    if (g->levels.empty()) {
      put(all, capability(g->dig, *g, tool, level > 0, efficiency));
    } else {
      put(all, capability(g->dig_default, *g, tool, false, efficiency));
      if (level > 0) put(all, capability(g->levels[level - 1], *g, tool, true, efficiency));
    }
  }
  return all;
}

bool can_harvest(Name node, Name tool, Player player) {
  const ItemDef* def = find_item(node);
  if (!def) return false;
  if (def->groups["dig_immediate"] >= 2 || def->groups["dig_immediate_piston"] >= 1) return true;
  const ItemDef* item = find_item(tool);
  if (item && item->kind == ItemKind::tool && harvests(*def, item)) return true;
  // The hand is asked last, so what it harvests is also harvested while holding something
  // unsuitable. Without a player there is no hand to ask.
  return player && harvests(*def, find_item(player.inventory().get("hand", 1).name));
}

// Takes the declared group, not a derived one. The division rounds up, so a tool never outlasts
// its uses: 131 uses cost 501 each. Zero uses means no wear.
int get_wear(Name tool, Name group) {
  const ItemDef* def = find_item(tool);
  if (!def || def->kind != ItemKind::tool) {
    log_warning("Adding wear for tool: ", tool, " failed with diggroup: ", group);
    return 0;
  }
  if (const auto* declared = def->fields[_kyr_diggroups])
    for (const ToolDigGroup& d : *declared)
      if (d.group == group) return d.uses ? (65535 + d.uses - 1) / d.uses : 0;
  return 0;
}

}  // namespace tarnwick::kyr_autogroup
