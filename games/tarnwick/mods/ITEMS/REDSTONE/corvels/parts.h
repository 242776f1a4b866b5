// What the files of this module share: the walks through a circuit, and what they tell effectors.
#pragma once
#include "corvels/queue.h"

namespace tarnwick::corvel {

void load_queue();
void load_power();
void load_services();

// A rule that says nothing of spreading or of a name fits those that do.
bool cmpAny(const Rule& rule, const Rule& other);

// Conductors with many states: which group of rules holds a link, counted from 1. One that none holds counts as the first.
int rule2bit(const Rule* link, const Rules& rules);
Links rule2meta(const Rule& link, const Rules& rules);  // that group, or the one list that there is
// The node in which the group of the link has power, or none; "" when the definition doesn't name it.
Name get_conductor_on(const Node& node, const Rule* link = nullptr);
Name get_conductor_off(const Node& node, const Rule* link = nullptr);

// The node as the walk that goes on sees it, else as it is. Its block is loaded if need be; nothing was never generated.
std::optional<Node> get_node_force(Pos pos);
void swap_node_force(Pos pos, Name name);

// Power arrives at `pos` on `link`, or no longer does.
void turnon(Pos pos, const Rule& link);
bool turnoff(Pos pos, const Rule& link);  // false: another source feeds the section. Nothing is to be committed then

// What effectors hear in the next step, those with a smaller depth first.
void activate(Pos pos, const Rule& rule, int depth);
void deactivate(Pos pos, const Rule& rule, int depth);
void changesignal(Pos pos, const Rule& rule, Name state, int depth);

inline bool is_block(const Node& node) { return group(node, "opaque") == 1; }  // power passes through it

}  // namespace tarnwick::corvel
