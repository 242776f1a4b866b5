// Where checks play: a piece of grassland in the sun of a noon that lasts, with nothing around it.
#pragma once
#include "default/default.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tnt/tnt.h"

namespace brenmoor {

struct Meadow {
  Game game;
  Hand anna;
  static constexpr Pos at{8, 118, 8};  // in its middle: free, the ground is at.below()

  explicit Meadow(void (*define)() = nullptr, const char* generator = "singlenode")
      : game(GameOptions{
            .game = "brenmoor",
            .settings = {{"mg_name", generator}, {"time_speed", "0"}, {"active_block_range", "2"}},
            .pass_errors_on = true,
            .define = define,
        }),
        anna(game, "anna") {
    seed_random(1);
    set_time_of_day(0.5);
    anna.go(at + Pos{3, 0, 0});
    force_node(at.above(40));
    cover(at - Pos{8, 2, 8}, at + Pos{8, -2, 8}, "default:stone");
    cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "default:dirt_with_grass");
  }

  static void cover(Pos corner, Pos other_corner, Name node) {
    for (int z = corner.z; z <= other_corner.z; ++z)
      for (int y = corner.y; y <= other_corner.y; ++y)
        for (int x = corner.x; x <= other_corner.x; ++x) set_node({x, y, z}, {node});
  }
  // TNT goes up right above a node.
  static void blast(Pos pos) { tnt::boom(Vec(pos.above()), {.radius = 2.0, .explode_center = true}); }
  // How many of that item lie on the ground.
  static int lying(Name item) {
    int count = 0;
    for (const Object object : all_entities())
      if (const std::string* held = object[item_entity::itemstring])
        if (const ItemStack stack = ItemStack::read(*held); stack.name == item) count += stack.count;
    return count;
  }
};

}  // namespace brenmoor
