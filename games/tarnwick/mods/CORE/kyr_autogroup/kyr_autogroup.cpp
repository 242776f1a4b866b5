#include "kyr_autogroup/registered.h"

namespace tarnwick::kyr_autogroup {
namespace {

struct State {
  std::vector<Registered> groups;
};
PerGame<State> state;

void load() {
  if (!has_module("_kyr_autogroup")) throw std::runtime_error("This mod requires the mod _kyr_autogroup to function");
}

const Module module{"kyr_autogroup", {}, load};

}  // namespace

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
Registered* find_diggroup(Name group) {
  for (Registered& known : state->groups)
    if (known.name == group) return &known;
  return nullptr;
}

}  // namespace tarnwick::kyr_autogroup
