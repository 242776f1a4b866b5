// For those who read the log bit by bit.
#pragma once
#include "engine/base/log.h"

namespace engine {

// The lines of these levels, the oldest first; they are gone from the log then.
std::vector<LogLine> take_log(Level first, Level last);

}  // namespace engine
