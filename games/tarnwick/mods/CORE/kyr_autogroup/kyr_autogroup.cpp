/*
 * Keeps the dig groups of each game and the names derived from them. They are handed out for
 * writing, because the pass over all definitions fills in their hardnesses.
 */
#include "kyr_autogroup/registered.h"

namespace tarnwick::kyr_autogroup {
namespace {

struct State {
  std::vector<Registered> groups;
};
PerGame<State> state;

const Module module{"kyr_autogroup"};

}  // namespace

// The order of the levels gives their numbers, from 1. Registering a name again replaces the
// group, hardnesses included.
void register_diggroup(Name group, const DigGroupDef& def) {
  Registered registered{group, cat(group, "_dig"), cat(group, "_dig_default"), {}, {}};
  for (const Text level : def.levels) registered.levels.push_back(cat(group, "_dig_", level));
  for (Registered& known : state->groups)
    if (known.name == group) {
      known = registered;
      return;
    }
  state->groups.push_back(registered);
}

std::vector<Registered>& registered_diggroups() { return state->groups; }
// The pointer holds only until another group is registered, since the vector may then move.
Registered* find_diggroup(Name group) {
  for (Registered& known : state->groups)
    if (known.name == group) return &known;
  return nullptr;
}

}  // namespace tarnwick::kyr_autogroup
