// Dig groups: from a node's hardness and a tool's speed follow the time, the harvest and the wear of digging.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_autogroup {

struct DigGroupDef {
  List<Text> levels;  // names of the tool levels, the lowest first; empty = one level
};
void register_diggroup(Name group, const DigGroupDef& def = {});

bool can_harvest(Name node, Name tool, Player player = {});  // whether the node then yields its drops
List<DigGroup> get_groupcaps(Name item, int efficiency = 0);
int get_wear(Name tool, Name group);                          // of one use, out of 65535

}  // namespace tarnwick::kyr_autogroup
