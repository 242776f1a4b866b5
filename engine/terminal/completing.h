// What Tab offers to somebody who types a line.
#pragma once
#include "engine/terminal/editor.h"
#include "engine/terminal/hand.h"

namespace engine {

// Names of lines first; behind one what is in sight, what they carry or what stands on the open form, as that line
// takes it.
Completion complete_line(Hand& hand, std::string_view before_cursor);

}  // namespace engine
