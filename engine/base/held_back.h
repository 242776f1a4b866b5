// While somebody types, what the log writes to the terminal waits to be taken, so that it can be shown above their
// line.
#pragma once
#include <string>

namespace engine {

void hold_back_terminal(bool holds_back);
std::string take_held_back();

}  // namespace engine
