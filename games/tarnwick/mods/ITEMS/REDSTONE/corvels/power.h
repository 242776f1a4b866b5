// How power gets from its sources to effectors: the walks along the links, and the map as they see it.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

// The links on which the neighbour at `output + rule` takes power from `output`; and those on which the neighbour at
// `input + rule` gives power to `input`.
std::vector<Rule> rules_link_rule_all(Pos output, const Rule& rule);
std::vector<Rule> rules_link_rule_all_inverted(Pos input, const Rule& rule);

// Power arrives at `pos` on `link`, or no longer does.
void turnon(Pos pos, const Rule& link);
bool turnoff(Pos pos, const Rule& link);  // false: another source feeds the section. Nothing is to be committed then

// All that power from the source there comes to, also through repeaters and whatever else sends it on.
std::set<Pos> places_fed_by(Pos source);

// What effectors hear in the next step, those with a smaller depth first.
void activate(Pos pos, const Rule& rule, int depth);
void deactivate(Pos pos, const Rule& rule, int depth);
void changesignal(Pos pos, const Rule& rule, Name state, int depth);

// In a transaction nodes are read from and written to copies of whole map blocks, which reach the map together or not
// at all. One is open at a time, and the next step must not find it open.
void vm_begin();
void vm_commit();
void vm_abort();
std::optional<Node> vm_get_node(Pos pos);
void vm_swap_node(Pos pos, Name name);

// The node as the open transaction sees it, else as it is. Its block is loaded if need be; nothing was never generated.
std::optional<Node> get_node_force(Pos pos);
void swap_node_force(Pos pos, Name name);

}  // namespace tarnwick::corvel
