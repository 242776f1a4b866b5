#include "kyr_hunger/kyr_hunger.h"

namespace tarnwick::kyr_hunger {
namespace {

struct State { std::map<std::string, Eating> eating; };
PerGame<State> state;

const Module module{"kyr_hunger"};

}  // namespace

Eating& eat_internal(const std::string& player) { return state->eating[player]; }

}  // namespace tarnwick::kyr_hunger
