// The files of the module, in the order in which they load.
#pragma once
#include "tt/tt.h"
#include "tt/words.h"

namespace tarnwick::kyr_tt {

void load_base_snippets();
void load_game_snippets();

using tt::add_line;
using Lines = std::optional<tt::Line>;
// None for an empty text.
inline Lines lines(std::string text) { return text.empty() ? std::nullopt : Lines(tt::Line{std::move(text)}); }
// The uses that a worn stack has left, halves rounded up.
inline double uses_left(double uses, int wear) { return std::floor(uses - wear * uses / 65535 + 0.5); }

}  // namespace tarnwick::kyr_tt
