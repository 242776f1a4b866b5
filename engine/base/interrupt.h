// Whoever runs the program may want it to end while something long goes on. That looks here between its steps.
#pragma once
#include <csignal>

namespace engine {

inline volatile std::sig_atomic_t interrupted = 0;  // set by the program's handlers of signals, until it ends

}  // namespace engine
