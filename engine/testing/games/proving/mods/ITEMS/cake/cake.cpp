// cake.cpp: a cake is eaten slice by slice where it stands.
#include "cake/cake.h"

namespace proving::cake {
namespace {

constexpr int slices = 7;

struct State {
  int eaten = 0;
};
PerGame<State> state;

// The group "cake" holds the slices left, so the next node is found by taking one away:
// cake:cake_3 becomes cake:cake_2, and the last slice, with 0 left, removes the node. Protection
// is asked before the bite, so a refused eater gains no health, and an eater who is full leaves
// the cake as it was.
void eat_slice(Pos pos, Node cake, Player eater) {
  if (is_protected(pos, eater.name())) return record_violation(pos, eater.name());
  if (!bite(eater)) return;
  const int left = group(cake, "cake") - 1;
  if (left > 0) set_node(pos, {slice_name(left)});
  else remove_node(pos);
}

void load() {
  for (int left = 1; left <= slices; ++left)
    register_node(slice_name(left),
        ItemDef{
            .description = S("Cake"),
            .groups = {{"handy", 1}, {"cake", left}, {"attached_node", 1}},
            .drop = nothing,
            .on_rightclick = eat_slice,
            .fields = {ground::_hardness(0.5)},
        });
}

const Module module{"cake", {.needs = {"ground"}}, load};

}  // namespace

// The whole cake has no number in its name: 7 gives cake:cake, 6 gives cake:cake_6.
std::string slice_name(int left) { return left == slices ? "cake:cake" : "cake:cake_" + std::to_string(left); }

constinit Replaceable<bool(Player)> bite{[](Player eater) {
  if (eater.health() >= eater.hp_max()) return false;
  eater.set_health(eater.health() + 2);
  ++state->eaten;
  return true;
}};

}  // namespace proving::cake
