// Where checks play: a piece of grassland in the sun of a noon that lasts.
#pragma once
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_core/kyr_core.h"

namespace tarnwick::kyr_core {

struct Meadow {
  Game game;
  Hand anna;
  static constexpr Pos at{8, 18, 8};  // in its middle: free, the ground is at.below()

  explicit Meadow(void (*define)() = nullptr)
      : game(GameOptions{
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"time_speed", "0"}, {"active_block_range", "2"}},
            .pass_errors_on = true,
            .define = define,
        }),
        anna(game, "anna") {
    set_time_of_day(0.5);
    anna.go(at + Pos{3, 0, 0});
    cover(at - Pos{8, 2, 8}, at + Pos{8, -2, 8}, "kyr_core:stone");
    cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "kyr_core:dirt_with_grass");
  }

  void cover(Pos corner, Pos other_corner, Name node) {
    for (int z = corner.z; z <= other_corner.z; ++z)
      for (int y = corner.y; y <= other_corner.y; ++y)
        for (int x = corner.x; x <= other_corner.x; ++x) set_node({x, y, z}, {node});
  }
  void wait(double seconds, double step = 0.5) { anna.wait(seconds, step); }
  // How many of that item lie on the ground.
  int lying(Name item) {
    int count = 0;
    for (Object object : all_entities())
      if (const std::string* held = object[item_entity::itemstring])
        if (const ItemStack stack = ItemStack::read(*held); stack.name == item) count += stack.count;
    return count;
  }
};

// How much experience lies in the world. It is gone then.
inline int take_experience() {
  int total = 0;
  for (Object orb : all_entities())
    if (const std::optional<int> xp = orb[Field<int>{"_xp"}]) {
      total += *xp;
      orb.remove();
    }
  return total;
}

}  // namespace tarnwick::kyr_core
