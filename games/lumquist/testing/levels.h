// For tests: a world of levels.
#pragma once
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace lumquist {

// insert keeps a key that is already there, so a setting of the caller wins:
// {"active_block_range", "4"} stays 4, and without it the range is 1.
inline engine::GameOptions with_levels(std::map<std::string, std::string> settings = {}, void (*define)() = nullptr) {
  settings.insert({{"mg_name", "singlenode"}, {"active_block_range", "1"}});
  return {.game = "lumquist", .seed = 1, .settings = settings, .pass_errors_on = true, .define = define};
}

}  // namespace lumquist
