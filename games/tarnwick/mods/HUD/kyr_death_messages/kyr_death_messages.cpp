#include "kyr_death_messages/kyr_death_messages.h"

namespace tarnwick::kyr_death_messages {
namespace {

struct State { std::map<Name, Messages> messages; };
PerGame<State> state;

const Module module{"kyr_death_messages"};

}  // namespace

std::map<Name, Messages>& messages() { return state->messages; }

}  // namespace tarnwick::kyr_death_messages
