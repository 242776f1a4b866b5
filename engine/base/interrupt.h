// Whoever runs the program may want it to end while something long goes on, or only that to end. It looks here between
// its steps.
#pragma once
#include <csignal>

namespace engine {

// Set by the program's handlers of signals: 1 = what goes on shall end, 2 = the program.
inline volatile std::sig_atomic_t interrupted = 0;

}  // namespace engine
