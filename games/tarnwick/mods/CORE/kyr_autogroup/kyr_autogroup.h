// Dig groups: from a node's hardness and a tool's speed follow the time, the harvest and the wear of digging. Modules
// declare `_kyr_hardness` and `_kyr_diggroups`; once all are loaded, the engine's own groups
// and times are made of them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_autogroup {

// With levels, a node's value in the group is the lowest level that harvests it: 1 = the first one.
struct DigGroupDef {
  List<Text> levels;
};
void register_diggroup(Name group, const DigGroupDef& def = {});

// Whether digging the node with that tool, or with the player's hand, yields its drops.
bool can_harvest(Name node, Name tool, Player player = {});
// All dig groups of an item, faster by the efficiency enchantment. Only once all modules are loaded.
List<DigGroup> get_groupcaps(Name item, int efficiency = 0);
// What one use of the tool on that group costs, out of 65535; 0 for what isn't a tool of that group.
int get_wear(Name tool, Name group);

}  // namespace tarnwick::kyr_autogroup
