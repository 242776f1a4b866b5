// What Tab offers to somebody who types a line.
#pragma once
#include <set>
#include "engine/terminal/editor.h"
#include "engine/terminal/hand.h"

namespace engine {

// Names of lines first; behind one what is in sight, what they carry or what stands on the open form, as that line
// takes it.
Completion complete_line(Hand& hand, std::string_view before_cursor);
// Names that begin with what was typed, or end so, as "wood" of "spruce wood"; else those for its last word.
Completion complete_name(const std::set<std::string>& names, std::string_view typed);

}  // namespace engine
