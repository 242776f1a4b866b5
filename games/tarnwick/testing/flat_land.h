// Flat land in a folder, which is still there after game.restart(). Game("tarnwick") is the same in memory.
#pragma once
#include "engine/server/game.h"
#include "engine/testing/test_folder.h"

namespace tarnwick {

inline engine::GameOptions flat_land(const engine::TestFolder& folder, void (*define)() = nullptr) {
  return {
      .game = "tarnwick",
      .world = folder,
      .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
      .pass_errors_on = true,
      .define = define,
  };
}

// In memory, without trees, and awake far around: a ghast shoots from there.
inline engine::GameOptions wide_land() {
  return {
      .game = "tarnwick",
      .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}, {"active_block_range", "3"}},
      .pass_errors_on = true,
  };
}

}  // namespace tarnwick
