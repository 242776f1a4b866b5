/*
 * Plays TNT through in a small world: one test follows the fuse up to the crater, the other the
 * fall into a shaft.
 */
#include "testing/meadow.h"

namespace tarnwick::tnt {
namespace {

const Test hole{
    "TNT that somebody lights leaves a hole after four seconds", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, ground = at.below();
      anna.go(Vec(at) + Vec{0, -0.5, -2}).holds("kyr_tnt:tnt").aim(ground, {0, 1, 0}).place();
      anna.holds("kyr_fire:flint_and_steel").aim(at).place();
      SAME(node_name(at), "air");
      anna.go(Vec(at) + Vec{-20, 0, 0});
      // Both waits together pass the fuse of 4 seconds: at 3.5 the ground must still be whole, at
      // 5 it must be gone. Anna has moved 20 nodes away by then.
      meadow.wait(3.5, 0.1);
      SAME(node_name(ground), "kyr_core:dirt_with_grass");
      meadow.wait(1.5, 0.1);
      SAME(node_name(ground), "air");
    }};

const Test trench{
    "lit TNT falls into a hole that is one node wide", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z)
          for (const int down : {1, 2, 3}) set_node(at + Pos{x, -down, z}, {"kyr_core:stone"});
      // Opens a shaft two nodes deep with stone left as its bottom, so the TNT can come to rest
      // well below the limit in is_down before it explodes.
      for (const int down : {1, 2}) remove_node(at.below(down));
      set_node(at, {"kyr_tnt:tnt"});
      meadow.anna.go(Vec(at) + Vec{0, -0.5, -2}).holds("kyr_fire:flint_and_steel").aim(at).place();
      meadow.wait(1.5, 0.1);
      const auto is_down = [&](Object object) { return object.pos().y < at.y - 1; };
      CHECK(std::ranges::any_of(objects_near(Vec(at.below()), 2), is_down));
    }};

}  // namespace
}  // namespace tarnwick::tnt
