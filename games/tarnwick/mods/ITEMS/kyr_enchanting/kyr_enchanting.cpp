#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_enchanting {
namespace {

struct State { std::map<Name, Enchantment> enchantments; };
PerGame<State> state;

const Module module{"kyr_enchanting"};

}  // namespace

std::map<Name, Enchantment>& enchantments() { return state->enchantments; }

}  // namespace tarnwick::kyr_enchanting
