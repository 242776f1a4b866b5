// Where the checks of signals play: a stone floor in the air, on which nodes come and go as if by a player's hand.
#pragma once
#include "corvels/corvels.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace tarnwick::corvel {

struct Circuit {
  Game game;
  static constexpr Pos at{8, 60, 8};  // in its middle: free, the floor is at.below()

  explicit Circuit(void (*define)() = nullptr, const std::string& world = "")
      : game(GameOptions{
            .game = "tarnwick",
            .world = world,
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"corvel.resumetime", "0"}},
            .pass_errors_on = true,
            .define = define,
        }) {
    force_node(at);
    for (int x = -8; x <= 8; ++x)
      for (int z = -8; z <= 8; ++z) set_node(at + Pos{x, -1, z}, {"kyr_core:stone"});
    keep_active(at);
    game.step();
  }
  void put(Pos pos, const Node& node) {
    set_node(pos, node);
    on_placenode(pos, node);
  }
  void take(Pos pos) {
    const Node old = get_node(pos);
    remove_node(pos);
    on_dignode(pos, old);
  }
  void wait(double seconds = 0.5) { game.run(seconds); }
};

// On flat land: two slow repeaters in a ring at (8,9,0), which send their pulses along x to (11,9,0), once a lever at
// (8,9,-1) has set them off.
inline void lay_clock(Hand& builder) {
  for (const char* line : {"wait 5 0.1", "go 12 -3", "set 8 9 0 corvels:wire_00000000_off",
           "set 9 9 0 corvels_delayer:delayer_off_4 1", "set 10 9 0 corvels:wire_00000000_off",
           "set 10 9 1 corvels:wire_00000000_off", "set 9 9 1 corvels_delayer:delayer_off_4 3",
           "set 8 9 1 corvels:wire_00000000_off", "set 11 9 0 corvels:wire_00000000_off"})
    builder.line(line);
}

inline std::string there(Pos pos) { return cat(get_node(pos).name, " ", int{get_node(pos).byte}); }

}  // namespace tarnwick::corvel
