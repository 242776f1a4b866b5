// What the files of this module share.
#pragma once
#include "corvels/power.h"
#include "corvels/queue.h"

namespace tarnwick::corvel {

void load_queue();
void load_power();
void load_services();

inline bool is_block(const Node& node) { return group(node, "opaque") == 1; }  // power passes through it

}  // namespace tarnwick::corvel
